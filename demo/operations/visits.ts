/*
 * Builds the timeline of a patient's care out of bookings, online visits, bills, stays, reports,
 * deposits and exams, and answers some smaller requests about payments and doctors. `history`
 * collects the records afresh for each request and removes those the user deleted. Deleting never
 * touches the sources: it only remembers a key made by `keyOf`. One hospital adds its own record
 * after `synchTerminalDataToCloud` has received a matching card number, which `fetched` remembers
 * for each patient.
 */
import dayjs from 'dayjs'
import { type Call, operation, Refusal, reply, store } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { accountFlagOf, billsOf, totalOf } from '../world/bills'
import { doctorOf } from '../world/booking_doctors'
import { type Booking, bookings } from '../world/bookings'
import { doctorsOf } from '../world/departments'
import { followedBy } from '../world/followed_doctors'
import { hospitalOf } from '../world/hospitals'
import { onlineVisitOf, onlineVisits, statusText } from '../world/online_visits'
import { patientOf } from '../world/patients'
import { doctorAccount } from '../world/people'
import { reportsOf } from '../world/reports'
import { daysOf, inpatients, stayOf } from '../world/stays'
import { listedRecord } from './booking_records'
import { examsOf } from './physical_exams'

const VISITS = 'multibusiness/action/VisitTreeAcionC.jspx'

/** It gives its own records only by the number of a card. */
const WANTS_CARD = '2201'
/** Whose records were fetched from there. */
const fetched = store(() => new Set<string>())
/**
 * Holds keys from `keyOf`, each starting with the patient's id, so deleting a record for one
 * patient doesn't hide it for another.
 */
const deleted = store(() => new Set<string>())

const nameOf = (id: string) => hospitalOf(id)!.row.HOSPITAL_NAME
const personOf = (call: Call) => patientOf(ownAccount(call).patients, call.params.USER_VS_ID)
type Person = ReturnType<typeof personOf>

/**
 * Used by both the timeline and the older visit tree. The empty default for the date keeps `slice`
 * here, and the sort in `history`, from failing on a report without one.
 */
const reportsFor = (person: Person) =>
  reportsOf(person).map(({ REPORT_FLAG, EXAM_ID, EXAM_SUB_CLASS, HOSPITAL_ID, REPORT_DATE = '' }) => ({
    ...{ REPORT_FLAG, REG_ID: EXAM_ID, ITEM_NAME: EXAM_SUB_CLASS, HOSPITAL_ID },
    HOSPITAL_NAME: nameOf(String(HOSPITAL_ID)),
    REG_DATE: REPORT_DATE.slice(0, 10),
  }))

const bookingsOf = ({ USER_VS_ID }: Person) =>
  bookings.value.filter((one) => one.USER_VS_ID === USER_VS_ID && !one.isDeleted).map(listedRecord)

/** What became of a bill that was paid, by its flag. */
const paidTexts = ['正在处理', '已缴费', '支付失败', '已退费', '退费中', '退费失败']

/**
 * TYPE tells the sources apart: 2 is a report, 3 an open bill, 4 a paid one, 5 a running stay, 6
 * an ended one, 7 a deposit and 8 an exam. Bookings bring their own type from `listedRecord`, and
 * 1 also marks the record fetched by card.
 */
