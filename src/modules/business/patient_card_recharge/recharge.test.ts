import { accounts, card } from '@demo/world/accounts'
import { orderOf, payOrder } from '@demo/world/orders'
import { patientRow } from '@demo/world/patients'
import { balanceOf, cardPurse } from '@demo/world/purses'
import { expect, it, vi } from 'vitest'
import { arrowOf } from '@/common/navigation'
import { startAtHospital } from '../appointment/testing'
import type { CardBalanceController } from '../my_wallet/card_balance/CardBalanceController'
import { leaveDropped, showPaid } from '../payment/after_payment'
import type { PayOrder } from '../payment/pay_order'
import type { PatientRechargeController } from '../patient_recharge/patientRechargeController'
import type { RechargeRecordsController } from '../patient_recharge/RechargeRecordsController'
import type { CardRechargeConfirmController } from './CardRechargeConfirmController'
import type { PatientCardRechargeController } from './PatientCardRechargeController'
import type { PatientCardRecordsController } from './PatientCardRecordsController'
import type { PatientCardRefundController } from './PatientCardRefundController'

type App = Awaited<ReturnType<typeof startAtHospital>>
const shown = <S>(app: App) => app.router.shown!.scope as S
const order = (app: App) => app.router.shown!.record.payData as PayOrder
const back = (app: App) => arrowOf(app.router.shown)?.()
const restOf = (patient: number, hospital: string) =>
  balanceOf(cardPurse(accounts.value[0].patients[patient].USER_VS_ID, hospital))

async function open(hospital: string, patient = 0, secondCard = '') {
  const app = await startAtHospital(hospital, patient)
  if (secondCard)
    accounts.value[0].patients[patient].cards.push(card(hospital, secondCard, { IS_DEFAULT: 0 }))
  app.get('PatientCardRechargeService').open()
  await app.pass()
  await app.pass()
  return app
}
async function pay(app: App) {
  const payData = order(app)
  payOrder(orderOf(payData.TRADE_NO))
  showPaid(payData, app.router.shown!.record)
  await app.pass()
  await app.pass()
}

it('a top-up is ordered once, for the card on show, and leads back to it', async () => {
  const app = await open('2101')
  const screen = shown<PatientCardRechargeController>(app)
  screen.goRecharge()
  await app.pass()
  const form = shown<CardRechargeConfirmController>(app)
  for (const amount of ['', '0', '1.234', 'abc']) {
    form.rechargeAmount = amount
    form.rechargeSubmit()
    await app.pass()
    expect(app.router.name).toBe('card_recharge_confirm')
  }
  form.rechargeAmount = '80.5'
  const go = vi.spyOn(app.router, 'go')
  for (let tap = 0; tap < 2; tap++) form.rechargeSubmit()
  await app.pass()
  expect(go).toHaveBeenCalledTimes(1)
  expect(order(app)).toMatchObject({ AMOUNT: '80.50', hospitalID: '2101', CARD_NO: '0010026718' })

  await pay(app)
  const records = shown<PatientCardRecordsController>(app)
  records.records.load()
  await app.pass()
  expect([records.hasTabs, records.records.rows[0].AMOUNT]).toEqual([false, '80.50'])
  records.records.more()
  await app.pass()
  expect([records.records.rows.length, records.records.isFinished]).toEqual([13, true])
  back(app)
  await app.pass()
  expect([app.router.name, screen.rest]).toEqual(['patient_card_recharge', '180.50'])
})

it('a hospital’s own page needs an address, and a hospital that is open for something', async () => {
  const app = await open('2101')
  const screen = shown<PatientCardRechargeController>(app)
  Object.assign(screen.module.data!, { IS_SUPPORT_THIRD_RECHARGE_METHED: 1 })
  screen.goRecharge()
  await app.pass()
  expect(app.router.name).toBe('card_recharge_confirm')
  Object.assign(screen.module.data!, {
    THIRD_RECHARGE_METHED_URL: 'https://hospital.example/pay',
    ...{ PATIENT_RECHARGE: 0, PATIENT_QUERY: 0, PATIENT_RETURN: 0 },
  })
  expect(screen.isEmpty).toBe(true)
})

