import type { Code } from '@/common/records'
import type { StateName } from '@/screen_framework/states'
import type { PayOrder } from './pay_order'

interface Kind {
  /** As the server counts them: bookings 0, bills 1, deposits 2, card top-ups 3, medicine 4. */
  business: 0 | 1 | 2 | 3 | 4
  /** Whose words about paying stand below the pay types. */
  explainedBy: 'hospital' | 'payTypes'
  /** Where the patient can see later what became of it, in words and as a screen that needs no record. */
  records: string
  state: StateName
  /** Money is put onto something: the same can be paid in again, after a question while the last one is unclear. */
  topsUp?: 'card' | 'stay'
  /** By what the same thing is known under another order number. */
  ids?: (order: Partial<PayOrder>) => (string | undefined)[]
  /** The hospital has made the order, and the app can make no other: whoever leaves it can come back to it. */
  isHospitals?: true
}

const bookingIds = ({ REG_ID, C_REG_ID }: Partial<PayOrder>) => [REG_ID, C_REG_ID]
const booking = {
  business: 0,
  explainedBy: 'hospital',
  records: '就诊记录',
  state: 'appointment_regist_list',
  ids: bookingIds,
} as const

/** All that can be paid for, and what follows from it: a new kind begins here, and nothing else asks what an order is. */
export const ORDER_KINDS = {
  booking,
  onlineVisit: booking,
  surcharge: { ...booking, isHospitals: true },
  grab: { ...booking, records: '抢号记录', state: 'rush_clinic_record_list_new', ids: undefined },
  vip: { ...booking, records: 'VIP预约', state: 'vip_appoint_record', ids: undefined },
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
  },
  cardTopUp: {
    business: 3,
    explainedBy: 'payTypes',
    records: '充值记录',
    state: 'patient_card_records',
    topsUp: 'card',
  },
  olderCardTopUp: {
    business: 3,
    explainedBy: 'payTypes',
    records: '充值记录',
    state: 'recharge_records',
    topsUp: 'card',
  },
  healthCardTopUp: {
    business: 1,
    explainedBy: 'hospital',
    records: '充值记录',
    state: 'patient_card_records',
    topsUp: 'card',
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
  },
} as const satisfies Record<string, Kind>

export type OrderKind = keyof typeof ORDER_KINDS
export const kindOf = ({ kind }: { kind: OrderKind }): Kind => ORDER_KINDS[kind]

/** What is known of a booking or an order where something is done to it. A booking's record has no kind of its own. */
export type Matter = Partial<PayOrder> & { HOSPITAL_ID?: Code }
