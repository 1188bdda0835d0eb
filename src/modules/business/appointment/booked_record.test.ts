import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { timeText } from '@/common/dates'
import {
  isExpired,
  isFailed,
  isRecordOf,
  isUnexpired,
  isVisitOver,
  messageHeading,
  type RecordCodes,
  stands,
  statusColour,
  statusFlag,
  visitTime,
} from './booked_record'

const [ORANGE, GREEN, RED] = ['#ff9900', '#5baa8a', '#ff777a']

it.each<[RecordCodes, string, string | undefined, string | undefined]>([
  [{ TYPE: '0', APPOINT_TYPE: '1' }, '1', '取号信息', GREEN],
  [{ TYPE: '0', APPOINT_TYPE: '1', CONSULTATION_FLAG: 'MDT' }, '1', '温馨提示', GREEN],
  [{ TYPE: '0', APPOINT_TYPE: '3' }, '1', undefined, GREEN],
  [{ TYPE: '0', APPOINT_TYPE: '4' }, '2', '失败原因', RED],
  [{ TYPE: '1', REGIST_TYPE: '4' }, '1', undefined, GREEN],
  [{ TYPE: '1', REGIST_TYPE: '8', APPOINT_TYPE: '1' }, '3', undefined, ORANGE],
  [{ TYPE: '2', APPOINT_TYPE: '13' }, '1', undefined, GREEN],
  [{ TYPE: '2', APPOINT_TYPE: '7' }, '-1', undefined, ORANGE],
  [{ TYPE: 0, APPOINT_TYPE: 7 }, '3', undefined, GREEN],
  [{ TYPE: '0', APPOINT_TYPE: '1', IS_SHOW_SIGNTYPE: 1, SIGN_TYPE: '0' }, '1', '取号信息', ORANGE],
  [{ TYPE: '0', APPOINT_TYPE: '1', IS_SHOW_SIGNTYPE: 1, SIGN_TYPE: 3 }, '1', '取号信息', undefined],
  [{ TYPE: '5', APPOINT_TYPE: '1' }, '-1', undefined, undefined],
])('%j reads %s %s in %s', (record, flag, heading, colour) => {
  expect([statusFlag(record), messageHeading(record), statusColour(record)]).toEqual([flag, heading, colour])
})

it.each<[RecordCodes, string]>([
  [{ TYPE: 0, APPOINT_TYPE: 7 }, 'stands'],
  // Booked, though it has no flag; asked for, though it is red.
  [{ TYPE: '0', APPOINT_TYPE: '5' }, 'stands'],
  [{ TYPE: '2', APPOINT_TYPE: '0' }, 'stands'],
  [{ TYPE: '2', APPOINT_TYPE: '6' }, 'failed expired'],
  [{ TYPE: '0', APPOINT_TYPE: '6' }, 'failed expired'],
  [{ TYPE: '1', REGIST_TYPE: 3 }, 'expired'],
  [{}, ''],
])('%j comes to: %s', (record, expected) => {
  const found = { stands: stands(record), failed: isFailed(record), expired: isExpired(record) }
  const names = Object.entries(found).flatMap(([name, is]) => (is ? name : []))
  expect(names.join(' ')).toBe(expected)
})

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-05T09:10:00') }))
afterEach(() => {
  localStorage.clear()
  vi.unstubAllEnvs()
  vi.useRealTimers()
})

it.each([
  ['上午/08:00-08:30', '2026/03/05', false],
  ['上午/9:30', '2026/03/05', true],
  ['2026/03/05 9:30-10:00', '2026/03/05', true],
  ['2026/03/05 9:05', '2026/03/05', false],
  ['上午/08:00', '2026/03/06', true],
  ['上午/10:00', '2026/03/04', false],
])('a visit at %s on %s is still to come: %s', (CLINIC_DURATION, day, isAhead) => {
  const record = { APPOINT_TYPE: '1', VISIT_STATUS: 0, CLINIC_DURATION }
  expect(isUnexpired(record, day)).toBe(isAhead)
  for (const VISIT_STATUS of ['0', '', undefined])
    expect(isUnexpired({ ...record, VISIT_STATUS }, day)).toBe(isAhead)
  expect(isUnexpired({ ...record, VISIT_STATUS: 1 }, day)).toBe(false)
  expect(visitTime(record)).toMatch(/^\d\d?:/)
})

