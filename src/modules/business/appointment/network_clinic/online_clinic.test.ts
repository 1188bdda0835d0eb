import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { bookings } from '@demo/world/bookings'
import { onlineVisits, statusOfVisit } from '@demo/world/online_visits'
import { patientRow } from '@demo/world/patients'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { arrowOf } from '@/common/navigation'
import { showPaid } from '../../payment/after_payment'
import type { AppointmentRegistDetilController } from '../AppointmentRegistDetilController'
import { chooseDay, doctorAt, startAtHospital } from '../testing'
import type { MyConvenienceClinicController } from './MyConvenienceClinicController'
import type { OnlineConfirmation } from './OnlineConfirmation'
import type { OnlineVisit } from './OnlineVisit'
import { type OnlineState, progressOf, sentText, visitTone, writtenText } from './online_visit'

let app: Awaited<ReturnType<typeof startAtHospital>>
let before: number
/** Operations of the servers, as they were asked for. */
let asked: string[]
const count = (op: string) => asked.filter((one) => one === op).length
const made = () => bookings.value.slice(before)
const toast = () => app.get('Overlays').toast?.content
const settle = async (steps = 4) => {
  for (let step = 0; step < steps; step++) await app.pass(600)
}

const ILLNESS = '高血压三年，血压平稳，需要续开一个月的降压药。'
const PICTURE = { address: 'data:image/jpeg;base64,/9j/', src: '' }

async function start(hospital = '2101') {
  app = await startAtHospital(hospital)
  before = bookings.value.length
  asked = []
  const send = globalThis.fetch
  globalThis.fetch = (input, init) => {
    const request = String(input) + String(init?.body ?? '')
    asked.push(/[?&]op=(\w+)/.exec(request)?.[1] ?? '')
    return send(input, init)
  }
}
beforeEach(() => start())

/** The page that confirms a number: for a later day, or today's. */
async function confirm(state: OnlineState, when: 'paidNow' | 'today' = 'paidNow') {
  const { hospital } = app.get('Current')
  const booking = await chooseDay(app, await doctorAt(app, `${hospital.id}02`, 1), when)
  const screen = await app.go<OnlineConfirmation>(state, { ...booking, netHosRegistFeeType: 1 })
  await app.pass()
  return screen
}
async function write(screen: OnlineConfirmation) {
  void screen.submit()
  await settle()
  Object.assign(screen.application!, { illnessDesc: ILLNESS, medicineList: '氨氯地平片 1盒' })
}
async function submit(screen: OnlineConfirmation) {
  for (let tap = 0; tap < 3; tap++) void screen.submit()
  await settle()
}

