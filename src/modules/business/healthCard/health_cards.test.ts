import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { orderOf, payOrder } from '@demo/world/orders'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { arrowOf } from '@/common/navigation'
import { startAtHospital } from '../appointment/testing'
import { showPaid } from '../payment/after_payment'
import type { PayOrder } from '../payment/pay_order'
import type { ElectronicHealthCardController } from './ElectronicHealthCardController'
import type { HealthCardController } from './HealthCardController'
import type { HealthCardPayController } from './HealthCardPayController'

type App = Awaited<ReturnType<typeof startAtHospital>>
const shown = <S>(app: App) => app.router.shown!.scope as S
const changeTo = (app: App, patient: number) =>
  app
    .get('CustomPatientService')
    .makeCurrent(patientRow(accounts.value[0].patients[patient], '2101'), 'chosen')

async function openCards() {
  const app = await startAtHospital('2101')
  await app.go('healthCard')
  const screen = shown<HealthCardController>(app)
  screen.selectItem('330100')
  await app.pass()
  return { app, screen }
}

it('a health card is topped up once, and shows its new balance', async () => {
  const { app, screen } = await openCards()
  expect(screen.healthCardInfo.map(({ platformBalance }) => platformBalance)).toEqual(['100.00', '100.00'])
  screen.goToHealthCardPay(screen.healthCardInfo[1])
  await app.pass()
  const form = shown<HealthCardPayController>(app)
  for (const amount of ['', '0', '0.001', '1.234', '1e5', '1,5', 'abc']) {
    form.inputMoney = amount
    form.doSubmit()
    await app.pass()
    expect(app.router.name).toBe('healthCardPay')
  }
  form.inputMoney = '12.5'
  const go = vi.spyOn(app.router, 'go')
  for (let tap = 0; tap < 3; tap++) form.doSubmit()
  await app.pass()
  expect(go).toHaveBeenCalledTimes(1)
  const payData = app.router.shown!.record.payData as PayOrder
  expect(payData).toMatchObject({
    ...{ AMOUNT: '12.50', CARD_NO: screen.healthCardInfo[1].cardNo, CARD_TYPE: 2 },
    ...{ hospitalID: 100000, kind: 'healthCardTopUp' },
  })

  payOrder(orderOf(payData.TRADE_NO))
  showPaid(payData)
  await app.pass()
  arrowOf(app.router.shown)?.()
  await app.pass()
  await app.pass()
  expect([app.router.name, app.router.behind]).not.toContain('patient_card_records')
  expect(screen.healthCardInfo.map(({ platformBalance }) => platformBalance)).toEqual(['100.00', '112.50'])
})

it('cards end with their patient and with their area', async () => {
  const { app, screen } = await openCards()
  screen.goToHealthCardPay(screen.healthCardInfo[0])
  await app.pass()
  const form = shown<HealthCardPayController>(app)
  changeTo(app, 1)
  form.inputMoney = '10'
  form.doSubmit()
  await app.pass()
  expect(app.router.name).toBe('healthCardPay')
  expect(screen.healthCardInfo).toEqual([])

  app.router.back()
  await app.pass()
  expect(screen.healthCardInfo[0].patientName).toBe('李桂兰')
  setFault('queryHealthCardInfo', 'hang')
  screen.selectItem('330200')
  await app.pass()
  expect([screen.healthCardInfo, screen.tip, screen.offers('PATIENT_RECHARGE')]).toEqual([[], '', false])
})

it('an electronic card is applied for where there is none', async () => {
  const app = await startAtHospital('2401')
  await app.go('electronicHealthCard')
  const screen = shown<ElectronicHealthCardController>(app)
  setFault('queryCardInform', 'fail')
  screen.code.load()
  await app.pass()
  expect(screen.code.data?.QRCODE).toBe('')
  setFault('queryCardInform', null)
  for (let tap = 0; tap < 2; tap++) screen.addHealthCard()
  await app.pass()
  await app.pass()
  expect(screen.hasCard).toBe(true)
  expect(
    accounts.value[0].patients[0].cards.filter(({ HOSPITAL_ID }) => HOSPITAL_ID === '2401'),
  ).toHaveLength(1)
})

it('an electronic card whose making was not answered is found', async () => {
  const app = await startAtHospital('2401')
  await app.go('electronicHealthCard')
  const screen = shown<ElectronicHealthCardController>(app)
  await app.pass()
  expect(screen.hasCard).toBe(false)
  setFault('addCard', 'lose')
  screen.addHealthCard()
  await app.pass(60_000)
  expect(screen.hasCard).toBe(true)
})

it('a hospital without electronic cards says so, and speaks of no number', async () => {
  const app = await startAtHospital('2101')
  await app.go('electronicHealthCard')
  shown<ElectronicHealthCardController>(app).addHealthCard()
  await app.pass()
  expect(app.get('Overlays').toast?.content).toBe('本院暂未开通电子健康卡')
})
