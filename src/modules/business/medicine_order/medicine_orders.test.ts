import { orderOf, payOrder } from '@demo/world/orders'
import { expect, it } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import { getStatusCode, getStatusName } from './medicine_orders'
import type { MedicineOrderController } from './MedicineOrderController'
import type { OrderDetailController } from './OrderDetailController'

it('an order without a parcel opens without a complaint and leads to one payment', async () => {
  const app = await startAtHospital()
  const list = await app.go<MedicineOrderController>('medicineOrder')
  list.orders.load()
  await app.pass()
  expect([list.orders.rows.length, list.orders.isFinished]).toEqual([10, false])

  list.open(list.orders.rows[0])
  await app.pass()
  const detail = app.router.shown!.scope as OrderDetailController
  expect([detail.order?.logisticsInfo, detail.isUnpaid, detail.delivery.NAME]).toEqual([{}, true, '陈思远'])
  expect(app.get('VumoMessageService').isPopupShown()).toBe(false)

  detail.pay()
  detail.pay()
  await app.pass()
  expect(app.router.name).toBe('payOrder')
  const { payData } = app.router.opened('payOrder')
  expect(payData).toMatchObject({ AMOUNT: '184.80', kind: 'medicine' })

  // It was paid although the patient left the payment.
  payOrder(orderOf(payData!.TRADE_NO))
  app.router.back()
  await app.pass()
  expect([app.router.name, detail.isUnpaid]).toEqual(['orderDetail', false])
})

it('the list leads to the payment, too', async () => {
  const app = await startAtHospital()
  const list = await app.go<MedicineOrderController>('medicineOrder')
  list.orders.load()
  await app.pass()
  list.pay(list.orders.rows[0])
  list.pay(list.orders.rows[0])
  await app.pass()
  expect(app.router.opened('payOrder').payData).toMatchObject({ AMOUNT: '184.80', kind: 'medicine' })
})

it('what was paid meanwhile is shown so to whoever wants to pay it', async () => {
  const app = await startAtHospital()
  const list = await app.go<MedicineOrderController>('medicineOrder')
  list.orders.load()
  await app.pass()
  const [order] = list.orders.rows
  list.pay(order)
  await app.pass()
  payOrder(orderOf(app.router.opened('payOrder').payData!.TRADE_NO))
  const detail = await app.go<OrderDetailController>('orderDetail', { order })
  detail.pay()
  await app.pass()
  expect([app.router.name, detail.isUnpaid]).toEqual(['orderDetail', false])
  list.pay(order)
  await app.pass()
  expect(getStatusCode(list.orders.rows[0].ORDER_STATUS)).toBe('COMPLETE_PAY')
})

it('only what waits for its payment can be paid', async () => {
  const app = await startAtHospital()
  const order = { MASTER_ID: 'YP20261201', ORDER_STATUS: 1, ADDRESS_ID: 'A1' }
  const detail = await app.go<OrderDetailController>('orderDetail', { order })
  detail.pay()
  detail.editAddress()
  await app.pass()
  expect(app.router.name).toBe('orderDetail')
  expect([getStatusCode('7'), getStatusName(undefined)]).toEqual(['', ''])
})