describe('an application that fails', () => {
  it('is taken up where it stopped: the number is booked once, its pictures are sent once', async () => {
    const screen = await confirm('purchase_medince')
    await write(screen)
    screen.application!.pictures.pictures = [PICTURE, PICTURE]
    setFault('submitActionC', 'refuse')
    await submit(screen)
    expect([made().length, screen.isBooked, app.router.name]).toEqual([1, true, 'purchase_medince'])

    setFault('submitActionC', null)
    await submit(screen)
    const [{ REG_ID }] = made()
    expect([made().length, count('uploadPictureActionC'), count('submitActionC')]).toEqual([1, 2, 2])
    expect(app.router.opened('purchase_medince')).toMatchObject({ REG_ID, isNew: true })
    const visit = onlineVisits.value.find(({ booking }) => booking.REG_ID === REG_ID)!
    expect(visit.application).toMatchObject({ description: ILLNESS, medicine: '氨氯地平片&nbsp;1盒' })
    expect(visit.application!.pictures).toHaveLength(2)
  })

  it('keeps the payment waiting, which follows then', async () => {
    const screen = await confirm('purchase_medince', 'today')
    await write(screen)
    setFault('submitActionC', 'refuse')
    await submit(screen)
    expect(app.router.name).toBe('purchase_medince')
    setFault('submitActionC', null)
    await submit(screen)
    const [{ order, REG_ID }, ...more] = made()
    expect(more).toEqual([])
    expect(app.router.opened('payOrder').payData).toMatchObject({
      ...{
        TRADE_NO: order!.TRADE_NO,
        C_REG_ID: REG_ID,
        ROUTER: 'purchase_medince',
        FEE_TYPE: 1,
        kind: 'onlineVisit',
      },
    })
  })

  it.each(['paidNow', 'today'] as const)('goes on in the record, which books nothing: %s', async (when) => {
    const screen = await confirm('purchase_medince', when)
    await write(screen)
    setFault('submitActionC', 'refuse')
    await submit(screen)
    arrowOf(app.router.shown)!()
    await settle()
    setFault('submitActionC', null)
    const record = app.router.shown!.scope as OnlineVisit
    expect([record.isToApply, record.application.illnessDesc]).toEqual([true, ILLNESS])
    record.application.checkList = '血脂四项'
    for (let tap = 0; tap < 3; tap++) void record.apply()
    await settle()
    expect([made().length, count('submitActionC'), record.isToApply]).toEqual([1, 2, false])
  })

  it('that had arrived all the same leads to the record, though a second one is refused', async () => {
    const screen = await confirm('purchase_medince')
    await write(screen)
    setFault('submitActionC', 'lose')
    setFault('getOnlineRecordDetailActionC', 'refuse')
    await submit(screen)
    expect([screen.isBooked, app.router.opened('purchase_medince').REG_ID]).toEqual([true, undefined])
    setFault('submitActionC', null)
    setFault('getOnlineRecordDetailActionC', null)
    await submit(screen)
    expect([made().length, app.router.opened('purchase_medince').REG_ID]).toEqual([1, made()[0].REG_ID])
  })

  it('is on its way once when the answer to the booking was lost', async () => {
    const screen = await confirm('purchase_medince')
    await write(screen)
    setFault('sendAppointInfoActionC', 'lose')
    const send = app.get('PurchaseMedinceService')
    let arrive: (hasArrived: boolean) => void = () => {}
    const sent = vi.spyOn(send, 'confirmPurchaseInfo')
    sent.mockImplementation(() => new Promise((resolve) => (arrive = resolve)))
    await submit(screen)
    await settle(8)
    await submit(screen)
    expect([made().length, sent.mock.calls.length, screen.sending.isBusy]).toEqual([1, 1, true])
    expect(screen.isBooked).toBe(false)
    arrive(true)
    await settle()
    expect(app.router.opened('purchase_medince')).toMatchObject({ REG_ID: made()[0].REG_ID, isNew: true })
  })

  it('is never sent for the booking of another patient', async () => {
    const screen = await confirm('purchase_medince')
    await write(screen)
    setFault('submitActionC', 'refuse')
    await submit(screen)
    setFault('submitActionC', null)
    const [, mother] = accounts.value[0].patients
    app.get('CustomPatientService').makeCurrent(patientRow(mother, '2101'), 'chosen')
    await settle()
    await write(screen)
    await submit(screen)
    const [{ REG_ID }, ...more] = made()
    expect([more, screen.state]).toEqual([[], 'done'])
    expect(onlineVisits.value.find(({ booking }) => booking.REG_ID === REG_ID)?.application).toBeUndefined()
  })

  it.each(['submitActionC', 'sendAppointInfoActionC'])(
    'only seemingly, as the answer of %s got lost, is found',
    async (op) => {
      const screen = await confirm('purchase_medince')
      await write(screen)
      setFault(op, 'lose')
      await submit(screen)
      expect(made()).toHaveLength(1)
      const { REG_ID } = app.router.opened('purchase_medince')
      expect(REG_ID).toBe(made()[0].REG_ID)
      expect(onlineVisits.value.at(-1)!.application?.description).toBe(ILLNESS)
    },
  )
})

it('a fee that is paid later, from the record of the visit, leads back to that record', async () => {
  await submit(await confirm('video_interrogation', 'today'))
  const [{ REG_ID }] = made()
  const visit = await app.go<OnlineVisit>('video_interrogation', { REG_ID, HOSPITAL_ID: '2101' })
  await settle()
  visit.pay()
  await settle()
  const booking = app.router.shown!.scope as AppointmentRegistDetilController
  booking.goToPayNew()
  await settle()
  showPaid(app.router.opened('payOrder').payData!)
  await settle()
  expect([app.router.name, app.router.opened('video_interrogation').REG_ID]).toEqual([
    'video_interrogation',
    REG_ID,
  ])
})

