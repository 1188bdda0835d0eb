import type { Code } from '@/common/records'
import type { Tone } from '@/common/status'

/** What people measure themselves. */
export type MeasureKind = 'weight' | 'pressure' | 'sugar' | 'sport'

/** How a value is judged; of the grades from 1 to 7 the last one is the worst. */
export interface Level {
  text: string
  grade: number
  tone?: Tone
}
const levels = (...texts: string[]) => texts.map((text, index): Level => ({ text, grade: index + 1 }))
/** Some way from normal is a warning, further off is danger. */
const judged = (all: Level[]) => {
  const normal = all.findIndex(({ text }) => text === '正常')
  return all.map((level, at): Level => {
    const distance = Math.abs(at - normal)
    return { ...level, tone: distance > 1 ? 'danger' : distance ? 'warning' : 'success' }
  })
}
const worst = (all: Level[]) =>
  all.map((level, at) => (at === all.length - 1 ? { ...level, grade: 7 } : level))

export const WEIGHT_LEVELS = judged(worst(levels('偏瘦', '正常', '偏胖', '肥胖', '重度肥胖')))
export const PRESSURE_LEVELS = judged(
  levels('偏低', '正常', '偏高', '轻度高压', '中度高压', '重度高压', '单纯收缩期高血压'),
)
export const SUGAR_LEVELS = judged(worst(levels('低血糖', '偏低', '正常', '偏高', '过高')))
export const INTENSITIES = levels('非常轻松', '很轻松', '尚轻松', '稍累', '累', '很累', '精疲力竭')

export const MEASURE_TIMES = ['空腹', '早餐后', '午餐前', '午餐后', '晚餐前', '晚餐后', '睡前']
export const EXERCISES = ['散步', '快走', '慢跑', '跑步', '游泳', '登山', '打球', '其他']

/** What a code stands for on its scale; nothing where there is no code, which is not 0. */
export const onScale = <T>(scale: readonly T[], code: Code | null | undefined): T | undefined =>
  /^\d+$/.test(String(code)) ? scale[Number(code)] : undefined
/** The level of a code or of a status such as "3-2"; what is on no scale is shown as it came. */
export function levelOf(scale: Level[], status: Code | null | undefined): Partial<Level> | undefined {
  const [code] = String(status ?? '').split('-')
  return onScale(scale, code) ?? (code && code !== 'null' ? { text: code } : undefined)
}

/** Where a value stands on its scale: the place of its level, and how far along that, in percent. */
export interface Standing {
  at: number
  offset: string
}

/** Upper ends of the levels by body-mass index; each belongs to the level below it. */
const ENDS = [18.5, 23.9, 26.9, 29.9]
export function standingOfWeight(index: Code | null | undefined): Standing | null {
  const bmi = parseFloat(String(index))
  if (!(bmi >= 0)) return null
  const found = ENDS.findIndex((end, at) => (at ? bmi <= end : bmi < end))
  const at = found < 0 ? ENDS.length : found
  const from = ENDS[at - 1] ?? 0
  const size = at === ENDS.length ? bmi : ENDS[at] - from
  return { at, offset: `${Math.round(((bmi - from) / size) * 100)}%` }
}

const OFFSETS: Record<string, string> = { 1: '16.7%', 2: '50%', 3: '83.3%' }
/** Of a status such as "3-2": the level, and where in it. */
export function standingOf(status: string | null | undefined): Standing | null {
  const [, at, offset] = /^\s*(\d+)(?:-(\d+))?/.exec(status ?? '') ?? []
  return at ? { at: Number(at), offset: OFFSETS[offset] ?? '0' } : null
}

export const exercisesIn = (codes: string | undefined) =>
  (codes ?? '')
    .split(',')
    .filter(Boolean)
    .map((code) => EXERCISES[Number(code)] ?? code)
