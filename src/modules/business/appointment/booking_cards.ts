import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import type { CardInfo, Code } from '@/common/records'

/** What a patient can book with at a hospital. */
export interface AppointCardList {
  rows?: CardInfo[]
  /** "1": a card is chosen for the patient. */
  SELECT_FLAG?: Code
  /** 0: a number cannot be typed. */
  CARDNO_TO_APPOINT?: Code
  /** "true" or "input": the hospital makes a card for who has none; "input": with a password. */
  REMOTE_BUILD_CARD?: string
  /** 1: the patient can add a card that they hold. */
  SUPPORT_PHYSICALCARD?: Code
  /** Where medicine is sent to. */
  ADDRESS_ID?: string
  ADDRESS_NAME?: string
  ADDRESS_PHONE_NUMBER?: string
  BIRTH_CERTIFICATE_NO?: string
}

export interface CardQuery {
  hospitalID: string
  USER_ID?: string
  USER_VS_ID?: string
  DEPT_CODE?: string
  IS_ONLINE?: Code
  /** 0 for an appointment, 1 for a registration. */
  isAppoint: 0 | 1
  /** 1: a visit that doctors arranged among themselves. */
  isConsltation?: 0 | 1
}

/** Called with no cards when the server refuses, which is shown; `onError` when it could not be reached. */
export function queryCards(
  http: HttpServiceBus,
  query: CardQuery,
  onCards: (cards: AppointCardList) => void,
  onError?: () => void,
) {
  http.connect<AppointCardList | null>({
    url: 'center/action/CustomPatientAction.jspx',
    params: { op: 'queryCardInAppoint', ...query },
    refusal: 'TOAST',
    onSuccess: ({ data }) => onCards({ ...data, rows: data?.rows ?? [] }),
    onRefused: () => onCards({}),
    onError,
  })
}

/** The card that a booking starts with, if the hospital wants one to be chosen. */
export function preselectedCard({ SELECT_FLAG, rows = [] }: AppointCardList): CardInfo | undefined {
  if (!isCode(SELECT_FLAG, 1)) return undefined
  return rows.find(({ IS_DEFAULT }) => isCode(IS_DEFAULT, 1)) ?? rows[0]
}

export const mayTypeNumber = ({ CARDNO_TO_APPOINT }: AppointCardList) => !isCode(CARDNO_TO_APPOINT, 0)

/** Who has no card may get one with the booking. */
export const mayMakeCard = ({ rows = [], REMOTE_BUILD_CARD }: AppointCardList) =>
  !rows.length && isCode(REMOTE_BUILD_CARD, 'true', 'input')

/** What a hospital wants to know for a card that it makes. */
export interface NewCard {
  /** Encrypted for the server. */
  password: string
  address: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    create_card_info: {
      needPassword: boolean
      needAddress: boolean
      onReady: (card: NewCard) => void
    }
  }
}
