import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A patient's own queues. */
export class QueueClinicService extends Live {
  params?: Record<string, unknown>

  /** The current hospital's record or the parameters of a notice. */
  doSetQueueClinicParams(params: Record<string, unknown>) {
    this.params = params
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QueueClinicService: QueueClinicService
  }
}

VumoModule()
  .group('vumo.helvaran.queue.clinic.service')
  .type('service')
  .name('QueueClinicService')
  .action(() => new QueueClinicService())
  .build()
