/*
 * Holds the demo's hospital stays and the deposits paid towards them in one shared store, and
 * answers questions about both. A stay without an end date counts as current, one with an end date
 * as past. Deposits are tied to a stay by INP_NO together with HOSPITAL_ID, not by reference. The
 * selectors read the store on each call, so a change to its records shows in the next answer.
 */
import dayjs from 'dayjs'
import { tellOwners } from '../core/belonging'
import { Refusal, store } from '../core/operations'
import { page } from '../core/pages'
import { accountByPhone, type DemoPatient } from './accounts'
import type { Order } from './orders'

interface StayItem {
  ITEM_NAME: string
  ITEM_CLASS?: string
  AMOUNT: number
  UNITS: string
  /** Yuan, of all. */
  SHOULD_PAY_FEE: number
}

/** A patient in hospital, now or in the past. */
export interface Stay {
  INP_NO: string
  VISIT_ID: string
  HOSPITAL_ID: string
  USER_VS_ID: string
  PATIENT_NAME: string
  DEPT_NAME: string
  BED_NO: string
  /** "YYYY/MM/DD" */
  from: string
  to?: string
  /** What each day costs. */
  items: StayItem[]
  /**
   * Takes the stay out of presentStay and pastStays; stayOf and the lookup given to tellOwners
   * still find it.
   */
  isHidden?: boolean
}

/** Money that a stay is paid from. */
export interface Deposit {
  PRED_ID: string
  INP_NO: string
  HOSPITAL_ID: string
  USER_VS_ID: string
  amount: number
  paidAt: number
  order?: Order
  /** 1 booked, 2 refused, 3 refunded, 4 being refunded. */
  status: 0 | 1 | 2 | 3 | 4
  code?: string
  isHidden?: boolean
}

/**
 * The seeded stays all point to this one array, so they share one daily cost. A fee covers the
 * whole AMOUNT: 31.84 is for both units.
 */
const daily: StayItem[] = [
  { ITEM_NAME: '床位费（三人间）', ITEM_CLASS: '床位费', AMOUNT: 1, UNITS: '日', SHOULD_PAY_FEE: 60 },
  { ITEM_NAME: '二级护理', ITEM_CLASS: '护理费', AMOUNT: 1, UNITS: '日', SHOULD_PAY_FEE: 26 },
  { ITEM_NAME: '注射用头孢呋辛钠', ITEM_CLASS: '西药费', AMOUNT: 2, UNITS: '支', SHOULD_PAY_FEE: 31.84 },
  { ITEM_NAME: '氯化钠注射液', ITEM_CLASS: '西药费', AMOUNT: 2, UNITS: '瓶', SHOULD_PAY_FEE: 5.3 },
  { ITEM_NAME: '静脉输液', ITEM_CLASS: '治疗费', AMOUNT: 1, UNITS: '次', SHOULD_PAY_FEE: 12 },
  { ITEM_NAME: '一次性输液器', AMOUNT: 1, UNITS: '个', SHOULD_PAY_FEE: 2.6 },
]
const day = (ago: number) => dayjs().subtract(ago, 'day').format('YYYY/MM/DD')

