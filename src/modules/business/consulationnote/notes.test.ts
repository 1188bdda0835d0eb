import { accounts } from '@demo/world/accounts'
import { bookings } from '@demo/world/bookings'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { dayText } from '@/common/dates'
import { startAtHospital } from '../appointment/testing'
import type { AppointConfirmController } from '../appoint/AppointConfirmController'
import type { ConsulationNoteController } from './ConsulationNoteController'
import type { ConsulationNoteDetailController } from './ConsulationNoteDetailController'
import type { UploadMaterialController } from './UploadMaterialController'
import { maskedId, type NoteRecord, payText, stateOf } from './notes'

const asked = [{}, { doctorDetail: { deptName: '骨科' } }]
const free = { applyDto: { variables: { needPay: 0 } }, doctorList: asked }
const between = { status: 'toBePaid', payNavigation: 'immediatePay', type: 'ORDINARY', doctorList: asked }
const due = { status: 'toBePaid', payNavigation: 'continuePay' }

it.each<[string, NoteRecord, string | undefined, string | undefined]>([
  ['waits for its payment', { ...due, appointType: 7, REMAIN_TIME: 65 }, '待支付', '继续支付'],
  ['has run out of time', { ...due, appointType: 7, REMAIN_TIME: 0 }, '支付失败', '重新支付'],
  ['is being booked', { ...due, appointType: '0' }, '待支付', '继续支付'],
  [
    'costs nothing between two hospitals',
    { status: 'toBePaid', payNavigation: 'immediatePay', type: 'ORDINARY', ...free },
    '待会诊',
    undefined,
  ],
  ['has no fee set', { ...between, applyDto: { variables: null } }, '待支付', '确认支付'],
  ['has no word of a fee', { ...between, applyDto: {} }, '待会诊', undefined],
  [
    'costs something among several fields',
    { status: 'toBePaid', payNavigation: 'immediatePay', type: 'MDT', ...free },
    '待支付',
    '确认支付',
  ],
  ['was paid in its booking', { status: 'toBePaid', REG_ID: '1', appointType: 8 }, '已支付', undefined],
  ['has its pictures', { status: 'awaiting', fileList: [{}] }, '待会诊', '完善资料'],
  ['is over', { status: 'finished' }, '会诊结束', '会诊报告'],
  ['was cancelled unpaid', { status: 'awaiting', appointType: 3 }, '已取消', '重新支付'],
  ['was cancelled and paid back', { status: 'awaiting', appointType: 3, PAY_STATUS: 5 }, '已取消', undefined],
  ['is a paid sample', { consultationState: '00600020', payStatus: 2, appointType: 7 }, '待诊断', undefined],
  ['is an unpaid sample', { consultationState: '00600020' }, '待支付', '确认支付'],
  ['is a failed sample', { consultationState: '00600020', appointType: 2 }, '支付失败', undefined],
])('a consultation that %s says so', (_, record, statusText, btn) => {
  expect([stateOf(record).statusText, stateOf(record).btn]).toEqual([statusText, btn])
})

it.each([
  ['999001198604120311', '999***********0311'],
  ['999001860412031', '999***********1'],
])('shows of the ID number %s only %s', (number, shown) => {
  expect(maskedId(number)).toBe(shown)
})

it('tells of money whatever the state', () => {
  const late = { appointType: 2, HANDLE_MESSAGE: '超时未付费，已取消' }
  expect([{ PAY_STATUS: 4 }, late, {}].map(payText)).toEqual(['退费中', '超时未支付', ''])
})

it('books the doctor who was asked, never the one who asks', async () => {
  const app = await startAtHospital()
  app.get('LoginService').MDT_AND_RPP = 'MDT'
  const screen = await app.go<ConsulationNoteController>('consulationnote')
  screen.list.load()
  await app.pass()
  const [note] = screen.list.rows
  expect(screen.stateAt(0).btn).toBe('确认支付')

  screen.handlerBtn({ ...note, doctorList: note.doctorList!.slice(0, 1) }, 0)
  await app.pass()
  expect(app.router.name).toBe('consulationnote')

  screen.handlerBtn(note, 0)
  expect(screen.list.rows.slice(0, 3).map((row) => screen.isBusyWith(row))).toEqual([true, false, false])
  await app.pass()
  expect(app.router.name).toBe('appoint_confirm')
  const { doctorInfo, consultation } = app.router.opened('appoint_confirm')
  expect(doctorInfo?.DOCTOR_CODE).toBe(note.doctorList![1].doctorDetail!.doctorCodeXian)
  expect(consultation).toMatchObject({ consultationFlag: 'MDT', reservationId: 'MDT1' })

  // Only for the patient whom it is about.
  const page = app.router.shown!.scope as AppointConfirmController
  page.changepatient()
  await app.pass()
  expect(app.router.name).toBe('appoint_confirm')
  const before = bookings.value.length
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  for (let tap = 0; tap < 2; tap++) {
    void page.submit()
    await app.pass()
    await app.pass()
  }
  expect(page.patient.OFTEN_NAME).toBe('李桂兰')
  expect(app.get('Overlays').toast?.content).toBe('会诊只能由申请会诊的就诊者本人预约')
  expect([app.router.name, bookings.value.length]).toEqual(['appoint_confirm', before])
})

