import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import type { Code, CustomPatient } from '@/common/records'
import { textsOf } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'

const CARDS = 'healthCard/action/HealthCardActionC.jspx'

/** Where a regional health card is valid. */
export interface HealthCardArea {
  areaCode: string
  areaName: string
}

export interface HealthCardRecord {
  cardNo?: string
  cardType?: Code
  cardName?: string
  idCardNo?: string
  patientName?: string
  phoneNumber?: string
  platformBalance?: Amount
  /** What the card holds at single hospitals, or a text about it. */
  details?: { hospitalName?: string; balance?: Amount }[] | string
}

export interface SupportingHospital {
  hospitalName?: string
  address?: string
}

/** What an area answers about a patient. */
export interface HealthCardInfo {
  /** Absent: the patient has no card there. */
  cardInfo?: HealthCardRecord[] | null
  /** 1: cards can be asked about, topped up. */
  functionStatus?: { PATIENT_QUERY?: Code; PATIENT_RECHARGE?: Code; PATIENT_RETURN?: Code } | null
  tip?: { tipInfo?: string; supportHosList?: SupportingHospital[] | null } | null
}

/** A card that is to be topped up, with its area and its owner. */
export interface HealthCardItem extends HealthCardRecord {
  AREA_CODE: string
}

export class HealthCardService {
  constructor(private readonly http: HttpServiceBus) {}

  queryHealthCardAreaInfo(onReply: OnReply<HealthCardArea[]>, onError: () => void) {
    this.ask(CARDS, { op: 'queryHealthCardAreaInfo' }, onReply, onError)
  }

  queryHealthCardInfo(
    AREA_CODE: string,
    { OFTEN_NAME: PATIENT_NAME, PHONE: PHONE_NUMBER, ID_NO }: CustomPatient,
    onReply: OnReply<HealthCardInfo>,
    onError: () => void,
  ) {
    const params = { op: 'queryHealthCardInfo', AREA_CODE, PATIENT_NAME, PHONE_NUMBER, ID_NO }
    this.ask(CARDS, params, onReply, onError)
  }

  /** Orders a top-up; gives its trade number. */
  healthCardPatientRecharge(card: HealthCardItem, AMOUNT: string, onOrder: (tradeNo: string) => void) {
    this.http.connect<string>({
      url: CARDS,
      params: {
        op: 'healthCardPatientRecharge',
        AREA_CODE: card.AREA_CODE,
        PATIENT_NAME: card.patientName,
        PHONE_NUMBER: card.phoneNumber,
        ID_NO: card.idCardNo,
        AMOUNT,
        CARD_NO: card.cardNo,
        CARD_TYPE: card.cardType,
      },
      refusal: 'TOAST',
      refusalText: networkProblem(),
      onSuccess: ({ data }) => onOrder(data),
    })
  }

  /** The current patient's electronic health card. */
  queryElectronicHealthCard(onReply: OnReply<{ QRCODE?: string }[]>, onError: () => void) {
    this.ask('center/action/CustomPatientAction.jspx', { op: 'queryCardInform' }, onReply, onError)
  }

  private ask<T>(url: string, params: object, onReply: OnReply<T>, onError: () => void) {
    this.http.connect<T | undefined>({
      url,
      params: { ...params },
      showLoading: false,
      onSuccess: ({ success, message, data }) =>
        onReply({ success, message: message || networkProblem(), data }),
      onError,
    })
  }
}

const networkProblem = () => textsOf('healthCard')('networkProblem', '网络异常，请稍后重试')

declare module '@/screen_framework/injector' {
  interface Injectables {
    HealthCardService: HealthCardService
  }
}

VumoModule()
  .group('vumo.helvaran.healthCard.service')
  .type('service')
  .name('HealthCardService')
  .params(['HttpServiceBus'])
  .action((...services) => new HealthCardService(...services))
  .build()
