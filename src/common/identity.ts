import { isCode } from './flags'
import type { Code } from './records'

/** Missing, or what reads as nothing or as zero: "0" and spaces included. */
export const isDataBlank = (value: unknown) =>
  value === null || value === undefined || value === 'NULL' || value === 'null' || value == 0

/** A mobile number of the mainland, with or without its country code. */
export const isMobile = (phone: string) => /^(\+86)?1[3-9]\d{9}$/.test(phone)

/** The 11 digits that the server knows a mobile number by. */
export const withoutCountryCode = (phone?: string | null) => (phone ?? '').trim().replace(/^\+86/, '')

const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
const checkCharacter = (idNo: string) =>
  '10X98765432'[WEIGHTS.reduce((sum, weight, at) => sum + weight * Number(idNo[at]), 0) % 11]

/** Old ID numbers have 15 digits: no century and no check character. */
export function widenIdNo(idNo: string) {
  const digits = `${idNo.slice(0, 6)}19${idNo.slice(6)}`
  return digits + checkCharacter(digits)
}

export const hasRightCheckCharacter = (idNo: string) => checkCharacter(idNo) === idNo[17]

export function isIdNo(idNo: string) {
  const full = idNo.length === 15 ? widenIdNo(idNo) : idNo
  return /^\d{17}[\dX]$/.test(full) && hasRightCheckCharacter(full)
}

/** "YYYY-MM-DD", or "" when the number holds no date. */
export function birthDateOf(idNo: string) {
  const full = (idNo.length === 15 ? widenIdNo(idNo) : idNo).trim()
  const [, year, month, day] = /^\d{6}(\d{4})(\d\d)(\d\d)/.exec(full) ?? []
  const isDate = Number(month) >= 1 && Number(month) <= 12 && Number(day) >= 1 && Number(day) <= 31
  return isDate ? `${year}-${month}-${day}` : ''
}

/** 1 male, 2 female; nothing while the number is too short to tell. */
export function sexOf(idNo: string): 1 | 2 | undefined {
  const digit = idNo.length === 15 ? idNo[14] : idNo[16]
  if (!/^\d$/.test(digit ?? '')) return undefined
  return Number(digit) % 2 ? 1 : 2
}

/** Servers write it as a code or as a word. */
export const isWoman = (sex?: Code | null) => isCode(sex, 2, '女')

/** Of a patient without a photo: a picture for their sex. */
export const patientPicture = (photo?: string | null, sex?: Code | null) =>
  photo || `resource/images/center/${isWoman(sex) ? 'headF' : 'headM'}.png`
