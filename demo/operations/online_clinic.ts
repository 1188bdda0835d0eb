/*
 * Runs the online clinic: it finds doctors who receive online, takes a patient's application for
 * medicine or tests, and reports how a visit stands. Visits live in the shared onlineVisits list,
 * and submitActionC attaches the application to one of them. Once a visit has reached status '2',
 * the next listing or detail request places its medicine order by way of row and look, so these
 * reads also change state.
 */
import { type Call, operation, Refusal, store } from '../core/operations'
import { doctorRow } from '../world/booking_rows'
import { bookableDoctorsOf } from '../world/booking_doctors'
import { departmentsOf, doctorsOf } from '../world/departments'
import { hospitals } from '../world/hospitals'
import { type OnlineVisit, onlineVisits, statusOfVisit, statusText, tipOf } from '../world/online_visits'
import { keepIllnessPicture, picturesUnder } from '../world/photos'
import { answerOf } from '../world/surveys'
import { serverTime } from '../world/time'
import { isDelivered, ownAddress } from './addresses'
import { listedRecord } from './booking_records'
import { consultRow } from './consult_directory'
import { doctorAsked, serialOf } from './consultations'
import { prescribe } from './medicine_orders'

const PRESCRIPTIONS = 'appoint/action/OnlinePrescriptionActionC.jspx'
const NETWORK = 'appoint/action/NetworkHospitalActionC.jspx'
const PAGE = 10

// Doctors

/** Receiving, full for the day, stopped; every fourth doctor has no hours online. */
const lists = ['RunningLst', 'EnoughLst', 'StopLst']

operation(NETWORK, 'getOnlineDoctorsByDeptIdActionC', ({ params }) => {
  const doctor = doctorAsked(params.hospitalID, params.DEPT_CODE, params.DOCTOR_CODE)
  // Math.max turns a negative serial into 0. Serial 5 gives 5 % 4 = 1, which is EnoughLst; serial
  // 7 gives 3, which has no list, so the reply is empty.
  const NETWORK_STATUS = Math.max(serialOf(doctor), 0) % 4
  if (!lists[NETWORK_STATUS]) return {}
  const { DOCTOR_SCHEDULE_LIST, ...row } = doctorRow(params.hospitalID!, doctor)
  const isForToday = Number(doctor.DEPT_CODE) % 2 === 0
  const free = DOCTOR_SCHEDULE_LIST.filter(({ ISTIME }) => ISTIME === '1')
  // An even department code prefers free slots of business type 1, an odd one those of type 0. If
  // none match, all free slots are offered instead.
  const wanted = free.filter(({ BUSSINESS_TYPE }) => BUSSINESS_TYPE === (isForToday ? '1' : '0'))
  const online = { ...row, NETWORK_STATUS, DOCTOR_SCHEDULE_LIST: wanted.length ? wanted : free }
  // The same row goes under two keys, for status 0 diagnosisRunningLst and prescriptionRunningLst.
  return Object.fromEntries(
    ['diagnosis', 'prescription'].map((kind) => [kind + lists[NETWORK_STATUS], [online]]),
  )
})

operation('third:pay_consult/doctor/online/query', '', ({ params }) => {
  // Without a hospitalId the list covers these two hospitals. It takes the first bookable doctor
  // of each department, so a department with none adds nothing.
  const places = params.hospitalId ? [params.hospitalId] : ['2101', '2201']
  return {
    onlineDoctorListVos: places.flatMap((hospitalId) =>
      departmentsOf(hospitalId)
        .flatMap(({ DEPT_CODE }) => bookableDoctorsOf(hospitalId, DEPT_CODE).slice(0, 1))
        .map((doctor) => consultRow(hospitalId, doctor)),
    ),
  }
})

/** By the codes of a visit, or by the name alone. */
operation('third:forApp/doctor/get/yxAccount', '', ({ params }) => {
  const { hospitalId, deptCode, doctorCode, doctorName } = params
  // A doctor code takes precedence. By name, the hospitals are searched in order and the first
  // namesake wins.
  const found = doctorCode
    ? doctorAsked(hospitalId, deptCode, doctorCode)
    : hospitals
        .flatMap(({ row }) =>
          departmentsOf(row.HOSPITAL_ID).flatMap(({ DEPT_CODE }) => doctorsOf(row.HOSPITAL_ID, DEPT_CODE)),
        )
        .find(({ DOCTOR_NAME }) => DOCTOR_NAME === doctorName)
  if (!found) throw new Refusal('该医生暂未开通在线沟通')
  const { DOCTOR_CODE, DOCTOR_NAME, DOCTOR_SEX } = found
  return { yxUser: `hvdr${DOCTOR_CODE}`, doctorName: DOCTOR_NAME, doctorPhoto: '', doctorSex: DOCTOR_SEX }
})

operation(NETWORK, 'isInDistributionRangeActionC', (call) => {
  if (!isDelivered(call.params.hospitalID, ownAddress(call))) throw new Refusal('不在配送范围之内')
})

// Visits

function visitAsked({ params, userId }: Call) {
  // The booking must also belong to the caller, so another user's REG_ID gets the same refusal as
  // an unknown one.
  const visit = onlineVisits.value.find(
    ({ booking }) => booking.REG_ID === params.REG_ID && booking.USER_ID === userId,
  )
  if (!visit) throw new Refusal('该记录不存在', { resultCode: '0020406' })
  return visit
}

