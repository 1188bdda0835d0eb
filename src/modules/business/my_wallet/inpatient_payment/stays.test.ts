/*
 * Runs the inpatient screens against the demo hospitals: fees, deposits, earlier stays and the way
 * back after paying. Each screen test starts its own app, opens a screen through the service or
 * the router and then works the controller directly. Replies of the demo arrive while app.pass()
 * is awaited, so checks on them come after it. Where the demo would not give the reply that is
 * needed, a test wraps connect or sets a fault, and sets the fault back to null itself.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { orderOf, payOrder } from '@demo/world/orders'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { isAmount } from '@/common/money'
import { leaveScreen } from '@/common/navigation'
import type { HospitalRow } from '@/common/records'
import { startAtHospital } from '../../appointment/testing'
import type { PerpaidController } from '../perpaid/PerpaidController'
import type { PerpaidPayInfoController } from '../perpaid/PerpaidPayInfoController'
import type { PerpaidRecordController } from '../perpaid/PerpaidRecordController'
import type { InpatientGeneralController } from './InpatientGeneralController'
import type { InpatientPaidRecordController } from './InpatientPaidRecordController'
import type { InpatientPaymentDetailController } from './InpatientPaymentDetailController'
import type { InpatientPaymentQueryController } from './InpatientPaymentQueryController'
import type { InpatientPaymentRecordController } from './InpatientPaymentRecordController'

type App = Awaited<ReturnType<typeof startAtHospital>>
/**
 * The type is merely asserted: with another screen in view this still compiles, and the test fails
 * later on a missing member. It reads the screen of the moment, so call it after the navigation is
 * done.
 */
const shown = <S>(app: App) => app.router.shown!.scope as S
/**
 * A position in the first account's list of patients, as is the number that change takes.
 */
const MOTHER = 1
const change = (app: App, patient: number) =>
  app
    .get('CustomPatientService')
    .makeCurrent(patientRow(accounts.value[0].patients[patient], '2101'), 'chosen')

it.each(['100', '0.5', '10.25'])('%s can be paid in', (amount) => expect(isAmount(amount)).toBe(true))
// Zero is no payment, and the rest are refused for their form: a leading zero, three decimals, or
// no digit on one side of the point.
it.each(['0', '0.00', '01', '1.234', '.5', '1.', ''])('"%s" cannot', (amount) =>
  expect(isAmount(amount)).toBe(false),
)

it('a deposit goes to the stay that is shown, and stands in the records', async () => {
  const app = await startAtHospital('2101', MOTHER)
  app.get('InpatientPaymentService').loadPermission()
  await app.pass()
  // The first pass brings the permission and opens the page; the second brings the fees that this
  // page asks for.
  await app.pass()
  const fees = shown<InpatientPaymentRecordController>(app)
  expect(fees.stay).toMatchObject({ PATIENT_NAME: '李桂兰', INP_NO: 'ZY260318' })

  fees.goDetailRecord(fees.stay!.ARRAYINFO![0])
  await app.pass()
  const day = shown<InpatientPaymentDetailController>(app)
  // Heading and row count in one text check the grouping and the order together: "西药费2" is one
  // group with two items.
  expect(day.groups.map(({ heading, rows }) => `${heading}${rows.length}`)).toEqual([
    ...['床位费1', '护理费1', '西药费2', '治疗费1', '另外1'],
  ])
  app.router.back()
  await app.pass()

  fees.goPerpaid()
  await app.pass()
  const form = shown<PerpaidPayInfoController>(app)
  form.prePayedMoney = '800'
  // Spied on this late, so that the calls counted are those of the payment and not the steps
  // before.
  const go = vi.spyOn(app.router, 'go')
  // Both taps fall before any reply, which is when a second order could arise; one call of go
  // shows that the second tap did nothing.
  for (let tap = 0; tap < 2; tap++) form.paySubmit()
  await app.pass()
  expect(go.mock.calls).toHaveLength(1)
  const { payData } = go.mock.calls[0][1] as { payData: { TRADE_NO: string } }
  // The order names the patient and number of the stay that was on the fee page, which shows that
  // goPerpaid passed the right one on.
  expect(orderOf(payData.TRADE_NO).detail).toBe('李桂兰 ZY260318')
  payOrder(orderOf(payData.TRADE_NO))
  const records = await app.go<PerpaidRecordController>('perpaid_record', { fromPayOrder: true })
  records.deposits.rows.load()
  await app.pass()
  // The new deposit stands before the two earlier ones, and the "800" that was typed is listed as
  // "800.00".
  expect(records.deposits.rows.rows.map(({ AMOUNT }) => AMOUNT)).toEqual(['800.00', '500.00', '2000.00'])
})

