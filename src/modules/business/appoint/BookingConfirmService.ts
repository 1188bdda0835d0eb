import { type ConnectOptions, HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import {
  type AppointCardList,
  type CardQuery,
  queryCards,
} from '@/modules/business/appointment/booking_cards'
import { Live } from '@/screen_framework/scope'

/** What the page of a booking shows besides. */
export interface PreferentialInfo {
  /** "1": `HAS_SPECIAL_AMOUNT` is the total for this patient. */
  AMOUNT_TYPE?: Code
  HAS_SPECIAL_AMOUNT?: Code
  REFERRAL_TERM?: string
  /** How `ACTIVITY_MSG` looks: 1 green, 0 orange, 2 red. */
  FLAG?: Code
  ACTIVITY_MSG?: string
  /** To be read before anything else. */
  MSG?: string
  /** The hospital's own name for the registration fee. */
  REG_FEE_REPLACE?: string
  /** 0: the server knows no address of the patient. */
  EXIST_PATIENT_ADDRESS?: Code
}
interface PageQuery {
  HOSPITAL_ID: string
  USER_ID?: string
  USER_VS_ID?: string
  IS_ONLINE?: Code
  /** `BUSSINESS_TYPE` of the schedule. */
  TYPE?: Code
  AMOUNT?: Code
  DOCTOR_CLINIC_TYPE?: string
  CLINIC_TYPE?: string
}

/** All that the hospital keeps of a booking. */
export interface BookingDetails {
  DEPT_CODE?: string
  DEPT_NAME?: string
  DOCTOR_CODE?: string
  DOCTOR_NAME?: string
  MARK_DESC?: string
  CLINIC_TYPE?: string
  /** "YYYY/MM/DD" */
  REG_DATE?: string
  /** The time to come. */
  CLINIC_DURATION?: string
  /** The day of the booking; for appointments. */
  APPT_MADE_DATE?: string
  AMOUNT_TEXT?: string
  AMOUNT?: Code
  AMOUNT_TYPE?: Code
  PATIENT_ID?: string
  PATIENT_NAME?: string
  ID_NO?: string
  ID_NO_STAR?: string
  BIRTH_CERTIFICATE_NO?: string
  PHONE_NUMBER?: string
  PHONE_NUMBER_STAR?: string
  LOC_INFO?: string
  /** Empty: there is none yet. */
  CARD_NO: string
  HID?: Code
  PHARMACY_FEE?: Code
  DIAG_FEE?: Code
  /** For a card that is made, or to prove the one that is used; encrypted. */
  CARD_PWD?: string
  ADDRESS?: string
  HB_TYPE?: string
  HB_NO?: string
  HIS_SCHEDULE_ID?: string
  PRESENT_ADDRESS?: string
  LIVE_ADDRESS_TEXT?: string
  LIVE_PROVINCE_CODE?: string
  LIVE_PROVINCE_NAME?: string
  LIVE_CITY_CODE?: string
  LIVE_CITY_NAME?: string
  LIVE_PLACE_CODE?: string
  LIVE_PLACE_NAME?: string
  BIRTH_ADDRESS?: string
  BIRTH_PROVINCE_CODE?: string
  BIRTH_PROVINCE_NAME?: string
  BIRTH_CITY_CODE?: string
  BIRTH_CITY_NAME?: string
  BIRTH_PLACE_CODE?: string
  BIRTH_PLACE_NAME?: string
}

export interface BookingSubmission {
  hospitalID: string
  postdata: BookingDetails
  /** The number, "/" and the time to come. */
  HID: string
  AMOUNT: Code
  MARK_DESC?: string
  USER_ID?: string
  USER_VS_ID?: string
  PATIENT_ID?: string
  ADDRESS_ID?: string
  DEPT_CODE?: string
  IS_ONLINE?: Code
  /** 2: a patient whom another hospital sends, else 0. */
  IS_REFERRAL: 0 | 2
  REFERRAL_REG_ID?: string
  REFERRAL_DIRECTION?: string
  HOSPITAL_AREA?: string
  AMOUNT_TYPE?: Code
  /** 1: the hospital makes a card with the booking. */
  IS_CREATE_CARD: 0 | 1
  /** JSON text. */
  EXPENSE_DETAIL?: string
  /** Of the online clinic: "0" a visit by video, "1" medicine. */
  ONLINE_BUSINESS_TYPE?: Code
}

/** What came of a booking; with something to pay, its order. */
export interface BookingReply {
  REG_ID: string
  OUT_TRADE_NO?: string
  /** What is left to pay after discounts. */
  USER_PAY_AMOUNT?: Code
  /** 1: `USER_PAY_AMOUNT` is the order's amount, discounts are no longer listed. */
  isSupportMerge?: Code
  /** JSON text of the discounts. */
  PREFERENTIAL_FEE?: string
  IS_OPEN_BALANCE?: string
  isShow?: Code
  /** "REGIST_NOPAY": nothing is paid here. */
  businessType?: string
  /** In a refusal: how far the patient's name is verified. */
  flag?: Code
}

/** Every reply, a refusal with its `resultCode` included; `onError` when nobody can say whether it was booked. */
export type OnBooked = Pick<ConnectOptions<BookingReply>, 'onSuccess' | 'onError' | 'onStopped' | 'onSettled'>

/** Why nothing was sent: counted by the hospitals. */
type Obstacle =
  | 'ChoosePatientIdCard'
  | 'InputOrChoosePatientIdCard'
  | 'VideoInitFail'
  | 'NetDeptSupportWeb'
  | 'NetDeptAppointFail'

/** What the pages that confirm a booking ask the servers. */
export abstract class BookingConfirmService extends Live {
  protected abstract readonly isAppoint: CardQuery['isAppoint']
  /** Where its bookings go, and how its operations begin. */
  protected abstract readonly endpoint: { url: string; prefix: string }

  constructor(protected readonly http: HttpServiceBus) {
    super()
  }

  queryClientinfo(
    query: Omit<CardQuery, 'isAppoint'>,
    onCards: (cards: AppointCardList) => void,
    onError?: () => void,
  ) {
    queryCards(this.http, { ...query, isAppoint: this.isAppoint }, onCards, onError)
  }

  /** A refusal is shown here. */
  getPreferentialType(query: PageQuery, onData: (page: PreferentialInfo) => void, onError?: () => void) {
    this.http.connect<PreferentialInfo | null>({
      url: 'appoint/action/AppointActionC.jspx',
      params: { op: 'confirmAppointRegistPageActionC', ...query },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onData(data ?? {}),
      onError,
    })
  }

  /** Nobody waits for it. */
  recordObstacle(obstacle: Obstacle) {
    const { url, prefix } = this.endpoint
    this.http.connect({ url, params: { op: prefix + obstacle }, showLoading: false })
  }

  protected book(op: string, { IS_REFERRAL, ...submission }: BookingSubmission, on: OnBooked) {
    this.http.connect<BookingReply>({
      url: this.endpoint.url,
      type: 'POST',
      params: { op, ...submission, isReferral: IS_REFERRAL },
      ...on,
    })
  }
}
