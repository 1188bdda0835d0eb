import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { listIn } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ConsultOrder } from './consult_order'

export interface ConsultPayType {
  ITEM_VALUE: string
  ITEM_NAME: string
}

/** Of the pay types: those for consultations. */
const CONSULTATIONS = '10'

/** What the servers say about paying for a consultation. */
export class ConsultPayService {
  constructor(private readonly http: HttpServiceBus) {}

  getPayTypeList(
    { hospitalId }: ConsultOrder,
    orderNo: string | undefined,
    onReply: OnReply<ConsultPayType[]>,
    onError: () => void,
  ) {
    this.http.connect<{ payStyle?: ConsultPayType[] | string } | null>({
      url: '/payment/action/PaymentActionC.jspx',
      params: { op: 'getPayMethodForSuffCircle', hospitalId, modeCode: CONSULTATIONS, orderNo },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        const types = listIn<ConsultPayType>(data?.payStyle)
        if (data?.payStyle && !types) onError()
        else onReply({ success, message, data: types ?? [] })
      },
      onError,
    })
  }

  /** What the hospital tells those who pay; nothing when it has no word of its own. */
  choosePaymentReminder(hospitalId: string | undefined, onReminder: (reminder?: string) => void) {
    this.http.connect<{ reminder?: string } | null>({
      url: 'third:pay_consult/reminder/pay',
      params: { hospitalId },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => onReminder(data?.reminder),
    })
  }

  /** Whether the order can still be paid; a refusal is shown here. */
  async checkOrderIsPayAvaliable(scConsultId: Code) {
    const reply = await this.http.request<{ payAvailable?: boolean } | null>({
      url: 'third:pay_consult/pay/available',
      params: { scConsultId },
      refusal: 'TOAST',
    })
    return reply?.success ? !!reply.data?.payAvailable : null
  }

  /** The payment is being processed from now on. */
  changePayStateToHandlering(scConsultId: Code) {
    this.http.connect({
      url: 'third:pay_consult/pay/state/revert',
      params: { scConsultId },
      showLoading: false,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsultPayService: ConsultPayService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_pay.service')
  .type('service')
  .name('ConsultPayService')
  .params(['HttpServiceBus'])
  .action((http) => new ConsultPayService(http))
  .build()
