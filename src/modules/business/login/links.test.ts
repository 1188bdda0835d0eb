/*
 * Checks what links from outside do on a device that may already belong to somebody. Every link is
 * opened in a fresh test app, time is let pass, and the outcome is read as a triple of screen,
 * logged-in phone and whether the device still has its drafts and credentials. The cases compare
 * an empty device, one of the link's own account and one of another account. Where the accounts
 * differ, a link is either not opened or has to ask first, and the answer decides whose things
 * remain.
 */
import { setFault } from '@demo/core/operations'
import { accountByPhone } from '@demo/world/accounts'
import { describe, expect, it, vi } from 'vitest'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { startTestApp } from '@/app/testing'
import type { DoctorPatientRelationController } from '@/modules/business/doctor_patient_relation/DoctorPatientRelationController'
import type { ExtractAllInfoController } from '@/modules/business/message_skip/ExtractAllInfoController'
import { aesEncrypt } from '@/vumo_framework/cipher'

/**
 * `open` fills its links with the ids of `OWN`; `OTHER` is the account that a device holds when
 * the two are to differ.
 */
const OWN = '13800138000'
const OTHER = '13800138003'

/** What a login by password leaves on a device, and what else it holds of the account. */
const remembered = (phone: string) => ({
  _app1: aesEncrypt(phone),
  _app2: aesEncrypt('demo123'),
  userflag: true,
  pwdflag: true,
  userId: accountByPhone(phone)!.record.USER_ID,
  chatDrafts: { chat: '还没写完' },
  hospitalInfo: { id: '2201' },
  // Another tab was opened by telephone.
  telUserInfo: { TEL_USER_ID: '1' },
})

type App = ReturnType<typeof startTestApp>
/** Who is where, once all that follows has happened, and whether the device still has what it held. */
async function look(app: App) {
  // Eight steps of 1000 ms give the chained requests and timers time to follow one another before
  // anything is read.
  for (let second = 0; second < 8; second++) await app.pass(1000)
  const storage = app.get('CacheServiceBus').getStorageCache()
  // Both must be there: drafts without readable credentials count as lost, and so do credentials
  // without drafts.
  const keeps = !!storage.get('chatDrafts') && !!app.get('CredentialService').read()
  return { app, found: [app.router.name, app.get('Current').user.PHONE_NUMBER, keeps] }
}
/** Opens a link for the first account on a device of that phone. */
function open(link: string, phone?: string) {
  const { record, patients } = accountByPhone(OWN)!
  const ids: Record<string, string> = { userId: record.USER_ID, userVsId: patients[0].USER_VS_ID }
  // Replaces the placeholders by name: `userId={userId}` becomes `userId=` and the id of the
  // account. `ids` knows just `userId` and `userVsId`; another name in braces would end up as the
  // text "undefined".
  const path = link.replace(/{(\w+)}/g, (_, name: string) => ids[name])
  // Without a phone the storage starts empty, so `keeps` is false in the triple even when nothing
  // was removed.
  return look(startTestApp({ path, stored: phone ? remembered(phone) : {} }))
}

/**
 * Templates, not finished links: the braces are filled by `open`, so a test that bypasses it must
 * put in its own ids.
 */
const REPORT = '?isShortMessageUrl=1&hospitalId=2101&userId={userId}&userVsId={userVsId}#/'
const MESSAGE =
  '?wx_forward=report_multiple&hospitalID=2101&patientType=1&openId=o&userSource=0&PublicServiceType=020000&wxPublicService=1&userId={userId}&userVsId={userVsId}#/'
const TEXT_MESSAGE =
  '?wx_forward=message_skip_controller&hospitalId=2101&hospitalID=2101&businessType=1&skipRoute=attending_doctor&userId={userId}&userVsId={userVsId}#/'
/**
 * Ends in the middle of a parameter, so that a case appends its number and the rest: `${CODE}0#/`
 * gives `businessType=0#/`.
 */
const CODE = '?wx_forward=qrcode_skip_controller&hospitalID=2101&hospitalId=2101&businessType='

