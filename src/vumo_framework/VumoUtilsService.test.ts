/*
 * Pins the exact output of the helpers for query text, encryption, digests, frame addresses and
 * dates. Many expected values are fixed strings, because servers and data already on devices
 * depend on them.
 */
import { describe, expect, it } from 'vitest'
import { aesDecrypt, aesEncrypt } from './cipher'
import { VumoUtilsService } from './VumoUtilsService'

const utils = new VumoUtilsService()

describe('query text, as the server checks it', () => {
  // Names sort by character code, so `A` comes before `a`. A list repeats its name, an empty list,
  // null and undefined vanish, and objects go as JSON without their `$$` names.
  it.each([
    [{ b: 'x y', a: [1, 2], c: null, d: undefined }, '/p?a=1&a=2&b=x+y'],
    [{ b: 1, A: 2, a: 3 }, '/p?A=2&a=3&b=1'],
    [{ a: '张@:$,;+&=/?#' }, '/p?a=%E5%BC%A0@:$,;%2B%26%3D%2F%3F%23'],
    [{ a: "it's (a) *~!" }, '/p?a=it%27s+(a)+*~!'],
    [{ a: { x: 1, $$hashKey: 2 }, b: [{ y: 'z' }] }, '/p?a=%7B%22x%22:1%7D&b=%7B%22y%22:%22z%22%7D'],
    [{ a: new Date(0), b: false, c: 0, d: '' }, '/p?a=1970-01-01T00:00:00.000Z&b=false&c=0&d='],
    [{ a: [] }, '/p'],
    [null, '/p'],
  ])('%j', (params, expected) => expect(utils.buildUrl('/p', params)).toBe(expected))

  it('goes on after parameters that the address has', () => {
    expect(utils.buildUrl('/p?op=x', { a: 1 })).toBe('/p?op=x&a=1')
  })

  it('is read without decoding, from pairs only', () => {
    // `b` has no "=" and `c=2=3` has two, so neither counts as a pair; of the two `a` the later
    // wins.
    expect(utils.parseUrlParams('a=1&b&c=2=3&a=4&d=%41+')).toEqual({ a: '4', d: '%41+' })
    expect(utils.parseUrlParams(null)).toEqual({})
  })
})

describe('what is kept on the device stays readable', () => {
  // The hex is written out, since a round trip alone would not notice a changed key or mode.
  // Sixteen characters give 32 digits, so a full block gets no extra padding.
  it.each([
    ['13800138000', '8f727e79fceda4436a646bd83dddacfb'],
    ['密码', '47617ad3f3ab45e9caa3217db88bcf0f'],
    ['0123456789abcdef', 'ce0a50fcf00df197ea21ea5e8b5e82ce'],
    ['abcdefghijklmnopqrst', '3e9f6595d23c5fb53e0a6a33708fb24ffe2bdd11b35835543847860f9350134b'],
    ['', ''],
  ])('%j', (text, hex) => {
    expect(aesEncrypt(text)).toBe(hex)
    expect(aesDecrypt(hex)).toBe(text)
  })

  it('refuses what it has not written', () => {
    expect(() => aesDecrypt('zz')).toThrow()
    // Valid hex, but only two bytes and no whole block. `VumoUpdateCache` relies on this throw to
    // treat a damaged value as none.
    expect(() => aesDecrypt('abcd')).toThrow()
  })
})

it('digests the bytes of a text', () => {
  expect(utils.SecurityUtils.md5('张三@@1')).toBe('7e65b2d2f00a6f7086ba62f470795fc2')
})

it.each([
  ['https://a.test/x', true],
  ['page/help.html', true],
  ['javascript:alert(1)', false],
  ['data:text/html,x', false],
  ['', false],
  [undefined, false],
])('%s may be shown in a frame: %s', (address, isAllowed) => {
  expect(utils.getUrl(address)).toBe(isAllowed ? address : '')
})

// Separators in the text may differ from the pattern. 30 February does not roll over into March
// but counts as unreadable.
it.each([
  ['2016-03-05', 'YYYY/MM/DD', '2016年03月05日 00:00'],
  ['2016/3/5', 'YYYY-MM-DD', '2016年03月05日 00:00'],
  ['20160305', 'YYYY-MM-DD', '2016年03月05日 00:00'],
  ['2016年3月5日 8:05', 'YYYY/MM/DD HH:mm:ss', '2016年03月05日 08:05'],
  ['2016-03-05T18:05:09.0', 'YYYY-MM-DD hh:mm:ss', '2016年03月05日 18:05'],
  ['2016-02-30', 'YYYY-MM-DD', '2016-02-30'],
  ['待定', 'YYYY-MM-DD', '待定'],
  ['', 'YYYY-MM-DD', ''],
  [null, 'YYYY-MM-DD', ''],
])('reads the date %j by %s', (text, pattern, shown) => {
  // Taken off their object, so these functions must work without `this`.
  const { formatFromString, formatFromDate, parse } = utils.DateUtils
  // Unreadable text is shown as it came, whereas `parse` yields no date for it and
  // `formatFromDate` then gives an empty text.
  expect(formatFromString(text, pattern, 'YYYY年MM月DD日 HH:mm')).toBe(shown)
  const date = parse(text, pattern)
  expect(formatFromDate(date, 'YYYY年MM月DD日 HH:mm')).toBe(date ? shown : '')
})
