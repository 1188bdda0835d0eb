/*
 * Checks what launchedDoctor and launchedDept make of the parameters of a launch address: the tab,
 * whether the doctor counts as followed, where back leads, and null where the needed code is
 * absent.
 */
import { expect, it } from 'vitest'
import { launchedDept, launchedDoctor } from './launched_booking'

/**
 * The values are percent-encoded as in an address: "0%25" must come out as "0%", and the nine
 * bytes of deptName as the two characters 眼科.
 */
const doctor = { hospitalID: '2101', deptCode: '0%25', deptName: '%E7%9C%BC%E7%A7%91', doctorCode: 'D1' }

it.each([
  [{ wx_forward: 'doctor_info', businessType: '0' }, 0, false, undefined],
  [{ wx_forward: 'doctor_info', businessType: '10' }, 1, false, undefined],
  [{ wx_forward: 'qrcode_skip_controller', businessType: '1' }, 1, true, 'doctor_patient_relation'],
  [{ wx_forward: 'qrcode_skip_controller', businessType: '6' }, 1, false, undefined],
  [{ wx_forward: 'qrcode_skip_controller', businessType: '10' }, 1, false, 'doctor_patient_relation'],
])('%j opens a doctor on tab %i, followed: %s', (launch, activeTab, isFollowed, ROOT_NAME) => {
  const opened = launchedDoctor({ ...doctor, ...launch })
  // No doctorName is given, so DOCTOR_NAME must be '' and not undefined.
  expect(opened).toMatchObject({ activeTab, isFollowed, doctorInfo: { DEPT_NAME: '眼科', DOCTOR_NAME: '' } })
  expect(opened?.doctorInfo.ROOT_NAME).toBe(ROOT_NAME)
})

it('an address without a doctor or a department opens none', () => {
  expect([launchedDoctor({ deptCode: '1' }), launchedDept({ hospitalID: '1' })]).toEqual([null, null])
  expect(launchedDept(doctor)?.SELECT_DEPTGROUPDATA).toMatchObject({ DEPT_CODE: '0%', DEPT_NAME: '眼科' })
})
