/*
 * Exercises the selector service inside a started test app, with the demo world answering its
 * requests. Before each test a fresh app makes Beijing the current hospital, so a switch has
 * something to replace. The tests then inject faults or hold replies back and look at what the
 * storage and memory caches contain. `app.pass()` lets pending work run, so it has to stand
 * between an action and the checks on its result.
 */
import { accounts } from '@demo/world/accounts'
import { hospitalOf } from '@demo/world/hospitals'
import { setFault } from '@demo/core/operations'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import { noHospital, type CardInfo, type CustomPatient, type HospitalInfo } from '@/common/records'
import type { HospitalSelectorService } from './HospitalSelectorService'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const [BEIJING, CLOSED, HANGZHOU, NINGBO] = ['2101', '2102', '2201', '2301']

let app: ReturnType<typeof startTestApp>
let selector: HospitalSelectorService
let release: () => void

/** Replies about this hospital wait until `release` is called. */
function hold(id: string) {
  // Wraps whatever fetch is in place, so a second `hold` nests around the first one, whose gate
  // has been opened by then.
  const send = globalThis.fetch
  // The executor runs at once, so `release` is ready when `hold` returns; it opens the latest gate
  // only.
  const gate = new Promise<void>((resolve) => (release = resolve))
  globalThis.fetch = async (input, init) => {
    // The request goes out before the wait: what is held back is the answer, not the question.
    const reply = await send(input, init)
    if (String(input).includes(`hospitalId=${id}`)) await gate
    return reply
  }
}

const storage = () => app.get('CacheServiceBus').getStorageCache()
const memory = () => app.get('CacheServiceBus').getMemoryCache()
const current = () => storage().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
const choose = (id: string, onDone?: (disableText?: string) => void) =>
  selector.selectHospital(hospitalOf(id)!.row, { onDone })
/** What the home tab does once in a run. */
const refresh = () => selector.refresh(current()!)

beforeEach(async () => {
  app = startTestApp({ stored: { deptInfo: { DEPT_CODE: '1' } } })
  await app.pass()
  selector = app.get('HospitalSelectorService')
  choose(BEIJING)
  await app.pass()
})
afterEach(() => void vi.restoreAllMocks())