it('nobody pays for the stay of the patient before', async () => {
  const app = await startAtHospital('2101', MOTHER)
  const form = await app.go<PerpaidPayInfoController>('perpaid_pay_info', { INPATIENT_NO: 'ZY260318' })
  await app.pass()
  form.prePayedMoney = '800'
  expect(form.stay?.INPATIENT_NO).toBe('ZY260318')
  // The patient changes while the form lies behind another page, so the form has to notice it on
  // return. The same form object is checked, for both the stay and the amount typed for it.
  await app.go('price')
  change(app, 0)
  app.router.back()
  await app.pass()
  expect([form.stay, form.prePayedMoney]).toEqual([undefined, ''])
})

it.each([
  [{}, 'perpaid_pay_info', undefined],
  [{ PRECHARGE_QUERYTYPE: 1, PRE_INP_NO: 'ZY1' }, 'perpaid_pay_info', 'ZY1'],
  [{ PRECHARGE_QUERYTYPE: 1 }, 'perpaid', undefined],
])('a deposit can be paid in before there are fees: %j', async (reply, state, number) => {
  const app = await startAtHospital('2101')
  const screen = await app.go<InpatientPaymentRecordController>('inpatient_payment_record')
  await app.pass()
  // This patient has no stay, which is the case that nextStep is for, while the hospital does take
  // deposits.
  expect([screen.stay, screen.hasDeposits]).toEqual([null, true])
  // The loaded reply is changed in place, so each row of the table sets just what nextStep reads.
  // PRECHARGE_QUERYTYPE 0 is the starting value, and a row may overrule it.
  Object.assign(screen.reply.data!, { PRECHARGE_QUERYTYPE: 0 }, reply)
  screen.nextStep()
  await app.pass()
  expect([app.router.name, app.router.shown!.record.INPATIENT_NO]).toEqual([state, number])
})

it.each([
  [1, true],
  ['0', false],
  [undefined, false],
])(
  'earlier stays that a hospital offers by %j stand beside its deposits: %s',
  async (permission, isOffered) => {
    const app = await startAtHospital('2101')
    const http = app.get('HttpServiceBus')
    // Bound before the spy replaces it; looked up later, connect would be the mock itself and call
    // itself without end.
    const connect = http.connect.bind(http)
    const offered = { PRECHARGE_PERMISSION: '1', INHOSPITALHISTORY_PERMISSION: permission }
    vi.spyOn(http, 'connect').mockImplementation((options) =>
      connect({
        ...options,
        // The request runs as usual and just its data is exchanged. INHOSPITAL_PERMISSION is
        // missing from it, so the service goes on to the deposits.
        onSuccess: (reply) => options.onSuccess?.({ ...reply, data: offered as never }),
      }),
    )
    app.get('InpatientPaymentService').loadPermission()
    await app.pass()
    expect([app.router.name, shown<PerpaidController>(app).hasPastStays]).toEqual(['perpaid', isOffered])
  },
)

it('a number that finds nothing is complained about; one that does leads to the fees', async () => {
  const app = await startAtHospital('2201')
  app.get('InpatientPaymentService').loadPermission()
  await app.pass()
  const form = shown<InpatientPaymentQueryController>(app)
  // One form object serves both rounds: the wrong number has to leave the form open and usable for
  // the right one.
  for (const [number, state] of [
    ['1', 'inpatient_payment_query'],
    ['330099', 'inpatient_payment_record'],
  ]) {
    form.userInfo.hospitalCode = number
    form.submit()
    await app.pass()
    expect(app.router.name).toBe(state)
  }
  // The fee page loads the stay anew by the number it was given, and that takes a further pass.
  await app.pass()
  expect(shown<InpatientPaymentRecordController>(app).stay?.INP_NO).toBe('330099')
})

