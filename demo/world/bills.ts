import dayjs from 'dayjs'
import { tellOwners } from '../core/belonging'
import { Refusal, store } from '../core/operations'
import { accountByPhone, type DemoPatient } from './accounts'
import { type Booking, bookings } from './bookings'
import { type Order, statusOf } from './orders'
import { cardsAt } from './patients'

export interface BillItem {
  REC_DETAIL_ID: string
  ITEM_NAME: string
  ITEM_SPEC: string
  AMOUNT: number
  UNITS: string
  /** Yuan, of one and of all. */
  ITEM_PRICE: number
  ITEM_COSTS: number
  /** Where it is handed out, or done. */
  DRUG_WINDOWS: string
  PERFORMED_BY: string
  IS_CONFIRM: 0 | 1
}

/** How the insurance stands to a bill; what it does with one that is paid says `ends`. */
interface Insurance {
  /** What it leaves to the patient, in yuan. */
  own: number
  STATUS: string
  since: number
  ends: 'settled' | 'failed' | 'never'
}

/** What a doctor has ordered at a visit. */
export interface Bill {
  REC_MASTER_ID: string
  HOSPITAL_ID: string
  USER_VS_ID: string
  PATIENT_ID: string
  CARD_NO: string
  SERIAL_NO: string
  /** "YYYY/MM/DD" */
  VISIT_DATE: string
  DEPT_NAME: string
  DOCTOR_NAME: string
  ITEM_CLASS: string
  PRESC_ATTR: string
  items: BillItem[]
  insurance?: Insurance
  order?: Order
  /** "0" under way, "1" paid, "2" failed, "3" refunded, "4" being refunded, "5" refund failed; absent: to be paid. */
  ACCOUNT_FLAG?: '0' | '1' | '2' | '3' | '4' | '5'
  /** In milliseconds. */
  paidAt?: number
  /** Paid at the hospital's window, not in the app. */
  isFromWindow?: boolean
  isHidden?: boolean
}

const PRICING = 20_000

type Item = [name: string, spec: string, count: number, unit: string, price: number, place: string]
let lastItem = 0
const item = ([name, spec, count, unit, price, place]: Item): BillItem => ({
  REC_DETAIL_ID: String(770000 + ++lastItem),
  ITEM_NAME: name,
  ITEM_SPEC: spec,
  AMOUNT: count,
  UNITS: unit,
  ITEM_PRICE: price,
  ITEM_COSTS: Number((count * price).toFixed(4)),
  DRUG_WINDOWS: place.includes('窗口') ? place : '',
  PERFORMED_BY: place.includes('窗口') ? '' : place,
  IS_CONFIRM: 0,
})

const drugs: Item[] = [
  ['苯磺酸氨氯地平片', '5mg×28片', 2, '盒', 18.6, '西药房3号窗口'],
  ['阿托伐他汀钙片', '20mg×7片', 4, '盒', 9.855, '西药房3号窗口'],
]
const tests: Item[] = [
  ['血常规', '静脉血', 1, '次', 20, '检验科'],
  ['肝功能八项', '静脉血', 1, '次', 48, '检验科'],
  ['胸部正侧位片', '', 1, '次', 86, '放射科'],
]
const herbs: Item[] = [
  ['黄芪', '饮片', 105, '克', 0.12, '中药房1号窗口'],
  ['当归', '饮片', 70, '克', 0.19, '中药房1号窗口'],
  ['代煎费', '', 7, '剂', 3, ''],
]
const dressing: Item[] = [['伤口换药', '', 1, '次', 15.5, '门诊治疗室']]
const kinds = {
  drugs: ['西药', '普通处方', drugs],
  tests: ['检查检验', '检查单', tests],
  herbs: ['中药', '中药处方', herbs],
  dressing: ['治疗', '治疗单', dressing],
} satisfies Record<string, [string, string, Item[]]>

