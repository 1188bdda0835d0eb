/*
 * Tests the patient services without opening a screen: the card of an order, the limit on
 * patients, the selection of a patient and the request for a code. Each test begins with a known
 * user and a selected hospital, from which the app itself loads the current patient and card. A
 * call is then made, app.pass lets the answers arrive, and the result is read from the memory
 * cache or from mocked callbacks. Faults have to be set before the time passes in which the answer
 * comes.
 */
import { takeStrangers } from '@demo/core/belonging'
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { hospitalOf } from '@demo/world/hospitals'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { CardInfo, CustomPatient } from '@/common/records'

const { CURRENT_USER_RECORD, CURRENT_CUSTOM_PATIENT, CURRENT_CARD_INFO } = CACHE_CONSTANTS.MEMORY_CACHE

let app: ReturnType<typeof startTestApp>
const memory = <T>(key: string) => app.get('CacheServiceBus').getMemoryCache().get<T>(key)

beforeEach(async () => {
  app = startTestApp()
  await app.pass()
  const { USER_ID } = accounts.value[0].record
  // The user has to be known before the hospital is selected, because the patient and card that
  // the tests read from the cache are not set here but loaded by the app.
  app.get('CacheServiceBus').getMemoryCache().set(CURRENT_USER_RECORD, { USER_ID })
  app.get('HospitalSelectorService').selectHospital(hospitalOf('2101')!.row)
  await app.pass()
})

describe('the card of an order', () => {
  const ELECTRONIC = 'Q210100431'
  const order = (userVsId: string) =>
    app.get('QueryHisCardService').updateCardByUserVsId(() => {}, userVsId, ELECTRONIC, '2101', true)

  it('becomes the card in use of the current patient', async () => {
    const { USER_VS_ID = '' } = memory<CustomPatient>(CURRENT_CUSTOM_PATIENT)!
    order(USER_VS_ID)
    await app.pass()
    expect(memory<CardInfo>(CURRENT_CARD_INFO)).toMatchObject({ CARD_NO: ELECTRONIC, USER_VS_ID })
    expect(memory<CustomPatient>(CURRENT_CUSTOM_PATIENT)?.CARD_NO).toBe(ELECTRONIC)
  })

  it('changes nothing here when it was for somebody else, or when the server refuses it', async () => {
    const before = memory<CardInfo>(CURRENT_CARD_INFO)
    order(accounts.value[0].patients[1].USER_VS_ID!)
    setFault('updateCardByUserVsId', 'refuse')
    order(memory<CustomPatient>(CURRENT_CUSTOM_PATIENT)!.USER_VS_ID!)
    await app.pass()
    // toBe compares identity, so even an equal card written anew would fail. Neither the order for
    // another patient nor the refused one may touch the entry.
    expect(memory(CURRENT_CARD_INFO)).toBe(before)
    expect(takeStrangers()).toHaveLength(1)
  })
})

it.each(['refuse', 'fail'] as const)('allows eight patients when the server answers by: %s', async (how) => {
  setFault('querySysParams', how)
  const onCount = vi.fn()
  app.get('CustomPatientService').queryParamsystem(onCount)
  await app.pass()
  // Callers wait for a count, so an error must still produce one call, with the default of 8, and
  // not a second one.
  expect(onCount).toHaveBeenCalledExactlyOnceWith(8)
})

it('refuses real patients in the experience hospital, and leaves the screen then', async () => {
  const [onReply, back] = [vi.fn(), vi.spyOn(app.router, 'back')]
  const patients = app.get('CustomPatientService')
  patients.updateSelectFlag({ PATIENT_TYPE: 0 }, '1001', onReply)
  // PATIENT_TYPE 0 is let through without a question. Checking before the second call matters,
  // since type 1 does open a popup.
  expect(app.get('VumoMessageService').isPopupShown()).toBe(false)
  patients.updateSelectFlag({ PATIENT_TYPE: 1 }, '1001', onReply)
  app.get('VumoMessageService').closePopup()
  await app.pass()
  // The spy still lets back run. Closing the popup leaves the screen once, and onReply stays
  // silent because no selection took place.
  expect([back.mock.calls.length, onReply.mock.calls.length]).toEqual([1, 0])
})

it.each(['refuse', 'fail'] as const)('unlocks the code button when the request ends by: %s', async (how) => {
  setFault('sendRegCheckCodeActionC', how)
  const [onSent, onFail] = [vi.fn(), vi.fn()]
  const adding = app.get('AddCustomPatientService')
  adding.sendRegCheckCodeActionC('1', '2101', '13800138000', '', onSent, onFail)
  await app.pass(500)
  // Exactly one of the two callbacks may run. Without onFail the caller would not learn that the
  // button can be pressed again.
  expect([onSent.mock.calls.length, onFail.mock.calls.length]).toEqual([0, 1])
})
