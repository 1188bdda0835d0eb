import { isCode } from '@/common/flags'
import type { Code, HospitalInfo } from '@/common/records'
import { parsed, rowsIn } from '@/common/text'

/** What a hospital offers; flags are 0 or 1, as number or text. */
export interface ModuleRight {
  MODULE_CODE: string
  /** "41" video consultation, "42" buying medicine from afar. */
  MODULE_ID?: Code
  MODULE_NAME?: string
  MODULE_ORDER?: Code
  IS_VISIBLE?: Code
  IS_ENABLE?: Code
  /** Shown when the module is off. */
  DISABLEINFO?: string
}

/** Servers write the registration right in either way. */
export const isBookingRight = ({ MODULE_CODE }: ModuleRight) =>
  ['APPOINT', 'REGIST', 'RIGIST'].includes(MODULE_CODE)

const isOff = ({ IS_ENABLE, IS_VISIBLE }: ModuleRight) => isCode(IS_ENABLE, 0) || isCode(IS_VISIBLE, 0)
const isNetworkClinic = ({ MODULE_NAME }: ModuleRight) => MODULE_NAME === '网络门诊'

/** A text without a list of rights means none. */
export const readRights = (text?: string) => rowsIn(parsed<{ data?: ModuleRight[] }>(text)?.data)

/** The network clinic stands behind its equals and never first below the four large buttons. */
export function inDisplayOrder(rights: ModuleRight[]) {
  const sorted = [...rights].sort(
    (a, b) =>
      Number(a.MODULE_ORDER) - Number(b.MODULE_ORDER) ||
      Number(isNetworkClinic(a)) - Number(isNetworkClinic(b)),
  )
  if (sorted.length > 5 && isNetworkClinic(sorted[4])) sorted.splice(4, 2, sorted[5], sorted[4])
  return sorted
}

type Switches = Pick<
  HospitalInfo,
  'is_home_appoint_enable' | 'is_video_inteergation_enable' | 'is_remote_purchase_enable'
>

/**
 * Booking is closed when no booking right is on; `disableText` then says why. Two that are off close video and purchase
 * too.
 */
export function evaluateRights(rights: ModuleRight[]): { switches: Switches; disableText?: string } {
  const booking = rights.filter(isBookingRight)
  const isClosed = booking.length > 0 && booking.every(isOff)
  const others = rights.filter((right) => isOff(right) && !isBookingRight(right))
  const flag = (id: string) =>
    (isClosed && booking.length > 1) || others.some(({ MODULE_ID }) => isCode(MODULE_ID, id)) ? '0' : '1'
  return {
    switches: {
      is_home_appoint_enable: isClosed ? '0' : '1',
      is_video_inteergation_enable: flag('41'),
      is_remote_purchase_enable: flag('42'),
    },
    disableText: isClosed ? booking[booking.length - 1].DISABLEINFO : undefined,
  }
}
