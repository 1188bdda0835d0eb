/*
 * Makes up one notice of a cancelled clinic for each department of a hospital, with doctor, day
 * and reason derived from the department's position in the list.
 */
import dayjs from 'dayjs'
import { operation } from '../core/operations'
import { departmentsOf, doctorsOf } from '../world/departments'
import { openHospital } from './hospitals'

const reasons = ['外出参加学术会议', '', '门诊手术室设备检修，已预约的患者将收到改期短信']
/** Here every clinic takes place. */
const WITHOUT_STOPS = '2203'

operation('appoint/action/AppointActionC.jspx', 'queryStoppingNoticeActionC', ({ params }) => {
  const { HOSPITAL_ID } = openHospital(params.hospitalID).row
  if (HOSPITAL_ID === WITHOUT_STOPS) return []
  return departmentsOf(HOSPITAL_ID).map(({ DEPT_CODE, DEPT_NAME }, index) => {
    // Position 4 gives the first doctor, tomorrow morning and the blank reason. The remainder
    // requires four doctors per department, or reading a missing one throws.
    const { DOCTOR_NAME, DOCTOR_TITLE } = doctorsOf(HOSPITAL_ID, DEPT_CODE)[index % 4]
    const day = dayjs().add(Math.floor(index / 3), 'day')
    return {
      DEPT_NAME,
      DOCTOR_NAME,
      DOCTOR_TITLE,
      STOP_TIME: `${day.format('YYYY-MM-DD')},${index % 2 ? '下午' : '上午'}`,
      STOP_REASON: reasons[index % reasons.length],
    }
  })
})
