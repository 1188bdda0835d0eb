/*
 * Runs the refund screens against the demo hospital app and checks that requests go to the
 * hospital of the bill, not to the current one. Two tests start at 2201 with bills of 2101 and
 * read the hospitalID out of the recorded connect calls. The third opens a bill and a booking from
 * the refund history. After each step app.pass() lets the pending work finish, so the next line
 * can rely on the new screen and its data.
 */
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../../appointment/testing'
import type { AppointmentRegistDetilController } from '../../appointment/AppointmentRegistDetilController'
import type { PaidRecordController } from '../clinic_payment/PaidRecordController'
import type { MyClinicRefundApplyController } from './MyClinicRefundApplyController'
import type { MyRefundApplyController } from './MyRefundApplyController'
import type { MyRefundDetailController } from './MyRefundDetailController'
import type { RefundListScreen } from './RefundListScreen'

/** The bills are of 2101, while another hospital is the current one. */
async function start() {
  const app = await startAtHospital('2201')
  const send = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  // Gives the hospital of the first request with this op, and undefined if there was none, so
  // comparing it also proves that the request was sent.
  const askedAt = (op: string) =>
    send.mock.calls.find(([{ params }]) => params?.op === op)?.[0].params?.hospitalID
  // Reads the shown scope at the time of the call, so it has to be called after the change of
  // screen has passed.
  return { app, askedAt, shown: <S>() => app.router.shown!.scope as S }
}

it('a failed refund leads to the list in which another account can be named for it', async () => {
  const { app, askedAt, shown } = await start()
  const params = { flag: 'clinicPaid' as const, HOSPITAL_ID: '2101', REC_MASTER_ID: '2101F0020' }
  const detail = await app.go<MyRefundDetailController>('refund_detail', { params })
  await app.pass()
  // The row is the source of the hospital here; the list must then show 2101 although 2201 is
  // current.
  detail.toList(detail.refunds.data![0])
  await app.pass()
  const list = shown<RefundListScreen>()
  expect(list.hospitalId).toBe('2101')
  list.goApplyRefund(list.refunds.data!.find(({ CAN_APPLY }) => CAN_APPLY)!)
  await app.pass()
  const form = shown<MyRefundApplyController>()
  // Values that pass all checks of submit(): four card digits and eleven phone digits starting
  // with 13.
  Object.assign(form.form, {
    USER_NAME: '陈思远',
    USER_BANK_LASTCARD: '1234',
    USER_PHONE_NUMBER: '13800138000',
  })
  form.submit()
  await app.pass()
  expect(['getRefundDetail', 'saveReturnMoney'].map(askedAt)).toEqual(['2101', '2101'])
  // The form has gone back to the list by itself after the reply.
  expect(app.router.name).toBe('my_refund')
})

it('a bill is paid back by its own hospital', async () => {
  const { app, askedAt, shown } = await start()
  const params = { PLACE: '0', HOSPITAL_ID: '2101', REC_MASTER_ID: '2101F0017' }
  const bill = await app.go<PaidRecordController>('paid_record', { params })
  await app.pass()
  bill.refundApply()
  await app.pass()
  const screen = shown<MyClinicRefundApplyController>()
  screen.isChecked(screen.rows[0])
  screen.refundSubmitBtn()
  // refundSubmitBtn() must have opened a popup by now, as popup! has nothing to close otherwise.
  app.get('Overlays').popup!.close(true)
  await app.pass()
  expect(['queryApplyInfo', 'applyRefundRecsActionC'].map(askedAt)).toEqual(['2101', '2101'])
})

it('the bill and the booking that were paid back can be seen, and the booking tells of its refund', async () => {
  const app = await startAtHospital('2101')
  const list = await app.go<RefundListScreen>('refund_history', {})
  await app.pass()
  const entry = (kind: string) => list.refunds.data!.find(({ MODEL_CODE }) => MODEL_CODE === kind)!
  list.goForDetail(entry('02'))
  await app.pass()
  expect(app.router.name).not.toBe('refund_history')
  // The list object is still held after its screen was left, so its loaded entries can serve for a
  // second link.
  list.goForDetail(entry('01'))
  await app.pass()
  const record = app.router.shown!.scope as AppointmentRegistDetilController
  expect(record.shown.data).toMatchObject({ PAY_STATUS: '5', TRADE_ORDER_NO: 'T3' })
})
