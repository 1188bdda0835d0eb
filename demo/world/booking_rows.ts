/*
 * Turns doctors and their sessions into the rows that the app reads. A doctor's row contains one
 * schedule row for each session, and the numbers of a session are listed separately, grouped by
 * time. Both take their amounts from `feesOf`, so the sum in a schedule and the fee of a number
 * agree. Amounts leave as text with two decimals.
 */
import { type BookableDoctor, SHOWCASE } from './booking_doctors'
import { rulesOf } from './booking_rules'
import { followersOf } from './followed_doctors'
import { hospitalOf } from './hospitals'
import { type Place, type Session, sessionsOf } from './sessions'
import { serverTime } from './time'

const terms = (business: string) =>
  `1. 请按${business}时间提前30分钟到诊区报到，过号后需重新排队。<br>2. 请携带就诊者本人的身份证件和就诊卡。<br>3. 不能就诊时，请提前取消，把号源留给其他患者。<br>4. 同一就诊者一个月内${business}后三次未就诊，将暂停线上${business}。`
const VIP_TERMS =
  '本服务由第三方提供。预约专员将在24小时内与您电话确认就诊日期；所选日期内无法安排的，服务费全额退回。'

/** Yuan, by title: for the number, the diagnosis and the pharmacist. */
const prices: Record<string, [number, number, number]> = {
  主任医师: [10, 35, 5],
  副主任医师: [8, 22, 0],
  主治医师: [5, 10, 0],
}
const yuan = (amount: number) => amount.toFixed(2)

export function feesOf({ DOCTOR_TITLE, case: shown }: BookableDoctor) {
  // A case with fee 0 clears all three parts; otherwise the title decides, and it must be a key of
  // `prices`. For 主任医师 that is 10 + 35 + 5 = 50.
  const [number, diagnosis, pharmacy] = shown?.fee === 0 ? [0, 0, 0] : prices[DOCTOR_TITLE]
  // The keys double as the labels shown. Parts of 0 are dropped below, so 主治医师 gets two lines and
  // a free number none.
  const lines = { 挂号费: number, 诊疗费: diagnosis, 药事费: pharmacy }
  return {
    sum: number + diagnosis + pharmacy,
    REG_FEE: yuan(number),
    DIAG_FEE: yuan(diagnosis),
    PHARMACY_FEE: yuan(pharmacy),
    lines: Object.entries(lines)
      .filter(([, fee]) => fee)
      .map(([feedesc, fee]) => ({ feedesc, fee: yuan(fee) })),
  }
}

const kindOf = ({ DOCTOR_TITLE }: BookableDoctor) => (DOCTOR_TITLE === '主治医师' ? '普通门诊' : '专家门诊')
/**
 * Must match the words that `kindOf` returns.
 */
export const CLINIC_TYPES = ['专家门诊', '普通门诊']

export function scheduleRow(doctor: BookableDoctor, session: Session) {
  const { HIS_SCHEDULE_ID, CLINIC_DATE, CLINIC_DURATION, ISTIME, TIPS_MSG, free, isToday } = session
  const { sum, REG_FEE, DIAG_FEE, PHARMACY_FEE } = feesOf(doctor)
  // A session counts either as a booking ahead or as a registration for today, and the other count
  // is 0. With 7 free numbers tomorrow, `APPOINT_COUNT` is 7, `REG_COUNT` 0 and
  // `SPECIAL_APPT_COUNT` 2.
  const count = (isOfDay: boolean) => (isOfDay ? free.length : 0)
  return {
    ...{ HIS_SCHEDULE_ID, CLINIC_DATE, CLINIC_DURATION, ISTIME, TIPS_MSG },
    BUSSINESS_TYPE: isToday ? '1' : '0',
    CLINIC_TYPE: kindOf(doctor),
    CLINIC_LABEL: `${doctor.DEPT_NAME}${kindOf(doctor)}`,
    HOSPITAL_AREA: '门诊楼',
    CLINIC_POSITION: `门诊楼${(Number(doctor.DEPT_CODE.slice(-2)) % 5) + 1}层`,
    APPOINT_COUNT: count(!isToday),
    REG_COUNT: count(isToday),
    // One in three is kept for patients whom another hospital sends.
    SPECIAL_APPT_COUNT: Math.floor(count(!isToday) / 3),
    SPECIAL_REG_COUNT: Math.floor(count(isToday) / 3),
    SUM_FEE: yuan(sum),
    REG_FEE,
    DIAG_FEE,
    PHARMACY_FEE,
    FEE_DETAIL: '',
    IS_SHOW_FEE_DETAIL: '1',
  }
}

