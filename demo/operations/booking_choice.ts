/*
 * Leads a patient to an appointment: from departments to doctors to the free numbers of one
 * session. The codes given out by one step return as parameters of the next, where they are looked
 * up again, because the schedule may have moved on meanwhile. numbersOf makes the strictest checks
 * and serves both booking ahead and registering for today. Reminders are kept in a store shared by
 * hidRemindActionC, which writes them, and the doctor list, which reads them.
 */
import { type Call, operation, Refusal, reply, store } from '../core/operations'
import { ownAccount } from '../world/accounts'
import {
  type BookableDoctor,
  bookableDoctorsOf,
  bookingDepartmentsOf,
  departmentOf,
  doctorOf,
  tipsOf,
} from '../world/booking_doctors'
import { CLINIC_TYPES, doctorRow, numberRows } from '../world/booking_rows'
import { rulesOf } from '../world/booking_rules'
import { doctorsOf } from '../world/departments'
import { follow, isFollowing } from '../world/followed_doctors'
import { hospitals } from '../world/hospitals'
import { unfinishedVisit } from '../world/online_visits'
import { patientOf } from '../world/patients'
import { kindsOfDepartments } from '../world/schedules'
import { type Session, sessionsAhead, sessionsOf } from '../world/sessions'
import { openHospital } from './hospitals'

const BOOKING = 'appoint/action/AppointActionC.jspx'
const REGISTRATION = 'register/action/RegisterActionC.jspx'
const DOCTORS = 'patientwords/action/PatientWordsActionC.jspx'

// Departments

operation(BOOKING, 'getAppointAndRegistDeptActionC', ({ params }) => {
  // The parameter is spelled hospitalId here but hospitalID in the next operation; each name has
  // to match what the request carries.
  const { HOSPITAL_ID } = openHospital(params.hospitalId).row
  return { ...bookingDepartmentsOf(HOSPITAL_ID), DEPT_REASON_TIPS: tipsOf(HOSPITAL_ID) }
})

operation(BOOKING, 'getFeaturesDeptActionC', ({ params }) => {
  const { HOSPITAL_ID } = openHospital(params.hospitalID).row
  const { rows } = bookingDepartmentsOf(HOSPITAL_ID)
  // Rows are either groups with children or departments themselves; both end up in one flat list
  // before the filter.
  const featured = rows
    .flatMap((row) => ('children' in row ? row.children : row))
    .filter(({ IS_KEY }) => IS_KEY === '1')
  // plans and case are split off so that they don't go out with the doctor, and a department shows
  // ten doctors at most.
  return {
    rows: featured.map((department) => ({
      ...department,
      DOCTOR: bookableDoctorsOf(HOSPITAL_ID, department.DEPT_CODE)
        .slice(0, 10)
        .map(({ plans: _, case: __, ...doctor }) => doctor),
    })),
  }
})

operation(BOOKING, 'getDeptByAreaActionC', () => kindsOfDepartments())

/** Who wants to be told when a department gives out numbers. */
const reminders = store(() => new Set<string>())
/**
 * Missing parts turn into empty text, so a visitor without a userId asks for '-3-04'. Writer and
 * reader must pass equal ids to meet: one uses hospitalID as sent, the other HOSPITAL_ID of the
 * opened hospital.
 */
const reminderOf = (userId?: string, hospitalId?: string, deptCode?: string) =>
  [userId, hospitalId, deptCode].join('-')

operation(
  BOOKING,
  'hidRemindActionC',
  ({ params, userId }) => {
    const key = reminderOf(userId, params.hospitalID, params.DEPT_CODE)
    // Anything but '1' removes the reminder. Repeating a call changes nothing, and the answer is
    // read back from the set.
    if (params.REMIND_CARE === '1') reminders.value.add(key)
    else reminders.value.delete(key)
    return reply({ CARE: reminders.value.has(key) ? 1 : 0 })
  },
  { login: true },
)

// Doctors