it('nothing is booked when a picture does not arrive', async () => {
  const screen = await confirm('purchase_medince')
  await write(screen)
  screen.application!.pictures.pictures = [PICTURE, PICTURE]
  setFault('uploadPictureActionC', 'refuse')
  await submit(screen)
  expect([made().length, count('uploadPictureActionC'), toast()]).toEqual([0, 1, '图片上传失败，请稍后重试'])
})

it.each([
  ['leaves', () => app.router.go('center->MAIN_TAB')],
  ['goes back to the number', () => arrowOf(app.router.shown)!()],
])('nothing is booked for who %s while the pictures are on their way', async (_, leave) => {
  const screen = await confirm('purchase_medince')
  await write(screen)
  screen.application!.pictures.pictures = [PICTURE, PICTURE]
  const send = globalThis.fetch
  globalThis.fetch = (input, init) => {
    if (String(input).includes('uploadPictureActionC')) leave()
    return send(input, init)
  }
  await submit(screen)
  expect([made().length, count('uploadPictureActionC')]).toEqual([0, 1])
})

it('what one patient wrote is gone before another one is current', async () => {
  const screen = await confirm('purchase_medince')
  await write(screen)
  const visit = onlineVisits.value.find((one) => one.type === '1' && statusOfVisit(one) === '0')!
  const record = await app.go<OnlineVisit>('purchase_medince', { REG_ID: visit.booking.REG_ID })
  record.application.illnessDesc = ILLNESS
  app
    .get('CustomPatientService')
    .makeCurrent({ ...app.get('Current').patient, USER_VS_ID: 'other' }, 'chosen')
  const { illnessDesc, medicineList } = screen.application!
  expect([illnessDesc, medicineList, record.application.illnessDesc]).toEqual(['', '', ''])
})

it.each([
  ['病情描述不能为空', { illnessDesc: ' \n ' }],
  ['病情描述字数不能小于20', { illnessDesc: '好'.repeat(20) }],
  ['病情描述字数不能小于20', { illnessDesc: `${'好'.repeat(8)}\n${'好'.repeat(7)}` }],
  ['病情描述字数不能大于200', { illnessDesc: '好'.repeat(201) }],
  ['病情描述过长：每个空格按6个字、换行按4个字计算，请删减', { illnessDesc: '好好好 '.repeat(23) }],
  ['清单字数不能大于250', { medicineList: '好'.repeat(251) }],
  ['药品清单或者检查检验单不能都为空', { medicineList: '' }],
  ['不能输入“®”，请改用文字', { medicineList: '阿司匹林®' }],
])('says "%s" and sends nothing', async (complaint, wrong) => {
  const screen = await confirm('purchase_medince')
  await write(screen)
  Object.assign(screen.application!, wrong)
  await submit(screen)
  expect([toast(), made().length]).toEqual([complaint, 0])
})

it('a list may be as long as its field counts, whatever its gaps become on the way', async () => {
  const screen = await confirm('purchase_medince')
  await write(screen)
  screen.application!.medicineList = '氨氯地平片 5mg 1盒\n'.repeat(16)
  await submit(screen)
  expect([made().length, toast()]).toEqual([1, undefined])
})

it('texts are sent as the servers keep them, and read as they were written', () => {
  const text = ' 两盒 A\r\n一瓶 B\n'
  expect(sentText(text)).toBe('两盒&nbsp;A<br>一瓶&nbsp;B')
  expect(writtenText(sentText(text))).toBe('两盒 A\n一瓶 B')
})

describe('medicine', () => {
  it('goes nowhere when the patient does not want it sent', async () => {
    const screen = await confirm('video_interrogation')
    screen.wantsDelivery = false
    await submit(screen)
    expect(onlineVisits.value.at(-1)).toMatchObject({ type: '0', address: undefined })
    expect(app.router.opened('video_interrogation').REG_ID).toBe(made()[0].REG_ID)
  })

  it('is not sent out of range, nor can that be refused where it must be sent', async () => {
    await start('2201')
    const screen = await confirm('video_interrogation')
    screen.wantsDelivery = false
    await submit(screen)
    expect([toast(), made().length]).toEqual(['该地址不在配送范围之内，请重新选择收货地址', 0])
  })
})