/** The numbers that are left, by the time to come. */
export function numberRows(hospitalId: string, doctor: BookableDoctor, { free }: Session) {
  const { sum, DIAG_FEE, PHARMACY_FEE } = feesOf(doctor)
  // One line carries the whole sum, unlike the separate lines of `feesOf`. Some hospitals get it
  // as text after "fees=", others as an array.
  const lines = [{ feedesc: '挂号费', fee: yuan(sum) }]
  const EXPENSE_DETAIL = rulesOf(hospitalId).hasFeeText ? `fees=${JSON.stringify(lines)}` : lines
  const byTime = new Map<string, Place[]>()
  // A Map keeps the order of insertion, so the times come out in the order of `free`. Three places
  // at one time become one row with their ids joined by commas, `REMAIN_COUNT` 3 and the number of
  // the first.
  for (const place of free) byTime.set(place.time, [...(byTime.get(place.time) ?? []), place])
  return [...byTime].map(([HB_TIME, places]) => ({
    HID: places.map(({ HID }) => HID).join(','),
    HB_TIME,
    HB_NO: `${places[0].no}号`,
    HB_TYPE: kindOf(doctor),
    REGISTERED_FEE: yuan(sum),
    REMAIN_COUNT: places.length,
    EXPENSE_DETAIL,
    DIAG_FEE,
    PHARMACY_FEE,
  }))
}

export function doctorRow(hospitalId: string, doctor: BookableDoctor) {
  const { DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, DOCTOR_SEX, DOCTOR_TITLE, DOCTOR_DESC } = doctor
  const isExpert = DOCTOR_TITLE === '主任医师'
  // What follows the sixth character of the code, or 1 if nothing does. Score and care count
  // derive from it, so they don't jump between requests: serial 3 gives 4.9 - 0.9 = 4.0, and 40 +
  // 111 = 151 before followers are added.
  const serial = Number(DOCTOR_CODE.slice(6) || 1)
  const vip = {
    VIP_FEE: DEPT_NAME === '内分泌科' ? '0.00' : '300.00',
    VIP_APPOINT_TERM: VIP_TERMS,
    LOC_INFO: '门诊楼6层国际医疗部',
  }
  // Spreading `false` adds nothing, so other doctors lack the notification and VIP fields
  // altogether instead of having them empty.
  return {
    ...{ DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, DOCTOR_SEX, DOCTOR_TITLE, DOCTOR_DESC },
    HOSPITAL_ID: hospitalId,
    HOSPITAL_NAME: hospitalOf(hospitalId)?.row.HOSPITAL_NAME,
    DOCTOR_PIC_PATH: '',
    DOCTOR_CLINIC_TYPE: kindOf(doctor),
    DOCTOR_SCORE: (4.9 - (serial % 8) * 0.3).toFixed(1),
    CARE_COUNT: 40 + ((serial * 37) % 160) + followersOf(hospitalId, DOCTOR_CODE),
    DOCTOR_TIP: isExpert && DEPT_NAME === '产科' ? '本门诊只接诊已在本院建档的孕妇。' : '',
    SERVER_TIME: serverTime(),
    ...(isExpert && {
      APPOINT_NOTIFICATION: terms('预约'),
      REGISTER_NOTIFICATION: terms('挂号'),
      NETWORK_REGIST_NOTIFICATION:
        '网络门诊只接诊复诊患者。医生会在约定时间呼叫您，请保持网络畅通；未接诊不收取费用。',
    }),
    ...(isExpert && hospitalId === SHOWCASE && vip),
    DOCTOR_SCHEDULE_LIST: sessionsOf(DOCTOR_CODE, doctor.plans).map((session) =>
      scheduleRow(doctor, session),
    ),
  }
}
