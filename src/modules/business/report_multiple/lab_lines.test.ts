import { expect, it } from 'vitest'
import { createApp, nextTick } from 'vue'
import { placeOf, resultLineOf } from './lab_lines'
import LabLines from './LabLines.vue'

it.each([
  ['H', '99', 'high', '↑ 偏高'],
  ['HH', '99', 'high', '↑ 偏高'],
  ['↓', '99', 'low', '↓ 偏低'],
  ['A', '99', 'abnormal', '！异常'],
  ['', '12.4 ↑', 'high', '↑ 偏高'],
  ['危急', '7.1↑', 'other', '危急'],
  ['N', '99', undefined, undefined],
  [null, '99', undefined, undefined],
])('a line marked %s with the result %s is %s, "%s"', (ABNORMAL_INDICATOR, RESULT, tone, said) => {
  // Only the laboratory judges, whatever the numbers are.
  const { mark } = resultLineOf({ ABNORMAL_INDICATOR, RESULT, NORMAL_RANGE: '1-2' })
  expect([mark?.tone, mark?.text]).toEqual([tone, said])
})

it.each([
  ['6.5', '3.5-9.5', 50],
  ['980', '3.5 ~ 9.5', 97],
  ['-4', '-6--2', 50],
  ['35', '<1.0×10^2', undefined],
  ['35', '3.5--9.5', undefined],
  ['阳性', '阴性', undefined],
  ['', '1-2', undefined],
])('"%s" at "%s" stands at %s', (result, range, at) => expect(placeOf(result, range)?.value).toBe(at))

it.each([
  [false, [true, true, true]],
  [true, [false, true, true]],
])('opening a line closes the one before: %s', async (oneOpen, open) => {
  const page = document.createElement('div')
  const lines = ['甲', '乙', '丙'].map((REPORT_ITEM_NAME, at) => ({ REPORT_ITEM_NAME, isOpen: at === 2 }))
  createApp(LabLines, { lines, oneOpen }).mount(page)
  const buttons = [...page.querySelectorAll('button')]
  buttons[0].click()
  buttons[1].click()
  await nextTick()
  expect(buttons.map((button) => button.ariaExpanded ?? button.getAttribute('aria-expanded'))).toEqual(
    open.map(String),
  )
})
