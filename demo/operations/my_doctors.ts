/*
 * Answers the screens on which a patient finds a doctor, asks to be taken on, and later fills in
 * follow-up questionnaires. The hospital, department and doctor lists lead to the add operation,
 * which puts a relation between an account, one of its patients and a doctor into the shared
 * relations list. The friend list, the doctor's details, the status query and the questionnaires
 * look that relation up again.
 */
import { operation, Refusal } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { departmentsOf, type Doctor, doctorsOf, sexOf } from '../world/departments'
import { groups } from '../world/groups'
import { hospitalOf, hospitals } from '../world/hospitals'
import { formOf, handIn, relationOf, relations, statusOf } from '../world/my_doctors'
import { doctorAccount, doctorBehind, profileOf } from '../world/people'
import { patientOf } from '../world/patients'

const DOCTORS = 'third:patientDoctor/'
const categories: Record<string, string> = {
  1: '内科',
  2: '外科',
  3: '骨科',
  4: '妇产科',
  15: '妇产科',
  5: '儿科',
}

const doctorRow = (hospitalId: string, doctor: Doctor) => ({
  yxUser: doctorAccount(doctor.DOCTOR_CODE),
  userRole: 2,
  scUserId: `sc${doctor.DOCTOR_CODE}`,
  doctorName: doctor.DOCTOR_NAME,
  doctorTitle: doctor.DOCTOR_TITLE,
  doctorPhoto: profileOf(doctorAccount(doctor.DOCTOR_CODE)).icon,
  doctorSex: sexOf(doctor),
  doctorCode: doctor.DOCTOR_CODE,
  deptCode: doctor.DEPT_CODE,
  deptName: doctor.DEPT_NAME,
  hospitalId,
  hospitalName: hospitalOf(hospitalId)?.row.HOSPITAL_NAME,
})
/**
 * Goes from a messaging account to a full doctor row, taking the hospital from the doctor's own
 * record. The refusal spares callers from handling a missing doctor.
 */
function asked(yxUser = '') {
  const doctor = doctorBehind(yxUser)
  if (!doctor) throw new Refusal('未找到该医生')
  return doctorRow(doctor.HOSPITAL_ID, doctor)
}

operation(`${DOCTORS}getNewDoctorFriend`, '', (call) => {
  const { USER_ID } = ownAccount(call).record
  return {
    scDoctorFriendList: relations.value
      .filter((one) => one.userId === USER_ID && statusOf(one) === 2)
      .map(({ yxUser, userVsId, visitName }) => ({ ...asked(yxUser), scUserVsId: userVsId, visitName })),
  }
})
operation(`${DOCTORS}getdoctordetail`, '', (call) => {
  const doctor = asked(call.params.yxUser)
  const relation = relationOf(ownAccount(call).record.USER_ID, doctor.yxUser)
  // Without a relation, or with one whose status is not 2, the empty object lets both defaults
  // apply, so the app gets '' for these fields rather than undefined.
  const { userVsId = '', visitName = '' } = relation && statusOf(relation) === 2 ? relation : {}
  return {
    ...doctor,
    scUserVsId: userVsId,
    visitName,
    groupList: groups.value
      .filter(({ members }) => members.has(doctor.yxUser))
      .map(({ groupId, tid, groupName, groupLabel, members }) => ({
        ...{ groupId, tid, groupName, groupLabel },
        groupMemberCounts: members.size,
      })),
  }
})

operation(`${DOCTORS}chat/info/doctor`, '', (call) => {
  const { userVsId, visitName } = call.params
  patientOf(ownAccount(call).patients, userVsId)
  return { scUserVsId: userVsId, visitName }
})

operation('third:hospitalController/getHospitalList', '', ({ params }) => {
  // provinceCode has to match, while an absent or empty cityCode leaves the whole province in.
  const found = hospitals
    .filter(({ row }) => row.PROVINCE_CODE === params.provinceCode)
    .filter(({ row }) => !params.cityCode || row.CITY_CODE === params.cityCode)
  // The double negation makes an absent closed flag count as open, so a hospital lands in one of
  // the two lists and not in both. Those of level 体验医院 land in neither.
  const rows = (isClosed: boolean) =>
    found
      .filter(({ row, closed }) => row.HOSPITAL_LEVEL !== '体验医院' && !!closed === isClosed)
      .map(({ row }) => ({
        hospitalId: row.HOSPITAL_ID,
        hospitalName: row.HOSPITAL_NAME,
        hospitalLogo: row.LOGO_PHOTO,
      }))
  return {
    openChatHospitalList: rows(false),
    closeChatHospitalList: rows(true),
    recommendHospitalList: [],
    isRecommend: 0,
  }
})
operation('third:deptController/getDeptInfo', '', ({ params }) => {
  const { hospitalId = '' } = params
  const departments = departmentsOf(hospitalId)
  // Codes 4 and 15 both give 妇产科, so grouping by name yields one entry for them where grouping by
  // code would yield two. A code outside the table falls under 其他科室.
  const nameOf = (code: string) => categories[code] ?? '其他科室'
  return [...new Set(departments.map(({ SENIOR_CODE }) => nameOf(SENIOR_CODE)))].map((deptName) => ({
    deptName,
    children: departments
      .filter(({ SENIOR_CODE }) => nameOf(SENIOR_CODE) === deptName)
      .map(({ DEPT_CODE, DEPT_NAME }) => ({ hospitalId, deptCode: DEPT_CODE, deptName: DEPT_NAME })),
  }))
})
operation(`${DOCTORS}doctor/list`, '', ({ params }) =>
  doctorsOf(params.hospitalId, params.deptCode).map((doctor) => doctorRow(params.hospitalId!, doctor)),
)

