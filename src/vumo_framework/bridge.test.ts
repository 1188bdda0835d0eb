/*
 * Tests the page's side of the host bridge against a stub host that replies at once with whatever
 * the `calls` spy returns. Covered are the reading of replies, the refusal of empty arguments, and
 * calls that wait until the host is there.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { bridge } from './bridge'

const calls = vi.fn<(name: string, data: unknown) => unknown>()
const host = {
  callHandler: (name: string, data: unknown, reply: (response: unknown) => void) => reply(calls(name, data)),
}

afterEach(() => {
  calls.mockReset()
  vi.unstubAllGlobals()
})

// Text that is not JSON stays a string without a `result`, so the payment still resolves, with an
// undefined status.
it.each([
  [{ result: '0' }, '0'],
  ['{"result":1}', 1],
  ['rubbish', undefined],
  [undefined, undefined],
])('a payment that the host answers with %j has the status %j', async (reply, status) => {
  vi.stubGlobal('hostBridge', host)
  calls.mockReturnValue(reply)
  const payment = { payType: 0, orderNo: '7', orderInfo: 'x' }
  expect(await bridge.payHandler(payment)).toEqual({ status, orderNo: '7' })
  expect(calls).toHaveBeenCalledExactlyOnceWith('pay', payment)
})

it('refuses a payment without a kind or a number before it asks the host', () => {
  vi.stubGlobal('hostBridge', host)
  expect(() => bridge.payHandler({ payType: '', orderNo: '7', orderInfo: '' })).toThrow('支付类型不能为空')
  expect(() => bridge.payHandler({ payType: 1, orderNo: '', orderInfo: '' })).toThrow('支付订单号不能为空')
  expect(calls).not.toHaveBeenCalled()
})

it('keeps and reads values as text, once the host has come', async () => {
  bridge.setStorage({ name: 'hospitalInfo', value: { id: '1' }, expire: 30 })
  bridge.setStorage({ name: 'none', value: 0, expire: 1 })
  // Like the two writes above, this waits for the ready event, which then runs all three in the
  // order they were made.
  const kept = bridge.getStorage('hospitalInfo')
  expect(calls).not.toHaveBeenCalled()
  calls.mockReturnValue({ result: '{"id":"1"}' })
  vi.stubGlobal('hostBridge', host)
  document.dispatchEvent(new Event('hostbridgeready'))
  expect(await kept).toEqual({ id: '1' })
  expect(calls.mock.calls).toEqual([
    ['setStorage', { name: 'hospitalInfo', value: '{"id":"1"}', expire: 2592000 }],
    ['setStorage', { name: 'none', value: null, expire: 86400 }],
    ['getStorage', { name: 'hospitalInfo' }],
  ])
})
