/*
 * Checks the referral flow through a started app: first choosing a hospital from the list, with a
 * failing and then a working lookup, and then how a referral's steps are numbered and labelled.
 * The first test is one long sequence in which each part builds on the state left by the part
 * before it. The second is a table of step lists with the position and notes expected for each.
 */
import { setFault } from '@demo/core/operations'
import { expect, it } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startAtHospital } from '../appointment/testing'
import type { ReferralDetailController, ReferralStep } from './ReferralDetailController'
import type { TieredMedicalController } from './TieredMedicalController'

/**
 * Ids of the sending hospital and of the one that its first referral row leads to.
 */
const [FROM, TO] = ['2101', '2201']

it('a chosen hospital is current before its departments open, and what is booked there is a referral', async () => {
  const app = await startAtHospital(FROM)
  const selector = app.get('HospitalSelectorService')
  // Set before the screen opens, because the controller copies `regId` in its constructor.
  selector.regId = 'R1'
  const open = (record = {}) => app.go<TieredMedicalController>('tiered_medical', record)
  const screen = await open()
  const [row] = screen.executeData.data!

  // One that is not in the list is looked up; when that fails, the patient stays and reads why.
  app.get('CacheServiceBus').getMemoryCache().set(CACHE_CONSTANTS.MEMORY_CACHE.HOSPITAL_LIST, [])
  setFault('queryRegistJumpInfo', 'refuse')
  screen.goHosp(row)
  await app.pass(1000)
  expect([app.router.name, app.get('Current').hospital.id]).toEqual(['tiered_medical', FROM])
  expect(app.get('Overlays').toast?.content).toBe('服务器拒绝了请求')

  setFault('queryRegistJumpInfo', null)
  // Two taps in a row, with no time passing between them, still have to end in one open
  // appointment screen with the right referral.
  screen.goHosp(row)
  screen.goHosp(row)
  await app.pass(1000)
  expect([app.router.name, app.get('Current').hospital.id]).toEqual(['appointment', TO])
  // The history names the sender although the current hospital is already the receiving one.
  const referral = { REFERRAL_REG_ID: 'R1', REFERRAL_DIRECTION: row.REFERRA_LEVEL, HOSPITAL_ID_HISTORY: FROM }
  expect(app.router.opened('appointment').referral).toEqual(referral)

  // The list is still the one of the hospital that sends.
  app.router.back()
  await app.pass()
  expect(screen.hospital.id).toBe(FROM)
})

const [agreed, refused, pending]: ReferralStep[] = [
  { operateStatus: '1', operateResult: 'agree' },
  { operateStatus: '1', operateResult: 'refuse' },
  { operateStatus: '0' },
]
// The third column is the expected `now`, counted from 1. Two agreed steps of three give 3, the
// pending one; two of two also give 3, one past the end. A refusal holds the position at its own
// step, and a pending step after it has an empty note instead of '待处理'.
it.each([
  ['none yet', [pending, pending], 1, ['待处理', '待处理']],
  ['two of three', [agreed, agreed, pending], 3, ['已通过', '已通过', '待处理']],
  ['all', [agreed, agreed], 3, ['已通过', '已通过']],
  ['a no at the end', [agreed, refused], 2, ['已通过', '未通过']],
  ['a no before others', [refused, pending], 1, ['未通过', '']],
])('a referral with %s of its steps taken', async (_, referralPlanProcess, now, notes) => {
  const app = await startAtHospital()
  const screen = await app.go<ReferralDetailController>('referral_detail', {
    referralData: { referralPlanProcess },
  })
  expect([screen.now, screen.steps.map(({ note }) => note)]).toEqual([now, notes])
  expect(screen.steps.some(({ isFailed }) => isFailed)).toBe(notes.includes('未通过'))
})