describe('a switch', () => {
  it('takes over the hospital with its rights, settings and slides', async () => {
    const onDone = vi.fn()
    // Starts as a visit, so that the '1' expected below proves that the switch rewrote the type.
    storage().set(STORAGE_CACHE.HOSPITAL_TYPE, { type: '0' })
    choose(NINGBO, onDone)
    await app.pass()
    expect(current()).toMatchObject({
      id: NINGBO,
      level: '二级甲等',
      is_home_appoint_enable: '0',
      is_video_inteergation_enable: '0',
      NETWORK_CLINIC: '0',
    })
    expect(current()?.advs).toHaveLength(1)
    expect(onDone).toHaveBeenCalledExactlyOnceWith('本院暂未开通手机挂号，请到门诊一楼窗口挂号')
    // The department belongs to the hospital before and is removed when the switch begins, ahead
    // of the reply.
    expect(storage().get(STORAGE_CACHE.DEPT_INFO)).toBeNull()
    expect(storage().get(STORAGE_CACHE.HOSPITAL_TYPE)).toEqual({ type: '1' })
  })

  it.each([
    ['is refused', NINGBO, 'refuse'],
    ['finds no network', NINGBO, 'fail'],
    ['gets rubbish', NINGBO, 'rubbish'],
    ['leads to a closed hospital', CLOSED, null],
  ] as const)('that %s keeps the hospital and tells the login that began it', async (_, id, fault) => {
    setFault('queryHosConfig', fault)
    const [onDone, onStay] = [vi.fn(), vi.fn()]
    // With `isOfLogin` the service reports the outcome even if the user has left the screen.
    selector.selectHospital(hospitalOf(id)!.row, { onDone, onStay, isOfLogin: true })
    await app.pass(500)
    expect(current()?.id).toBe(BEIJING)
    expect([onDone.mock.calls.length, onStay.mock.calls.length]).toEqual([0, 1])
  })

  it('to the experience hospital waits for the word that it is no real one', async () => {
    // The pass that leaves the screen comes first, because the confirmed one makes '1001' current.
    // The place is taken anew with each choice, so the second pass is valid wherever the first one
    // ended.
    for (const isHere of [false, true]) {
      choose('1001')
      if (!isHere) app.router.go('set_up')
      app.get('Overlays').closePopup(isHere)
      await app.pass()
      expect(current()?.id).toBe(isHere ? '1001' : BEIJING)
    }
  })

  it('changes nothing any more once another hospital was chosen', async () => {
    // Ningbo's reply overtakes Hangzhou's. If Hangzhou's choice has number 2, Ningbo's raises the
    // counter to 3, and the late reply for 2 is ignored without calling `early`.
    hold(HANGZHOU)
    const [early, late] = [vi.fn(), vi.fn()]
    choose(HANGZHOU, early)
    choose(NINGBO, late)
    await app.pass()
    release()
    await app.pass()
    expect(current()?.id).toBe(NINGBO)
    expect([early.mock.calls.length, late.mock.calls.length]).toEqual([0, 1])
  })

  it('is not undone by a refresh of the hospital before, nor by that one having closed', async () => {
    // The first round delays a good reply, the second one that reports the closure. A refresh
    // takes no choice number; its reply counts only while its hospital is still current.
    for (const closed of [undefined, '停业']) {
      choose(BEIJING)
      await app.pass()
      hospitalOf(BEIJING)!.closed = closed
      // Held only after Beijing is current again, otherwise the preparation of the round would
      // wait, too.
      hold(BEIJING)
      refresh()
      choose(NINGBO)
      await app.pass()
      release()
      await app.pass()
      // Reset before the check, so that a failing expectation does not leave Beijing closed in the
      // demo data.
      hospitalOf(BEIJING)!.closed = undefined
      expect(current()?.id).toBe(NINGBO)
    }
  })

  // `onError` puts an id into `closed` only when the reason is an object, which keeps a closure
  // apart from a lost connection.
  it('leaves no hospital when the current one has closed, but not for want of a network', async () => {
    setFault('queryHosConfig', 'fail')
    refresh()
    await app.pass()
    expect(current()?.id).toBe(BEIJING)
    setFault('queryHosConfig', null)
    hospitalOf(BEIJING)!.closed = '停业'
    refresh()
    await app.pass()
    hospitalOf(BEIJING)!.closed = undefined
    expect(current()).toEqual(noHospital())
  })
})