it.each([
  ['a report link', REPORT, 'index_hosp'],
  ['a message', MESSAGE, 'report_multiple'],
  ['a text message', TEXT_MESSAGE, 'attending_doctor'],
  ['the code of a doctor', `${CODE}6&deptCode=210101&doctorCode=2101011#/`, 'doctor_info'],
  ['the code of a hospital', `${CODE}0#/`, 'home->MAIN_TAB'],
  ['an insurance page that wants a login', '?wx_forward=login&riskUrl=https://a.test/#/', 'login'],
])('%s takes nothing from its own user', async (_, link, target) => {
  // Set before the app starts, so that the link's `riskUrl` meets a list which contains its host.
  DeploymentConfig.INSURANCE_HOSTS = ['https://a.test']
  const { found } = await open(link, OWN)
  // The login screen is reached with nobody logged in, hence undefined there; the device keeps its
  // things in either case.
  expect(found).toEqual([target, target === 'login' ? undefined : OWN, true])
})

it.each([
  ['report link', REPORT],
  ['message', MESSAGE],
])('a %s for somebody else is not opened, and asks for the login where nobody is', async (_, link) => {
  const { app, found } = await open(link, OTHER)
  expect(found).toEqual(['home->MAIN_TAB', OTHER, true])
  // The link names hospital 2101 and the device stores 2201, so an unchanged 2201 shows that the
  // link took no effect at all.
  expect(app.get('Current').hospital.id).toBe('2201')
  // The same link on an empty device: nobody is there to protect, and the login is asked for.
  expect((await open(link)).found).toEqual(['login', undefined, false])
})

const PARTNER = `?wx_forward=home&client=demo&credentials=demo123&phoneNumber=${OWN}#/`
const OPEN_ID = '?wx_forward=home&openid=demo-open-id&isNeedAutoRegister=1#/'
/**
 * Each of these ends with `OWN` logged in once nothing stands in the way. A row gives the name,
 * the link and the screen it leads to.
 */
const questions: [string, string, string][] = [
  ['a text message', TEXT_MESSAGE, 'attending_doctor'],
  ['the code of a service', `${CODE}8&openId=demo-open-id#/`, 'consult_doctor_list'],
  ['a telephone appointment', `?telappoint/2101/${OWN}/1/demo#/`, 'appointment_regist_list'],
  [
    'an insurance page',
    `?insuranceToAPP/appointment_result/2101/880001/{userId}/{userVsId}/${OWN}/demo`,
    'appointment_result',
  ],
  ['a partner', PARTNER, 'home->MAIN_TAB'],
]

describe.each(questions)('%s', (_, link, target) => {
  it('asks nobody who is alone with it, nor its own user', async () => {
    for (const phone of [undefined, OWN]) {
      const { app, found } = await open(link, phone)
      expect(app.get('Overlays').popup).toBeNull()
      // The last value differs between the rounds because an empty device has nothing to keep:
      // undefined gives false, `OWN` gives true.
      expect(found).toEqual([target, OWN, phone === OWN])
    }
  })

  it('puts its user in the place of another one only when told to', async () => {
    const { app, found } = await open(link, OTHER)
    const { popup } = app.get('Overlays')
    // Numbers are masked to their first three and last four digits, so 13800138000 reads
    // 138****8000.
    expect(popup?.spec.content).toBe('此链接属于138****8000，您正在使用138****8003')
    // The screen is cut off, as it differs between the links. While the question is open nobody is
    // logged in, but nothing has been removed yet.
    expect(found.slice(1)).toEqual([undefined, true])
    app.get('Overlays').closePopup(true)
    // After the yes the drafts and credentials of the other user are gone, so that the new one
    // does not find them.
    expect((await look(app)).found).toEqual([target, OWN, false])
  })

  it('leaves everything as it was when told not to, also after a reload', async () => {
    // The real reload would not restart the test app; it is counted here and played by
    // `startTestApp({ isReload: true })` below.
    const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
    const { app } = await open(link, OTHER)
    app.get('Overlays').closePopup(false)
    expect(reload).toHaveBeenCalledTimes(1)
    reload.mockRestore()
    // Two rounds, because the first start after the refusal could itself leave something behind
    // that shows with the second.
    for (let time = 1; time <= 2; time++) {
      const again = await look(startTestApp({ isReload: true }))
      expect(again.found).toEqual(['home->MAIN_TAB', OTHER, true])
      expect(again.app.get('Overlays').popup).toBeNull()
      expect(again.app.get('Current').hospital.id).toBe('2201')
      // Opened by telephone in another tab, as `remembered` puts it; turning down a link must not
      // take that away either.
      expect(again.app.get('CacheServiceBus').getStorageCache().get('telUserInfo')).toBeTruthy()
    }
  })
})

