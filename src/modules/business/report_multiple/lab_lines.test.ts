import { expect, it } from 'vitest'
import { deviations, isAllInside, limitsOf, placesOf, standingOf, withSides } from './lab_lines'

const glucose = (RESULT: string) => ({ RESULT, NORMAL_RANGE: '3.9-6.1' })

it.each([
  ['3.5-9.5', { low: 3.5, high: 9.5 }],
  ['125--350', { low: 125, high: 350 }],
  ['(-2.0 ～ 3.0)', { low: -2, high: 3 }],
  ['<5.2', { high: 5.2, isOpen: true }],
  ['≥1.04', { low: 1.04 }],
  ['3.9-6.1mmol/L', { low: 3.9, high: 6.1 }],
  ['125-350×10^9/L', { low: 125, high: 350 }],
  ['4-10 10^9/L', { low: 4, high: 10 }],
  ['0-5 个/HP', { low: 0, high: 5 }],
  ['<=90 mL/min/1.73m2', { high: 90 }],
  ['(3.5-9.5)×10^9/L', { low: 3.5, high: 9.5 }],
  ['11-14.5s', { low: 11, high: 14.5 }],
  ['-6--2', { low: -6, high: -2 }],
  ['130-175 male', null],
  ['130-175M', null],
  ['3.1-5.2 ideal', null],
  ['<1/10', null],
  ['4.3-5.8（男） 3.8-5.1（女）', null],
  ['4.3-5.8 男', null],
  ['9-3', null],
  ['阴性', null],
  ['1:40', null],
  ['', null],
])('reads the limits of "%s"', (range, limits) => expect(limitsOf(range)).toEqual(limits))

it.each([
  ['inside', '6.5', '3.5-9.5', (at: number) => at === 50],
  ['below', '2', '3.5-9.5', (at: number) => at < 30],
  ['above', '11.8', '3.5-9.5', (at: number) => at > 70],
  ['far above, still on the line', '980', '3.5-9.5', (at: number) => at === 97],
  ['above an upper limit', '18.6', '<10', (at: number) => at > 70],
  ['below a lower limit', '0.8', '>1.04', (at: number) => at < 30],
])('a value %s its range stands there', (_, result, range, stands) => {
  const { value, from, to } = placesOf(result, range)!
  expect(stands(value)).toBe(true)
  expect(value > 0 && value < 100 && from < to).toBe(true)
})

it('what is no plain number gets no place on a line', () => {
  expect([placesOf('<0.5', '0-5'), placesOf('阳性', '阴性'), placesOf('1.2', '')]).toEqual([null, null, null])
})

it.each([
  ['>200', '0-10', 'H'],
  ['>200', '0-500', undefined],
  ['12.4', '3.9-6.1mmol/L', 'H'],
  ['0.04', '<0.04', 'H'],
  ['0.04', '≤0.04', 'inside'],
  ['<0.04', '<0.04', 'inside'],
  ['<0.5', '0-5', 'inside'],
  ['<0.5', '0.3-5', undefined],
  ['<0.5', '0.5-5', 'L'],
  ['＞90', '>60', 'inside'],
  ['≥70', '>60', 'inside'],
  ['3-5', '0-3/HP', undefined],
  [' 阴性', '阴性 ', 'inside'],
  ['阳性', '阴性', undefined],
  ['5', '', undefined],
  ['', '', undefined],
])('"%s" at "%s" is %s', (result, range, standing) => expect(standingOf(result, range)).toBe(standing))

it.each([
  ['all inside', [{ RESULT: '5', NORMAL_RANGE: '3-9' }], true],
  ['one that cannot be judged', [{ RESULT: '5', NORMAL_RANGE: '3-9' }, { RESULT: '弱阳性' }], false],
  [
    'a laboratory that leaves fields empty',
    [{ RESULT: null, NORMAL_RANGE: null, ABNORMAL_INDICATOR: null }],
    false,
  ],
  ['numbers that are no texts', [{ RESULT: 5, NORMAL_RANGE: '3-9' }], true],
  ['a mark that nobody knows', [{ RESULT: '5', NORMAL_RANGE: '3-9', ABNORMAL_INDICATOR: 'Q' }], false],
  ['a pointer to another page', [{ RESULT: '见报告', NORMAL_RANGE: '见报告' }], false],
  ['no lines at all', [], false],
])('nothing is said to be normal without knowing it: %s', (_, lines, isKnown) =>
  expect(isAllInside(withSides(lines))).toBe(isKnown),
)

it('goes by what the laboratory marked, not by the numbers', () => {
  const lines = [
    { REPORT_ITEM_NAME: '甲', ABNORMAL_INDICATOR: 'H' },
    { REPORT_ITEM_NAME: '乙', RESULT: '99', NORMAL_RANGE: '1-2' },
    { REPORT_ITEM_NAME: '丙', ABNORMAL_INDICATOR: 'L' },
    { REPORT_ITEM_NAME: '丁', ABNORMAL_INDICATOR: 'A' },
  ]
  expect(deviations(withSides(lines))).toEqual({ high: ['甲'], low: ['丙'], other: ['丁'] })
})

it('goes by the numbers where the laboratory has marked nothing', () => {
  const lines = ['0.5', '1.5', '2.4'].map((RESULT) => ({
    ...{ REPORT_ITEM_NAME: RESULT, RESULT, NORMAL_RANGE: '1-2' },
    ABNORMAL_INDICATOR: '',
  }))
  expect(deviations(withSides(lines))).toEqual({ high: ['2.4'], low: ['0.5'], other: [] })
})

it.each([
  ['a critical one beside another', { ABNORMAL_INDICATOR: 'HH' }, 'H'],
  ['arrows', { ABNORMAL_INDICATOR: '↓↓' }, 'L'],
  ['a word', { ABNORMAL_INDICATOR: '偏高' }, 'H'],
  ['an arrow behind the result', { RESULT: '12.4↑', NORMAL_RANGE: '3.9-6.1' }, 'H'],
  ['a number outside, with a mark that nobody knows', { ...glucose('12.4'), ABNORMAL_INDICATOR: '1' }, 'H'],
  ['what is found though it should not be', { RESULT: '弱阳性(±)', NORMAL_RANGE: '阴性(-)' }, 'A'],
  ['crosses', { RESULT: '2+', NORMAL_RANGE: '-' }, 'A'],
  ['found normal by the laboratory', { ...glucose('12.4'), ABNORMAL_INDICATOR: 'N' }, ''],
  ['not marked by a laboratory that marks', glucose('12.4'), undefined],
])('no finding is left out beside one that is marked: %s', (_, line, mark) => {
  const [, found] = withSides([{ REPORT_ITEM_NAME: '甲', ABNORMAL_INDICATOR: 'H' }, line])
  expect(found.ABNORMAL_INDICATOR).toBe(mark)
})
