import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import dayjs from 'dayjs'
import { expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { dayText } from '@/common/dates'
import type { DoctorRecord } from '../appointment/booking'
import { startAtHospital } from '../appointment/testing'
import type { VipAppointDetailController } from './VipAppointDetailController'
import type { VipAppointRecordController } from './VipAppointRecordController'
import type { VipConfirmAppointController } from './VipConfirmAppointController'
import { describeOrder } from './vip_order'

const [SOON, LATER, LAST] = [7, 8, 10].map((days) => dayjs().add(days, 'day').format('YYYY/MM/DD'))

type App = Awaited<ReturnType<typeof startAtHospital>>

/** A doctor with VIP visits; those of one department are free. */
async function doctorIn(app: App, isFree = false) {
  let found: DoctorRecord | undefined
  for (const kind of ['01', '02', '03', '04', '05', '06', '07', '08', '09']) {
    const query = { hospitalId: '2101', deptCode: `2101${kind}`, bussinessType: 2 as const }
    app.get('AppointmentDoctorService').queryDoctorData(query, (_, { doctorListArr }) => {
      found ??= doctorListArr.find(
        ({ VIP_FEE }) => VIP_FEE !== undefined && (Number(VIP_FEE) === 0) === isFree,
      )
    })
    await app.pass()
  }
  return found!
}
const ask = (app: App, DOCTOR_TOTAL_INFO: DoctorRecord) =>
  app.go<VipConfirmAppointController>('vip_confirm_appoint', { DOCTOR_TOTAL_INFO })

it('takes only days in their order, and sends nothing before the terms are agreed to', async () => {
  const app = await startAtHospital()
  const screen = await ask(app, await doctorIn(app))
  const complaint = () => {
    screen.vipAppointConfirm()
    return app.get('Overlays').toast?.content
  }
  expect(complaint()).toBe('请选择就诊开始日期')
  screen.chooseDate('START_DATE', LATER)
  expect(complaint()).toBe('请选择就诊结束日期')
  screen.chooseDate('END_DATE', SOON)
  expect([app.get('Overlays').toast?.content, screen.choice.END_DATE]).toEqual([
    '就诊结束日期必须大于就诊起始日期',
    '',
  ])
  screen.chooseDate('END_DATE', LATER)
  expect(complaint()).toBe('请先阅读并确认用户条款')
})

it('pays for a visit, and finds the choices again when the payment was given up', async () => {
  const app = await startAtHospital()
  const doctor = await doctorIn(app)
  const screen = await ask(app, doctor)
  screen.chooseDate('START_DATE', LATER)
  screen.chooseDate('END_DATE', LAST)
  screen.choice.IS_AGREE = true
  screen.vipAppointConfirm()
  screen.vipAppointConfirm()
  await app.pass()
  const { payData } = app.router.opened('payOrder')
  expect(payData).toMatchObject({
    ...{ AMOUNT: doctor.VIP_FEE, kind: 'vip' },
    ...{ hospitalID: '2101', MARK_DESC: 'VIP预约', C_REG_ID: `V${payData!.TRADE_NO}` },
    about: `陈思远 ${dayText(LATER)} - ${dayText(LAST)} ${doctor.DEPT_NAME} ${doctor.DOCTOR_NAME}`,
  })
  app.router.returnTo('vip_confirm_appoint')
  await app.pass()
  expect((app.router.shown!.scope as VipConfirmAppointController).choice).toEqual({
    START_DATE: LATER,
    END_DATE: LAST,
    IS_AGREE: true,
  })
})

it('shows a free visit at once and in the list, and asks for it again without its old day', async () => {
  const app = await startAtHospital()
  const screen = await ask(app, await doctorIn(app, true))
  screen.opened.DATE_SELECT = { START_DATE: LATER, END_DATE: LATER, IS_AGREE: true }
  screen.vipAppointConfirm()
  await app.pass()
  expect(app.router.name).toBe('vip_appoint_detail')
  const { vipDetailData } = app.router.shown!.scope as VipAppointDetailController
  expect(describeOrder(vipDetailData!)).toMatchObject({ status: '待处理', isOver: false })

  const list = await app.go<VipAppointRecordController>('vip_appoint_record')
  expect(list.orders.rows).toHaveLength(1)
  list.vipReappoint({ ...list.orders.rows[0], REG_DATE: `${LATER} 00:00:00` })
  await app.pass()
  const again = app.router.opened('vip_confirm_appoint')
  expect(again.DOCTOR_TOTAL_INFO).not.toHaveProperty('REG_DATE')
  expect(again.DATE_SELECT).toEqual({ START_DATE: '', END_DATE: '', IS_AGREE: false })

  const other = patientRow(accounts.value[0].patients[1], '2101')
  app.get('CustomPatientService').makeCurrent(other, 'chosen')
  app.router.back()
  await app.pass()
  expect(list.orders.rows).toEqual([])
})

const CHOSEN = { START_DATE: LATER, END_DATE: LATER, IS_AGREE: true }
/** The form of a doctor, filled in. */
async function fill(isFree: boolean) {
  const app = await startAtHospital()
  const doctor = await doctorIn(app, isFree)
  const screen = await ask(app, doctor)
  screen.opened.DATE_SELECT = { ...CHOSEN }
  const sent = vi.spyOn(app.get('VipConfirmAppointService'), 'vipConfirmAppointPay')
  const submit = async () => {
    screen.vipAppointConfirm()
    for (let step = 0; step < 3; step++) await app.pass(600)
  }
  return { app, doctor, screen, sent, submit }
}

it.each(['lose', 'mute'] as const)(
  'an order whose answer got lost (%s) is found in the list',
  async (fault) => {
    const { app, doctor, submit } = await fill(true)
    setFault('sendAppointVipActionC', fault)
    await submit()
    const { VIP_APPOINT_INFO } = app.router.opened('vip_appoint_detail')
    expect(VIP_APPOINT_INFO).toMatchObject({ DOCTOR_NAME: doctor.DOCTOR_NAME, ORDER_NO: expect.any(String) })
  },
)

it('is not sent again before the list has said whether it arrived, and other days are another order', async () => {
  const { app, screen, sent, submit } = await fill(true)
  setFault('sendAppointVipActionC', 'lose')
  setFault('getAppointRecordsVipActionC', 'fail')
  await submit()
  expect(app.get('Overlays').popup?.spec.content).toContain('还不知道是否提交成功')
  // The line alone does not say that it has not arrived.
  expect(app.get('Overlays').toast).toBeNull()
  app.get('Overlays').closePopup()
  setFault('sendAppointVipActionC', null)
  await submit()
  expect(sent).toHaveBeenCalledOnce()
  app.get('Overlays').closePopup()
  screen.choice.END_DATE = LAST
  await submit()
  expect([sent.mock.calls.length, app.router.name]).toEqual([2, 'vip_appoint_detail'])

  setFault('getAppointRecordsVipActionC', null)
  app.router.back()
  await app.pass()
  screen.choice.END_DATE = LATER
  await submit()
  expect(sent).toHaveBeenCalledTimes(2)
  expect(describeOrder(app.router.opened('vip_appoint_detail').VIP_APPOINT_INFO!).end).toBe(LATER)
})

it('who has left the form reads that the line broke', async () => {
  const { app, screen } = await fill(true)
  setFault('sendAppointVipActionC', 'lose')
  setFault('getAppointRecordsVipActionC', 'hang')
  screen.vipAppointConfirm()
  await app.go('set_up')
  await app.pass(600)
  expect(app.get('Overlays').toast?.content).toContain('网络出问题')
})

it('is asked for at the hospital of the doctor only', async () => {
  const { app, screen, sent, submit } = await fill(true)
  const storage = app.get('CacheServiceBus').getStorageCache()
  const become = (id: string) =>
    storage.set(CACHE_CONSTANTS.STORAGE_CACHE.HOSPITAL_INFO, { ...app.get('Current').hospital, id })
  // Behind the form that is on show.
  become('2201')
  await submit()
  expect([sent.mock.calls.length, app.get('Current').hospital.id]).toEqual([0, '2101'])

  become('2201')
  await app.go('set_up')
  app.router.back()
  await app.pass()
  expect(app.get('Current').hospital.id).toBe('2101')
  expect(screen.choice).toEqual(CHOSEN)
})

it('nobody is led to pay for an order without a number', async () => {
  const { app, sent, submit } = await fill(false)
  sent.mockResolvedValue({ success: true, data: null, ORDER_NO: 'V1' })
  await submit()
  await app.pass(5000)
  expect(app.router.name).toBe('vip_confirm_appoint')
  expect(app.get('Overlays').toast?.content).toBe('刚才没有提交成功，请重新提交')
})
