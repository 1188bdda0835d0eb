import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The consultation order that the consultation pages work on. */
export class ConsultOrderDetailService extends Live {
  /** Opened from a message link, whose address names the order. */
  isFromWeiXin = false
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsultOrderDetailService: ConsultOrderDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_order_detail.service')
  .type('service')
  .name('ConsultOrderDetailService')
  .action(() => new ConsultOrderDetailService())
  .build()