it('the form for the number asks by itself what the hospital offers, and hands it on', async () => {
  const app = await startAtHospital('2201')
  // Opened with no parameters, as by a link, so the tip checked below can come just from the
  // form's own request.
  const form = await app.go<InpatientPaymentQueryController>('inpatient_payment_query')
  await app.pass()
  expect(form.tip).toBe('住院号印在腕带和住院证上。')
  form.userInfo.hospitalCode = '330099'
  form.submit()
  await app.pass()
  const { permissionData } = app.router.opened('inpatient_payment_record')
  // A code may come as a number or as text, hence the conversion.
  expect(String(permissionData?.PRECHARGE_PERMISSION)).toBe('1')
})

it('a number that the hospital finds wrong in the end stays in its field, with the reason', async () => {
  const app = await startAtHospital('2201')
  // An empty permissionData counts as given, so the fee page skips that question and looks for
  // "ZY1" at once. Finding nothing, it gives way to the form, which takes over the number and the
  // complaint.
  await app.go('inpatient_payment_record', { permissionData: {}, hospitalCode: 'ZY1' })
  await app.pass()
  const form = shown<InpatientPaymentQueryController>(app)
  expect([form.userInfo.hospitalCode, app.get('Overlays').toast?.content]).toEqual([
    'ZY1',
    '没有找到正在住院的记录',
  ])
})

it('what the hospital says of deposits is what the patient reads', async () => {
  const app = await startAtHospital('2101', MOTHER)
  const http = app.get('HttpServiceBus')
  const { connect } = http
  vi.spyOn(http, 'connect').mockImplementation((options) => {
    const { op } = options.params ?? {}
    // Other requests pass through with http as their this. The two picked out are answered on the
    // spot, inside connect, so the checks on them need no pass.
    if (op !== 'cancelCheck' && op !== 'getPreFeeDetail') return connect.call(http, options)
    options.onSuccess?.({ success: true, message: `${op}的说明`, data: null })
  })
  const form = await app.go<PerpaidPayInfoController>('perpaid_pay_info', { INPATIENT_NO: 'ZY260318' })
  await app.pass()
  form.cancel()
  // The reply is a success without data, so the text can come from nowhere but its message.
  expect([app.get('Overlays').toast?.content, form.stay]).toEqual(['cancelCheck的说明', undefined])
  const { deposits } = await app.go<PerpaidRecordController>('perpaid_record')
  deposits.rows.load()
  expect(deposits.rows.problem).toMatchObject({ state: 'refused', text: 'getPreFeeDetail的说明' })
})

it.each(['INPATIENT_NO', 'inNoQRCode'])(
  'an inpatient number that the hospital refuses stays in the form, with the reason: %s',
  async (field) => {
    const app = await startAtHospital('2201')
    // The fault makes the first lookup fail and has to be lifted before the second, which uses the
    // same operation.
    setFault('queryPreFeeInfoByInpNo', 'refuse')
    const form = await app.go<PerpaidPayInfoController>('perpaid_pay_info', { [field]: 'ZY1' })
    await app.pass()
    const reason = app.get('Overlays').toast?.content
    // The refused number stays for correction and the reason stands both in the toast and in the
    // form. A refusal is not the same as having no stay, so hasNoStay remains false.
    expect([form.inHospitalNo, form.problem, form.hasNoStay]).toEqual(['ZY1', reason, false])
    setFault('queryPreFeeInfoByInpNo', null)
    form.inHospitalNo = '330099'
    form.goRecharge()
    await app.pass()
    expect(form.stay?.INPATIENT_NO).toBe('330099')
    form.cancel()
    await app.pass()
    // Cancelling returns the form to its beginning: no stay, no number and no claim that there is
    // none.
    expect([form.stay, form.inHospitalNo, form.hasNoStay]).toEqual([undefined, '', false])
  },
)

it('earlier stays are found by the number that the hospital wants', async () => {
  const app = await startAtHospital('2201')
  const screen = await app.go<InpatientPaidRecordController>('inpatient_paid_record')
  await app.pass()
  expect(screen.isForm).toBe(true)
  // Sent without a number first: the complaint is there at once, with no pass, so it does not wait
  // for a reply.
  screen.nextStep()
  expect(app.get('Overlays').toast?.content).toBe('请输入住院号')
  screen.queryObj.hospitalCode = 'ZY240902'
  screen.nextStep()
  await app.pass()
  expect([screen.isForm, screen.past.data?.stays.length]).toEqual([false, 1])
})