describe('the patient', () => {
  const patient = () => memory().get<CustomPatient>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)
  const card = () => memory().get<CardInfo>(MEMORY_CACHE.CURRENT_CARD_INFO)
  const { USER_ID } = accounts.value[0].record
  beforeEach(async () => {
    // Has to be set before the choice: without a `USER_ID` the service ends the switch without
    // renewing the patient.
    memory().set(MEMORY_CACHE.CURRENT_USER_RECORD, { USER_ID })
    memory().set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, { OFTEN_NAME: '别人', PATIENT_TYPE: 0 })
    choose(BEIJING)
    await app.pass()
  })

  it('follows the hospital with the card used there, and nothing of the one before', async () => {
    const shown = patient()
    expect(shown).toMatchObject({ OFTEN_NAME: '陈思远', PATIENT_TYPE: 1, CARD_NO: '0010026718' })
    expect(card()).toMatchObject({ CARD_NO: '0010026718', USER_VS_ID: shown?.USER_VS_ID })
    choose(HANGZHOU)
    await app.pass()
    // The patient stays the same object and is changed in place, which is why `shown` can be read
    // again after the next switch.
    expect(patient()).toBe(shown)
    expect(card()?.CARD_NO).toBe('3300815226')
    choose(NINGBO)
    await app.pass()
    // An empty card object means that the answer held no card to use; after a failed request the
    // card is null instead.
    expect([shown?.CARD_NO, card()]).toEqual(['', {}])
  })

  it('stays when nobody answers, without the old card, and gets the new one before it is needed', async () => {
    memory().set(MEMORY_CACHE.IS_LOGIN, true)
    for (const next of ['center->MAIN_TAB', 'medicineOrder']) {
      // Only the patient query fails. The switch itself succeeds, and `onDone` still comes because
      // `renew` gets the same function for `onLost`.
      setFault('queryCustomPatient', 'fail')
      const onDone = vi.fn()
      choose(HANGZHOU, onDone)
      await app.pass()
      expect(onDone).toHaveBeenCalledOnce()
      expect(patient()).toMatchObject({ OFTEN_NAME: '陈思远', CARD_NO: '', DETIAL_LIST: '' })
      expect(card()).toBeNull()
      // Lifted before the change of screen, since entering the next state is what fetches the
      // missing card.
      setFault('queryCustomPatient', null)
      await app.go(next)
      await app.pass()
      expect([app.router.name, card()?.CARD_NO]).toEqual([next, '3300815226'])
      choose(BEIJING)
      await app.pass()
    }
  })

  it('has no card in use where nobody has chosen one', async () => {
    const cards = accounts.value[0].patients[0].cards.filter(({ HOSPITAL_ID }) => HOSPITAL_ID === HANGZHOU)
    // With no default left, `defaultCard` finds nothing, although Hangzhou does have cards.
    for (const one of cards) one.IS_DEFAULT = 0
    choose(HANGZHOU)
    await app.pass()
    expect([patient()?.CARD_NO, card()]).toEqual(['', {}])
  })

  it.each([
    ['another hospital', () => choose(NINGBO), { OFTEN_NAME: '陈思远', CARD_NO: '' }],
    ['a log-off', () => ['CURRENT_USER_RECORD', 'CURRENT_CUSTOM_PATIENT'].forEach(forget), null],
  ])('is not brought back by a reply that comes after %s', async (_, change, expected) => {
    const send = globalThis.fetch
    const gate = new Promise<void>((resolve) => (release = resolve))
    globalThis.fetch = async (input, init) => {
      // Narrower than `hold`: Hangzhou's settings arrive and make it current, and only its patient
      // query is still open when `change` runs.
      const isLate = String(input).includes('queryCustomPatient') && String(input).includes(HANGZHOU)
      const reply = await send(input, init)
      if (isLate) await gate
      return reply
    }
    choose(HANGZHOU)
    await app.pass()
    change()
    await app.pass()
    release()
    await app.pass()
    if (expected) expect(patient()).toMatchObject(expected)
    else expect(patient()).toBeNull()
  })
  // The table above may use this constant because its functions run with the tests, after the
  // describe body has finished.
  const forget = (key: string) => memory().remove(MEMORY_CACHE[key as keyof typeof MEMORY_CACHE])
})

it('a clinic that is chosen again while it is visited stays a visit', async () => {
  const clinic = { ...hospitalOf(HANGZHOU)!.row, HOSPITAL_TYPE: '0' }
  selector.selectHospital(clinic)
  await app.pass()
  // This row is chosen without the clinic's type '0'. As the hospital is already current,
  // `keepForReturn` is not called; otherwise the type would turn to '1'.
  choose(HANGZHOU)
  await app.pass()
  expect(storage().get(STORAGE_CACHE.HOSPITAL_TYPE)).toEqual({ type: '0' })
  expect(storage().get(STORAGE_CACHE.OLD_HOSPITAL_INFO)).toMatchObject({ id: BEIJING })
})

it('offers the open hospitals of a place and the own ones, each once', async () => {
  const own = hospitalOf('2601')!.row
  // Without a user, 2601 drops out as not open and Hangzhou by its city, which leaves 2602. With
  // one, 2601 is added from the own hospitals, while 2602 is already listed and not repeated.
  const rows = [hospitalOf(HANGZHOU)!.row, own, { ...own, HOSPITAL_ID: '2602', STATUS: '1' }]
  // Province and city code differ, so the rows are filtered by city; equal codes would select the
  // whole province.
  const shown = () => selector.hospitalFilter(rows, '510000', '510100', '0').map((row) => row.HOSPITAL_ID)
  expect(shown()).toEqual(['2602'])
  memory().set(MEMORY_CACHE.CURRENT_USER_RECORD, { USER_ID: '1' })
  memory().set(MEMORY_CACHE.USER_TEMP_HOSPITAL, [own, rows[2]])
  expect(shown()).toEqual(['2601', '2602'])
})
