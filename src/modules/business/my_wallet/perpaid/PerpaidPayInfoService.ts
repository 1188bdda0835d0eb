import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { parsed, textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { patientOf, type PayOrder, tradeNoOf } from '../../payment/pay_order'
import { FEES } from '../inpatient_payment/InpatientPaymentService'
import type { Stay } from '../inpatient_payment/stays'

/** The stay that money is paid in for. */
export interface DepositStay {
  QUERY_PROGRESS?: string
  TOTAL?: Code
  QUERY_TYPE?: Code
  stay?: Stay & { INPATIENT_NO?: string; ADMISS_DATE?: string }
}

export class PerpaidPayInfoService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  /** Looks the current patient's stay up. `HOME_INP_NO` is that of the stay whose fees are shown. */
  loadData(
    numbers: { INPATIENT_NO?: string; HOME_INP_NO?: string },
    onReply: OnReply<DepositStay>,
    onError: () => void,
  ) {
    this.http.connect<(Omit<DepositStay, 'stay'> & { DATA?: string }) | null>({
      url: FEES,
      params: {
        op: 'queryPreFeeInfoByInpNo',
        CURRENT_HOSPITAL_ID: this.current.hospital.id,
        PATIENT_NAME: this.current.patient.OFTEN_NAME,
        INPATIENT_NO: numbers.INPATIENT_NO ?? '',
        HOME_INP_NO: numbers.HOME_INP_NO,
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        const [stay] = parsed<{ rows?: DepositStay['stay'][] }>(data?.DATA)?.rows ?? []
        onReply({ success, message, data: data && { ...data, stay } })
      },
      onError,
    })
  }

  /** The hospital forgets the stay that it has found, so that another can be looked up. */
  cancelCheck(onOk: () => void) {
    this.http.connect({
      url: FEES,
      params: { op: 'cancelCheck' },
      refusal: 'TOAST',
      onSuccess: ({ message }) => {
        this.message.broadcast({ content: message })
        onOk()
      },
    })
  }

  paySubmit(
    onOrder: (order: PayOrder) => void,
    AMOUNT: string,
    { INPATIENT_NO, PATIENT_NAME }: DepositStay['stay'] = {},
  ) {
    const text = textsOf('perpaid_pay_info')('chargeText', '住院预交充值')
    const { id: hospitalID } = this.current.hospital
    const patient = patientOf()
    const about = [PATIENT_NAME || patient.OFTEN_NAME, INPATIENT_NO].filter(Boolean).join(' ')
    this.http.connect<unknown, { OUT_TRADE_NO?: string }>({
      url: '/PreCharge/action/PreChargeActionC.jspx',
      params: {
        op: 'preffCharge',
        MARK_DESC: '住院预交充值',
        MARK_DETAIL: `${AMOUNT}元`,
        ...{ AMOUNT, INPATIENT_NO },
      },
      refusal: 'TOAST',
      onSuccess: ({ OUT_TRADE_NO }) =>
        onOrder({
          kind: 'deposit',
          patient,
          about,
          ...{ TRADE_NO: tradeNoOf(OUT_TRADE_NO), AMOUNT, hospitalID, INPATIENT_NO },
          MARK_DESC: text,
          MARK_DETAIL: text,
        }),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PerpaidPayInfoService: PerpaidPayInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaidPayInfo.service')
  .type('service')
  .name('PerpaidPayInfoService')
  .params(['HttpServiceBus', 'Current', 'VumoMessageService'])
  .action((...services) => new PerpaidPayInfoService(...services))
  .build()
