import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ConsultOrder } from './consult_order'

/** The consultations of a patient. */
export class ConsultationOrderService {
  constructor(private readonly http: HttpServiceBus) {}

  getOrderList(userVsId: string | undefined, answer: PageAnswer<ConsultOrder>) {
    this.http.connect<{ orderList?: ConsultOrder[] } | null>({
      url: 'third:pay_consult/order/list',
      params: { userVsId },
      showLoading: false,
      onSuccess({ success, message, data }) {
        if (!success) return answer.refuse(message)
        const orders = data?.orderList
        // An order without its number can be neither read nor opened.
        answer.rows(Array.isArray(orders) ? orders.filter((order) => order?.scConsultId) : orders, true)
      },
      onError: answer.fail,
    })
  }

  /** `onLost`: nobody knows whether it is still there. */
  deleteOrder(scConsultId: Code, onDone: (message?: string) => void, onLost: () => void) {
    this.http.connect({
      url: 'third:pay_consult/order/delete',
      params: { scConsultId },
      refusal: 'TOAST',
      onSuccess: ({ message }) => onDone(message),
      onError: onLost,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsultationOrderService: ConsultationOrderService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consultation_order.service')
  .type('service')
  .name('ConsultationOrderService')
  .params(['HttpServiceBus'])
  .action((http) => new ConsultationOrderService(http))
  .build()