it('a late answer about the patient before proposes nobody’s card', async () => {
  const app = await open('2101')
  const screen = shown<PatientCardRechargeController>(app)
  const service = app.get('PatientCardRechargeService')
  const answers: (() => void)[] = []
  const load = service.getModuleFor.bind(service)
  vi.spyOn(service, 'getModuleFor').mockImplementation((own, onModule, ...rest) =>
    load(own, (module) => void answers.push(() => onModule(module)), ...rest),
  )
  screen.module.load()
  await app.pass()
  await app.go('price')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  back(app)
  await app.pass()
  const [late, inTime] = answers
  inTime()
  late()
  expect(screen.card.CARD_SHOW).toBe(accounts.value[0].patients[1].cards[0].CARD_NO)
})

it('a card that is topped up for an order leads back to that order, whatever hospital is chosen', async () => {
  const app = await startAtHospital('2101')
  await app.go('price')
  const waiting: PayOrder = {
    kind: 'bill',
    patient: {},
    about: '',
    TRADE_NO: 'T1',
    AMOUNT: '300',
    hospitalID: '2201',
    MARK_DESC: '检查',
  }
  await app.go('payOrder', { payData: waiting })
  const rows = [{ CARD_NO: '3300815226', PATIENT_ID: 'P1', TOTAL_AMOUNT: '100.00' }]
  const rechargeInfo = { hospitalID: '2201', rows, STRAIGHT: '1' }
  const topUp = async () => {
    const form = shown<CardRechargeConfirmController>(app)
    form.rechargeAmount = '200'
    form.rechargeSubmit()
    await app.pass()
  }
  await app.go('card_recharge_confirm', { rechargeInfo, lastPayData: waiting })
  await topUp()
  expect(orderOf(order(app).TRADE_NO).HOSPITAL_ID).toBe('2201')
  leaveDropped(order(app))
  await app.pass()
  expect(app.router.name).toBe('card_recharge_confirm')
  await topUp()
  await pay(app)
  expect([app.router.name, restOf(0, '2201')]).toEqual(['patient_card_records', 300])
  back(app)
  await app.pass()
  expect(order(app).TRADE_NO).toBe('T1')
})

it('who comes back from a payment sees no balance from before it', async () => {
  const app = await open('2101')
  shown<PatientCardRechargeController>(app).goRecharge()
  await app.pass()
  const form = shown<CardRechargeConfirmController>(app)
  const before = Number(form.found!.TOTAL_AMOUNT)
  form.rechargeAmount = '20'
  form.rechargeSubmit()
  await app.pass()
  payOrder(orderOf(order(app).TRADE_NO))
  app.router.back()
  await app.pass()
  await app.pass()
  expect([app.router.name, Number(form.found!.TOTAL_AMOUNT)]).toEqual(['card_recharge_confirm', before + 20])
})

it('money goes only to a card that the hospital has found', async () => {
  const app = await open('2203', 2, '3300920018')
  shown<PatientCardRechargeController>(app).goRecharge()
  await app.pass()
  const form = shown<CardRechargeConfirmController>(app)
  form.rechargeAmount = '50'
  form.card.CARD_SHOW = '1'
  form.rechargeSubmit()
  await app.pass()
  expect([app.router.name, app.get('Overlays').toast?.content]).toEqual([
    'card_recharge_confirm',
    '没有找到该就诊卡，请核对卡号',
  ])
  form.card.CARD_SHOW = '3300920018'
  for (const state of ['card_recharge_confirm', 'payOrder']) {
    form.rechargeSubmit()
    await app.pass()
    expect(app.router.name).toBe(state)
  }
  expect(order(app).CARD_NO).toBe('3300920018')
})

it('the card ends with its patient', async () => {
  const app = await open('2101')
  const screen = shown<PatientCardRechargeController>(app)
  screen.queryBalance(0)
  await app.pass()
  expect([screen.card.CARD_SHOW, screen.rest]).toEqual(['0010026718', '100.00'])
  await app.go('price')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  app.router.back()
  await app.pass()
  expect([screen.card.CARD_SHOW, screen.rest]).toEqual(['0010031905', undefined])
})

