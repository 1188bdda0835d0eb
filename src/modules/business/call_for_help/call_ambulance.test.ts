/*
 * Runs the call screen in the test app against the demo server, with a stubbed geolocation and a
 * spy in place of the dialler. Each test opens the screen through one helper, lets time pass for
 * the loads if it needs them, answers the confirmation and then checks the number dialled or the
 * reports in `helpCalls`. Faults and replaced operations stand for servers that hang, fail or
 * answer nonsense.
 */
import { operation, setFault } from '@demo/core/operations'
import { helpCalls } from '@demo/operations/ambulance'
import { accounts } from '@demo/world/accounts'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { CallAmbulanceController } from './CallAmbulanceController'

const BEIJING = { CITY_CODE: '110105', CITY_NAME: '朝阳区' }

const BEIJING_POINT = { latitude: 39.9, longitude: 116.4 }
const HANGZHOU_POINT = { latitude: 30.25, longitude: 120.1 }

async function open(isServerSilent = false, coords = BEIJING_POINT, fault?: string | null) {
  // Answers at once and with the same point each time it is asked.
  const getCurrentPosition = (onPosition: PositionCallback) => onPosition({ coords } as GeolocationPosition)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
  const app = startTestApp({ stored: { loadCurrentCityInfo: BEIJING } })
  await app.pass()
  app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' })
  await app.pass(3000)
  const dial = vi.spyOn(app.get('VumoPhoneService'), 'callOnly').mockImplementation(() => {})
  // Faults are set only after the login, which needs a working server, and before the screen
  // opens, so that its loads meet them.
  if (isServerSilent) setFault('*', 'hang')
  if (fault) setFault(fault, 'fail')
  const screen = await app.go<CallAmbulanceController>('callAmbulance')
  // Closes the open confirmation with the user's choice; with no popup open it does nothing.
  const answer = (isOk: boolean) => app.get('Overlays').popup?.close(isOk)
  return { ...app, screen, dial, answer }
}
// The geolocation getter sits on the global navigator, so a spy left there would reach the next
// test.
afterEach(() => void vi.restoreAllMocks())

describe('an emergency call', () => {
  it('asks whom it is for, tells the ambulance service and dials its number', async () => {
    const { screen, dial, answer, pass } = await open()
    const show = vi.fn()
    screen.bind({ show } as never)
    await pass(1000)
    const [me, mother] = accounts.value[0].patients
    screen.call()
    // With more than one patient the picker opens, preselecting the current one.
    expect(show).toHaveBeenCalledWith(me.USER_VS_ID)
    screen.choose(mother.USER_VS_ID!)
    answer(true)
    // Checked before any time passes: dialling happens in the same turn as the answer, while the
    // report needs the `pass` below to arrive.
    expect(dial).toHaveBeenCalledExactlyOnceWith('999')
    await pass()
    expect(helpCalls.value[0]).toMatchObject({
      patientName: mother.OFTEN_NAME,
      adCode: BEIJING.CITY_CODE,
      age: expect.stringMatching(/^\d+$/),
    })
  })

  it('tells nobody of the people of the account before', async () => {
    const { screen, answer, get, pass } = await open()
    await pass(1000)
    // Logging off empties the screen's list, so the id chosen next finds nobody and no report is
    // sent.
    get('LoginService').loginOff()
    screen.choose(accounts.value[0].patients[0].USER_VS_ID!)
    answer(true)
    await pass()
    expect(helpCalls.value).toEqual([])
  })

  // With the city lookup working, the place code leads to the local number. With it failing, the
  // point is still reported, but there is no code to ask a number for, so 120 is dialled.
  it.each([
    ['with', null, { adCode: '330106' }],
    ['without', 'queryCityByName', { adCode: '' }],
  ])('goes by the place where the phone is, %s its codes', async (_, fault, sent) => {
    // Tells the two cities apart by the code's start: "11…" gets 999, and Hangzhou's "33…" gets
    // 0571-120.
    operation('hospitalInform/action/HospitalinforActionC.jspx', 'queryHelpPhoneActionC', ({ params }) =>
      params.CITY_CODE?.startsWith('11') ? '999' : '0571-120',
    )
    const { screen, dial, answer, pass } = await open(false, HANGZHOU_POINT, fault)
    await pass(1000)
    screen.choose(accounts.value[0].patients[0].USER_VS_ID!)
    answer(true)
    expect(dial).toHaveBeenCalledExactlyOnceWith(fault ? '120' : '0571-120')
    await pass()
    const [{ adCode = '', latitude }] = helpCalls.value
    expect({ adCode, latitude: Number(latitude).toFixed(2) }).toEqual({ latitude: '30.25', ...sent })
  })

  it('sends nobody to where the phone was when it was last looked at', async () => {
    const { screen, dial, answer, pass } = await open()
    await pass(1000)
    expect(screen.helpPhoneNum).toBe('999')
    // Never calls back, so the new look stays pending and the position stays null.
    const getCurrentPosition = () => {}
    vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as never)
    // Makes the screen look again, which drops the old position and with it the number 999.
    document.dispatchEvent(new Event('visibilitychange'))
    screen.choose(accounts.value[0].patients[0].USER_VS_ID!)
    answer(true)
    expect(dial).toHaveBeenCalledExactlyOnceWith('120')
    await pass()
    expect(helpCalls.value[0].latitude).toBeFalsy()
  })

  it('waits for no answer at all', async () => {
    const { screen, dial, answer } = await open(true)
    screen.call()
    answer(false)
    expect(dial).not.toHaveBeenCalled()
    // Declining must leave the way open for a second try.
    screen.call()
    answer(true)
    expect(dial).toHaveBeenCalledExactlyOnceWith('120')
    expect(helpCalls.value).toEqual([])
  })

  // As strings these are "[object Object]", "", a blank that is trimmed away, and a text that does
  // not begin with a digit.
  it.each([{}, [null], ' ', '请拨打120'])('never dials %j, which is no number', async (data) => {
    operation('hospitalInform/action/HospitalinforActionC.jspx', 'queryHelpPhoneActionC', () => data)
    const { screen, dial, answer, pass } = await open()
    await pass(1000)
    // No picker is bound here, so this shows nothing; the choice below opens the confirmation.
    screen.call()
    screen.choose(accounts.value[0].patients[0].USER_VS_ID!)
    answer(true)
    expect(dial).toHaveBeenCalledExactlyOnceWith('120')
  })
})
