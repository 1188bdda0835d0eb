import { setFault } from '@demo/core/operations'
import { expect, it, vi } from 'vitest'
import { leaveScreen } from '@/common/navigation'
import { startTestApp } from '../testing'
import type { StatusBarMessage } from './StatusBarPushService'

const HOME = 'home->MAIN_TAB'
const MESSAGES = 'message->MAIN_TAB'
const doctor = { HOSPITAL_ID: '2101', DOCTOR_CODE: 'D1', DOCTOR_NAME: "O'Neil", IS_ONLINE: 1 }
const param = JSON.stringify(doctor)
const quoted = "{'messageId':'7'}"

/** Starts the app with a logged-in user, a patient and a hospital, so that no screen is gated. */
function start() {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set('isLogin', true)
  memory.set('currentCustomPatient', { USER_VS_ID: '9' })
  vi.spyOn(app.get('LoginService'), 'autoLoad').mockImplementation(() => {})
  return {
    ...app,
    tap: (message: StatusBarMessage) => app.get('StatusBarPushService').clickStatusBarMessage(message),
  }
}

it.each<[state: string, StatusBarMessage, record?: object, back?: string]>([
  ['message->MAIN_TAB', {}, { menuTabFlag: 0 }],
  ['paid_record', { ORDER_NO: '5' }, { params: { ORDER_NO: '5' } }, HOME],
  ['perpaid_record', {}, {}, HOME],
  ['patient_card_recharge', {}, {}, HOME],
  ['appointment_regist_detil', { param }, { RECORD: doctor }, HOME],
  ['doctor_info', { param }, { doctorInfo: doctor, SELECT_DEPTGROUPDATA: doctor }, HOME],
  ['appointment_doctor', { param }, { SELECT_DEPTGROUPDATA: doctor }, HOME],
  ['rush_clinic_detail', { param }, { DOCTOR_INFO: doctor }, HOME],
  ['medication_push', { param: quoted }, { messageId: '7' }, MESSAGES],
  ['treatment_plan_push', { param: quoted }, { messageId: '7' }, MESSAGES],
  ['unified_push', { param: quoted }, { messageId: '7' }, MESSAGES],
  ['report_multiple', { URL: 'case' }, {}, HOME],
  // A reminder wins over the screens that it names.
  [
    'medical_record_reminder',
    { router: 'patient_card_records', URL: 'case', ID: '3' },
    { medicalRecordData: { ID: '3' } },
    HOME,
  ],
  ['medical_orders_reminder', { router: 'unified_push', URL: 'doctor' }, {}, HOME],
  ['zerede_inpatient_payment', { ID: '4' }, { messageCenterParams: { ID: '4' } }, HOME],
  [
    'homeWeb',
    { advUrl: 'https://a.example/b', advName: 'B' },
    { ADV_DATA: { ADV_LOCAL: 'https://a.example/b', ADV_NAME: 'B', ADV_SHARE: false } },
    HOME,
  ],
  ['homeWebNoTitle', { advUrl: 'javascript:alert(1)' }, { openUrl: '' }, HOME],
  ['schedule', {}, {}, 'health->MAIN_TAB'],
  [HOME, { router: 'no_such_state' }],
  // Nothing happens without a readable record.
  ['health->MAIN_TAB', { router: 'doctor_info', param: '{broken' }],
  ['health->MAIN_TAB', { router: undefined }],
])('opens %s for %j with %j; back leads to %s', (state, message, record = {}, back) => {
  const app = start()
  app.router.go('health->MAIN_TAB')
  app.tap({ router: state, ...message })
  expect(app.router.name).toBe(state)
  expect(app.router.shown!.record).toMatchObject(record)
  if (!back) return
  leaveScreen()
  expect(app.router.name).toBe(back)
})

it('makes the hospital of a doctor the current one first, even when the tap has started the app', async () => {
  const app = start()
  app.tap({ router: 'doctor_info', param: JSON.stringify({ ...doctor, HOSPITAL_ID: '2201' }) })
  expect(app.router.name).toBe('home->MAIN_TAB')
  await app.pass(1000)
  await app.pass(1000)
  expect(app.get('CacheServiceBus').getStorageCache().get('hospitalInfo')).toMatchObject({ id: '2201' })
  expect(app.router.name).toBe('doctor_info')
})

it.each([
  ['the hospital is unknown', 'no such id', null],
  ['no list arrives', '2201', 'hang'],
] as const)('leads home when %s', async (_, HOSPITAL_ID, fault) => {
  const app = start()
  setFault('queryHospitalName', fault)
  app.router.go('schedule')
  app.tap({ router: 'appointment_doctor', param: JSON.stringify({ HOSPITAL_ID }) })
  await app.pass(11000)
  expect(app.router.name).toBe('home->MAIN_TAB')
})
