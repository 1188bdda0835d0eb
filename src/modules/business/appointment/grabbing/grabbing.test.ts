import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { bookings } from '@demo/world/bookings'
import { freeSlot, grabsOf, stateOf } from '@demo/world/grabs'
import { endOrders, payOrder } from '@demo/world/orders'
import { patientRow } from '@demo/world/patients'
import { describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { HttpServiceBusService } from '@/app/HttpServiceBusService'
import { arrowOf } from '@/common/navigation'
import { doctorAt, doctorOfCase, startAtHospital } from '../testing'
import type { AppointmentCreateCardController } from '../AppointmentCreateCardController'
import type { AddClinicManagementControllerNew } from './AddClinicManagementControllerNew'
import type { WatchKind } from './rush_record'
import { isSelectable } from './rush_calendar'
import type { RushClinicDetailController } from './RushClinicDetailController'
import type { RushClinicRecordListController } from './RushClinicRecordListController'
import type { RushClinicRecordListControllerNew } from './RushClinicRecordListControllerNew'
import type { WaitingForPaymentDetailController } from './WaitingForPaymentDetailController'

const HEART = '210101'
const { URL_INFO_HOSPITAL } = CACHE_CONSTANTS.MEMORY_CACHE

/** The setup for a doctor whom nobody watches yet, or for the one who shows a case. */
async function setUp(ADD_CLINIC_TYPE: WatchKind, shown?: string) {
  const app = await startAtHospital()
  const [{ record, patients }] = accounts.value
  const before = grabsOf(record.USER_ID)
  const doctor = await (shown ? doctorOfCase(app, shown) : doctorAt(app, HEART, 2))
  const DOCTOR_INFO = { ...doctor, ADD_CLINIC_TYPE }
  const open = () => app.go<AddClinicManagementControllerNew>('add_clinic_management_new', { DOCTOR_INFO })
  const screen = await open()
  await app.pass()
  const days = () => screen.schedule.data!.filter(isSelectable)
  return {
    app,
    screen,
    days,
    made: () => grabsOf(record.USER_ID).filter((grab) => !before.includes(grab)),
    toast: () => app.get('Overlays').toast?.content,
    async choose(count = 1) {
      for (const day of days().slice(0, count)) {
        screen.selectDate(day)
        await app.pass()
      }
    },
    async confirm() {
      screen.confirm()
      await app.pass()
      await app.pass()
    },
    become(index: number) {
      app.get('CustomPatientService').makeCurrent(patientRow(patients[index], '2101'), 'chosen')
    },
  }
}

describe('an automatic grab', () => {
  it('is paid first, then books what comes free for that patient and card', async () => {
    const { app, choose, confirm, made } = await setUp(1)
    await choose(2)
    await confirm()
    const [grab, ...more] = made()
    expect(more).toEqual([])
    expect([grab.dates.length, stateOf(grab)]).toEqual([2, 'unpaid'])
    expect(app.router.opened('payOrder').payData).toMatchObject({
      TRADE_NO: grab.order!.TRADE_NO,
      AMOUNT: '15.00',
      kind: 'grab',
      about: expect.stringMatching(/^陈思远 \S+月\d+日 周.、\S+月\d+日 周. \S+ \S+$/),
      CARD_NO: '0010026718',
    })

    payOrder(grab.order!)
    freeSlot()
    const booking = bookings.value.at(-1)!
    const [{ patients }] = accounts.value
    expect(booking).toMatchObject({
      REG_ID: grab.REG_ID,
      USER_VS_ID: patients[0].USER_VS_ID,
      CARD_NO: '0010026718',
      date: grab.dates[0],
    })
  })

  it('is paid from its record when the answer names no order', async () => {
    const { app, choose, confirm } = await setUp(1)
    await choose()
    vi.spyOn(app.get('AddClinicManagementService'), 'confirm').mockImplementation((_, onReply) =>
      onReply({ success: true, data: null }),
    )
    await confirm()
    expect(app.router.name).toBe('rush_clinic_record_list_new')
  })

  it('is not paid by the next patient when its answer comes late', async () => {
    const { app, choose, confirm, become } = await setUp(1)
    await choose()
    const service = app.get('AddClinicManagementService')
    const { confirm: send } = service
    vi.spyOn(service, 'confirm').mockImplementation((request, onReply, onLost) =>
      send.call(
        service,
        request,
        (reply) => {
          become(1)
          onReply(reply)
        },
        onLost,
      ),
    )
    await confirm()
    expect(app.router.name).toBe('add_clinic_management_new')
  })

  it('is made once, though its answer got lost', async () => {
    const { app, choose, confirm, made } = await setUp(1)
    await choose()
    setFault('addRushClinicActionC', 'lose')
    await confirm()
    await app.pass(1000)
    expect([made().length, app.router.name]).toEqual([1, 'rush_clinic_record_list_new'])
  })

  it('is not left before it is answered: its prepayment is due', async () => {
    const { app, choose, confirm, toast } = await setUp(1)
    await choose()
    setFault('addRushClinicActionC', 'hang')
    await confirm()
    arrowOf(app.router.shown)!()
    await app.pass()
    expect([app.router.name, toast()]).toEqual(['add_clinic_management_new', '正在提交，请稍候'])
  })

  it('is not offered before its price is known, nor with the days and the card of another patient', async () => {
    const { app, screen, choose, confirm, made, become } = await setUp(1)
    await choose()
    await app.go('custom_patient')
    become(1)
    setFault('getDoctorScheduleFeeActionC', 'fail')
    setFault('queryCardInAppoint', 'fail')
    app.router.returnTo('add_clinic_management_new')
    await app.pass()
    await app.pass()
    expect(screen.cards.chosen.CARD_NO).not.toBe('0010026718')
    expect(screen.schedule.data!.some(({ CLINIC_IS_TAKEN }) => CLINIC_IS_TAKEN)).toBe(false)
    expect(screen.isReady).toBe(false)
    await confirm()
    expect(made()).toEqual([])
  })

  it.each([
    ['0', '15.00', false],
    ['false', '15.00', false],
    [undefined, '0.0', true],
    [undefined, undefined, true],
    ['1', '15.00', true],
  ])('IS_ONLY_ZERO %s and a prepayment of %s: free is %s', async (IS_ONLY_ZERO, fee, isFree) => {
    const { screen } = await setUp(1)
    screen.fees.data = { IS_ONLY_ZERO, SCHEDULE_FEE: fee ? [fee] : undefined }
    expect(screen.isFree).toBe(isFree)
  })

  it.each([
    ['需要绑定12320账户', 'binding12320', '请绑定12320账户'],
    ['当天已约过该科室', 'add_clinic_management_new', '您当天已预约过该科室，请勿重复预约'],
  ])('that is refused (%s) leads to %s', async (shown, state, said) => {
    const { app, choose, confirm, made, toast } = await setUp(1, shown)
    await choose()
    await confirm()
    expect([app.router.name, toast(), made()]).toEqual([state, said, []])
  })

  it('may have its card made by the hospital, with the password of the patient', async () => {
    const app = await startAtHospital('2201', 1)
    const doctor = await doctorAt(app, '220101', 1)
    const screen = await app.go<AddClinicManagementControllerNew>('add_clinic_management_new', {
      DOCTOR_INFO: { ...doctor, ADD_CLINIC_TYPE: 1 },
    })
    await app.pass()
    screen.cards.pick(screen.cards.choices[0])
    screen.askForNewCard()
    await app.pass()
    const form = app.router.shown!.scope as AppointmentCreateCardController
    form.password = '123456'
    form.submit()
    await app.pass()
    await app.pass()
    expect([app.router.name, screen.cards.number]).toEqual(['add_clinic_management_new', '申请新卡'])
    screen.longTerm()
    screen.confirm()
    await app.pass()
    await app.pass()
    const [{ record, patients }] = accounts.value
    const [grab] = grabsOf(record.USER_ID)
    const [card] = patients[1].cards.slice(-1)
    expect([app.router.name, grab.CARD_NO]).toEqual(['payOrder', card.CARD_NO])
    expect(card.HOSPITAL_ID).toBe('2201')
  })

  it('needs a card before a day, which a reminder does not', async () => {
    const grab = await setUp(1)
    grab.screen.cards.take({ rows: [], CARDNO_TO_APPOINT: 0 })
    await grab.choose()
    expect([grab.toast(), grab.days()[0].CLINIC_IS_TAKEN]).toEqual(['请选择就诊卡', false])

    const reminder = await setUp(0)
    expect(reminder.screen.cards.list).toEqual({})
    await reminder.confirm()
    expect(reminder.toast()).toBe('您没有选择有号提醒的日期,请选择')
    await reminder.choose(2)
    reminder.screen.longTerm()
    expect(reminder.days().some(({ CLINIC_IS_TAKEN }) => CLINIC_IS_TAKEN)).toBe(false)
    await reminder.confirm()
    expect(reminder.made()).toMatchObject([{ TYPE: '0', dates: [] }])
    expect(reminder.app.router.name).toBe('rush_clinic_record_list_new')
    // The doctor is watched every day now.
    const { app } = reminder
    app.router.returnTo('add_clinic_management_new')
    await app.pass()
    await app.pass()
    await reminder.choose()
    expect([reminder.toast(), reminder.days()[0].CLINIC_IS_TAKEN]).toEqual([
      '您已为该日期设置过放号提醒',
      false,
    ])
  })
})

describe('the list', () => {
  async function list(rush_type?: WatchKind) {
    const app = await startAtHospital()
    const screen = await app.go<RushClinicRecordListControllerNew>('rush_clinic_record_list_new', {
      rush_type,
    })
    screen.records.load()
    await app.pass()
    const open = async (text: string) => {
      screen.onRushClinicDetail(screen.shown.find((row) => row.RUSH_ID === text)!)
      await app.pass()
      return app.router.name
    }
    return { app, screen, open, answer: (isOk: boolean) => app.get('Overlays').closePopup(isOk) }
  }

  it('opens each record where the patient can go on', async () => {
    const { app, screen, open } = await list()
    expect(screen.shown.map(({ RUSH_ID }) => RUSH_ID)).toEqual(['G3', 'G2', 'G4', 'G5'])
    expect(await open('G4')).toBe('rush_clinic_success')
    ;(app.router.shown!.scope as RushClinicDetailController).back()
    await app.pass()
    expect(await open('G2')).toBe('rush_clinic_detail')
    app.router.back()
    await app.pass()
    expect(await open('G3')).toBe('waiting_for_payment_detail')
  })

  it('ends, shows each record once, and loads again when the time to pay is over', async () => {
    const { app, screen } = await list()
    screen.records.more()
    await app.pass()
    expect([screen.records.isFinished, screen.records.rows.length]).toEqual([true, 5])
    expect(screen.timeLeft(screen.shown[0])).toBeGreaterThan(800)
    await app.pass(16 * 60_000)
    const paid = screen.records.rows.find(({ RUSH_ID }) => RUSH_ID === 'G3')!
    expect([String(paid.STATUS), screen.timeLeft(paid)]).toEqual(['4', 0])
  })

  it('a reminder goes once the server has deleted it, after a question', async () => {
    const { app, screen, answer } = await list(0)
    const [row] = screen.shown
    setFault('deleteRushClinicRecordActionC', 'refuse')
    screen.delete(row)
    answer(true)
    await app.pass()
    expect(screen.shown).toHaveLength(1)
    setFault('deleteRushClinicRecordActionC', null)
    screen.delete(row)
    answer(false)
    await app.pass()
    expect(screen.shown).toHaveLength(1)
    screen.delete(row)
    answer(true)
    await app.pass()
    expect([screen.isAutoRush, screen.showTitleBar]).toEqual([1, false])
  })
})

describe('a number that was released', () => {
  /** The reminder is told of one, and the patient looks at the plain list. */
  async function release() {
    const { app, choose, confirm, made } = await setUp(0)
    await choose()
    await confirm()
    freeSlot()
    const [{ RUSH_ID, freed }] = made()
    const screen = await app.go<RushClinicRecordListController>('rush_clinic_record_list')
    screen.records.load()
    await app.pass()
    const row = screen.records.rows.find((one) => one.RUSH_ID === RUSH_ID)!
    const book = async () => {
      screen.book(row)
      for (let step = 0; step < 3; step++) await app.pass()
    }
    return { app, row, freed, book }
  }

  it('is booked from the list', async () => {
    const { app, row, freed, book } = await release()
    expect(String(row.STATUS)).toBe('1')
    await book()
    expect(app.router.name).toBe('appoint_confirm')
    const { selSchedule, CLINIC_DETAIL } = app.router.opened('appoint_confirm')
    expect([selSchedule!.HIS_SCHEDULE_ID, CLINIC_DETAIL!.rows!.length > 0]).toEqual([freed, true])
  })

  it('may be gone: the doctor is watched on', async () => {
    const { app, book } = await release()
    setFault('getClinicDetailActionC', 'refuse')
    await book()
    expect(app.get('Overlays').popup!.spec).toMatchObject({ title: '消息', content: '暂无可用号源！' })
    expect(app.router.name).toBe('rush_clinic_record_list')
  })
})

describe('one record', () => {
  it('is cancelled after a question, and its prepayment goes back', async () => {
    const app = await startAtHospital()
    const DOCTOR_INFO = { HOSPITAL_ID: '2101', RUSH_ID: 'G2', ADD_CLINIC_TYPE: '1' }
    const screen = await app.go<RushClinicDetailController>('rush_clinic_detail', { DOCTOR_INFO })
    await app.pass()
    screen.cancelRush()
    app.get('Overlays').closePopup()
    await app.pass()
    expect(screen.record.STATUS).toBe('0')
    screen.cancelRush()
    app.get('Overlays').closePopup(true)
    await app.pass()
    await app.pass()
    expect([screen.record.STATUS, screen.record.REFUND_AMOUNT]).toEqual(['4', '50.00'])
  })

  it('shows how it stands when the answer to cancelling it got lost', async () => {
    const app = await startAtHospital()
    const DOCTOR_INFO = { HOSPITAL_ID: '2101', RUSH_ID: 'G2', ADD_CLINIC_TYPE: '1' }
    const screen = await app.go<RushClinicDetailController>('rush_clinic_detail', { DOCTOR_INFO })
    await app.pass()
    setFault('updateCancelRushActionC', 'lose')
    screen.cancelRush()
    app.get('Overlays').closePopup(true)
    await app.pass(1000)
    expect(screen.record.STATUS).toBe('4')
  })
  it('grabbed again is another one, with a way to confirm it', async () => {
    const app = await startAtHospital()
    const DOCTOR_INFO = { HOSPITAL_ID: '2101', RUSH_ID: 'G5', ADD_CLINIC_TYPE: '1' }
    const screen = await app.go<RushClinicDetailController>('rush_clinic_detail', { DOCTOR_INFO })
    await app.pass()
    screen.againRush()
    await app.pass()
    const setup = app.router.shown!.scope as AddClinicManagementControllerNew
    expect([app.router.name, setup.hasFooter]).toEqual(['add_clinic_management_new', true])
    app.router.back()
    await app.pass()
    expect(screen.record.RUSH_ID).toBe('G5')
  })

  it('of a link opens in its own hospital, once', async () => {
    const app = await startAtHospital('2201')
    const memory = app.get('CacheServiceBus').getMemoryCache()
    memory.set(URL_INFO_HOSPITAL, { wx_forward: 'rush_clinic_detail', hospitalID: '2101', rushId: 'G2' })
    const screen = await app.go<RushClinicDetailController>('rush_clinic_detail')
    await app.pass(1000)
    expect([app.get('Current').hospital.id, screen.record.STATUS]).toEqual(['2101', '0'])
    screen.back()
    await app.pass()
    expect(memory.get(URL_INFO_HOSPITAL)).toBeFalsy()
  })

  it('of a notice is shown in place of the one before, and a grab that is over is set up anew', async () => {
    const app = await startAtHospital()
    const follow = async (rush: Parameters<HttpServiceBusService['showRushStatus']>[0]) => {
      app.get('HttpServiceBusService').showRushStatus(rush)
      app.get('Overlays').closePopup(true)
      for (let step = 0; step < 3; step++) await app.pass()
      return app.router.shown!.scope
    }
    const of = (RUSH_ID: string) => ({ HOSPITAL_ID: '2101', RUSH_ID })
    for (const [status, id] of [
      [4, 'G5'],
      [5, 'G2'],
      [3, 'G4'],
    ] as const) {
      const screen = (await follow({ status, detail: of(id) })) as RushClinicDetailController
      expect(screen.record.RUSH_ID).toBe(id)
    }
    const POST_DATA = { ...(await doctorAt(app, HEART, 2)), TYPE: '0', RUSH_ID: 'G1' }
    const detail = { HOSPITAL_ID: '2101', POST_DATA }
    const setup = (await follow({ status: 2, detail })) as AddClinicManagementControllerNew
    expect([setup.isReminder, setup.hasFooter, setup.schedule.data!.length > 0]).toEqual([true, true, true])
  })

  it('that is paid is not to be paid once more, though an answer from before comes late', async () => {
    const app = await startAtHospital()
    const ask = vi
      .spyOn(app.get('AddClinicManagementService'), 'getInfoByRushId')
      .mockImplementation(() => {})
    const DOCTOR_INFO = { HOSPITAL_ID: '2101', RUSH_ID: 'G3', ADD_CLINIC_TYPE: '1' }
    const screen = await app.go<WaitingForPaymentDetailController>('waiting_for_payment_detail', {
      DOCTOR_INFO,
    })
    screen.enter()
    const [[, before], [, now]] = ask.mock.calls.slice(-2)
    now({ success: true, data: { STATUS: '0', PAY_TIME: 0 } })
    before({ success: true, data: { STATUS: '0', PAY_TIME: 600 } })
    expect(screen.payTime.left).toBe(0)
  })
  it('cannot be paid any more once its time is over', async () => {
    const app = await startAtHospital()
    const DOCTOR_INFO = { HOSPITAL_ID: '2101', RUSH_ID: 'G3', ADD_CLINIC_TYPE: '1' }
    const screen = await app.go<WaitingForPaymentDetailController>('waiting_for_payment_detail', {
      DOCTOR_INFO,
    })
    await app.pass()
    expect(screen.payTime.left).toBeGreaterThan(0)
    endOrders()
    await app.pass(16 * 60_000)
    screen.goToPay()
    await app.pass()
    expect([screen.payTime.left, screen.record.STATUS, app.router.name]).toEqual([
      0,
      '4',
      'waiting_for_payment_detail',
    ])
  })
})