/** An order that was paid before, for whoever refers to it. */
export const PAID_ORDER = 'T240'

let last = 0
function bill(
  HOSPITAL_ID: string,
  person: DemoPatient,
  kind: keyof typeof kinds,
  daysAgo: number,
  more: Partial<Bill> = {},
): Bill {
  const [ITEM_CLASS, PRESC_ATTR, items] = kinds[kind]
  const [card] = cardsAt(person, HOSPITAL_ID)
  const id = ++last
  return {
    REC_MASTER_ID: `${HOSPITAL_ID}F${String(id).padStart(4, '0')}`,
    HOSPITAL_ID,
    USER_VS_ID: person.USER_VS_ID,
    PATIENT_ID: card?.PATIENT_ID ?? '',
    CARD_NO: card?.CARD_NO ?? '',
    SERIAL_NO: `S${600000 + id}`,
    VISIT_DATE: dayjs().subtract(daysAgo, 'day').format('YYYY/MM/DD'),
    DEPT_NAME: '心血管内科',
    DOCTOR_NAME: '何静和',
    ITEM_CLASS,
    PRESC_ATTR,
    items: items.map(item),
    ...more,
  }
}

const priced = (own: number, STATUS = '1001', ends: Insurance['ends'] = 'settled'): Partial<Bill> => ({
  insurance: { own, STATUS, since: Date.now(), ends },
})
const paid = (daysAgo: number, more: Partial<Bill> = {}): Partial<Bill> => ({
  ACCOUNT_FLAG: '1',
  paidAt: dayjs().subtract(daysAgo, 'day').hour(10).minute(26).second(33).valueOf(),
  ...more,
})

function first(): Bill[] {
  last = lastItem = 0
  const { record, patients } = accountByPhone('13800138000')!
  const [self, mother] = patients
  const order: Order = {
    ...{ TRADE_NO: PAID_ORDER, HOSPITAL_ID: '2101', USER_ID: record.USER_ID, status: 'paid' },
    USER_VS_ID: self.USER_VS_ID,
    ...{ amount: 76.62, title: '西药', detail: '心血管内科' },
  }
  return [
    bill('2101', self, 'drugs', 0),
    bill('2101', self, 'tests', 0),
    bill('2101', self, 'dressing', 1),
    bill('2101', mother, 'herbs', 0),
    bill('2201', self, 'drugs', 0),
    bill('2201', self, 'tests', 0),
    bill('2201', self, 'herbs', 1),
    bill('2202', self, 'tests', 0),
    bill('2202', self, 'dressing', 0),
    // The insurance settles the first, is still at the second, refuses the third and never ends with the fourth.
    bill('2301', self, 'drugs', 0, priced(22.4)),
    bill('2301', self, 'tests', 0, priced(60, '1000')),
    bill('2301', self, 'herbs', 0, priced(0, '1001', 'failed')),
    bill('2301', self, 'dressing', 0, priced(5.5, '1001', 'never')),
    bill('2401', self, 'drugs', 0, priced(22.4)),
    bill('2401', self, 'tests', 0, priced(0)),
    bill('2601', self, 'tests', 0),
    bill('2101', self, 'drugs', 40, paid(40, { order })),
    bill('2101', self, 'tests', 40, paid(40, { isFromWindow: true })),
    bill('2101', self, 'herbs', 70, paid(70, { ACCOUNT_FLAG: '3' })),
    bill('2101', self, 'dressing', 75, paid(75, { ACCOUNT_FLAG: '5' })),
    bill('2101', mother, 'tests', 9, paid(9)),
    bill('2201', self, 'tests', 20, paid(20)),
    bill('2501', self, 'tests', 30, paid(30)),
    bill('2501', self, 'drugs', 64, paid(64)),
    bill('2203', self, 'drugs', 15, paid(15, { isFromWindow: true })),
    bill('2401', self, 'herbs', 1),
    bill('2401', self, 'dressing', 1, priced(5.5)),
  ]
}
export const bills = store(first)
tellOwners('bill', (id) =>
  bills.value.filter(({ REC_MASTER_ID, SERIAL_NO }) => [REC_MASTER_ID, SERIAL_NO].includes(id)),
)