operation(`${DOCTORS}getRelationStatus`, '', (call) => {
  const { USER_ID } = ownAccount(call, call.params.userId).record
  const relation = relationOf(USER_ID, doctorAccount(call.params.doctorCode ?? ''))
  // 0 stands for no relation at all; otherwise the number comes from statusOf.
  return { friendStatus: relation ? statusOf(relation) : 0 }
})
operation(`${DOCTORS}add`, '', (call) => {
  const { record, patients } = ownAccount(call)
  const { USER_VS_ID, OFTEN_NAME = '' } = patientOf(patients, call.params.userVsId)
  const { yxUser } = asked(doctorAccount(call.params.doctorCode ?? ''))
  // This has to come before the push: an account may hold one relation per doctor, whichever of
  // its patients asks.
  if (relationOf(record.USER_ID, yxUser)) throw new Refusal('您已向该医生报到，请勿重复申请')
  // The entry stores when the request was made but no status, which readers get from statusOf.
  relations.value.push({
    ...{ userId: record.USER_ID, userVsId: USER_VS_ID, visitName: OFTEN_NAME, yxUser },
    askedAt: Date.now(),
  })
})

// Who follows the doctor who treats them

operation(`${DOCTORS}follow/doctor/list`, '', ({ params }) => {
  const { hospitalId = '', deptCode } = params
  const doctors = doctorsOf(hospitalId, deptCode)
  const { HOSPITAL_NAME, LOGO_PHOTO } = hospitalOf(hospitalId)?.row ?? {}
  return {
    doctorList: doctors.map((doctor) => ({
      ...{ scDoctorId: doctor.DOCTOR_CODE, hospitalId, hospital: HOSPITAL_NAME, deptCode },
      ...{ dept: doctor.DEPT_NAME, doctorCode: doctor.DOCTOR_CODE, name: doctor.DOCTOR_NAME },
      ...{ title: doctor.DOCTOR_TITLE, feature: doctor.DOCTOR_DESC, sex: sexOf(doctor), isOnline: 0 },
    })),
    hospitalName: HOSPITAL_NAME,
    hospitalLogo: LOGO_PHOTO,
    deptName: doctors[0]?.DEPT_NAME,
  }
})
operation(`${DOCTORS}follow/doctor/save`, '', (call) => void ownAccount(call, call.params.USER_ID))

// Questionnaires

operation('third:backVisitFormForApp/get/BackVisitForm', '', (call) => {
  const { hospitalId, doctorCode = '', scUserVsId } = call.params
  const relation = relationOf(ownAccount(call).record.USER_ID, doctorAccount(doctorCode))
  // The relation must be for the same patient: one made for another patient of the account is
  // refused like a missing one.
  if (!relation || relation.userVsId !== scUserVsId) throw new Refusal('医生还没有为您安排随访')
  const { SEX, DATE_OF_BIRTH = '' } = patientOf(ownAccount(call).patients, scUserVsId)
  // Counts calendar years, not birthdays: a birth date starting with 1990 gives 2025 - 1990 = 35
  // on any day of 2025.
  const age = new Date().getFullYear() - Number(DATE_OF_BIRTH.slice(0, 4))
  return { ...formOf(relation), hospitalId, sex: SEX, age }
})
operation('third:backVisitFormForApp/save/saveBackVisitFormInfo', '', (call) => {
  const { record } = ownAccount(call)
  const answer = JSON.parse(call.params.postData ?? '{}')
  // A record id is the patient's id, a hyphen and the doctor's account, so patient 7 and account
  // d1 give 7-d1. An answer is accepted if its id can be built from a relation of this user.
  const isOwn = relations.value.some(
    ({ userId, userVsId, yxUser }) =>
      userId === record.USER_ID && answer.scRecordId === `${userVsId}-${yxUser}`,
  )
  if (!isOwn) throw new Refusal('无权提交该问卷')
  handIn(answer.scRecordId, answer)
})