it('asks again when another screen or notice has covered the question, and once for a doubled answer', async () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  const { app } = await open(PARTNER, OTHER)
  const overlays = app.get('Overlays')
  const question = () => overlays.popup?.spec.content
  const { record } = accountByPhone(OWN)!
  // Brings a second request for the same account while the first question is still open.
  app.get('LoginService').takeOverLogin(record, () => {})
  await app.pass()
  expect(question()).toContain('此链接属于')
  // Going to another screen, and below a notice in the same overlay, takes the question's place;
  // after each of them it has to be back.
  await app.go('schedule')
  expect(question()).toContain('此链接属于')
  app.get('VumoMessageService').message({ content: '通知' })
  await app.pass()
  expect(question()).toContain('此链接属于')
  // Being covered is no answer: a reload at this point would mean that the question had been taken
  // as refused.
  expect(reload).not.toHaveBeenCalled()
  // The phone's back key.
  overlays.closePopup()
  await app.pass()
  expect(reload).toHaveBeenCalledTimes(1)
  reload.mockRestore()
})

it('asks also for whom a link has logged in before: the device still has their things', async () => {
  // Leaves out the encrypted credentials, so the device knows that somebody was here but not their
  // number. The question then says "the current account" instead of a masked phone.
  const { userId, chatDrafts } = remembered(OTHER)
  const app = startTestApp({ path: OPEN_ID, stored: { userId, chatDrafts } })
  await look(app)
  expect(app.get('Overlays').popup?.spec.content).toBe('此链接属于138****8000，您正在使用当前账号')
})

