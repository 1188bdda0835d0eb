/*
 * Answers the pages that are opened by QR code: who the doctor is, whether a patient is followed
 * up, and whether the follow-up record is ready. A miss is told by a followCode of 002 in a normal
 * answer, whereas a bad doctor's code or ID number is refused.
 */
import { isIdNo } from '../../src/common/identity'
import { operation, Refusal, store } from '../core/operations'
import { idNumber } from '../world/accounts'
import { cardDoctor } from '../world/entries'
import { partnerPage } from '../world/partner_page'

// What the pages behind the QR codes of doctors and departments ask.

operation('appoint/action/DoctorPatientRelationActionC.jspx', 'getDoctorPatientInfoActionC', ({ params }) => {
  if (!params.DOCTOR_QR_CODE) throw new Refusal('医生二维码已失效，请重新扫描')
  if (!isIdNo(params.ID_NO ?? '')) throw new Refusal('身份证格式错误！')
  const { DOCTOR_NAME, DEPT_NAME, DOCTOR_SEX } = cardDoctor
  return { DOCTOR_INFO: { doctorName: DOCTOR_NAME, deptName: DEPT_NAME, doctorSex: DOCTOR_SEX } }
})

/** Whom the departments follow up, by inpatient and outpatient number. */
const followed = [
  {
    name: '许秋兰',
    hospitalizationNo: '260318',
    clinicNo: '88012',
    userInfo: {
      idNo: idNumber('1961-09-02', 28),
      dateOfBirth: '1961-09-02',
      sex: 2,
      phoneNumber: '13700137001',
    },
  },
  {
    name: '李桂兰',
    hospitalizationNo: '',
    clinicNo: '',
    userInfo: {
      idNo: idNumber('1955-11-03', 42),
      dateOfBirth: '1955-11-03',
      sex: 2,
      phoneNumber: '13800138005',
    },
  },
]

operation('third:patientDoctor/follow/moxen/userInfo', '', ({ params }) => {
  // The kind of department decides which number is compared. A missing number counts as empty, so
  // the second entry is found by name alone, while the first needs 88012 or 260318 as well.
  const isOutpatient = params.deptType === '1'
  const found = followed.find(
    ({ name, hospitalizationNo, clinicNo }) =>
      name === params.patientName &&
      (isOutpatient
        ? clinicNo === (params.clinicNo ?? '')
        : hospitalizationNo === (params.hospitalizationNo ?? '')),
  )
  if (!found) return { followCode: '002' }
  return { followCode: '000', userInfo: { ...found.userInfo, deptType: params.deptType } }
})

/** The page takes its time. */
const asked = store(() => new Map<string, number>())
operation('third:patientDoctor/follow/zenth/getTab', '', ({ params }) => {
  const { patientName = '' } = params
  // Counts the requests by patient name: the first two answer 002, the third and later ones bring
  // the page. Nothing here sets the count back, and requests without a name share one.
  const times = (asked.value.get(patientName) ?? 0) + 1
  asked.value.set(patientName, times)
  return times < 3 ? { followCode: '002' } : { followCode: '001', followMessage: partnerPage('随访记录') }
})
