import { orderOf, payOrder } from '@demo/world/orders'
import { describe, expect, it } from 'vitest'
import { money } from '@/common/money'
import { startAtHospital } from '../../appointment/testing'
import { chargeLines } from '../../payment/extra_charge'
import type { PayOrder } from '../../payment/pay_order'
import { type ClinicBill, costText, namesOf, readToPay, rowsIn, type ToPay } from './bills'
import { dueOf, InsuranceTexts, medPay } from './insurance'

it('reads what servers write into texts', () => {
  const bill = '{"REC_MASTER_ID":"1"}'
  expect(rowsIn(`"[${bill}]"`)).toEqual([{ REC_MASTER_ID: '1' }])
  expect([rowsIn(null), rowsIn('rubbish')]).toEqual([[], []])
  const months = ['2026/11', '2026/10'].map((MONTH_OF_YEAR) => ({
    MONTH_OF_YEAR,
    PAYMENT_INFO: `[${bill}]` as never,
  }))
  expect(readToPay({ PAY: months })).toMatchObject({ PAY: [], PAID: [{}, {}], REG: [] })
  expect(namesOf({ SHOW_NAME: '科室：内科，类别:西药，备注' })).toEqual([
    { NAME: '科室：', VAL: '内科' },
    { NAME: '类别：', VAL: '西药' },
  ])
  const items = ['胶片', { name: '采血针', cost: 1.5 }]
  for (const list of [items, JSON.stringify(items)])
    expect(chargeLines({ note: '材料费', list, none: null })).toEqual(['材料费', '胶片', '采血针 1.5'])
  expect(['12.3', 12, 12.345, null].map(costText)).toEqual(['12.30', '12.00', '12.345', ''])
})

describe('insurance', () => {
  const texts = new InsuranceTexts('clinic_payment_revise')
  const bill = (STATUS: string, more: ClinicBill = {}): ClinicBill => ({
    ...{ MS_STATUS: '1', ETL_READ: '1', STATUS, ACCOUNT_SUM: '76.62', PATIENT_PAY_AMOUNT: '22.4' },
    ...more,
  })

  it.each([
    [bill('1001', { MS_STATUS: '0' }), undefined, '结 算'],
    [bill('1001', { ETL_READ: '0' }), 'red', '结 算'],
    [bill('1002'), 'red', '查询状态'],
    [bill('1001'), 'canPay', '结 算'],
    [bill('3000'), 'red', '继续支付'],
    [bill('6001'), 'green', '查询状态'],
    [bill('9999'), undefined, '查询状态'],
  ])('%o', (one, tone, button) => {
    expect([texts.promptOf(one)?.tone, texts.buttonOf([one], '0').text]).toEqual([tone, button])
  })

  it('says why a settlement failed, and that nothing is to be paid twice', () => {
    const say = (more: ClinicBill) => texts.outcomeOf(bill('3000', more))!.text
    expect(say({ PATIENT_PAY_AMOUNT: '0', ERROR_MSG: '余额不足' })).toBe('结算失败，失败原因：余额不足')
    expect(say({ PATIENT_PAY_AMOUNT: '0' })).toBe('结算失败。')
    expect(say({})).toBe('结算失败（如果您尚未退费，则不需要支付自费部分金额）。')
  })

  it.each([
    ['0', ['1001'], true],
    ['0', ['1000'], false],
    ['1', ['1001', '3001'], false],
    ['2', ['1001', '3001'], true],
    ['2', [], false],
  ])('may pay under model %s for %s: %s', (model, states, may) => {
    expect(
      texts.mayPayInsured(
        states.map((state) => bill(state)),
        model,
      ),
    ).toBe(may)
  })

  it.each(['0', 0])('a bill that the insurance pays costs nothing: %j', (PATIENT_PAY_AMOUNT) =>
    expect(money(dueOf(bill('1001', { CHOOSE_MODEL: '0', PATIENT_PAY_AMOUNT })))).toBe('¥0.00'),
  )

  it('shows both shares, but none before the price is known', () => {
    const due = (STATUS: string, CHOOSE_MODEL?: string) => dueOf(bill(STATUS, { CHOOSE_MODEL }))
    expect([due('1001', '0'), due('1001'), due('1000', '0')]).toEqual(['22.4', '76.62', '76.62'])
    expect([medPay(bill('1001')), medPay(bill('1000'))]).toEqual(['¥54.22', '¥0.00'])
  })
})

it('a paid bill is no longer asked for', async () => {
  const app = await startAtHospital('2101')
  const service = app.get('ClinicPaymentReviseService')
  const load = async () => {
    let found: ToPay | null = null
    service.loadData(
      {},
      (toPay) => (found = toPay),
      () => {},
    )
    await app.pass()
    return found!.PAY[0]
  }
  const group = await load()
  expect(group.PAYMENT_INFO).toHaveLength(3)
  let order: Partial<PayOrder> = {}
  service.PaymentGetOrder((made) => (order = made), group, group.PAYMENT_INFO!.slice(0, 1), false)
  await app.pass()
  expect(order).toMatchObject({ AMOUNT: '76.62', kind: 'bill', MARK_DESC: '陈思远-缴费单' })
  payOrder(orderOf(order.TRADE_NO))
  expect((await load()).PAYMENT_INFO).toHaveLength(2)
})

it('a card that was typed in is used again only for the same patient at the same hospital', async () => {
  const app = await startAtHospital('2101')
  const { lastCard } = app.get('ClinicPaymentReviseService')
  lastCard.keep('2101', { patientId: 'P1', cardNo: '1' })
  expect(lastCard.at('2101')).toEqual({ patientId: 'P1', cardNo: '1' })
  expect(lastCard.at('2201')).toEqual({})
  app.get('CacheServiceBus').getMemoryCache().set('currentCustomPatient', { USER_VS_ID: 'other' })
  expect(lastCard.at('2101')).toEqual({})
})
