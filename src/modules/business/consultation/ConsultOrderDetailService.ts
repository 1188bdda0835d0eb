import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ConsultOrder } from './consult_order'

/** One consultation, as the server has it now. */
export class ConsultOrderDetailService {
  constructor(private readonly http: HttpServiceBus) {}

  /** Every reply, successful or not: the screens say why there is nothing to see. One without an order has failed. */
  getOrderDetail(
    scConsultId: Code | undefined,
    onReply: (reply: ServerResult<ConsultOrder | null>) => void,
    onError?: () => void,
    showLoading = false,
  ) {
    this.http.connect<ConsultOrder | null>({
      url: 'third:pay_consult/order/view',
      params: { scConsultId },
      showLoading,
      onSuccess: (reply) => (reply.success && !reply.data?.scConsultId ? onError?.() : onReply(reply)),
      onError: () => onError?.(),
    })
  }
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
  .params(['HttpServiceBus'])
  .action((http) => new ConsultOrderDetailService(http))
  .build()
