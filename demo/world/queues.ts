import { page } from '../core/pages'
import { store } from '../core/operations'
import { departmentsOf, doctorsOf } from './departments'
import { hospitalOf } from './hospitals'
import { serverTime } from './time'

/** A patient is called every half minute, until somebody calls by hand. */
const PACE = 30_000
const FIRST = 8
const OWN = 14
/** After so many the queue starts again, for whoever comes next. */
const ROUND = 10

const begin = (): { since?: number; before: number } => ({ since: Date.now(), before: 0 })
const calls = store(begin)
function called() {
  const { since, before } = calls.value
  return (before + (since ? Math.floor((Date.now() - since) / PACE) : 0)) % ROUND
}

/** Which screens a hospital shows its queues on, and what patients without a queue are told. */
interface Rule {
  about: string
  method: '0' | '1' | '2'
  hasOwn: boolean
  onlyOwn?: boolean
  code?: string
}
const usual: Rule = { about: '就诊者在两个科室候诊', method: '1', hasOwn: true }
const rules: Record<string, Rule> = {
  2201: { ...usual, method: '0' },
  2202: { ...usual, method: '2' },
  2203: { about: '预约成功，排队系统还在处理', method: '0', hasOwn: true, code: '00011' },
  2301: { about: '需要在分诊台查看；首先显示科室', method: '1', hasOwn: false, code: '00013' },
  2501: { about: '首先显示科室', method: '0', hasOwn: false },
  2601: {
    about: '今天没有待就诊的记录；只显示自己的排队',
    method: '1',
    hasOwn: true,
    onlyOwn: true,
    code: '00012',
  },
}
export const queueRuleOf = (hospitalId = '') => rules[hospitalId] ?? usual

/** Every doctor calls in turn, some a little ahead of the others. */
export function queuesOf(hospitalId: string, deptCode: string) {
  return doctorsOf(hospitalId, deptCode)
    .slice(0, 4)
    .map(({ DEPT_NAME, DOCTOR_NAME }, index) => ({
      DEPT_CODE: deptCode,
      DEPT_NAME,
      DOCTOR_NAME,
      DOCTOR_PIC: null,
      // The last one has not begun yet.
      CURRENT_CALL_NUMBER: index === 3 ? '' : FIRST + index + called(),
      CURRENT_CALL_TIME: index === 3 ? '' : serverTime(),
      // Who took a number now.
      PATIENT_NUMBER: 27 + index * 3,
      REMAINING_NUMBER: 18 + index * 2 - called(),
      QUEUE_LAST_NUMBER: 26 + index * 3,
      WAIT_TIME: 4,
      TYPE: 0,
      CLINIC_TYPE: index < 2 ? '0' : '1',
    }))
}

/** The patient waits at the first doctor, and later at one who has not begun. */
export function ownQueuesOf(hospitalId: string) {
  const [first, second = first] = departmentsOf(hospitalId)
  if (!first) return []
  return [
    {
      ...queuesOf(hospitalId, first.DEPT_CODE)[0],
      PATIENT_NUMBER: OWN,
      REMAINING_NUMBER: OWN - FIRST - called(),
    },
    { ...queuesOf(hospitalId, second.DEPT_CODE)[3], PATIENT_NUMBER: 3, REMAINING_NUMBER: 2 },
  ]
}

const byHand = '<a href="/demo/queues/next">现在叫下一位</a> <a href="/demo/queues/begin">从头开始</a>'
page(
  '/demo/queues',
  () =>
    `<p>每30秒叫一个号。${byHand}</p><ul>${Object.entries(rules)
      .map(([id, { about }]) => `<li>${hospitalOf(id)!.row.HOSPITAL_NAME}：${about}</li>`)
      .join('')}</ul>`,
  '排队叫号：哪家医院显示哪种情况，叫下一位',
)
page('/demo/queues/next', () => {
  calls.value = { before: called() + 1 }
  return `<p>已叫下一位，之后只手动叫号。${byHand}</p>`
})
page('/demo/queues/begin', () => {
  calls.value = begin()
  return '<p>已从头开始，每30秒叫一个号。</p>'
})