/** Once the doctor has agreed, the pharmacy has an order to be paid; who wants nothing sent buys it at the hospital. */
function look(visit: OnlineVisit) {
  const { booking, type, application, address } = visit
  // Type 0 needs no application, while other types need one that names medicine. In both cases
  // there must be an address with an id.
  const isWanted = (type === '0' || !!application?.medicine) && !!address?.ADDRESS_ID
  if (isWanted && !visit.isPrescribed && statusOfVisit(visit) === '2') {
    // The flag is set before the order is placed, so later reads of the same visit do not order
    // again.
    visit.isPrescribed = true
    prescribe(booking, address.ADDRESS_ID!)
  }
  return visit
}

function row(visit: OnlineVisit) {
  const { booking, type } = look(visit)
  const status = statusOfVisit(visit)
  const isOver = status === '2'
  return {
    ...listedRecord(booking),
    CLINIC_DURATION: [booking.duration, booking.time].filter(Boolean).join(' '),
    ONLINE_BUSINESS_TYPE: type,
    ONLINE_BUSINESS_STATUS: status,
    STATUS_DESC: statusText(visit),
    VISIT_STATUS: isOver ? '2' : 0,
    SUGGEST_FLAG: status === '3' ? 1 : 0,
    COMMENT_FLAG: isOver ? 1 : 0,
    CONTACT_DOCTOR_FLAG: isOver && type === '1' ? 1 : 0,
    DOCTOR_PHOTO: '',
  }
}

operation(
  PRESCRIPTIONS,
  'getAllOnlineRecordsActionC',
  ({ params, userId }) => {
    // filter makes a new array, so reverse puts the latest added first without disturbing the
    // order of the store.
    const own = onlineVisits.value.filter(({ booking }) => booking.USER_ID === userId).reverse()
    // Page 2 starts at (2 - 1) * 10 = 10, and a missing PAGE means page 1.
    const first = (Number(params.PAGE ?? 1) - 1) * PAGE
    return { rows: own.slice(first, first + PAGE).map(row) }
  },
  { login: true },
)

operation(
  PRESCRIPTIONS,
  'getOnlineRecordDetailActionC',
  (call) => {
    const visit = visitAsked(call)
    const { booking, type, application, address, isTold } = visit
    const status = statusOfVisit(visit)
    const mayCancel = status === '-1' || status === '0' || status === '1'
    // Fields after the spread extend the list row. SERVICE_TYPE is '0' for medicine with tests,
    // '2' for medicine alone and '1' otherwise. NEED_SEND_IM drops to 0 once
    // updateBusinessStatusActionC has set isTold. Without an application the last spread gets a
    // falsy value and adds nothing.
    return {
      ...row(visit),
      REG_DATE: booking.date,
      BUSINESS_STATUS: status,
      BUSINESS_STATUS_DESC: statusText(visit),
      HOSPIAL_PHOTO: '',
      CLINIC_TYPE: '',
      CLINIC_LABEL: booking.label,
      TIPS_MESSAGE: tipOf(visit),
      CANCEL_FLAG: mayCancel ? 1 : 0,
      CANCEL_ACTION: Number(booking.TYPE),
      COMMENT_BUTTON_NAME: answerOf('doctor', booking.REG_ID) ? '查看评价' : '评价医生',
      VIEW_CHAT_LOG_FLAG: type === '1' && application ? 1 : 0,
      DRUG_DELIVERY_INFO: address ?? null,
      SERVICE_TYPE: application?.medicine ? (application.exams ? '0' : '2') : '1',
      NEED_SEND_IM: type === '1' && application && !isTold && status !== '-1' ? 1 : 0,
      doctorYxUser: `hvdr${booking.DOCTOR_CODE}`,
      ...(application &&
        type === '1' && {
          APPLY_FLAG: 1,
          APPLY_TIME: serverTime(application.at),
          CONDITION_DESCRIPTION: application.description,
          DRUG_LIST: application.medicine,
          DRUG_LIST_PICTURE: application.pictures,
          EXAM_TEST_ITEMS: application.exams,
        }),
    }
  },
  { login: true },
)

/** Visits whose application was refused once. */
const refused = store(() => new Set<OnlineVisit>())
operation(PRESCRIPTIONS, 'submitActionC', (call) => {
  const visit = visitAsked(call)
  const { IMG_SEQUENCE_NO, CONDITION_DESCRIPTION = '', DRUG_LIST = '', EXAM_TEST_ITEMS = '' } = call.params
  if (visit.application) throw new Refusal('您已提交过申请，请勿重复提交')
  // The description needs at least 21 characters, and medicine or tests, or both, must be given.
  if (CONDITION_DESCRIPTION.length <= 20 || !(DRUG_LIST || EXAM_TEST_ITEMS))
    throw new Refusal('请完整填写申请')
  // A description containing 提交失败 is refused once per visit. The set remembers the visit object,
  // so sending the application again goes through.
  if (CONDITION_DESCRIPTION.includes('提交失败') && !refused.value.has(visit)) {
    refused.value.add(visit)
    throw new Refusal('医院系统繁忙，申请没有提交成功，请再次提交')
  }
  // Pictures are tied to the application by IMG_SEQUENCE_NO, the number under which
  // uploadPictureActionC hands them in.
  visit.application = {
    description: CONDITION_DESCRIPTION,
    medicine: DRUG_LIST,
    exams: EXAM_TEST_ITEMS,
    pictures: picturesUnder(IMG_SEQUENCE_NO),
    at: Date.now(),
  }
})
operation(PRESCRIPTIONS, 'updateBusinessStatusActionC', (call) => void (visitAsked(call).isTold = true))
operation(PRESCRIPTIONS, 'uploadPictureActionC', ({ params, file }) =>
  keepIllnessPicture(params.IMG_SEQUENCE_NO, file),
)
