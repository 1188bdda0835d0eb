/*
 * Checks the small helpers that turn what servers and people write into what a screen shows:
 * masked numbers, amounts, times, codes, statuses, lists, headings, letters, links and places.
 * Tables of input and expected output are run against the helpers directly, with no screen and no
 * server. The rows dwell on the edges: null, empty texts, numbers in place of texts, and values
 * that are just too short or hold no amount.
 */
import { expect, test } from 'vitest'
import { rowNamedIn } from './complaints'
import { clockText } from './Countdown'
import { isCode, isOn } from './flags'
import { underHeadings } from './headings'
import { groupByLetter, spell } from './letters'
import { mask } from './mask'
import { money, sumOf } from './money'
import { toWebAddress } from './outside'
import { placeText } from './region'
import { statusOf } from './status'
import { listIn, shorten } from './text'

// Without `stars` a number keeps its length: 18 characters become 3 shown, 11 stars and 4 shown.
// `stars: 8` fixes the count, so 18 and 15 characters both come out 15 long. Seven characters are
// just the 3 and 4 that stay readable, so nothing is hidden.
test.each([
  ['610102195001011234', {}, '610***********1234'],
  ['610102195001011234', { stars: 8 }, '610********1234'],
  ['610102500101123', { stars: 8 }, '610********1123'],
  [13812345678, {}, '138****5678'],
  ['1234567', { stars: 8 }, '1234567'],
  ['司马青云', { start: 1, end: 0, stars: 1 }, '司*'],
  ['XNSF000000123456', {}, ''],
  [null, {}, ''],
])('%s masked with %o is %s', (number, options, shown) => {
  expect(mask(number, options)).toBe(shown)
})

// 1.005 is stored slightly below its decimal value, so plain `toFixed(2)` would give 1.00. 1e-7
// turns into a text with an exponent, and -0.001 must not leave a minus before zero. What is no
// amount reads as nothing, not as ¥0.00.
test.each([
  [12, '¥12.00'],
  ['12.5', '¥12.50'],
  [1.005, '¥1.01'],
  ['0', '¥0.00'],
  [-3.1, '-¥3.10'],
  ['¥1,200.10', '¥1200.10'],
  [1e-7, '¥0.00'],
  [-0.001, '¥0.00'],
  ['', ''],
  [null, ''],
  ['免费', ''],
])('the amount %s reads %s', (amount, text) => {
  expect(money(amount)).toBe(text)
})

test('amounts beside a sign, and with more decimals', () => {
  expect([money(-2, { sign: '' }), money('0.1255', { decimals: 3 })]).toEqual(['-2.00', '¥0.126'])
})

// Plain addition makes 0.1 + 0.2 a little more than 0.3, and `toBe` would notice. The second sum
// keeps its four decimals: it is not rounded to cents.
test('sums are exact and leave out what is no amount', () => {
  expect(sumOf(['0.1', 0.2, null, ''])).toBe(0.3)
  expect(sumOf([0.005, '0.0012'])).toBe(0.0062)
})

// 7325 seconds are 2 hours, 2 minutes and 5 seconds. A pattern without hours lets the minutes run
// on, 2 * 60 + 2 = 122; a doubled letter pads to two digits, and fractions of a second are
// dropped.
test.each([
  [0, undefined, '0:00'],
  [65, undefined, '1:05'],
  [7325.4, undefined, '2:02:05'],
  [7325, 'm:ss分钟', '122:05分钟'],
  [65, 'mm分ss秒', '01分05秒'],
])('%s seconds in %s read %s', (seconds, pattern, text) => {
  expect(clockText(seconds, pattern)).toBe(text)
})

// Further arguments are alternatives. Empty and null are not the code 0, although `Number` makes 0
// of both.
test('codes come as numbers or texts', () => {
  expect([1, '1', ' 1'].map((value) => isCode(value, 1))).not.toContain(false)
  expect([undefined, null, '', '10', 0].map((value) => isCode(value, 1, 2))).not.toContain(true)
  expect([isCode('', 0), isCode(null, 0), isCode(0, '0')]).toEqual([false, false, true])
})

