import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The departments whose queues can be seen. */
export class QueueSelectDeptService extends Live {
  /** Entered from the "home" tab's notices or from the "hosp"ital's grid. */
  isHomeOrHospital?: 'home' | 'hosp'
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QueueSelectDeptService: QueueSelectDeptService
  }
}

VumoModule()
  .group('vumo.helvaran.queue.select.dept.service')
  .type('service')
  .name('QueueSelectDeptService')
  .action(() => new QueueSelectDeptService())
  .build()