operation(BOOKING, 'getDoctorListActionC', ({ params, userId }) => {
  const { hospitalID, DEPT_CODE, DOCTOR_CODE } = params
  if (!DEPT_CODE) throw new Refusal('请选择科室')
  const { HOSPITAL_ID } = openHospital(hospitalID).row
  // DOCTOR_CODE narrows the list to one doctor; an unknown code gives empty rows rather than a
  // refusal.
  const found = bookableDoctorsOf(HOSPITAL_ID, DEPT_CODE).filter(
    (doctor) => !DOCTOR_CODE || doctor.DOCTOR_CODE === DOCTOR_CODE,
  )
  return {
    IS_SHOW_AMOUNT: 1,
    ISSHOW_MYD: 1,
    HID_REMIND: 1,
    HID_REMIND_CARE: { CARE: reminders.value.has(reminderOf(userId, HOSPITAL_ID, DEPT_CODE)) ? 1 : 0 },
    IS_SHOW_FILTER_CONDITIONS: 1,
    FILTER_CONDITIONS: CLINIC_TYPES,
    rows: found.map((doctor) => {
      const row = doctorRow(HOSPITAL_ID, doctor)
      // Doctors who consult each other don't do it on the same day.
      const isLater = ({ BUSSINESS_TYPE, ISTIME }: (typeof row.DOCTOR_SCHEDULE_LIST)[number]) =>
        String(BUSSINESS_TYPE) === '0' && String(ISTIME) === '1'
      // Doctors stay in the answer even when no session passes the filter; their
      // DOCTOR_SCHEDULE_LIST is then empty.
      if (params.consultationFlag) row.DOCTOR_SCHEDULE_LIST = row.DOCTOR_SCHEDULE_LIST.filter(isLater)
      return row
    }),
  }
})

/**
 * The size of a page, not to be confused with the parameter PAGE, which is the page's number
 * counted from 1.
 */
