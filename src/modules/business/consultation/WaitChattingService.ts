import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What becomes of an order before a doctor takes it. */
export class WaitChattingService {
  constructor(private readonly http: HttpServiceBus) {}

  /** The patient gives it up; whatever the server says, the order is shown as it is then. */
  cancelOrder(scConsultId: Code, onSettled: () => void) {
    this.http.connect({
      url: 'third:pay_consult/order/cancel',
      params: { scConsultId },
      refusal: 'TOAST',
      onSettled,
    })
  }

  /** The doctor's time to take it has run out. */
  updateOrder(scConsultId: Code, onDone: () => void) {
    this.http.connect({
      url: 'third:pay_consult/order/overtime/doctor/update',
      params: { scConsultId },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: onDone,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WaitChattingService: WaitChattingService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.wait_chatting.service')
  .type('service')
  .name('WaitChattingService')
  .params(['HttpServiceBus'])
  .action((http) => new WaitChattingService(http))
  .build()
