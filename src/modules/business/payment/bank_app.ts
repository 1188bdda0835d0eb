import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isMessagingBrowser } from '@/common/messaging_browser'
import { plugins } from '@/screen_framework/plugins'
import { memoryStore } from '@/vumo_framework/VumoCacheService'

const FIELDS = [
  'TXCODE',
  'WAPVER',
  'MERCHANTID',
  'ORDERID',
  'PAYMENT',
  'MAGIC',
  'BRANCHID',
  'POSID',
  'CURCODE',
  'REMARK1',
  'REMARK2',
] as const
export type BankOrder = Partial<Record<(typeof FIELDS)[number], string>>

const textOf = (order: BankOrder = {}) => FIELDS.map((name) => `${name}=${order[name] ?? ''}`).join(',')

/** "Android", "iPhone", or nothing where the bank has no app. */
const phone = () => /Android|Linux|iPhone/.exec(navigator.userAgent)?.[0].replace('Linux', 'Android')

/** The page is shown by the bank's app. On an iPhone nothing tells but that it is no other app. */
export const isInBankApp = () =>
  phone() === 'Android'
    ? !!plugins().mbcpay
    : phone() === 'iPhone' && !plugins().device?.platform && !isMessagingBrowser()

/** Hands a payment to the bank's app around the page. */
export function MBC_PAY(order: BankOrder) {
  if (phone() === 'Android') plugins().mbcpay?.b2c(textOf(order))
  else location.assign('/mbcpay.b2c')
}

/** On an iPhone the bank's app asks for the payment by this global name. */
Object.assign(globalThis, {
  MBC_PAYINFO: () =>
    `{${textOf(memoryStore.entries[CACHE_CONSTANTS.MEMORY_CACHE.BBC_PAY_PARAMS]?.value as BankOrder)}}`,
})
