import { accounts } from '@demo/world/accounts'
import { openOrder } from '@demo/world/orders'
import { beforeEach, expect, it } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { Scope } from '@/screen_framework/scope'
import { OrderSettlement, type OrderReply } from './OrderSettlement'

const { CURRENT_USER_RECORD, CURRENT_CUSTOM_PATIENT, IS_LOGIN } = CACHE_CONSTANTS.MEMORY_CACHE
const discount = [{ preferentialName: '补贴<b>', preferentialFee: '50' }]

let app: ReturnType<typeof startTestApp>
let settlement: OrderSettlement
const memory = () => app.get('CacheServiceBus').getMemoryCache()
const popup = () => app.get('Overlays').popup

beforeEach(async () => {
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
  memory().set(CURRENT_USER_RECORD, { ...accounts.value[0].record })
  memory().set(IS_LOGIN, true)
  settlement = new OrderSettlement(await app.go<Scope>('set_up'), 'appointment_regist_list')
})

function pay(reply: OrderReply, AMOUNT: string | number = '50') {
  const order = openOrder({
    HOSPITAL_ID: '2101',
    USER_ID: accounts.value[0].record.USER_ID,
    amount: Number(AMOUNT),
    title: '',
    detail: '',
  })
  const paidFor = { patient: {}, about: '', AMOUNT, hospitalID: '2101', C_REG_ID: 'R1' }
  settlement.pay({ kind: 'appointment', ...paidFor }, { OUT_TRADE_NO: order.TRADE_NO, ...reply })
  return order
}

it.each<[string, OrderReply, string | number, string]>([
  ['something to pay', { USER_PAY_AMOUNT: '50' }, '50', 'payOrder'],
  ['nothing said of what is left', {}, '50', 'payOrder'],
  ['an unreadable amount', { USER_PAY_AMOUNT: '无', PREFERENTIAL_FEE: discount }, '50', 'payOrder'],
  ['a fee of nothing', {}, '0.00', 'appointment_result'],
  ['a fee of nothing, and something left', { USER_PAY_AMOUNT: 5 }, 0, 'payOrder'],
  ['nothing left without discounts', { USER_PAY_AMOUNT: '0' }, '50', 'payOrder'],
  [
    'discounts taken off',
    { USER_PAY_AMOUNT: 0, isSupportMerge: '1', PREFERENTIAL_FEE: discount },
    '50',
    'appointment_result',
  ],
  [
    'discounts that cover all',
    { USER_PAY_AMOUNT: '0.00', PREFERENTIAL_FEE: JSON.stringify(discount) },
    '50',
    'asks',
  ],
  ['broken discounts', { USER_PAY_AMOUNT: '0', PREFERENTIAL_FEE: '[{' }, '50', 'payOrder'],
])('with %s', async (_, reply, fee, expected) => {
  pay(reply, fee)
  await app.pass()
  expect(popup() ? 'asks' : app.router.name).toBe(expected)
})

it('asks with every amount, and settles or gives up the order as answered', async () => {
  const free = { USER_PAY_AMOUNT: 0, PREFERENTIAL_FEE: discount }
  const declined = pay(free)
  expect(popup()?.spec.content).toBe('挂号费：¥50.00<br>补贴&lt;b>：¥50.00<br>实际支付：¥0.00')
  popup()?.close(false)
  await app.pass()
  expect([declined.status, app.router.name]).toEqual(['cancelled', 'set_up'])

  const settled = pay(free)
  popup()?.close(true)
  await app.pass()
  // Whether the hospital has settled it only its record tells.
  expect(app.get('PaymentLedger').endOf({ hospitalID: '2101', TRADE_NO: settled.TRADE_NO })).toBeNull()
  expect(app.router.shown?.record).toEqual({
    RECORD: { HOSPITAL_ID: '2101', REG_ID: 'R1', handleNoPayFlag: '1' },
    ROUTE_STATE: 'appointment_regist_list',
  })
})

it('makes no second order while the first one waits for an answer, unless it is somebody else’s', async () => {
  memory().set(CURRENT_CUSTOM_PATIENT, { USER_VS_ID: '1' })
  expect(await settlement.isOpen()).toBe(false)
  const first = pay({ USER_PAY_AMOUNT: 0, PREFERENTIAL_FEE: discount })
  popup()?.close()
  expect(await settlement.isOpen()).toBe(true)
  expect(popup()?.spec.content).toContain('挂号费')
  popup()?.close()

  memory().set(CURRENT_CUSTOM_PATIENT, { USER_VS_ID: '2' })
  const isOpen = settlement.isOpen()
  await app.pass()
  expect([await isOpen, first.status]).toEqual([false, 'cancelled'])
})
