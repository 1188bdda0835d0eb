import type { Code } from '@/common/records'
import type { StateName } from '@/screen_framework/states'
import type { VipOrderRecord } from '../appointVip/vip_order'
import type { PayOrder } from './pay_order'

interface Kind {
  /** As the server counts them: bookings 0, bills 1, deposits 2, card top-ups 3, medicine 4. */
  business: 0 | 1 | 2 | 3 | 4
  /** What was booked, as it counts bookings; of a surcharge the order says it. */
  flag?: 1 | 2 | 3 | 4
  /** There is no booking yet. */
  isAhead?: true
  /** What else tells servers the kind. */
  marks?: { PRE_PAY_MARK?: '1' | 9; IS_VIP_APPOINT?: 1; VUMO_HOSPITAL?: number }
  /** Whose words about paying stand below the pay types. */
  explainedBy: 'hospital' | 'payTypes'
  /** Where the patient can see later what became of it, in words and as a screen that needs no record. */
  records: string
  state: StateName
  /** Money is put onto something: the same can be paid in again, after a question while the last one is unclear. */
  topsUp?: 'card' | 'stay'
  /** By what the same thing is known under another order number, or it could be paid twice; none where it keeps its number. */
  ids: ((order: Partial<PayOrder>) => (string | undefined)[]) | undefined
  /** It outlasts who leaves, and the time to pay: freely, or after a word about that time. Else it is given up. */
  stays?: 'freely' | 'warned'
  /** The hospital has made the order, and the app can make no other: it never gives it up. */
  isHospitals?: true
}

const booking = {
  business: 0,
  explainedBy: 'hospital',
  records: '就诊记录',
  state: 'appointment_regist_list',
  ids: ({ REG_ID, C_REG_ID }: Partial<PayOrder>) => [REG_ID, C_REG_ID],
} as const
/** For whom, with whom and when: each request for it makes another order. */
const vipVisitOf = (record: VipOrderRecord) => {
  const { USER_VS_ID, DEPT_CODE, DOCTOR_CODE, REG_DATE_START, REG_DATE_END } = record
  return ['vip', USER_VS_ID, DEPT_CODE, DOCTOR_CODE, REG_DATE_START, REG_DATE_END].join('/')
}
const topUp = {
  business: 3,
  explainedBy: 'payTypes',
  records: '充值记录',
  topsUp: 'card',
  ids: undefined,
} as const

/** The platform's own id, at which health cards are topped up. */
export const PLATFORM = 100000

/** All that can be paid for, and what follows from it: a new kind begins here, and nothing else asks what an order is. */
export const ORDER_KINDS = {
  registration: { ...booking, flag: 1 },
  /** An appointment that becomes a registration. */
  conversion: { ...booking, flag: 2 },
  appointment: { ...booking, flag: 3 },
  /** A registration that stood before it was paid. */
  standingRegistration: { ...booking, flag: 4, stays: 'freely' },
  onlineVisit: { ...booking, flag: 1 },
  surcharge: { ...booking, stays: 'freely', isHospitals: true },
  grab: {
    ...booking,
    flag: 3,
    isAhead: true,
    marks: { PRE_PAY_MARK: '1' },
    records: '抢号记录',
    state: 'rush_clinic_record_list_new',
    ids: undefined,
    stays: 'warned',
  },
  vip: {
    ...booking,
    flag: 3,
    isAhead: true,
    marks: { PRE_PAY_MARK: 9, IS_VIP_APPOINT: 1 },
    records: 'VIP预约',
    state: 'vip_appoint_record',
    ids: ({ record }) => (record ? [vipVisitOf(record)] : []),
  },
  bill: {
    business: 1,
    explainedBy: 'payTypes',
    records: '已缴费用',
    state: 'clinicPaid',
    ids: ({ DETAILS = [] }) => DETAILS.map(({ REC_MASTER_ID }) => REC_MASTER_ID && `bill/${REC_MASTER_ID}`),
  },
  deposit: {
    business: 2,
    explainedBy: 'payTypes',
    records: '预交金记录',
    state: 'perpaid_record',
    topsUp: 'stay',
    ids: undefined,
  },
  cardTopUp: { ...topUp, state: 'patient_card_records' },
  olderCardTopUp: { ...topUp, state: 'recharge_records' },
  healthCardTopUp: {
    ...topUp,
    business: 1,
    marks: { VUMO_HOSPITAL: PLATFORM },
    explainedBy: 'hospital',
    state: 'patient_card_records',
  },
  medicine: {
    business: 4,
    explainedBy: 'payTypes',
    records: '药品订单',
    state: 'medicineOrder',
    ids: ({ MASTER_ID }) => [MASTER_ID && `medicine/${MASTER_ID}`],
  },
  consultation: {
    business: 1,
    explainedBy: 'hospital',
    records: '咨询订单',
    state: 'consultation_order',
    ids: undefined,
  },
} as const satisfies Record<string, Kind>

export type OrderKind = keyof typeof ORDER_KINDS
export const kindOf = ({ kind }: { kind: OrderKind }): Kind => ORDER_KINDS[kind]

/** What is known of a booking or an order where something is done to it. A booking's record has no kind of its own. */
export type Matter = Partial<PayOrder> & { HOSPITAL_ID?: Code; USER_VS_ID?: string; PATIENT_NAME?: string }