it('money on a card is asked back once, and can be followed', async () => {
  const app = await open('2101')
  shown<PatientCardRechargeController>(app).refundSubmit()
  await app.pass()
  const form = shown<PatientCardRefundController>(app)
  expect(form.info?.TOTAL_AMOUNT).toBe('100.00')
  form.refundSubmitBtn()
  app.get('Overlays').popup?.close(true)
  await app.pass()
  const { refunds, hasTabs } = shown<PatientCardRecordsController>(app)
  const [refund] = refunds.rows.data!
  expect([hasTabs, refund.REFUND_AMOUNT, restOf(0, '2101')]).toEqual([false, '100.00', 0])
  refunds.showDetail(refund, { ...refund.refundDetailJSONArray![0], IS_OPEN: 0 })
  expect(app.router.name).toBe('patient_card_records')
  refunds.showDetail(refund, refund.refundDetailJSONArray![0])
  expect(app.router.name).toBe('refund_detail')
})

it('an older hospital tops up the card that was chosen', async () => {
  const app = await open('2201', 0, '3300815227')
  const screen = shown<PatientRechargeController>(app)
  await app.pass()
  expect([app.router.name, screen.card.CARD_SHOW]).toEqual(['wallet_card_recharge', '3300815226'])
  screen.card.choose(screen.card.cards[1])
  screen.AMOUNT = '20'
  screen.rechargeSubmit()
  await app.pass()
  await pay(app)
  expect(shown<RechargeRecordsController>(app).records.data).toMatchObject([
    { CARD_NO: '3300815227', AMOUNT: '20.00' },
  ])
  back(app)
  await app.pass()
  expect([app.router.name, screen.AMOUNT, screen.card.CARD_SHOW]).toEqual([
    'wallet_card_recharge',
    '',
    '3300815227',
  ])
})

it('who becomes current on the screen has their own card there', async () => {
  const app = await open('2201', 0)
  const screen = shown<PatientRechargeController>(app)
  await app.pass()
  const mother = accounts.value[0].patients[1]
  mother.cards.push(card('2201', '3300990001'))
  app.get('CustomPatientService').makeCurrent(patientRow(mother, '2201'), 'chosen')
  expect(screen.card.CARD_SHOW).toBe('')
  await app.pass()
  await app.pass()
  expect([app.router.name, screen.card.CARD_SHOW]).toEqual(['wallet_card_recharge', '3300990001'])
})

it('the balance on show is that of the current patient, however late the one before comes', async () => {
  const app = await startAtHospital('2101', 1)
  const screen = await app.go<CardBalanceController>('card_balance')
  const [me, mother] = accounts.value[0].patients
  expect([screen.cardNo, screen.name]).toEqual([mother.cards[0].CARD_NO, '李桂兰'])
  await app.pass()
  expect(screen.balance).toBeTruthy()
  screen.queryCardBalance()
  app.get('CustomPatientService').makeCurrent(patientRow(me, '2101'), 'chosen')
  expect([screen.cardNo, screen.name, screen.balance]).toEqual(['', '', null])
  await app.pass()
  expect([screen.name, screen.balance?.CARD_NO ?? me.cards[0].CARD_NO]).toEqual([
    '陈思远',
    me.cards[0].CARD_NO,
  ])
})

it('another hospital tops up on its own screen', async () => {
  const app = await open('2201')
  await app.go('price')
  app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id: '2101', name: '' })
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[0], '2101'), 'chosen')
  app.router.back()
  await app.pass()
  await app.pass()
  expect(app.router.entries.map(({ state }) => state.name)).not.toContain('wallet_card_recharge')
  expect(shown<PatientCardRechargeController>(app).card.CARD_SHOW).toBe('0010026718')
})

it('a top-up of somebody else than the current patient can be deleted from their list', async () => {
  const app = await startAtHospital('2101', 1)
  const [{ USER_VS_ID }] = accounts.value[0].patients
  const screen = await app.go<PatientCardRecordsController>('patient_card_records', {
    patient: { USER_VS_ID },
  })
  const load = async () => {
    screen.records.load()
    await app.pass()
    return screen.records.rows[0].PATD_ID
  }
  const first = await load()
  screen.delCardRechargeRecords(screen.records.rows[0])
  app.get('Overlays').popup?.close(true)
  await app.pass()
  expect(await load()).not.toBe(first)
})
