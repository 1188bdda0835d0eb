/*
 * Tests where a scanned code leads, from the address the app starts with to the screen it ends on.
 * A helper starts the app with a code's query, overrides the hospital's settings where a case
 * needs it, and waits until the controller's delays have run out. The cases cover the business
 * types with known and unknown visitors, a page that reloads, missing or refused answers, and the
 * handover of a patient's data.
 */
import { setFault } from '@demo/core/operations'
import { accountByPhone } from '@demo/world/accounts'
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { DoctorPatientRelationController } from '@/modules/business/doctor_patient_relation/DoctorPatientRelationController'
import type { Params } from '@/screen_framework/router'
import { MAIN_VIEW } from '@/screen_framework/states'

/**
 * Both spellings are needed: the controller asks for settings with hospitalID, while a code of
 * type 10 opens its doctor's hospital from hospitalId.
 */
const hospital = 'hospitalID=2101&hospitalId=2101'
const doctor = 'deptCode=0101&deptName=%E5%BF%83%E5%86%85%E7%A7%91&doctorCode=D%2F1'

/** Scans a code; gives the app once it has settled. */
async function scan(query: string, settings: Params = {}) {
  const app = startTestApp({ path: `?wx_forward=qrcode_skip_controller&${query}&${doctor}#/` })
  const hospitals = app.get('HospitalService')
  // Bound before the spy replaces the method; otherwise the mock would call itself without end.
  const ask = hospitals.getParamValueByName.bind(hospitals)
  vi.spyOn(hospitals, 'getParamValueByName').mockImplementation((id, names, onReply) =>
    ask(id, names, (reply) => onReply({ ...reply, data: { ...reply.data, ...settings } as never })),
  )
  // The screen's view has to be there before time is moved on, as the controller's delays start
  // only with it.
  while (app.router.shown?.slots[MAIN_VIEW]?.status === 'loading')
    await new Promise((done) => setImmediate(done))
  // Longer than the controller's own waits of 1000 and 2000, so types 6 and 7 have reached their
  // page.
  await app.pass(4000)
  await app.pass(2000)
  return app
}

const known = 'openId=demo-open-id'

// The last column follows from the controller logging off at entry: it is true only where a case
// ends in a login. Type 9 with registType=1 needs a deptType to reach dept_patient_relation, and
// deptType=0 is enough, since the text "0" is truthy. Type 11 and the empty type have no business
// and end at home.
it.each([
  // Business type, who scans it, the hospital's settings, where it leads, and whether they are logged in.
  [0, known, {}, 'home->MAIN_TAB', false],
  [1, known, {}, 'doctor_info', true],
  [1, '', {}, 'record_patient_idCard', false],
  [2, known, { checkType: 0, inHospitalCheckType: 0 }, 'qrcode_skip_controller', false],
  [2, known, { checkType: 1 }, 'index_hosp', true],
  [2, '', { checkType: 1 }, 'doctor_patient_relation', false],
  [4, known, { queryPayResType: 0 }, 'clinic_payment_revise', true],
  [4, known, { queryPayResType: 2 }, 'doctor_patient_relation', false],
  [5, known, { queryPreFeeType: 0 }, 'perpaid_pay_info', true],
  [5, known, { queryPreFeeType: 1 }, 'doctor_patient_relation', false],
  [6, known, {}, 'doctor_info', false],
  [7, known, {}, 'patient_card_recharge', true],
  [7, '', {}, 'login', false],
  [8, known, {}, 'consult_doctor_list', true],
  [9, known, {}, 'attending_doctor', true],
  [9, `${known}&registType=1`, {}, 'select_patient_list', true],
  [9, 'registType=1', {}, 'doctor_patient_relation', false],
  [9, 'registType=1&deptType=0', {}, 'dept_patient_relation', false],
  [10, known, {}, 'doctor_info', false],
  [11, known, {}, 'home->MAIN_TAB', false],
  ['', known, {}, 'home->MAIN_TAB', false],
])('leads a code of type %s (%s) with %j to %s', async (type, who, settings, target, isLoggedIn) => {
  const app = await scan(`businessType=${type}&${hospital}&${who}`, settings)
  expect(app.router.name).toBe(target)
  const isHere = ['home->MAIN_TAB', 'qrcode_skip_controller'].includes(target)
  // Other pages get home behind them, so that going back does not return to the code's screen.
  expect(app.router.behind).toBe(isHere ? null : 'home->MAIN_TAB')
  expect(!!app.get('CacheServiceBus').getMemoryCache().get('isLogin')).toBe(isLoggedIn)
})

// Both cases carry the same code and the same remembered screen; only the stored user id differs.
// With it the remembered screen wins over the payment page of type 4.
it.each([
  ['in again', { userId: accountByPhone('13800138000')!.record.USER_ID }, [true, 'appointment_regist_list']],
  ['out once they have logged off', {}, [false, 'login']],
])('a page that loads itself anew lets who came by a code %s', async (_, stored, expected) => {
  const app = startTestApp({
    path: `?wx_forward=qrcode_skip_controller&businessType=4&${hospital}&${known}&${doctor}#/`,
    stored: { hospitalInfo: { id: '2101', provinceCode: '110000' }, ...stored },
    session: { nextScreen: '/appointment_regist_list' },
  })
  for (let round = 0; round < 4; round++) await app.pass(1000)
  expect([app.get('Current').isLoggedIn, app.router.name]).toEqual(expected)
})

it.each([
  ['checkUserExist', 8],
  ['selectedCustomPatient', 8],
  ['queryRegistJumpInfo', 10],
])('offers another try when %s gets no answer', async (op, type) => {
  const app = await scan(`businessType=${type}&${hospital}&${known}`)
  // The first scan made the hospital current. Without removing it, type 10 would find its hospital
  // already selected and never send the request that is to fail.
  app.get('CacheServiceBus').getStorageCache().remove('hospitalInfo')
  // Set only after the first scan, which has to succeed.
  setFault(op, 'fail')
  app.router.go('home->MAIN_TAB')
  const screen = await app.go('qrcode_skip_controller')
  await app.pass(3000)
  expect(screen).toMatchObject({ state: 'failed' })
})

// Type 10 opens its page without waiting for the lookup, so a refusal must neither stop it nor
// show a toast.
it('shows the doctor of a code although its visit could not be counted', async () => {
  setFault('checkUserExist', 'refuse')
  const app = await scan(`businessType=10&${hospital}&${known}`)
  expect([app.router.name, app.get('Overlays').toast]).toEqual(['doctor_info', null])
})

it('hands a known patient over where the hospital needs a card number, and nobody to the next code', async () => {
  const app = await scan(`businessType=4&${hospital}&${known}`, { queryPayResType: 1 })
  const patientPage = () => app.router.shown?.scope as DoctorPatientRelationController
  const { OFTEN_NAME: patientName, ID_NO: idNo } = accountByPhone('13800138000')!.patients[0]
  expect(patientPage()).toMatchObject({
    needsCard: true,
    notCheckCode: true,
    patientInfo: { patientName, idNo },
  })
  // A new launch record without an openId: nobody is looked up, so the patient page must come up
  // empty instead of showing the patient before.
  app.get('CacheServiceBus').getMemoryCache().set('urlInfoParams', { businessType: '8' })
  await app.go('qrcode_skip_controller')
  await app.pass()
  expect(app.router.name).toBe('doctor_patient_relation')
  expect(patientPage()).toMatchObject({ notCheckCode: false, patientInfo: { patientName: '', idNo: '' } })
})
