import { expect, it } from 'vitest'
import type { ConnectOptions, HttpServiceBus } from '@/app/HttpServiceBus'
import { VumoCacheService } from '@/vumo_framework/VumoCacheService'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { PatientCardRechargeService } from './PatientCardRechargeService'

const caches = new VumoCacheService()

/** The state that the top-up opens in when the server answers so. */
function moduleFor(reply: object) {
  const http = { connect: ({ onSuccess }: ConnectOptions) => onSuccess?.(reply as never) }
  const message = { hideLoading: () => {} }
  const service = new PatientCardRechargeService(
    http as unknown as HttpServiceBus,
    caches,
    message as unknown as VumoMessageService,
  )
  let answer = ''
  const states = { goTo: (state: string) => !!(answer = `entered ${state}`) }
  service.getModule((state) => (answer = state), states)
  return answer
}

it('lets the gate of the top-up ask for a missing hospital or patient', () => {
  caches.getStorageCache().set('hospitalInfo', { id: '' })
  expect(moduleFor({})).toBe('entered patient_card_recharge')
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
  caches.getStorageCache().set('hospitalInfo', { id: '2001' })
  caches.getMemoryCache().set('currentCustomPatient', { USER_VS_ID: 'p1' })
  expect(moduleFor({ success: true, data: { T_VERSION } })).toBe(state)
})

it('opens the top-up screen when the hospital refuses, to say why', () => {
  expect(moduleFor({ success: false, message: '暂未开通' })).toBe('patient_card_recharge')
})
