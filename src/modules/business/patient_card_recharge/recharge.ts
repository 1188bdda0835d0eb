import { cardsBeforeVirtual } from '@/common/cards'
import type { Amount } from '@/common/money'
import type { CardInfo, Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import type { PayOrder } from '../payment/pay_order'

export const RECHARGE = 'patientRecharge/action/PatientRechargeActionC.jspx'

/** What a hospital offers for visit cards. */
export interface RechargeModuleInfo {
  /** The version of the hospital's server. */
  T_VERSION?: string
  /** 1: cards can be topped up, asked about, refunded. */
  PATIENT_RECHARGE?: Code
  PATIENT_QUERY?: Code
  PATIENT_RETURN?: Code
  /** Why there is nothing of it. */
  MESSAGE?: string
  CARD_NO?: string
  /** JSON text of the patient's cards. */
  CARD_LIST?: string
  /** 1: a card can only be chosen, not typed. */
  IS_OPEN_RHCMS?: Code
  /** 2: such a hospital found no social-security card. */
  HOS_CARD_TYPE?: Code
  /** 1: the hospital has a page of its own for it; `ACCESS_TYPE` 2: which opens in the phone app only. */
  IS_SUPPORT_THIRD_RECHARGE_METHED?: Code
  ACCESS_TYPE?: Code
  THIRD_RECHARGE_METHED_URL?: string
  HRCM_PATIENTRECHARGE_TIP?: string
}

/** How a hospital takes top-ups, as the screens for it are opened. */
export interface RechargeModule {
  rechargeInfo?: RechargeModuleInfo
  /** What the hospital said when it gave no settings. */
  emptyText?: string
}

/** The card that is about to be topped up, as the hospital has it. */
export interface RechargeConfirmInfo {
  HOSPITAL_NAME?: string
  /** Absent: the current hospital. */
  hospitalID?: Code
  total?: Code
  rows?: (CardInfo & { PATIENT_NAME?: string; TOTAL_AMOUNT?: Amount })[]
  /** "2": the card is chosen on this screen; "0": it can be asked for again. */
  STATUS?: Code
  /** "0": shown even without a card. */
  STRAIGHT?: Code
  CARD_NO?: string
  CARD_LIST?: { rows?: CardInfo[] } | null
  ERROR_MSG?: string
  IS_OPEN_RHCMS?: unknown
}

declare module '@/screen_framework/states' {
  interface Opened {
    /** Without a record the screen asks the hospital itself. */
    patient_card_recharge: RechargeModule & {
      /** From the hospital's own page: only its records are shown. */
      fromHospital?: boolean
    }
    card_recharge_confirm: {
      rechargeInfo: RechargeConfirmInfo
      /** By which the card was found. */
      cardParams?: RechargeCard['params']
      /** The order that waits while its card is topped up. */
      lastPayData?: PayOrder
    }
  }
}

/** The card that a patient has chosen or typed. */
export class RechargeCard extends Live {
  cards: CardInfo[] = []
  /** As it is shown and sent. */
  CARD_SHOW = ''

  /** A number that is typed may be of a card that nobody knows here. */
  get known() {
    return this.cards.find(({ CARD_SHOW, CARD_NO }) => [CARD_SHOW, CARD_NO].includes(this.CARD_SHOW.trim()))
  }
  get params() {
    const { PATIENT_ID = '', CARD_TYPE } = this.known ?? {}
    return { CARD_NO: this.CARD_SHOW.trim(), CARD_TYPE, PATIENT_ID }
  }

  /** The hospital's list. */
  offer(cards: readonly CardInfo[] | null | undefined) {
    this.cards = cardsBeforeVirtual(cards ?? [])
  }
  choose({ CARD_SHOW, CARD_NO }: CardInfo) {
    this.CARD_SHOW = CARD_SHOW || CARD_NO || ''
  }
}
