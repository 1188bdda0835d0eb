import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { ageText } from '@/common/age'
import { birthDateOf, sexOf } from '@/common/identity'
import type { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { CenterUtilService } from './CenterUtilService'

let said: string | undefined
const message = { broadcast: ({ content }) => (said = content) } as VumoMessageService
const i18n = { get: (_key, text) => text } as VumoI18nService
const checks = new CenterUtilService(message, i18n)
beforeEach(() => (said = undefined))

type Check = 'validateMobil' | 'validateIdNo' | 'validateCheckCode' | 'validatePassWord' | 'validateGuideNum'
const OK = undefined
const ID_FORMAT = '请输入正确的身份证格式！'
const PHONE_FORMAT = '手机号格式或长度错误！'

test.each<[Check, string | undefined, string | undefined]>([
  ['validateMobil', '13800138000', OK],
  ['validateMobil', ' +8613800138000 ', OK],
  ['validateMobil', '12800138000', PHONE_FORMAT],
  ['validateMobil', '1380013800', PHONE_FORMAT],
  ['validateMobil', '1|800138000', PHONE_FORMAT],
  ['validateMobil', '0', '手机号不能为空！'],
  ['validateIdNo', '11010519491231002X', OK],
  ['validateIdNo', '11010519491231002x', ID_FORMAT],
  ['validateIdNo', '110105194912310021', ID_FORMAT],
  ['validateIdNo', '1101051949123100', ID_FORMAT],
  ['validateIdNo', '110105491231002', OK],
  ['validateIdNo', undefined, '身份证不能为空！'],
  ['validateCheckCode', '1234', OK],
  ['validateCheckCode', 'a', OK],
  ['validateCheckCode', '12a4', ' 请输入正确验证码'],
  ['validateCheckCode', '', '验证码不能为空！'],
  ['validatePassWord', 'abc123', OK],
  ['validatePassWord', '000000', '密码不能为空！'],
  ['validatePassWord', 'abc密码1', '密码不能包含汉字！'],
  ['validatePassWord', 'abc 123', ' 密码必须字母、数字或者特殊字符(!@#$*_ )！'],
  ['validatePassWord', 'a1234567890123456', '密码必须小于17位！'],
  ['validatePassWord', 'abc12', '密码必须大于5位！'],
  ['validateGuideNum', '', OK],
  ['validateGuideNum', '12345', OK],
])('%s of "%s" says %s', (check, value, refusal) => {
  expect(checks[check](value)).toBe(refusal === OK)
  expect(said).toBe(refusal)
})

test('a guide number is refused without a message', () => {
  expect(['01234', '123456'].map((number) => checks.validateGuideNum(number))).toEqual([false, false])
  expect(said).toBeUndefined()
})

test('what was escaped comes back, Chinese included', () => {
  expect(checks.encrypt('abc')).toBe('\\141\\142\\143')
  expect(checks.decrypt(checks.encrypt('张三 a1'))).toBe('张三 a1')
})

describe('what an ID number or a birth date tells', () => {
  beforeEach(() => {
    localStorage.clear()
    vi.useFakeTimers({ now: new Date(2024, 2, 15) })
  })
  afterEach(() => void vi.useRealTimers())

  test.each([
    ['2014-03-16', '9岁'],
    ['2014-03-15', '10岁'],
    ['2023-11-20', '4个月'],
    ['2024-03-02', '1个月'],
    ['2025-01-01', ''],
    ['not a date', ''],
    ['2024', '3个月'],
    ['', ''],
  ])('born %s: %s', (date, age) => expect(ageText(date)).toBe(age))

  test('the age is that of today, whatever day the phone shows', () => {
    const { SERVER_TIME } = CACHE_CONSTANTS.STORAGE_CACHE
    localStorage.setItem(SERVER_TIME, JSON.stringify({ value: '2024-03-16 08:00:00', timestamp: Date.now() }))
    expect(ageText('2014-03-16')).toBe('10岁')
  })

  test.each([
    ['11010519491231002X', '1949-12-31', 2],
    ['110105491231001', '1949-12-31', 1],
    ['110105194913310021', '', 2],
    ['XNSF20240101000001', '', 2],
    ['1101051949', '', undefined],
  ])('%s', (idNo, birthDate, sex) => {
    expect([birthDateOf(idNo), sexOf(idNo)]).toEqual([birthDate, sex])
  })
})
