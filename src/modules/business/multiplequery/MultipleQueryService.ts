import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The search across hospitals. */
export class MultipleQueryService extends Live {
  /** What stands in the search box. */
  keyWords = { keyWordsValue: '' }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MultipleQueryService: MultipleQueryService
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.multiplequery.service')
  .type('service')
  .name('MultipleQueryService')
  .action(() => new MultipleQueryService())
  .build()