// "0" and "false" are texts that JavaScript takes for true, so a plain truth test would fail here.
test('switches in every form the server sends', () => {
  expect([undefined, null, '', 0, '0', false, 'false'].map(isOn)).not.toContain(true)
  expect([1, '1', true, 'true', '2'].map(isOn)).not.toContain(false)
})

test('a status brings its colour along', () => {
  expect(statusOf('red|退款失败')).toEqual({ tone: 'danger', text: '退款失败' })
  expect(statusOf('已到账')).toEqual({ tone: 'plain', text: '已到账' })
  expect(statusOf(null)).toEqual({ tone: 'plain', text: '' })
})

// `at` is the row's first position, and adding the array to the heading joins the positions with
// commas: "B0,2" is heading B with rows 0 and 2. The row without a heading comes under an empty
// one, hence the bare "3".
test('each row stands under one heading, in the order of the first ones', () => {
  const rows = ['B', 'AB', 'B', null].map((heading, at) => ({ heading, at }))
  const groups = underHeadings(rows, ({ heading }) => heading)
  expect(groups.map(({ heading, rows }) => heading + rows.map(({ at }) => at))).toEqual(['B0,2', 'AB1', '3'])
})

// Only the first bracketed part counts, so "[2]" is passed over. "[broken" has no closing bracket
// and "[{broken}]" is no JSON; both give null, not an empty list.
test('lists inside texts', () => {
  expect(listIn('fees: [{"fee":"5"}] and [2]')).toEqual([{ fee: '5' }])
  expect(listIn([1])).toEqual([1])
  expect(listIn('[broken')).toBeNull()
  expect(listIn('[{broken}]')).toBeNull()
  expect(shorten('主任医师', 2)).toBe('主任...')
  expect(shorten('主任', 2)).toBe('主任')
})

// The groups follow the alphabet, not the order of the names, and what begins with no letter goes
// under "#" at the end.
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

// A message may name a field by part of its label, but a label that fits exactly wins over a
// longer one, wherever it stands. In the last row 密码 ends both labels, and no row is named.
test.each([
  ['手机号不能为空！', ['新手机号', '验证码'], '新手机号'],
  ['手机号不能为空！', ['新手机号', '手机号'], '手机号'],
  ['新密码不能为空！', ['密码', '新密码'], '新密码'],
  ['密码错误', ['新密码', '确认密码'], undefined],
])('%s among %o is about %s', (text, labels, named) => {
  const rows = labels.map((label) => ({ label, complain() {}, forget() {} }))
  expect(rowNamedIn(text, rows)?.label).toBe(named)
})

test.each([
  [' www.example.invalid/a ', 'http://www.example.invalid/a'],
  ['https://example.invalid', 'https://example.invalid'],
  ['javascript:alert(1)', 'javascript:alert(1)'],
  [12345, '12345'],
])('the link %j leads to %s', (link, address) => {
  expect(toWebAddress(link)).toBe(address)
})

// The match ends at the blank, so the hyphen in "12-3号" stays. The repeated 北京市 and the filler
// 省直辖县 drop out. 幸福里 does not end in 省, 市 or 区, so that text is not taken for a list of places.
test.each([
  ['北京市-北京市-朝阳区 澄湖东路12-3号', '北京市朝阳区 澄湖东路12-3号'],
  ['浙江省-杭州市-西湖区', '浙江省杭州市西湖区'],
  ['河南省-省直辖县-济源市', '河南省济源市'],
  ['香港特别行政区', '香港特别行政区'],
  ['幸福里-东区', '幸福里-东区'],
  [null, ''],
])('the place %s reads %s', (address, text) => {
  expect(placeText(address)).toBe(text)
})
