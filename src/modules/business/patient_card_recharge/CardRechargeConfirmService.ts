import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { money } from '@/common/money'
import type { CardInfo, Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ownersOf, patientOf, type PayOrder, tradeNoOf } from '../payment/pay_order'
import { RECHARGE } from './recharge'

export class CardRechargeConfirmService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  /** Orders a top-up at `hospitalID`, where the card is from; `patient`: whose it is, where that is known. */
  rechargeSubmit(
    onOrder: (order: PayOrder) => void,
    { CARD_NO, CARD_TYPE, PATIENT_ID, PATIENT_NAME }: CardInfo & { PATIENT_NAME?: string },
    AMOUNT: string,
    hospitalID: Code = this.current.hospital.id,
    patient = patientOf({ PATIENT_ID }),
  ) {
    const title = textsOf('card_recharge_confirm')('msgTitle', '就诊卡充值')
    this.http.connect<string>({
      url: RECHARGE,
      params: {
        op: 'patientRecharge',
        ...ownersOf({ hospitalID, patient }),
        ...{ PATIENT_ID, CARD_NO, CARD_TYPE, AMOUNT },
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) =>
        onOrder({
          kind: 'cardTopUp',
          patient,
          ...{ hospitalID, CARD_NO, CARD_TYPE },
          MARK_DESC: title,
          MARK_DETAIL: title,
          about: [PATIENT_NAME || patient.OFTEN_NAME, CARD_NO].filter(Boolean).join(' '),
          AMOUNT: money(AMOUNT, { sign: '' }),
          TRADE_NO: tradeNoOf(data),
        }),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CardRechargeConfirmService: CardRechargeConfirmService
  }
}

VumoModule()
  .group('vumo.helvaran.card_recharge_confirm.service')
  .type('service')
  .name('CardRechargeConfirmService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new CardRechargeConfirmService(...services))
  .build()
