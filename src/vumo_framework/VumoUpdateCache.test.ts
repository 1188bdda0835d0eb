/*
 * Checks how a remembered login moves from its old form to the encrypted one, using real storage
 * that is emptied before each test.
 */
import { beforeEach, expect, it } from 'vitest'
import { aesEncrypt } from './cipher'
import { VumoCacheService } from './VumoCacheService'
import { VumoUpdateCache } from './VumoUpdateCache'

const storage = new VumoCacheService().getStorageCache()
const reader = new VumoUpdateCache(new VumoCacheService())

beforeEach(() => localStorage.clear())

it.each([
  ['user', '_app1', '13800138000', '13800138000'],
  ['pwd', '_app2', '\\141\\142\\143', 'abc'],
] as const)(
  'reads the %s of an older install and keeps it encrypted from then on',
  (kind, key, old, plain) => {
    // The octal codes 141, 142 and 143 are 97, 98 and 99, which spell "abc".
    expect(reader.newGetCache(old, kind)).toBe(plain)
    const kept = storage.get<string>(key)
    expect(kept).toBe(aesEncrypt(plain))
    expect(reader.newGetCache(kept, kind)).toBe(plain)
  },
)

it.each(['', null, undefined, 'undefined', 'null'])('finds no login in %j and writes nothing', (value) => {
  expect(reader.newGetCache(value, 'pwd')).toBe('')
  expect(localStorage.length).toBe(0)
})

it.each(['not hex', 'abcd', aesEncrypt('null')])('finds no login in the damaged value %j', (value) => {
  // With the flag set the value is taken as encrypted; without it, "not hex" would pass as an old
  // plain user name.
  storage.set('userflag', true)
  expect(reader.newGetCache(value, 'user')).toBe('')
})