it('a number that finds no earlier stay is complained about', async () => {
  const app = await startAtHospital('2201')
  const screen = await app.go<InpatientPaidRecordController>('inpatient_paid_record')
  await app.pass()
  screen.queryObj.hospitalCode = 'ZY1'
  setFault('queryInHospitalPatientHistoryFeeNew', 'refuse')
  screen.nextStep()
  await app.pass()
  // The form must stay open. The wording belongs to the server's refusal, so it is enough that
  // there is a toast.
  expect([screen.isForm, !!app.get('Overlays').toast?.content]).toEqual([true, true])
  setFault('queryInHospitalPatientHistoryFeeNew', null)
})

it('stays at one hospital are not shown as those at another', async () => {
  const app = await startAtHospital('2101', MOTHER)
  const screen = await app.go<InpatientGeneralController>('inpatient_general')
  await app.pass()
  expect(screen.all.data?.stays).toHaveLength(1)
  // Another page goes in front so that returnTo comes back to the screen kept behind it, now with
  // a different hospital.
  await app.go('price')
  const hospital = { HOSPITAL_ID: '2601', HOSPITAL_NAME: '成都锦禾医院' } as HospitalRow
  app.router.returnTo('inpatient_general', { hospital })
  await app.pass()
  // The name follows the new hospital and the stay of the former one is gone, though the screen
  // object is the same.
  expect([screen.hospitalName, screen.all.data]).toEqual(['成都锦禾医院', null])
})

it.each([
  [
    ['center->MAIN_TAB', 'perpaid', 'perpaid_pay_info'],
    ['perpaid', 'center->MAIN_TAB'],
  ],
  // A hospital may do without the page before the form.
  [
    ['center->MAIN_TAB', 'perpaid_pay_info'],
    ['perpaid', 'center->MAIN_TAB'],
  ],
  [['inpatient_payment_record', 'perpaid_pay_info'], ['home->MAIN_TAB']],
  [['home->MAIN_TAB', 'perpaid', 'perpaid_pay_info'], ['home->MAIN_TAB']],
  [
    ['inpatient_payment_record', 'center->MAIN_TAB', 'perpaid_pay_info'],
    ['perpaid', 'center->MAIN_TAB'],
  ],
])('after a deposit that came by %s back leads to %s', async (way, targets) => {
  const app = await startAtHospital('2101', MOTHER)
  // Going through the states one by one builds the history that the way back is worked out from;
  // "payOrder" stands last, as after a real payment.
  for (const state of [...way, 'payOrder']) await app.go(state as 'perpaid')
  await app.go('perpaid_record', { fromPayOrder: true })
  for (const target of targets) {
    // A screen may set its own handler for the back arrow; leaveScreen stands in where none is
    // registered. Each target is one press, so ["perpaid", "center->MAIN_TAB"] means two presses
    // in a row.
    const back = app.router.shown!.handlers.get('back arrow') as (() => void) | undefined
    ;(back ?? leaveScreen)()
    await app.pass()
    expect(app.router.name).toBe(target)
  }
})

it('a number that the hospital is still looking up is not asked for once more', async () => {
  const app = await startAtHospital('2201')
  const screen = await app.go<InpatientPaymentRecordController>('inpatient_payment_record', {
    hospitalCode: '330099',
  })
  const connect = app.get('HttpServiceBus').connect.bind(app.get('HttpServiceBus'))
  vi.spyOn(app.get('HttpServiceBus'), 'connect').mockImplementation((options) =>
    connect({
      ...options,
      // SHOW_INP_INPUT 1 with TOTAL 0 would normally lead to the form. "QUERYING" together with a
      // number already given is the one case that holds it back.
      onSuccess: (reply) =>
        options.onSuccess?.({
          ...reply,
          data: { TOTAL: 0, QUERY_PROGRESS: 'QUERYING', SHOW_INP_INPUT: 1 } as never,
        }),
    }),
  )
  // The mock is in place by now, so this second load gets the changed reply.
  screen.reply.loadOther()
  await app.pass()
  // The page has not moved, and isAsking shows that the reply did arrive and was not just ignored.
  expect([app.router.name, screen.isAsking]).toEqual(['inpatient_payment_record', true])
})
