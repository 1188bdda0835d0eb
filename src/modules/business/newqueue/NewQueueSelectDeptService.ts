import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The departments whose queues can be seen, for hospitals with the new queue screens. */
export class NewQueueSelectDeptService extends Live {
  /** Entered from the "home" tab's notices or from the "hosp"ital's grid. */
  isHomeOrHospital?: 'home' | 'hosp'
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NewQueueSelectDeptService: NewQueueSelectDeptService
  }
}

VumoModule()
  .group('vumo.helvaran.newqueue.select.dept.service')
  .type('service')
  .name('NewQueueSelectDeptService')
  .action(() => new NewQueueSelectDeptService())
  .build()