it('offers the day that was agreed on, and the first there is when the doctor is away then', async () => {
  const app = await startAtHospital()
  app.get('LoginService').MDT_AND_RPP = 'MDT'
  const offered = async (date: string) => {
    const screen = await app.go<ConsulationNoteController>('consulationnote')
    screen.list.load()
    await app.pass()
    screen.handlerBtn({ ...screen.list.rows[0], startDate: Date.parse(`${date} 09:00`) }, 0)
    await app.pass()
    const { doctorInfo, selSchedule } = app.router.opened('appoint_confirm')
    return { days: doctorInfo!.DOCTOR_SCHEDULE_LIST!, day: selSchedule!.CLINIC_DATE }
  }
  const { days, day } = await offered('2020/01/01')
  const last = days.at(-1)!.CLINIC_DATE!
  expect([day, last]).toEqual([days[0].CLINIC_DATE, expect.not.stringMatching(days[0].CLINIC_DATE!)])
  expect((await offered(last)).day).toBe(last)
})

it('a booking that was not paid in time is named when it is made again, and goes on counting meanwhile', async () => {
  const app = await startAtHospital()
  app.get('LoginService').MDT_AND_RPP = 'MDT'
  const screen = await app.go<ConsulationNoteController>('consulationnote')
  screen.list.load()
  await app.pass()
  const note = { ...screen.list.rows[0], ...due, appointType: 7, REG_ID: 'R1', REMAIN_TIME: 60 }
  vi.spyOn(app.get('ConsulationNoteService'), 'getMdtList').mockImplementation((_, answer) =>
    answer.rows([note]),
  )
  screen.list.load()
  await app.pass()
  screen.goDetail(note)
  await app.pass()
  expect(screen.stateAt(0).btn).toBe('继续支付')
  app.router.back()
  // The server has not said yet that it gave the booking up.
  vi.spyOn(app.get('AppointmentRegistDetilService'), 'queryAppointRegistParaDetil').mockReturnValue()
  await app.pass(61_000)
  expect(screen.stateAt(0).btn).toBe('重新支付')
  screen.handlerBtn(note, 0)
  await app.pass()
  expect(app.router.opened('appoint_confirm').consultation?.REG_ID).toBe('R1')
})

it('whoever pays for a consultation reads whose it is, and when', async () => {
  const app = await startAtHospital()
  const startDate = Date.now()
  app.get('LoginService').MDT_AND_RPP = 'MDT'
  const screen = await app.go<ConsulationNoteController>('consulationnote')
  vi.spyOn(app.get('ConsulationNoteService'), 'getMdtList').mockImplementation((_, answer) =>
    answer.rows([
      {
        ...{ ...due, appointType: 7, REMAIN_TIME: 60, REG_ID: '880007', HOSPITAL_ID: '2101', AMOUNT: '50' },
        startDate,
        doctorList: asked,
      },
    ]),
  )
  screen.list.load()
  screen.handlerBtn(screen.list.rows[0], 0)
  await app.pass()
  expect(app.router.opened('payOrder').payData).toMatchObject({
    about: `陈思远 ${dayText(startDate)} 骨科`,
    patient: { USER_VS_ID: accounts.value[0].patients[0].USER_VS_ID },
  })
})

it('the consultations of the patient before are gone with the patient', async () => {
  const app = await startAtHospital()
  app.get('LoginService').MDT_AND_RPP = 'MDT'
  const screen = await app.go<ConsulationNoteController>('consulationnote')
  screen.list.load()
  await app.pass()
  expect(screen.list.rows).not.toEqual([])
  screen.goDetail(screen.list.rows.at(-1)!)
  await app.pass()
  const detail = app.router.shown!.scope as ConsulationNoteDetailController
  detail.goToUploadMaterial()
  await app.pass()
  const upload = app.router.shown!.scope as UploadMaterialController
  expect([detail.isOwn, upload.isOwn()]).toEqual([true, true])
  app
    .get('CustomPatientService')
    .makeCurrent({ ...app.get('Current').patient, USER_VS_ID: 'other' }, 'chosen')
  expect([screen.list.rows, detail.isOwn, upload.isOwn()]).toEqual([[], false, false])
})

it('pictures for the doctors that have arrived are not sent once more, also when no answer came', async () => {
  const app = await startAtHospital()
  const isOwn = () => true
  const screen = await app.go<UploadMaterialController>('uploadMaterial', { reservationId: 'MDT3', isOwn })
  screen.pictures = ['1', '2', '3'].map((address) => ({ address, src: '', type: 1 }))
  const sent: unknown[] = []
  vi.spyOn(app.get('PictureService'), 'upload').mockImplementation(({ address, onReply }) => {
    sent.push(address)
    onReply(address === '2' ? undefined : { success: true, data: null })
  })
  const load = vi.spyOn(app.get('ConsulationNoteService'), 'loadMaterial').mockResolvedValueOnce(undefined)
  await screen.doSubmit()
  expect([screen.files.length, screen.pictures.length, app.router.name]).toEqual([1, 2, 'uploadMaterial'])

  load.mockResolvedValue([{ fileType: 'EXAMINATION' }, { fileType: 'EXAMINATION' }])
  await Promise.all([screen.doSubmit(), screen.doSubmit()])
  await app.pass()
  expect([sent, app.router.name]).toEqual([['1', '2', '3'], 'consulationnotedetail'])
})
