import { expect, it } from 'vitest'
import { directionText, placesOf } from './lab_lines'

it.each([
  ['H', '↑ 偏高'],
  ['HH', '↑ 偏高'],
  ['↓', '↓ 偏低'],
  ['A', '！异常'],
  ['危急', '！危急'],
  ['N', ''],
  [null, ''],
])('a line marked %s says "%s"', (ABNORMAL_INDICATOR, said) => {
  // Only the laboratory judges, whatever the numbers are.
  expect(directionText({ ABNORMAL_INDICATOR, RESULT: '99', NORMAL_RANGE: '1-2' })).toBe(said)
})

it.each([
  ['6.5', '3.5-9.5', 50],
  ['980', '3.5-9.5', 97],
  ['35', '<1.0×10^2', undefined],
  ['阳性', '阴性', undefined],
  ['', '1-2', undefined],
])('"%s" at "%s" stands at %s', (result, range, at) => expect(placesOf(result, range)?.value).toBe(at))