it('who asks for a rating does not get the pictures that the doctor got', async () => {
  const sent = { DOCTOR_PHOTO: 'doctor.jpg', DRUG_LIST_PICTURE: ['SENT'], EXAM_TEST_ITEMS_PICTURE: 'SENT' }
  const { REG_ID } = onlineVisits.value.find((one) => statusOfVisit(one) === '2')!.booking
  const rated = () => app.router.opened('satisfaction_menu.satisfaction_doctor').data
  const visit = await app.go<OnlineVisit>('purchase_medince', { REG_ID })
  await settle()
  Object.assign(visit.record.data!, sent)
  visit.goToComment()
  await settle()
  const ratings = [rated()]
  const list = await app.go<MyConvenienceClinicController>('my_convenience_clinic')
  list.goToComment({ REG_ID, ...sent })
  await settle()
  ratings.push(rated())
  for (const rating of ratings) expect(rating).toMatchObject({ REG_ID, DOCTOR_PIC_PATH: 'doctor.jpg' })
  expect(JSON.stringify(ratings)).not.toContain('SENT')
})

it('the doctor is told once, and the hospital only when that has arrived', async () => {
  const visit = onlineVisits.value.find((one) => one.type === '1' && statusOfVisit(one) === '1')!
  visit.isTold = false
  const { REG_ID } = visit.booking
  const send = vi.spyOn(app.get('IMDispatch'), 'sendCustomMessage').mockImplementation(() => {})
  const screen = await app.go<OnlineVisit>('purchase_medince', { REG_ID })
  screen.record.load()
  await settle()
  expect(send).toHaveBeenCalledTimes(1)
  const [message] = send.mock.calls[0]
  expect(message.attach).toMatchObject({ scMsgType: 3, scRecordId: REG_ID, buyMedicine: true })
  expect(message.attach).not.toHaveProperty('inspection')

  const tell = (more: object) =>
    app.get('VumoBroadcastService').doSend('sendMsgDone', { ...message, ...more })
  tell({ errorCode: 408 })
  expect(visit.isTold).toBe(false)
  screen.record.load()
  await settle()
  setFault('updateBusinessStatusActionC', 'fail')
  tell({})
  await settle()
  expect([send.mock.calls.length, visit.isTold]).toEqual([2, false])
  setFault('updateBusinessStatusActionC', null)
  screen.record.load()
  await settle()
  expect([send.mock.calls.length, visit.isTold]).toEqual([2, true])
})

it('a visit that is gone leaves an empty page', async () => {
  const screen = await app.go<OnlineVisit>('video_interrogation', { REG_ID: 'gone' })
  await app.pass()
  expect(screen.record.status).toMatchObject({ state: 'empty', text: '该记录已不存在' })
})

it.each([
  ['video_interrogation', '1', 2, '问诊完成'],
  ['video_interrogation', '3', 4, '超时未处理'],
  ['video_interrogation', '5', 4, '取消问诊'],
  ['purchase_medince', '0', 2, '订单完成'],
  ['purchase_medince', '7', 3, '订单完成'],
  ['purchase_medince', '2', 5, '订单完成'],
  ['purchase_medince', '3', 5, '超时未响应'],
] as const)('%s in state %s: step %i, the last one "%s"', (state, status, step, last) => {
  const { steps, now } = progressOf(state, status)
  expect([now, steps.at(-1)!.name]).toEqual([step, last])
})

it('the list tells failed visits from others by the codes of their booking', () => {
  const tone = (TYPE: string, code: string, ONLINE_BUSINESS_STATUS: string) =>
    visitTone({ TYPE, APPOINT_TYPE: code, REGIST_TYPE: code, ONLINE_BUSINESS_STATUS })
  expect([tone('0', '1', '6'), tone('1', '1', '6')]).toEqual(['danger', 'success'])
  expect([tone('0', '4', '1'), tone('1', '5', '1'), tone('0', '1', '3')]).toEqual([
    'danger',
    'danger',
    'plain',
  ])
})