const PAGE = 10
operation(BOOKING, 'getDoctorByAreaActionC', ({ params }) => {
  const { PROVINCE_CODE, CITY_CODE, HOSPITAL_ID, JUNIORDEPT_ID = '', PAGE: page = '1' } = params
  // Days arrive separated by commas and may be wrapped in single quotes.
  const days = params.CLINIC_DATES ? params.CLINIC_DATES.split(',').map((day) => day.replace(/'/g, '')) : []
  // Days are compared with CLINIC_DATE as text, so another notation would silently match nothing.
  // Only the shape is tested, not whether the day exists.
  if (days.some((day) => !/^\d{4}\/\d\d\/\d\d$/.test(day))) throw new Refusal('就诊日期格式错误')
  const places = hospitals
    .map(({ row }) => row)
    .filter(
      (row) =>
        row.STATUS === '1' && (CITY_CODE ? row.CITY_CODE === CITY_CODE : row.PROVINCE_CODE === PROVINCE_CODE),
    )
  // One open session is enough, on one of the days asked for or, if none were given, on any day.
  const isBookable = ({ DOCTOR_CODE, plans }: BookableDoctor) =>
    sessionsOf(DOCTOR_CODE, plans).some(
      ({ ISTIME, CLINIC_DATE }) => ISTIME === '1' && (!days.length || days.includes(CLINIC_DATE)),
    )
  const teams = places
    .map((row) => {
      // Department codes are the hospital's id plus two digits: '2201' and '3' give '220103'.
      const code = `${row.HOSPITAL_ID}${JUNIORDEPT_ID.padStart(2, '0')}`
      // bookableDoctorsOf is asked only where doctorsOf finds somebody, so a hospital without this
      // department just gets an empty team and drops out.
      const team = doctorsOf(row.HOSPITAL_ID, code).length ? bookableDoctorsOf(row.HOSPITAL_ID, code) : []
      return { row, team: team.filter(isBookable) }
    })
    .filter(({ team }) => team.length)
  // HOSPITAL_ID limits the doctors but not HOSPITAL_LIST, which still names every hospital in the
  // area with a bookable doctor. Where names clash, the fields of doctorRow replace those of the
  // hospital.
  const doctors = teams
    .filter(({ row }) => !HOSPITAL_ID || row.HOSPITAL_ID === HOSPITAL_ID)
    .flatMap(({ row, team }) => team.map((doctor) => ({ ...row, ...doctorRow(row.HOSPITAL_ID, doctor) })))
  // Page 2 is slice(10, 20); a page past the end is empty.
  return {
    HOSPITAL_LIST: teams.map(({ row }) => row),
    DOCTOR_LIST: doctors.slice((Number(page) - 1) * PAGE, Number(page) * PAGE),
  }
})

operation(BOOKING, 'getDoctorDetailActionC', ({ params }) => {
  const unfinished = unfinishedVisit(params.USER_VS_ID, params.DOCTOR_CODE)
  const doctor = doctorOf(params.HOSPITAL_ID ?? '', params.DEPT_CODE, params.DOCTOR_CODE)
  if (!doctor) throw new Refusal('没有找到该医生')
  // type and REG_ID are filled only along with FLAG 1, so that the app can lead back to the visit
  // still open.
  return {
    ALREADY_VISIT_COUNT: 12,
    FLAG: unfinished ? 1 : 0,
    ONLINE_BUSINESS_TYPE: unfinished?.type ?? '',
    REG_ID: unfinished?.booking.REG_ID ?? '',
    NET_HOS_REGIST_FEE_TYPE: 1,
  }
})

operation(DOCTORS, 'queryDoctorCareInfo', ({ params }) => ({
  careFlag: isFollowing(params.userVsId ?? '', params.hospitalId, params.doctorCode) ? '1' : '0',
  ISSHOW_MYD: 1,
}))

operation(DOCTORS, 'saveCareDoctor', (call) => {
  const { userVsId, hospitalId, doctorCode, careFlag } = call.params
  // The follow is stored under the id of the patient found in this account, not under the one
  // sent.
  const { USER_VS_ID } = patientOf(ownAccount(call).patients, userVsId)
  follow(USER_VS_ID, hospitalId, doctorCode, careFlag === '1')
  return reply({ message: careFlag === '1' ? '关注成功' : '已取消关注' })
})

// Numbers

/** The session that was tapped; the screen may be older than the schedule. */
export function sessionOf(doctor: BookableDoctor, id?: string): Session {
  // Callers may rely on getting a session: when none matches, the refusal is thrown here.
  const found = sessionsAhead(doctor).find(({ HIS_SCHEDULE_ID }) => HIS_SCHEDULE_ID === id)
  if (!found) throw new Refusal('排班已更新，请返回后重新选择')
  return found
}

function numbersOf({ params }: Call, isToday: boolean) {
  const { HOSPITAL_ID } = openHospital(params.hospitalID).row
  const doctor = doctorOf(HOSPITAL_ID, params.DEPT_CODE, params.DOCTOR_CODE)
  if (!doctor) throw new Refusal('没有找到该医生')
  const session = sessionOf(doctor, params.HIS_SCHEDULE_ID)
  // The id alone isn't enough: date and part of the day shown on the screen must still agree with
  // the session.
  if (session.CLINIC_DATE !== params.CLINIC_DATE || session.CLINIC_DURATION !== params.HB_TIME)
    throw new Refusal('所选日期与排班不符，请重新选择')
  // Each of the two operations takes only its own kind of session, and the refusal names the other
  // way in.
  if (session.isToday !== isToday) throw new Refusal(isToday ? '请使用预约' : '请使用当日挂号')
  // A refusal prepared for this doctor comes before the look at ISTIME, and the whole object goes
  // along with its message.
  if (doctor.case?.numbers) throw new Refusal(doctor.case.numbers.message, doctor.case.numbers)
  if (session.ISTIME !== '1')
    throw new Refusal(session.TIPS_MSG, { resultCode: '0020702', data: { ISTIME: session.ISTIME } })
  const { archiveFee = 0, isPaidThere } = rulesOf(HOSPITAL_ID)
  // hasNoNumbers gives an empty list, not a refusal. Paying at the hospital can be set by its
  // rules or by the session; either one makes APPOINT_PAY_WAY '0'. A fee of 5 is sent as '5.00',
  // none as '0'.
  return {
    rows: doctor.case?.hasNoNumbers ? [] : numberRows(HOSPITAL_ID, doctor, session),
    ARCHIVE_FEE: archiveFee ? archiveFee.toFixed(2) : '0',
    isHidden: doctor.case?.isCardHidden ?? false,
    APPOINT_PAY_WAY: isPaidThere || session.isPaidThere ? '0' : '1',
    ISTIME: '1',
    ...(isToday && { timePeriodShow: session.hasTimes }),
  }
}
operation(BOOKING, 'getClinicDetailActionC', (call) => numbersOf(call, false))
operation(REGISTRATION, 'getRegClinicDetailActionC', (call) => numbersOf(call, true))

// What stopped an attempt: told, never answered.
for (const op of [
  'recordAppointChoosePatientIdCard',
  'recordAppointInputOrChoosePatientIdCard',
  'recordAppointVideoInitFail',
  'recordAppointNetDeptSupportWeb',
  'recordAppointNetDeptAppointFail',
])
  operation(BOOKING, op, () => null)
for (const op of [
  'recordRegisterChoosePatientIdCard',
  'recordRegisterInputOrChoosePatientIdCard',
  'recordRegisterVideoInitFail',
  'recordRegisterNetDeptSupportWeb',
  'recordRegisterNetDeptAppointFail',
  'recordRegisterGetHisFail',
])
  operation(REGISTRATION, op, () => null)

/** Children's departments take a child without an ID number; at one hospital nobody else. */
operation(BOOKING, 'getHosChildRegLimitActionC', ({ params }) => {
  const { HOSPITAL_ID } = openHospital(params.hospitalId).row
  // The name must match exactly; a department that isn't found counts as not for children.
  const isForChildren = departmentOf(HOSPITAL_ID, params.DEPT_CODE)?.DEPT_NAME === '儿科'
  return { HOS_CHILD_REG: isForChildren ? '1' : '0', APPOINT_LIMIT_CODE: isForChildren ? '01' : '' }
})
