import { setFault } from '@demo/core/operations'
import { expect, it, vi } from 'vitest'
import type { InjectionName } from '@/screen_framework/injector'
import { startTestApp } from '../testing'
import type { StatusBarMessage } from './StatusBarPushService'

const HERE = 'StatusBarPushService'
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
  return { ...app, tap: (message: StatusBarMessage) => app.get(HERE).clickStatusBarMessage(message) }
}

it.each<[state: string, StatusBarMessage, InjectionName, fields: object]>([
  ['message->MAIN_TAB', {}, 'MessageService', { menuTabFlag: 0 }],
  ['paid_record', { ORDER_NO: '5' }, 'PaidRecordService', { params: { ORDER_NO: '5' }, webJump: true }],
  ['perpaid_record', {}, 'PerpaidRecordService', { webJump: true }],
  ['patient_card_recharge', {}, 'PatientCardRechargeService', { webJump: true }],
  ['rush_clinic_detail', { param }, 'AddClinicManagementService', { DOCTOR_INFO: doctor }],
  ['medication_push', { param: quoted }, 'MedicationPushService', { messageId: '7', isFromOuterPush: true }],
  ['treatment_plan_push', { param: quoted }, 'TreatmentPlanService', { messageId: '7', isFromBar: true }],
  ['unified_push', { param: quoted }, 'UnifiedPushService', { messageId: '7', isFromOuterPush: true }],
  ['report_multiple', { URL: 'case' }, HERE, { webJump: true }],
  // A reminder wins over the screens that it names.
  [
    'medical_record_reminder',
    { router: 'patient_card_records', URL: 'case', ID: '3' },
    'ReminderService',
    { medicalRecordData: { ID: '3' } },
  ],
  ['medical_orders_reminder', { router: 'unified_push', URL: 'doctor' }, HERE, { webJump: true }],
  ['zerede_inpatient_payment', { ID: '4' }, 'InpatientPaymentService', { inPatientData: { ID: '4' } }],
  [
    'homeWeb',
    { advUrl: 'https://a.example/b', advName: 'B' },
    'HomeService',
    { ADV_DATA: { ADV_LOCAL: 'https://a.example/b', ADV_NAME: 'B', ADV_SHARE: false } },
  ],
  ['homeWebNoTitle', { advUrl: 'javascript:alert(1)' }, 'HomeService', { queryWebConfig: { openUrl: '' } }],
  ['schedule', {}, HERE, { webJump: false }],
  ['home->MAIN_TAB', { router: 'no_such_state' }, HERE, { webJump: false }],
  // Nothing happens without a readable record.
  ['health->MAIN_TAB', { router: 'doctor_info', param: '{broken' }, HERE, { webJump: false }],
  ['health->MAIN_TAB', { router: undefined }, HERE, { webJump: false }],
])('opens %s', (state, message, service, fields) => {
  const app = start()
  app.router.go('health->MAIN_TAB')
  app.tap({ router: state, ...message })
  expect(app.router.name).toBe(state)
  expect(app.get(service)).toMatchObject(fields)
})

it.each([
  ['appointment_regist_detil', { RECORD: doctor }],
  ['doctor_info', { doctorInfo: doctor, SELECT_DEPTGROUPDATA: doctor }],
  ['appointment_doctor', { SELECT_DEPTGROUPDATA: doctor }],
] as const)('opens %s with the record of the notification', (state, record) => {
  const app = start()
  app.tap({ router: state, param })
  expect(app.router.opened(state)).toEqual(record)
  expect(app.get(HERE).webJump).toBe(true)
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