it('the form for the code of a message waits for the code alone; whoever gives it up is in again', async () => {
  const { record, patients } = accountByPhone('13800138004')!
  const ids = `userId=${record.USER_ID}&userVsId=${patients[0].USER_VS_ID}`
  // The pattern runs from the first `userId=` to the `#`, so it swallows the `userVsId` behind it
  // as well; `ids` therefore supplies both.
  const path = TEXT_MESSAGE.replace(/userId=.*#/, `${ids}#`)
  const { app, found } = await look(startTestApp({ path, stored: remembered(OTHER) }))
  // The form is shown without any question, nobody is logged in, and the device still has the
  // other user's things.
  expect(found).toEqual(['extract_code_info', undefined, true])
  await app.go('home->MAIN_TAB')
  // Leaving the form is enough to bring the other user's login back.
  expect((await look(app)).found).toEqual(['home->MAIN_TAB', OTHER, true])
})

it('sends no name and ID number to the account of a link before the patient wants to be there', async () => {
  const account = () => accountByPhone('13800138004')!
  // With the user's id alone and no `userVsId` the link leads to the form for all data instead of
  // the one for the code.
  const path = TEXT_MESSAGE.replace(/userId=.*#/, `userId=${account().record.USER_ID}#`)
  const { app, found } = await look(startTestApp({ path, stored: remembered(OTHER) }))
  expect(found).toEqual(['extract_all_info', undefined, true])
  const form = app.router.shown!.scope as ExtractAllInfoController
  // Borrowed from a patient of another account, so that finding it at this one can only come from
  // the form.
  const idNum = accountByPhone(OWN)!.patients[0].ID_NO!
  Object.assign(form.objParams, { activationCode: '1234', userName: '周明', idNum })
  // Reads the account anew at every call, so that the two checks below see the state of their own
  // moment.
  const isStored = () => account().patients.some(({ ID_NO }) => ID_NO === idNum)
  form.confirm()
  await look(app)
  expect(app.get('Overlays').popup?.spec.content).toBe('此链接属于其他账号，您正在使用138****8003')
  // The decisive check: the form is confirmed, yet nothing has been stored because the question is
  // still open. After the yes the same check has to be true.
  expect(isStored()).toBe(false)
  app.get('Overlays').closePopup(true)
  expect((await look(app)).found).toEqual(['attending_doctor', '13800138004', false])
  expect(isStored()).toBe(true)
})

it("shows nobody another account's patient to go on with before they have said whom they want", async () => {
  // `CODE` carries the hospital twice, as `hospitalID` and `hospitalId`; replacing one of them
  // alone would make the link contradict itself.
  const link = `${CODE}4&openId=demo-open-id#/`.replaceAll('2101', '2201')
  const { app, found } = await open(link, OTHER)
  const { popup } = app.get('Overlays')
  expect(popup?.spec.content).toBe('此链接属于138****8000，您正在使用138****8003')
  // The entry screen is still showing, so the patient form with the other account's data has not
  // been reached.
  expect(found).toEqual(['qrcode_skip_controller', undefined, true])
  app.get('Overlays').closePopup(true)
  // The yes opens the form but does not log in yet, and the device is untouched. Both follow with
  // `submit`, as the last triple shows.
  expect((await look(app)).found).toEqual(['doctor_patient_relation', undefined, true])
  const page = app.router.shown!.scope as DoctorPatientRelationController
  page.patientInfo.cardNo = '8800123'
  page.submit()
  expect((await look(app)).found).toEqual(['clinic_payment_revise', OWN, false])
})

it('a telephone link that proves nothing shows the records of its own phone only', async () => {
  // Lacks the last part, `/demo`, of the telephone link in `questions`. That is why it may not log
  // anybody in: its own user gets through, an empty device is sent to the login and another user
  // stays where they were.
  const link = `?telappoint/2101/${OWN}/1#/`
  expect((await open(link, OWN)).found).toEqual(['appointment_regist_list', OWN, true])
  expect((await open(link)).found).toEqual(['login', undefined, false])
  const { app, found } = await open(link, OTHER)
  expect(found).toEqual(['home->MAIN_TAB', OTHER, true])
  expect(app.get('Current').hospital.id).toBe('2201')
})

it('lets its own account in once the server of a partner has said nothing for long', async () => {
  const app = startTestApp({ stored: remembered(OTHER) })
  // The server is made to hang, so neither a success nor a refusal ends the partner's login.
  setFault('loginPersonalization', 'hang')
  app.get('UnionLoginService').unionLoginForClient('demo', 'demo123', OWN)
  expect((await look(app)).found).toEqual(['home->MAIN_TAB', undefined, true])
  // After the first 8 seconds nobody is in yet; these 31 more have to be beyond the wait that the
  // app allows, and then the device's own account returns.
  await app.pass(31_000)
  expect((await look(app)).found).toEqual(['home->MAIN_TAB', OTHER, true])
})

it('asks nobody who has just proved by a code who they are', async () => {
  const { app } = await open(`${CODE}3#/`, OTHER)
  expect(app.router.name).toBe('doctor_patient_relation')
  const { ID_NO, OFTEN_NAME: NAME } = accountByPhone(OWN)!.patients[0]
  const patient = { PHONE_NUMBER: OWN, ID_NO, NAME, CHECK_CODE: '123456', REGISTER_SOURCE: '7' }
  // `CHECK_CODE` makes the difference to the links above: the screen is reached without a popup
  // being closed, though the device belonged to `OTHER`, whose things are gone afterwards.
  app.get('LoginService').autoRegisterAndLogin(patient, 'attending_doctor')
  expect((await look(app)).found).toEqual(['attending_doctor', OWN, false])
})
