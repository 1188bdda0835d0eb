import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { beforeEach, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { CustomPatient } from '@/common/records'
import type { Scope } from '@/screen_framework/scope'
import type { AuthenticationController } from './AuthenticationController'
import type { CommPatientDetailController } from './CommPatientDetailController'
import type { CustomPatientController } from './CustomPatientController'

const { MEMORY_CACHE } = CACHE_CONSTANTS
const [ME, MOTHER, UNVERIFIED] = ['陈思远', '李桂兰', '周建平']
const REVIEW = 15_000

let app: ReturnType<typeof startTestApp>
let opener: Scope
const saved = (name: string) => accounts.value[0].patients.find(({ OFTEN_NAME }) => OFTEN_NAME === name)!
const toast = () => app.get('Overlays').toast?.content
const modals = () => app.get('Overlays').modals

/** A picture as large as a photo, or one on which nothing can be read. */
function photo(size = 9000) {
  const src = `data:image/jpeg;base64,${btoa('\xff\xd8' + 'x'.repeat(size))}`
  return { address: src, src }
}

beforeEach(async () => {
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set(MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[0].record })
  memory.set(MEMORY_CACHE.IS_LOGIN, true)
  memory.set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, { ...saved(ME) })
  opener = await app.go('custom_patient')
})

async function open(person: CustomPatient, AUTH_TYPE: 0 | 1 = 0, onDone?: (isSent: boolean) => void) {
  app.get('AuthenticationService').openFor(opener, person, { AUTH_TYPE, onDone })
  while (!modals()[0]?.scope) await app.pass()
  await app.pass()
  return modals()[0].scope as AuthenticationController
}
async function submit(modal: AuthenticationController, picture = photo()) {
  modal.idCardPic = picture
  modal.submitPic()
  while (modal.sending.isBusy) await app.pass()
}

it('tells why the last proof failed, and nothing where there is no reason', async () => {
  expect((await open(saved(UNVERIFIED))).failedReason).toBe('姓名与身份证不一致')
  app.get('VumoViewService').removeModal({ scope: opener })
  expect((await open({ ...saved(MOTHER), FLAG: 2 })).failedReason).toBe('')
})

it('sends the photo of the patient, whose state is shown at once and answered later', async () => {
  const list = opener as CustomPatientController
  list.editPatient(saved(UNVERIFIED))
  const detail = (opener = await app.go<CommPatientDetailController>('comm_patient_detail'))
  detail.toRealName(1)
  while (!modals()[0]?.scope) await app.pass()
  await submit(modals()[0].scope as AuthenticationController)
  expect([toast(), modals().length]).toEqual(['提交成功，请等待审核', 0])
  expect([saved(UNVERIFIED).FLAG, detail.attestation]).toEqual([0, '正在处理...'])
  expect(app.get('AuthenticationService').HOSPITAL_SM).toBeUndefined()
  await app.pass(REVIEW)
  expect(saved(UNVERIFIED).FLAG).toBe(2)
})

it('lets the user try again after a refusal, a failure and a server that does not answer', async () => {
  const modal = await open(saved(UNVERIFIED), 1)
  modal.userObj.nameShow = '周建萍'
  await submit(modal, photo(10))
  expect(toast()).toBe('照片不清晰，请重新拍摄')
  setFault('saveRealName', 'fail')
  await submit(modal)
  expect(toast()).toBe('图片上传失败请重试！')
  setFault('saveRealName', 'hang')
  modal.submitPic()
  await app.pass(60_000)
  expect(modal.sending.isBusy).toBe(false)
  setFault('saveRealName', null)
  await submit(modal)
  expect(modals()).toHaveLength(0)
  await app.pass(REVIEW)
  expect(saved('周建萍').FLAG).toBe(1)
})

it.each([
  ['周建萍', '999001199003070025', '请您输入正确的姓名或者身份证号！', 1],
  // Without a name the old one is proved once more.
  ['', '999001199003070026', '提交成功，请等待审核', 0],
])('changes name and number to "%s" %s: %s', async (nameShow, idNoShow, message, left) => {
  const modal = await open(saved(UNVERIFIED), 1)
  Object.assign(modal.userObj, { nameShow, idNoShow })
  await submit(modal)
  expect([toast(), modals().length]).toEqual([message, left])
})

it('sends nothing without a phone or without a photo', async () => {
  const modal = await open({ ...saved(UNVERIFIED), PHONE: '' })
  await submit(modal)
  expect(app.get('Overlays').popup?.spec.content).toBe('请完善当前就诊者信息！')
  app.get('VumoViewService').removeModal({ scope: opener })
  ;(await open(saved(UNVERIFIED))).submitPic()
  expect(app.get('Overlays').popup?.spec.content).toBe('请选择照片！')
  expect(saved(UNVERIFIED).FLAG).toBe(2)
})

it("goes by the messaging app's own server in its browser, also when the page is closed meanwhile", async () => {
  const uploadImage = vi.fn()
  const onDone = vi.fn()
  vi.stubGlobal('navigator', { userAgent: 'MicroMessenger', onLine: true })
  vi.stubGlobal('messagingPage', {
    config: () => {},
    ready: (action: () => void) => action(),
    chooseImage: ({ success }: { success: (result: object) => void }) => success({ localIds: ['local-1'] }),
    uploadImage,
  })
  const modal = await open(saved(UNVERIFIED), 1, onDone)
  modal.takePic()
  app.get('Overlays').closePopup(false)
  await app.pass()
  expect(modal.idCardPic).toMatchObject({ address: 'local-1', src: 'local-1' })
  modal.userObj.nameShow = '周建萍'
  modal.submitPic()
  app.get('VumoViewService').removeModal({ scope: modal })
  uploadImage.mock.calls[0][0].success({ serverId: 'media-1' })
  await app.pass()
  expect(saved(UNVERIFIED).FLAG).toBe(0)
  expect(onDone.mock.calls).toEqual([[false], [true]])
  await app.pass(REVIEW)
  expect(saved('周建萍').FLAG).toBe(1)
  vi.unstubAllGlobals()
})