/** What the doctor orders once a patient has checked in. */
const billed = store(() => new Set<Booking>())
function bringVisits(person: DemoPatient) {
  for (const booking of bookings.value) {
    if (!booking.isSigned || booking.USER_VS_ID !== person.USER_VS_ID || billed.value.has(booking)) continue
    billed.value.add(booking)
    const { DEPT_NAME, DOCTOR_NAME } = booking
    bills.value.push(bill(booking.HOSPITAL_ID, person, 'tests', 0, { DEPT_NAME, DOCTOR_NAME }))
  }
}

export const totalOf = ({ items }: Pick<Bill, 'items'>) =>
  Number(items.reduce((sum, { ITEM_COSTS }) => sum + ITEM_COSTS, 0).toFixed(4))

/** What has become of it by now. */
function follow(one: Bill) {
  const { insurance } = one
  if (!insurance || Date.now() < insurance.since + PRICING) return one
  if (insurance.STATUS === '1000') insurance.STATUS = '1001'
  if (insurance.STATUS === '3002' && insurance.ends !== 'never') {
    insurance.STATUS = insurance.ends === 'settled' ? '3001' : '3000'
    if (insurance.ends === 'settled') pay(one)
  }
  return one
}

export function billsOf(person: DemoPatient, hospitalId?: string) {
  bringVisits(person)
  return bills.value
    .filter((one) => one.USER_VS_ID === person.USER_VS_ID && !one.isHidden)
    .filter((one) => !hospitalId || one.HOSPITAL_ID === hospitalId)
    .map(follow)
}

export function billOf(people: DemoPatient[], id?: string) {
  const found = bills.value.find(
    (one) => one.REC_MASTER_ID === id && people.some(({ USER_VS_ID }) => USER_VS_ID === one.USER_VS_ID),
  )
  if (!found) throw new Refusal('没有找到该账单')
  return follow(found)
}

function pay(one: Bill) {
  one.ACCOUNT_FLAG = '1'
  one.paidAt = Date.now()
}

/** The order of some bills is paid: the insurance, where it is asked, settles its part afterwards. */
export function settle(chosen: Bill[], isByInsurance: boolean) {
  for (const one of chosen)
    if (isByInsurance && one.insurance)
      Object.assign(one.insurance, { STATUS: '3002', since: Date.now() - PRICING / 2 })
    else pay(one)
}

/** Among the paid bills is also what the insurance has not settled yet. */
export const accountFlagOf = ({ ACCOUNT_FLAG, insurance }: Bill) =>
  ACCOUNT_FLAG ?? (insurance?.STATUS === '3002' ? '0' : undefined)

/** After a settlement that failed the patient may pay again. */
export function takeBack(tradeNo?: string) {
  const chosen = bills.value.filter(({ order }) => order?.TRADE_NO === tradeNo)
  if (!chosen.length) throw new Refusal('没有找到该结算单')
  for (const one of chosen) {
    one.order = undefined
    // Refused once, the insurance agrees the next time.
    if (one.insurance) Object.assign(one.insurance, { STATUS: '1001', ends: 'settled' })
  }
}

/** One order at a time has a bill; a paid one keeps it. */
export function checkPayable(chosen: Bill[]) {
  if (!chosen.length) throw new Refusal('请选择需要支付的账单')
  if (chosen.some(({ ACCOUNT_FLAG }) => ACCOUNT_FLAG)) throw new Refusal('账单已支付，请刷新后查看')
  if (chosen.some(({ order }) => order && statusOf(order) === 'paid'))
    throw new Refusal('账单正在结算，请稍后查询')
}
