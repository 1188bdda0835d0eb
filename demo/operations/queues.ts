/*
 * Tells how the queues of a hospital stand, both for whole departments and for the user's own
 * patient. queueRuleOf decides what a hospital offers, and departments, doctors and queues are
 * joined with it on each request. The user's own queues need a selected patient and a rule without
 * a code.
 */
import { operation, Refusal, reply } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { departmentsOf, doctorsOf } from '../world/departments'
import { selectedPatient } from '../world/patients'
import { ownQueuesOf, queueRuleOf, queuesOf } from '../world/queues'
import { spellingOf } from '../world/spelling'
import { openHospital } from './hospitals'

const SORT = 'sortquery/action/SortQueryActionC.jspx'
const QUEUING = 'sortquery/action/QueuingActionC.jspx'

operation(SORT, 'getSortParams', ({ params }) => {
  // A rule may leave out onlyOwn. The app gets the two flags in different forms, one as 'true' or
  // 'false', the other as '1' or '0'.
  const { method, hasOwn, onlyOwn = false } = queueRuleOf(params.hospitalID)
  return reply({
    QUEUE_METHOD_CHOOSE: method,
    HAS_USER_QUEUELIST: String(hasOwn),
    ONLY_USERQUEUE_INFO: onlyOwn ? '1' : '0',
  })
})

// The values vary by position: every seventh department has no queue, and the times repeat after
// four, so the sixth gets 75 again.
operation(SORT, 'getSortDeptList', ({ params }) => ({
  rows: departmentsOf(openHospital(params.hospitalId).row.HOSPITAL_ID).map((department, index) => ({
    ...department,
    FULL_UPPER_SPELL: spellingOf(department.DEPT_NAME),
    HAS_QUEUE: index % 7 === 6 ? '0' : '1',
    AVERAGE_TIME: [20, 75, 45, 0][index % 4],
  })),
}))

operation(SORT, 'getQueueDeptList', ({ params }) => ({
  rows: queuesOf(openHospital(params.hospitalID).row.HOSPITAL_ID, params.deptCode ?? ''),
}))

operation(
  SORT,
  'getUserQueueList',
  (call) => {
    const { HOSPITAL_ID } = openHospital(call.params.hospitalID).row
    const { code } = queueRuleOf(HOSPITAL_ID)
    // The patient is checked first, so the hospital's code is seen only by somebody who has
    // selected one. That code is returned as an answer with empty data, not thrown.
    if (!selectedPatient(ownAccount(call), HOSPITAL_ID)) throw new Refusal('请先选择就诊者')
    if (code) return reply({ resultCode: code, data: null })
    return { rows: ownQueuesOf(HOSPITAL_ID) }
  },
  { login: true },
)

/** Numbers that were called before, the latest first. */
const calledBefore = (current: string | number) =>
  current
    ? [1, 2, 3].map((before) => ({
        PATIENT_NUMBER: Number(current) - before,
        CALLED_TIME: Date.now() - before * 180_000,
      }))
    : null

operation(
  QUEUING,
  'getQueuingOfUserActionC',
  (call) => {
    const { HOSPITAL_ID } = openHospital(call.params.hospitalID).row
    // The same two conditions as in getUserQueueList, but here they just empty the list, so the
    // notice is shown either way. For a current number of 12, calledBefore gives 11, 10 and 9,
    // called 3, 6 and 9 minutes ago, and null if there is no number.
    const isWaiting = !!selectedPatient(ownAccount(call), HOSPITAL_ID) && !queueRuleOf(HOSPITAL_ID).code
    return {
      TITLE: '候诊须知',
      TEXT: '过号后请到分诊台重新排队。',
      USER_LIST: !isWaiting
        ? []
        : ownQueuesOf(HOSPITAL_ID).map((row) => ({
            ...row,
            T_QUEUE_CALLED_NUMBER_LIST: calledBefore(row.CURRENT_CALL_NUMBER),
          })),
    }
  },
  { login: true },
)

operation(QUEUING, 'getQueuingDeptActionC', ({ params }) => {
  const { HOSPITAL_ID, HOSPITAL_NAME } = openHospital(params.hospitalID).row
  return departmentsOf(HOSPITAL_ID).map((department) => {
    // Doctors and queues are paired by position. Cutting the doctors to the number of queues
    // ensures that queues[index] exists; queues beyond the last doctor are not shown.
    const queues = queuesOf(HOSPITAL_ID, department.DEPT_CODE)
    return {
      ...department,
      FULL_UPPER_SPELL: spellingOf(department.DEPT_NAME),
      QUEUE_CURRENT_CALL_NUMBER_EXT_LIST: doctorsOf(HOSPITAL_ID, department.DEPT_CODE)
        .slice(0, queues.length)
        .map((doctor, index) => ({
          ...doctor,
          HOSPITAL_ID,
          HOSPITAL_NAME,
          FULL_UPPER_SPELL: spellingOf(doctor.DOCTOR_NAME),
          CURRENT_CALL_NUMBER: queues[index].CURRENT_CALL_NUMBER,
          // Some see only patients who were sent to them.
          DOCTOR_STATUS: index === 2 ? -1 : 1,
        })),
    }
  })
})
