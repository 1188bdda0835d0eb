import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { ScheduleRecord } from './booking'

const { dealDoctorData } = startTestApp().get('AppointmentDoctorService')
const summaryOf = (DOCTOR_SCHEDULE_LIST: ScheduleRecord[]) =>
  dealDoctorData([{ DOCTOR_CODE: 'D', DOCTOR_SCHEDULE_LIST }]).arrisschudleTime.D

it.each([
  [['2', '3'], '暂不可约'],
  [['2', '4'], '已下班'],
  [['4'], '无号'],
  [[], '无号'],
  [['3', '1'], '有号'],
])('a doctor whose days stand at %j reads %s', (codes, text) => {
  expect(summaryOf(codes.map((ISTIME, day) => ({ ISTIME, CLINIC_DATE: `2026/03/0${day}` })))).toBe(text)
})

it('a day that is named twice in a row counts once; numbers kept for sent patients count only for them', () => {
  const [a, b] = ['上午', '下午'].map((CLINIC_DURATION) => ({ CLINIC_DATE: '2026/03/01', CLINIC_DURATION }))
  const special = { ISTIME: '1', BUSSINESS_TYPE: '1', SPECIAL_REG_COUNT: 1, SPECIAL_APPT_COUNT: 0 }
  const doctor = { DOCTOR_SCHEDULE_LIST: [a, a, b, a, { ...b, ...special }] }
  const [sent] = dealDoctorData([doctor], '2').doctorListArr
  expect([sent.DOCTOR_SCHEDULE_LIST?.length, sent.DOCTOR_SPECIAL_CLINIC]).toEqual([4, true])
  expect(dealDoctorData([doctor], 0).doctorListArr[0].DOCTOR_SPECIAL_CLINIC).toBe(false)
  const appointment = { ...b, ...special, BUSSINESS_TYPE: '0' }
  expect(
    dealDoctorData([{ DOCTOR_SCHEDULE_LIST: [appointment] }], 2).doctorListArr[0].DOCTOR_SPECIAL_CLINIC,
  ).toBe(false)
})
