/*
 * Checks the search by running each typed text over the same three groups and comparing the texts
 * found, in order.
 */
import { expect, test } from 'vitest'
import { searchGroups } from './letter_search'

const groups = [
  { group: 'B', items: [{ text: '北京', pinyin: 'BeiJing' }, { text: '保定 (南)' }] },
  { group: 'N', items: [{ text: '南京', pinyin: 'NANJING' }] },
  { group: 'Z', items: [] },
]

test.each([
  ['', ['北京', '保定 (南)', '南京']],
  ['bj', ['北京']],
  ['JB', []],
  ['ng', ['北京', '南京']],
  ['nnn', ['南京']],
  ['京', ['北京', '南京']],
  ['(', ['保定 (南)']],
  ['.*', []],
])('"%s" finds %j', (typed, found) => {
  const shown = searchGroups(groups, typed)
  expect(shown.flatMap(({ items }) => items.map(({ text }) => text))).toEqual(found)
  // Group Z has no rows, so even the empty search, which matches every row, must drop it.
  expect(shown.every(({ items }) => items.length)).toBe(true)
})
