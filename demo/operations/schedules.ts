/*
 * Lists the departments and doctors of a hospital that have schedules. Both handlers pass through
 * openHospital first and go on with the HOSPITAL_ID of its row, not the parameter.
 */
import { operation, Refusal } from '../core/operations'
import { departmentsOf } from '../world/departments'
import { scheduleDepartmentsOf, scheduleDoctorsOf } from '../world/schedules'
import { openHospital } from './hospitals'

const SCHEDULES = 'register/action/DoctorScheduleAcionC.jspx'

operation(SCHEDULES, 'getScheduleDeptDictActionC', ({ params }) =>
  scheduleDepartmentsOf(openHospital(params.hospitalId).row.HOSPITAL_ID),
)

operation(SCHEDULES, 'getScheduleLabelDictActionC', ({ params }) => {
  const { HOSPITAL_ID } = openHospital(params.hospitalID).row
  // Looked up within this hospital, so a code it does not have is refused.
  const department = departmentsOf(HOSPITAL_ID).find(({ DEPT_CODE }) => DEPT_CODE === params.DEPT_CODE)
  if (!department) throw new Refusal('没有找到该科室')
  return { data: { rows: scheduleDoctorsOf(HOSPITAL_ID, department.DEPT_CODE) } }
})
