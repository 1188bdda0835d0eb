import { VumoModule } from '../VumoModule'

export class VumoSlideboxService {
  /** Runs of so many entries; an empty list is one empty page. */
  convert<Entry>(list: readonly Entry[], perPage: number): Entry[][] {
    const pages: Entry[][] = []
    for (let start = 0; start < list.length; start += perPage) pages.push(list.slice(start, start + perPage))
    return pages.length ? pages : [[]]
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoSlideboxService: VumoSlideboxService
  }
}

VumoModule()
  .group('vumo.framework.directive.slidebox.slidebox_menu.service')
  .type('service')
  .name('VumoSlideboxService')
  .action(() => new VumoSlideboxService())
  .build()
