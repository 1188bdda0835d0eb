import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A patient's own queues, for hospitals with the new queue screens. */
export class NewQueueClinicService extends Live {
  /** -1: opened from the hospital's grid. */
  frontPage?: number
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NewQueueClinicService: NewQueueClinicService
  }
}

VumoModule()
  .group('vumo.helvaran.newqueue.clinic.service')
  .type('service')
  .name('NewQueueClinicService')
  .action(() => new NewQueueClinicService())
  .build()