it.each([
  ['上午/', '上午'],
  ['上午/08:00-08:30', '08:00-\u206008:30'],
  ['下午', '下午'],
  ['普通号/', ''],
  [undefined, ''],
])('the time of a visit at %s is %s', (CLINIC_DURATION, time) =>
  expect(visitTime({ CLINIC_DURATION })).toBe(time),
)

it('a phone that is set to another day, or to the time of Tokyo, says the same', () => {
  vi.stubEnv('TZ', 'Asia/Tokyo')
  vi.setSystemTime(new Date('2026-03-06T09:10:00+08:00'))
  const clock = { value: '2026-03-05 09:10:00', timestamp: Date.now() }
  localStorage.setItem('serviceTime', JSON.stringify(clock))
  vi.advanceTimersByTime(60_000)
  const at = (CLINIC_DURATION: string) => ({ TYPE: '0', APPOINT_TYPE: '1', VISIT_STATUS: 0, CLINIC_DURATION })
  const day = '2026/03/05'
  expect(['09:11', '09:12'].map((time) => isUnexpired(at(time), day))).toEqual([false, true])
  expect(['08:00-09:10', '08:00-09:30'].map((time) => isVisitOver(at(time), day))).toEqual([true, false])
  expect(timeText(new Date('2026-03-05T14:05:00+08:00'))).toBe('3月5日 14:05')
})

it('what the hospital has not said yes to yet may be deleted from its day on', () => {
  const record = { TYPE: '0', APPOINT_TYPE: '0' }
  expect(['2026/03/05', '2026/03/06'].map((day) => isUnexpired(record, day))).toEqual([false, true])
})

it.each<[RecordCodes, string, boolean]>([
  [{ CLINIC_DURATION: '上午/08:00-09:30' }, '2026/03/05', false],
  [{ CLINIC_DURATION: '上午/08:00-09:00' }, '2026/03/05', true],
  [{ CLINIC_DURATION: '上午/08:00' }, '2026/03/05', false],
  [{ CLINIC_DURATION: '全天' }, '2026/03/05', false],
  [{ CLINIC_DURATION: '上午/08:00' }, '2026/03/04', true],
  [{ CLINIC_DURATION: '上午/10:00-10:30', VISIT_STATUS: '2' }, '2026/03/05', true],
  [{ APPOINT_TYPE: '3' }, '2026/03/06', true],
  [{ APPOINT_TYPE: '2' }, '2026/03/04', false],
])('a visit %j of %s is over: %s', (more, day, isOver) =>
  expect(isVisitOver({ TYPE: '0', APPOINT_TYPE: '1', VISIT_STATUS: 0, ...more }, day)).toBe(isOver),
)

it.each([
  ['2026-03-05 09:10:05', true],
  ['2026-03-05 09:10:03', false],
  ['2026/03/05 09:10', true],
  ['2026/03/05 09:09', false],
  ['2026-03-05', true],
  ['2026-03-05 00:00:00', true],
  ['2026-03-04 00:00:00', false],
  [undefined, true],
])('a record made at %s is what became of a booking sent at 09:10:04: %s', (REG_CREATE_TIME, isFound) => {
  const record = { HOSPITAL_ID: 2101, DEPT_CODE: '7', DOCTOR_CODE: '8', REG_DATE: '2026-03-06 00:00:00' }
  const sent = {
    ...{ HOSPITAL_ID: '2101', DEPT_CODE: '7', DOCTOR_CODE: '8', REG_DATE: '2026/03/06' },
    SENT_TIME: '2026-03-05 09:10:04',
  }
  const find = (more: object) => isRecordOf({ ...record, REG_CREATE_TIME, ...more }, sent)
  expect([find({}), find({ DOCTOR_CODE: '9' })]).toEqual([isFound, false])
  // Given up earlier that day.
  const isGivenUp = find({ REG_CREATE_TIME: '2026-03-05', TYPE: '0', APPOINT_TYPE: '4' })
  expect(isGivenUp).toBe(false)
})
