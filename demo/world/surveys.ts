import { store } from '../core/operations'
import { type Booking, bookings, isAhead, stateOf } from './bookings'

/** What somebody said of a doctor or a hospital. */
export interface Answer {
  items: { SCORE_VALUE?: string | number | null }[]
  score: number
  text: string
  /** Milliseconds. */
  at: number
  appended?: string
}
export type Side = 'doctor' | 'hospital'

const questions = {
  1: ['就诊环境', '排队等候时间', '标识与指引', '缴费与取药'],
  2: ['医生的服务态度', '病情讲解是否清楚', '看诊是否仔细'],
  3: ['医生查房是否及时', '病情讲解是否清楚', '医生的服务态度'],
  4: ['病房环境', '护理服务', '膳食'],
}
/** Stays have a question that is answered by yes or no. */
const choices: Partial<Record<string, string>> = {
  3: '术前或治疗前是否征得您的同意',
  4: '出院时是否收到费用清单',
}

export function questionsOf(type: string) {
  const items = (questions[type as '1'] ?? []).map((ITEM_NAME, index) => ({
    ITEM_ID: `${type}${index + 1}`,
    ITEM_NAME,
    SPECIAL_TYPE: '',
    SCORE_VALUE: '' as string | number,
  }))
  const choice = choices[type]
  if (choice)
    items.splice(1, 0, { ITEM_ID: `${type}9`, ITEM_NAME: choice, SPECIAL_TYPE: '1', SCORE_VALUE: '' })
  return items
}

const first = (type: string, stars: number[], text: string, daysAgo: number): Answer => ({
  items: questionsOf(type).map((item, index) => ({ ...item, SCORE_VALUE: stars[index] })),
  score: stars.reduce((sum, one) => sum + one, 0) / stars.length,
  text,
  at: Date.now() - daysAgo * 86_400_000,
})

/** By side and the id of the visit or the stay. */
export const answers = store(
  () =>
    new Map<string, Answer>([
      ['doctor 880003', first('2', [5, 5, 4], '讲解很耐心，把检查结果一项项说清楚了。', 39)],
      ['hospital 880003', first('1', [5, 3, 4, 4], '', 39)],
    ]),
)
export const answerOf = (side: Side, id?: string) => answers.value.get(`${side} ${id}`)

/** The mean of the stars; a question answered by yes or no does not count. */
export function scoreOf(items: { SCORE_VALUE?: unknown; SPECIAL_TYPE?: unknown }[] = []) {
  const stars = items.filter((item) => !item.SPECIAL_TYPE).map((item) => Number(item.SCORE_VALUE))
  return stars.length ? Number((stars.reduce((sum, one) => sum + one, 0) / stars.length).toFixed(1)) : 5
}

export function keepAnswer(side: Side, id: string, { items = [], text = '' }: Partial<Answer>) {
  const answer = { items, text, score: scoreOf(items), at: Date.now() }
  answers.value.set(`${side} ${id}`, answer)
  return answer.score
}

/** The patient has been there. */
export const isVisited = (booking: Booking) => stateOf(booking) === 'booked' && !isAhead(booking)
export const visitsOf = (userVsId?: string) =>
  bookings.value.filter((one) => one.USER_VS_ID === userVsId && !one.isDeleted && isVisited(one)).reverse()