function history(person: Person) {
  const isOwn = (one: Booking) => one.USER_VS_ID === person.USER_VS_ID && !one.isDeleted
  const online = onlineVisits.value.filter(({ booking }) => isOwn(booking))
  // Bookings with an online visit are left out here because they come in through `online`;
  // otherwise they would appear twice.
  const atHospital = bookings.value.filter((one) => isOwn(one) && !onlineVisitOf(one))
  const visits = [
    ...atHospital.map((booking) => listedRecord(booking)),
    ...online.map((visit) => ({
      ...listedRecord(visit.booking),
      ...{ ONLINE_BUSINESS_TYPE: visit.type, STATUS_DESC: statusText(visit) },
    })),
  ].map((record) => ({ ...record, DELETE_ABLE: record.DELET_FLAG === 1 }))
  const fees = billsOf(person).map((bill) => {
    // A bill without a flag is still open and can't be deleted. With a flag it's of type 4, and
    // the flag picks the text: 1 gives 已缴费.
    const flag = accountFlagOf(bill)
    const isPaid = flag !== undefined
    return {
      ...{ TYPE: isPaid ? '4' : '3', REG_ID: '', UNION_ID: bill.REC_MASTER_ID },
      STATUS_DESC: flag && paidTexts[flag],
      ...{ HOSPITAL_ID: bill.HOSPITAL_ID, HOSPITAL_NAME: nameOf(bill.HOSPITAL_ID) },
      REG_DATE: dayjs(bill.VISIT_DATE).format('YYYY-MM-DD'),
      DEPT_NAME: bill.DEPT_NAME,
      ACCOUNT_SUM: totalOf(bill),
      DELETE_ABLE: isPaid,
    }
  })
  // Only stays whose number starts with ZY are shown. Their dates change from slashes to dashes,
  // since the final sort compares text and mixed separators would break its order.
  const stays = inpatients.value.stays
    .filter((stay) => stay.USER_VS_ID === person.USER_VS_ID && !stay.isHidden && stay.INP_NO.startsWith('ZY'))
    .map(({ INP_NO, HOSPITAL_ID, DEPT_NAME, from, to }) => ({
      ...{ TYPE: to ? '6' : '5', REG_ID: INP_NO, HOSPITAL_ID, HOSPITAL_NAME: nameOf(HOSPITAL_ID), DEPT_NAME },
      REG_DATE: from.replace(/\//g, '-'),
    }))
  // This record exists only after the card was accepted. Its date is counted back 90 days from
  // today, so it moves along with the calendar.
  const own = fetched.value.has(person.USER_VS_ID)
    ? [
        {
          ...{ TYPE: '1', REG_ID: 'local-1', HOSPITAL_ID: WANTS_CARD, HOSPITAL_NAME: nameOf(WANTS_CARD) },
          ...{ DEPT_NAME: '皮肤科', STATUS_DESC: '窗口挂号', DELETE_ABLE: true },
          REG_DATE: dayjs().subtract(90, 'day').format('YYYY-MM-DD'),
        },
      ]
    : []
  const found = reportsFor(person).map((report) => ({ ...report, TYPE: '2', DELETE_ABLE: true }))
  const deposits = inpatients.value.deposits
    .filter((one) => one.USER_VS_ID === person.USER_VS_ID && !one.isHidden)
    .map(({ PRED_ID, HOSPITAL_ID, amount, paidAt }) => ({
      ...{ TYPE: '7', REG_ID: PRED_ID, HOSPITAL_ID, HOSPITAL_NAME: nameOf(HOSPITAL_ID) },
      ...{ REG_DATE: dayjs(paidAt).format('YYYY-MM-DD'), ACCOUNT_SUM: amount },
    }))
  const exams = examsOf(person).map(({ C_ID, HOSPITAL_ID, EXAM_NAME, EXAM_DATE = '' }) => ({
    ...{ TYPE: '8', REG_ID: String(C_ID), HOSPITAL_ID, HOSPITAL_NAME: nameOf(String(HOSPITAL_ID)) },
    ...{ ITEM_NAME: EXAM_NAME, REG_DATE: EXAM_DATE },
  }))
  // Deleted records drop out before sorting. Each record needs a REG_DATE string that begins with
  // the year, because newest first is decided by comparing text.
  return [...visits, ...fees, ...stays, ...own, ...found, ...deposits, ...exams]
    .filter((record) => !deleted.value.has(keyOf(person.USER_VS_ID, record)))
    .sort((one, other) => other.REG_DATE.localeCompare(one.REG_DATE))
}
/**
 * A bill has an empty REG_ID and is told apart by UNION_ID: patient u1 with bill B7 of type 4
 * gives `u1,4,,B7`. Missing and empty fields give the same key, so a request may leave out what a
 * record doesn't have.
 */
const keyOf = (userVsId: string, { TYPE, REG_ID, UNION_ID }: { [field: string]: unknown }) =>
  [userVsId, TYPE, REG_ID, UNION_ID ?? ''].join()

function timeline(call: Call) {
  const person = personOf(call)
  const { HOSPITAL_ID } = call.params
  const wants = HOSPITAL_ID === WANTS_CARD
  const has = fetched.value.has(person.USER_VS_ID)
  // For the hospital that wants a card the code is 1000000 before the fetch and 1000100 after it.
  const resultCode = wants ? `1000${has ? 1 : 0}00` : HOSPITAL_ID === '2301' ? '0001000' : '0000000'
  return reply({ resultCode, message: '', data: { cloudData: history(person) } })
}
operation(VISITS, 'getVisitTreeFromCloud', timeline)
operation(VISITS, 'synchTerminalDataToCloud', (call) => {
  const { HOSPITAL_ID, CARD_NO, USER_VS_ID } = call.params
  const { cards } = personOf(call)
  const isOwn = cards.some((card) => card.HOSPITAL_ID === HOSPITAL_ID && card.CARD_NO === CARD_NO)
  // A wrong card number is refused, while a missing one passes and simply returns the timeline
  // without the hospital's own record.
  if (HOSPITAL_ID === WANTS_CARD && CARD_NO && !isOwn) throw new Refusal('就诊卡号与就诊者不符，请核对后重试')
  // Has to happen before `timeline` runs, so that the same answer already contains the fetched
  // record.
  if (HOSPITAL_ID === WANTS_CARD && isOwn) fetched.value.add(USER_VS_ID!)
  return timeline(call)
})
operation(VISITS, 'deleteRecord', (call) => {
  // The request is matched against the histories of all patients of the account, with the
  // patient's id left blank on both sides. Since `history` leaves out deleted records, deleting
  // one twice ends in the refusal below.
  const owners = ownAccount(call).patients.filter((person) =>
    history(person).some((record) => keyOf('', record) === keyOf('', call.params)),
  )
  if (!owners.length) throw new Refusal('没有找到该记录')
  for (const { USER_VS_ID } of owners) deleted.value.add(keyOf(USER_VS_ID, call.params))
  return reply({ message: '删除成功', data: null })
})
operation(VISITS, 'getVisitTreeAuthorityList', ({ params }) =>
  ['预约挂号', '门诊缴费', ...(params.HOSPITAL_ID === WANTS_CARD ? ['窗口挂号（需就诊卡号）'] : [])].map(
    (FUNCTION_NAME) => ({ FUNCTION_NAME }),
  ),
)

operation(VISITS, 'getVisitTreeActionC', (call) => {
  const person = personOf(call)
  // `bookingsOf` returns a new array, so reversing it doesn't disturb the store.
  const latest = bookingsOf(person).reverse()
  const open = billsOf(person).filter((bill) => !accountFlagOf(bill))
  return {
    appointNodeInfo: latest.filter(({ TYPE }) => TYPE === '0'),
    registNodeInfo: latest.filter(({ TYPE }) => TYPE === '1'),
    treatmentCostsInfo: open.map((bill) => ({
      VISIT_DATE: dayjs(bill.VISIT_DATE).format('YYYY-MM-DD'),
      ACCOUNT_SUM: totalOf(bill),
      TOTAL: bill.items.length,
      ...{ HOSPITAL_ID: bill.HOSPITAL_ID, HOSPITAL_NAME: nameOf(bill.HOSPITAL_ID) },
    })),
    doctorReportInfo: reportsFor(person).map(({ REG_DATE, REPORT_FLAG, ...report }) => ({
      ...report,
      ...{ REPORT_DATE: REG_DATE, REPORT_TYPE: REPORT_FLAG },
    })),
  }
})

operation('inHospitalPat/action/InHosPatientFeeActionC.jspx', 'queryInHospitalPayment', (call) => {
  const person = personOf(call)
  const present = inpatients.value.stays.find(
    (one) => one.USER_VS_ID === person.USER_VS_ID && !one.to && one.INP_NO.startsWith('ZY'),
  )
  // Without a running stay the answer is still one row, holding nothing but the flag.
  if (!present) return [{ SHOW_INP: 1 }]
  const stay = stayOf(present.INP_NO)
  // JSON is nested twice here: BILL_DATE_DATA is text, and each DATE_DATA inside it is text again.
  // Every day repeats the same items.
  return [
    {
      ...{ SHOW_INP: 1, PATIENT_ID: `P${stay.INP_NO}`, INP_NO: stay.INP_NO, HOSPITAL_ID: stay.HOSPITAL_ID },
      ...{ PATIENT_NAME: stay.PATIENT_NAME, DEPT_NAME: stay.DEPT_NAME, BED_NO: stay.BED_NO },
      ADMISSION_DATE: stay.from,
      BILL_DATE_DATA: JSON.stringify(
        daysOf(stay).map((BILL_DATE) => ({ BILL_DATE, DATE_DATA: JSON.stringify(stay.items) })),
      ),
    },
  ]
})

// The doctors of a patient

operation('patientwords/action/PatientWordsActionC.jspx', 'queryMyCareList', (call) => {
  const { USER_VS_ID } = patientOf(ownAccount(call).patients, call.params.userVsId)
  return {
    rows: followedBy(USER_VS_ID).flatMap(({ hospitalId, deptCode, doctorCode }) => {
      const doctor = doctorOf(hospitalId, deptCode, doctorCode)
      // A followed doctor who can't be found is left out, as `flatMap` drops the empty array.
      if (!doctor) return []
      const { DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, DOCTOR_SEX, DOCTOR_TITLE } = doctor
      return {
        ...{ DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, DOCTOR_SEX, DOCTOR_TITLE },
        ...{ HOSPITAL_ID: hospitalId, HOSPITAL_NAME: nameOf(hospitalId), IS_ONLINE: '0' },
        ...{ APPOINT_POWER: 1, REGIST_POWER: 1 },
      }
    }),
  }
})

/** Families whose doctor has taken them on since they looked last. */
const asked = store(() => new Set<string>())
operation('third:familyDoctorInfo/queryFamilyDoctor', '', (call) => {
  const { patients, record } = ownAccount(call)
  // Read before the account is added, so the first request sees false and later ones true. The
  // second doctor therefore appears from the second request on.
  const isBound = asked.value.has(record.USER_ID)
  asked.value.add(record.USER_ID)
  // Takes the second patient of the account; with only one there is no family doctor to show.
  const [mother] = patients.slice(1)
  if (!mother) return []
  const { OFTEN_NAME, USER_VS_ID } = mother
  const doctor = (type: 2 | 3) => {
    // The type is also the position in the department's list, so that list needs at least four
    // doctors, or reading the fields of type 3 throws.
    const { DOCTOR_CODE, DOCTOR_NAME, DOCTOR_SEX } = doctorsOf('2101', '210101')[type]
    return {
      ...{ type, doctorName: DOCTOR_NAME, scDoctorId: DOCTOR_CODE, userRole: 2, doctorSex: DOCTOR_SEX },
      ...{ yxUser: doctorAccount(DOCTOR_CODE), scUserVsId: USER_VS_ID, patientName: OFTEN_NAME },
    }
  }
  const doctors = [doctor(2), ...(isBound ? [doctor(3)] : [])]
  return [{ oftenName: OFTEN_NAME, userVsId: USER_VS_ID, myfamilyDoctorInfos: doctors }]
})
