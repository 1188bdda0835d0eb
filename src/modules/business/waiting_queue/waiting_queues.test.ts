/*
 * Checks how the number of people ahead is worded and which doctors a search finds, both on plain
 * rows without a server.
 */
import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import { showWaiting } from './WaitingQueueClinicService'
import { searchQueues } from './WaitingQueueDeptService'

it.each([
  [-2, '已过号'],
  [0, '剩余0人'],
  [undefined, '- -'],
])('%s people before the patient read %s', (REMAINING_NUMBER, count) => {
  startTestApp()
  expect(showWaiting({ REMAINING_NUMBER }).count).toBe(count)
})

const doctor = (DOCTOR_NAME: string, FULL_UPPER_SPELL: string) => ({ DOCTOR_NAME, FULL_UPPER_SPELL })
const departments = [
  {
    DEPT_NAME: '内科学',
    FULL_UPPER_SPELL: 'NEIKEXUE',
    QUEUE_CURRENT_CALL_NUMBER_EXT_LIST: [doctor('沈清和', 'SHENQINGHE'), doctor('陆一舟', 'LUYIZHOU')],
  },
  {
    DEPT_NAME: '外科',
    FULL_UPPER_SPELL: 'WAIKE',
    QUEUE_CURRENT_CALL_NUMBER_EXT_LIST: [doctor('沈(明)', 'SHENMING')],
  },
  { DEPT_NAME: '内科门诊', FULL_UPPER_SPELL: 'NEIKEMENZHEN' },
]

// NEIKX finds NEIKEXUE because letters may be left out after the fourth, whereas NEKE breaks the
// first four. A bracket is searched for literally. 内科门诊 has no doctors, so only the blank search,
// which filters nothing, returns it.
it.each([
  ['neik', [2]],
  ['NEIKX', [2]],
  ['NEKE', []],
  ['内科', [2]],
  ['陆一', [1]],
  ['沈', [1, 1]],
  ['(', [1]],
  [' ', [2, 1, undefined]],
])('finds the doctors that "%s" means', (typed, counts) =>
  expect(
    searchQueues(departments, typed).map((found) => found.QUEUE_CURRENT_CALL_NUMBER_EXT_LIST?.length),
  ).toEqual(counts),
)
