import { expect, test } from 'vitest'
import { isOn, readsAsZero } from './flags'
import { groupByLetter, spell } from './letters'
import { mask } from './mask'
import { money, sumOf } from './money'
import { listIn, shorten } from './text'

test.each([
  ['610102195001011234', undefined, '610***********1234'],
  ['610102195001011234', 8, '610********1234'],
  ['610102500101123', 8, '610********1123'],
  ['13812345678', 4, '138****5678'],
  [13812345678, 4, '138****5678'],
  ['1234567', 8, '1234567'],
  ['XNSF000000123456', 8, ''],
  [null, 8, ''],
])('%s masked with %s stars is %s', (number, stars, shown) => {
  expect(mask(number, stars)).toBe(shown)
})

test.each([
  [12, '¥12.00'],
  ['12.5', '¥12.50'],
  [1.005, '¥1.01'],
  ['0', '¥0.00'],
  [-3.1, '-¥3.10'],
  ['¥1,200.10', '¥1200.10'],
  [1e-7, '¥0.00'],
  ['', ''],
  [null, ''],
  ['免费', ''],
])('the amount %s reads %s', (amount, text) => {
  expect(money(amount)).toBe(text)
})

test('sums are exact to the cent and leave out what is no amount', () => {
  expect(sumOf(['0.1', 0.2, null, ''])).toBe(0.3)
})

test('switches and zeros in every form the server sends', () => {
  expect([undefined, null, '', 0, '0', false, 'false'].map(isOn)).not.toContain(true)
  expect([1, '1', true, 'true', '2'].map(isOn)).not.toContain(false)
  expect([0, '0', '00', '0.00'].map(readsAsZero)).not.toContain(false)
  expect([undefined, null, '', '1', false].map(readsAsZero)).not.toContain(true)
})

test('lists inside texts', () => {
  expect(listIn('fees: [{"fee":"5"}] and [2]')).toEqual([{ fee: '5' }])
  expect(listIn([1])).toEqual([1])
  expect(listIn('[broken')).toBeNull()
  expect(listIn('[{broken}]')).toBeNull()
  expect(shorten('主任医师', 2)).toBe('主任...')
  expect(shorten('主任', 2)).toBe('主任')
})

test('records stand under the first letter of their pinyin', async () => {
  const names = ['神经内科', '儿科', '120急救', '内科']
  const [nerves, ...rest] = await spell(names)
  expect(nerves).toBe('SHENJINGNEIKE')
  const records = [nerves, ...rest].map((spelling, at) => ({ spelling, name: names[at] }))
  const groups = groupByLetter(records, (record) => record.spelling)
  expect(groups.map(({ group, items }) => group + items.map((item) => item.name))).toEqual([
    'E儿科',
    'N内科',
    'S神经内科',
    '#120急救',
  ])
})