function first() {
  const [self, mother] = accountByPhone('13800138000')!.patients
  const stay = (INP_NO: string, HOSPITAL_ID: string, person: DemoPatient, more: Partial<Stay>): Stay => ({
    ...{ INP_NO, HOSPITAL_ID, VISIT_ID: '1', USER_VS_ID: person.USER_VS_ID },
    PATIENT_NAME: person.OFTEN_NAME!,
    DEPT_NAME: '呼吸与危重症医学科',
    BED_NO: '12床',
    from: day(3),
    items: daily,
    ...more,
  })
  // The spread of more comes last, so it can replace the status 1 set before it.
  const deposit = (id: number, one: Stay, ago: number, amount: number, more: Partial<Deposit> = {}) => ({
    ...{ PRED_ID: `Y${id}`, INP_NO: one.INP_NO, HOSPITAL_ID: one.HOSPITAL_ID, USER_VS_ID: one.USER_VS_ID },
    ...{ amount, paidAt: dayjs().subtract(ago, 'day').hour(9).valueOf(), status: 1 as const, ...more },
  })
  // The deposits below pick their stay by index, so a new stay belongs at the end.
  const stays = [
    stay('ZY260318', '2101', mother, {}),
    stay('ZY250411', '2101', self, { from: day(420), to: day(415), DEPT_NAME: '骨科' }),
    stay('ZY240902', '2201', self, { from: day(800), to: day(797) }),
    // Found by its number alone.
    stay('330099', '2201', self, { from: day(1) }),
  ]
  const deposits: Deposit[] = [
    deposit(1, stays[0], 3, 2000, { code: '668120' }),
    deposit(2, stays[0], 1, 500),
    deposit(3, stays[1], 420, 3000),
    deposit(4, stays[1], 414, 812.5, { status: 3 }),
  ]
  return { stays, deposits }
}
export const inpatients = store(first)
tellOwners('stay', (number) => inpatients.value.stays.filter(({ INP_NO }) => INP_NO === number))

/**
 * Without an end, dayjs(undefined) means now, so a current stay runs up to today. One that began
 * three days ago has a difference of 3, plus 1 for the first day: four days, today first.
 */
export const daysOf = ({ from, to }: Stay) =>
  Array.from({ length: dayjs(to).startOf('day').diff(dayjs(from), 'day') + 1 }, (_, index) =>
    dayjs(from).add(index, 'day').format('YYYY/MM/DD'),
  ).reverse()
/**
 * Rounding removes the remnants of floating-point addition; the daily list gives 137.74.
 */
export const dayCost = ({ items }: Stay) =>
  Number(items.reduce((sum, item) => sum + item.SHOULD_PAY_FEE, 0).toFixed(2))
/**
 * Statuses 0 and 1 count. Of the two deposits for ZY250411, the 3000 is returned and the refunded
 * 812.5 is not.
 */
export const depositsOf = ({ INP_NO, HOSPITAL_ID }: Pick<Stay, 'INP_NO' | 'HOSPITAL_ID'>) =>
  inpatients.value.deposits.filter(
    (one) => one.INP_NO === INP_NO && one.HOSPITAL_ID === HOSPITAL_ID && one.status < 2,
  )

const isOf = (person: DemoPatient) => (stay: Stay) => stay.USER_VS_ID === person.USER_VS_ID && !stay.isHidden
/**
 * Without a number, just stays whose number starts with ZY are found, so 330099 has to be asked
 * for by name. A missing hospitalId matches nothing.
 */
export const presentStay = (person: DemoPatient, hospitalId?: string, number?: string) =>
  inpatients.value.stays
    .filter(isOf(person))
    .find(
      (stay) =>
        !stay.to &&
        stay.HOSPITAL_ID === hospitalId &&
        (number ? stay.INP_NO === number : stay.INP_NO.startsWith('ZY')),
    )
export const pastStays = (person: DemoPatient, hospitalId?: string) =>
  inpatients.value.stays.filter(isOf(person)).filter((stay) => stay.to && stay.HOSPITAL_ID === hospitalId)

/**
 * Looks at neither patient nor isHidden. Without a hospital the first stay with that number wins,
 * and a miss throws, so callers get a stay or a Refusal.
 */
export function stayOf(number?: string, hospitalId?: string) {
  const found = inpatients.value.stays.find(
    (stay) => stay.INP_NO === number && (!hospitalId || stay.HOSPITAL_ID === hospitalId),
  )
  if (!found) throw new Refusal('没有找到该住院记录')
  return found
}

page(
  '/demo/stays',
  () => `<ul><li>李桂兰正在北京澄湖医院住院，预交金每天都在减少。</li>
    <li>陈思远在杭州云麓医院（湖滨院区）住院，那里要先输入住院号：330099。</li>
    <li>陈思远在这两家医院各有一次过去的住院，还有一笔已退的预交金。</li></ul>`,
  '住院费用和预交金：谁在哪里住院',
)
