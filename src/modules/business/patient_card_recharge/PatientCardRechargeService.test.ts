import { expect, it } from 'vitest'
import type { ConnectOptions } from '@/app/HttpServiceBus'
import { startTestApp } from '@/app/testing'

/** The state that the top-up opens in when the server answers so. */
function moduleFor(reply: object, id = '2101') {
  const app = startTestApp({ stored: { hospitalInfo: { id } } })
  app.get('CacheServiceBus').getMemoryCache().set('currentCustomPatient', { USER_VS_ID: 'p1' })
  app.get('HttpServiceBus').connect = ({ onSuccess }: ConnectOptions) => onSuccess?.(reply as never)
  let answer: unknown
  app.get('PatientCardRechargeService').getModule((...found) => (answer = found))
  return answer ?? `asked on ${app.router.name}`
}

it('lets the gate of the top-up ask for a missing hospital or patient', () => {
  expect(moduleFor({}, '')).toBe('asked on hospital_selector')
})

it.each([
  ['1.9', 'wallet_card_recharge'],
  ['2.0.99', 'wallet_card_recharge'],
  ['2.1.59', 'wallet_card_recharge'],
  ['', 'wallet_card_recharge'],
  [undefined, 'wallet_card_recharge'],
  ['2.1.60', 'patient_card_recharge'],
  ['2.1', 'patient_card_recharge'],
  ['2.10.1', 'patient_card_recharge'],
  ['3', 'patient_card_recharge'],
])('a hospital of version %s tops up in %s', (T_VERSION, state) => {
  expect(moduleFor({ success: true, data: { T_VERSION } })).toMatchObject([state, {}])
})

it('opens the top-up screen when the hospital refuses, to say why', () => {
  const refused = moduleFor({ success: false, message: '暂未开通' })
  expect(refused).toEqual(['patient_card_recharge', { emptyText: '暂未开通' }])
})
