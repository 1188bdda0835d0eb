import { accountByPhone } from '@demo/world/accounts'
import { expect, it } from 'vitest'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { startTestApp } from '@/app/testing'
import { aesEncrypt } from '@/vumo_framework/cipher'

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
})

/** Opens a link for the first account on a device of that phone, and gives time for all that follows. */
async function open(link: string, phone?: string) {
  const { record, patients } = accountByPhone(OWN)!
  const ids = `userId=${record.USER_ID}&userVsId=${patients[0].USER_VS_ID}`
  const app = startTestApp({ path: link.replace('{ids}', ids), stored: phone ? remembered(phone) : {} })
  for (let second = 0; second < 8; second++) await app.pass(1000)
  const { user } = app.get('Current')
  const storage = app.get('CacheServiceBus').getStorageCache()
  const keeps = !!storage.get('chatDrafts') && !!app.get('CredentialService').read()
  return { app, found: [app.router.name, user.PHONE_NUMBER, keeps] }
}

const REPORT = '?isShortMessageUrl=1&hospitalId=2101&{ids}#/'
const MESSAGE =
  '?wx_forward=report_multiple&hospitalID=2101&patientType=1&openId=o&userSource=0&PublicServiceType=020000&wxPublicService=1&{ids}#/'
const TEXT_MESSAGE =
  '?wx_forward=message_skip_controller&hospitalId=2101&hospitalID=2101&businessType=1&skipRoute=attending_doctor&{ids}#/'
const CODE = '?wx_forward=qrcode_skip_controller&hospitalID=2101&hospitalId=2101&businessType='

it.each([
  ['a report link', REPORT, 'index_hosp'],
  ['a message', MESSAGE, 'report_multiple'],
  ['a text message', TEXT_MESSAGE, 'attending_doctor'],
  ['the code of a doctor', `${CODE}6&deptCode=210101&doctorCode=2101011#/`, 'doctor_info'],
  ['the code of a hospital', `${CODE}0#/`, 'home->MAIN_TAB'],
  ['an insurance page that wants a login', '?wx_forward=login&riskUrl=https://a.test/#/', 'login'],
])('%s takes nothing from its own user', async (_, link, target) => {
  DeploymentConfig.INSURANCE_HOSTS = ['https://a.test']
  const { found } = await open(link, OWN)
  expect(found).toEqual([target, target === 'login' ? undefined : OWN, true])
})

it.each([
  ['report link', REPORT],
  ['message', MESSAGE],
])('a %s for somebody else is not opened, and asks for the login where nobody is', async (_, link) => {
  const { app, found } = await open(link, OTHER)
  expect(found).toEqual(['home->MAIN_TAB', OTHER, true])
  expect(app.get('Current').hospital.id).toBe('2201')
  expect((await open(link)).found).toEqual(['login', undefined, false])
})
