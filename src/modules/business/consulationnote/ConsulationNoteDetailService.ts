import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Consultations between doctors about a patient. */
export class ConsulationNoteDetailService extends Live {
  /** The tab to open for who has both kinds: joint consultations or remote pathology. */
  consType: 'MDT' | 'RPP' = 'MDT'
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsulationNoteDetailService: ConsulationNoteDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.consulationnotedetail.service')
  .type('service')
  .name('ConsulationNoteDetailService')
  .action(() => new ConsulationNoteDetailService())
  .build()
