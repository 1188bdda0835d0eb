import { describe, expect, it } from 'vitest'
import { type ClinicSourceRow, feeLinesOf, feesOf, realDepartments, type SlotChoice, slotOf } from './booking'

const rows: ClinicSourceRow[] = [
  { HID: '11,12', HB_TIME: '08:00', REGISTERED_FEE: '0.00', DIAG_FEE: '0' },
  { HID: '21', HB_TIME: '09:00', REGISTERED_FEE: '30', DIAG_FEE: '12.5' },
]
const selSchedule = { CLINIC_DURATION: '上午', SUM_FEE: '20', DIAG_FEE: '8', PHARMACY_FEE: '' }
const booking = (more: Partial<SlotChoice> = {}): SlotChoice => ({
  SELECT_DEPTGROUPDATA: {},
  doctorInfo: {},
  selSchedule,
  CLINIC_DETAIL: { rows },
  ...more,
})
const agreed = (hid?: string) => ({ consultation: { consultationFlag: 'MDT' as const, hid } })

describe('what is booked', () => {
  it.each([
    ['the first time, when there was nothing to choose', {}, '11,12', '08:00'],
    ['the chosen one', { CLINIC_SOURCE: rows[1] }, '21', '09:00'],
    ['the whole part of the day, at doctors without numbers', { CLINIC_DETAIL: {} }, '', '上午'],
    ['the number that doctors agreed on, whichever row has it', agreed('21'), '21', '09:00'],
    ['that number alone, not all of its row', agreed('12'), '12', '08:00'],
    ['that number without a time of its own, when no row has it', agreed('99'), '99', '上午'],
    ['the chosen one, when they agreed on none', { ...agreed(), CLINIC_SOURCE: rows[1] }, '21', '09:00'],
  ])('is %s', (_, more, HID, HB_TIME) => {
    expect(slotOf(booking(more))).toMatchObject({ HID, HB_TIME })
  })

  it('costs what its schedule says, unless it has a price of its own', () => {
    expect(feesOf(booking())).toEqual({ SUM_FEE: '20', DIAG_FEE: '8', PHARMACY_FEE: '', REG_FEE: '12.00' })
    const dear = feesOf(booking({ CLINIC_SOURCE: rows[1] }))
    expect([dear.SUM_FEE, dear.DIAG_FEE, dear.REG_FEE]).toEqual(['30', '12.5', '17.50'])
    expect(feesOf(booking({ selSchedule: {} }))).toMatchObject({ SUM_FEE: '', REG_FEE: '' })
  })

  it.each([
    [['挂号费', '诊疗费'], ['诊疗费']],
    [['挂号费', '建档费', '诊疗费'], ['诊疗费']],
    [['建档费', '诊疗费'], ['诊疗费'], ['建档费', '诊疗费']],
    [['挂号费'], []],
  ])('with the fees %j lists %j, from a text %j', (names, listed, inText = listed) => {
    const fees = names.map((feedesc) => ({ feedesc, fee: 1 }))
    const linesOf = (EXPENSE_DETAIL: ClinicSourceRow['EXPENSE_DETAIL']) =>
      feeLinesOf(booking({ CLINIC_SOURCE: { EXPENSE_DETAIL } })).map(({ feedesc }) => feedesc)
    expect([linesOf(fees), linesOf(`detail=${JSON.stringify(fees)};`)]).toEqual([listed, inText])
  })
})

it('a joint department names its doctors’ own ones, the first of two that claim a doctor', () => {
  const list = ['心内科', '胸外科'].map((realDeptName) => ({ realDeptCode: '1', realDeptName }))
  const realDeptList = `x${JSON.stringify(list)}`
  expect(realDepartments({ HAS_REAL_DEPT: '1', realDeptList })).toEqual({ 1: '心内科' })
  expect(realDepartments({ HAS_REAL_DEPT: 0, realDeptList })).toEqual({})
  expect(realDepartments({ HAS_REAL_DEPT: 1, realDeptList: '[{' })).toEqual({})
})
