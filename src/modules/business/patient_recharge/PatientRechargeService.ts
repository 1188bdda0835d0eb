import { HttpServiceBus } from '@/app/HttpServiceBus'
import { cardsBeforeVirtual, isVirtual } from '@/common/cards'
import { Current } from '@/common/Current'
import { money } from '@/common/money'
import type { CardInfo } from '@/common/records'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { OnModule } from '../patient_card_recharge/PatientCardRechargeService'
import { RECHARGE } from '../patient_card_recharge/recharge'
import { patientOf, type PayOrder, tradeNoOf } from '../payment/pay_order'

/** The version that older hospitals know. */
export const opVersion = '2.1.50'

/** Whether an older hospital takes top-ups. */
export interface RechargePermission {
  permission?: boolean
  /** What is to be known about it, or why not. */
  prompt?: string
  emptyText?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    /** Without a record the screen asks the hospital itself. */
    wallet_card_recharge: RechargePermission
  }
}

/** The top-up of visit cards at hospitals with an older server. */
export class PatientRechargeService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly router: Router,
  ) {}

  /** Asks the hospital whether it takes top-ups; one of its own cards has to be chosen first. */
  loadMsg(onModule: OnModule, onError?: () => void) {
    this.http.connect<{ permission?: string; message?: string } | null>({
      url: RECHARGE,
      params: { op: 'patientRechargeToMsg', opVersion },
      showLoading: false,
      onSuccess: ({ success, data, message }) => {
        if (success && data?.permission === 'SUCCESS') this.isPermission(onModule, data.message)
        else onModule('wallet_card_recharge', { emptyText: success ? data?.message : message })
      },
      onError,
    })
  }

  private isPermission(onModule: OnModule, prompt?: string) {
    const module = { permission: true, prompt }
    const { card } = this.current
    if (card.CARD_TYPE && !isVirtual(card)) return onModule('wallet_card_recharge', module)
    onModule('patient_card_select', {
      isFilteringVirtual: isVirtual(card),
      onChosen: () => {
        this.router.makeBehindCurrent()
        this.router.go('wallet_card_recharge', module)
      },
    })
  }

  queryCardInfo(onCards: (cards: CardInfo[]) => void) {
    this.http.connect<{ rows?: CardInfo[] } | null>({
      url: '/center/action/CustomPatientAction.jspx',
      params: { op: 'queryCardInAppoint', opVersion, USER_VS_ID: this.current.patient.USER_VS_ID },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => onCards(cardsBeforeVirtual(data?.rows ?? [])),
    })
  }

  rechargeSubmit(onOrder: (order: PayOrder) => void, card: CardInfo, AMOUNT: string) {
    const { CARD_NO, PATIENT_ID } = card
    const { user, hospital } = this.current
    const patient = patientOf({ PATIENT_ID })
    const title = textsOf('wallet_card_recharge')('title', '就诊卡充值')
    this.http.connect<string>({
      url: RECHARGE,
      params: {
        op: 'patientRecharge',
        opVersion,
        USER_VS_ID: patient.USER_VS_ID,
        USER_ID: user.USER_ID,
        ...{ PATIENT_ID, CARD_NO, AMOUNT },
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) =>
        onOrder({
          kind: 'olderCardTopUp',
          patient,
          hospitalID: hospital.id,
          MARK_DESC: title,
          MARK_DETAIL: title,
          about: [patient.OFTEN_NAME, CARD_NO].filter(Boolean).join(' '),
          AMOUNT: money(AMOUNT, { sign: '' }),
          TRADE_NO: tradeNoOf(data),
          rechargedCard: card,
        }),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    patientRechargeService: PatientRechargeService
  }
}

VumoModule()
  .group('vumo.helvaran.patient_recharge.service')
  .type('service')
  .name('patientRechargeService')
  .params(['HttpServiceBus', 'Current', 'Router'])
  .action((...services) => new PatientRechargeService(...services))
  .build()
