import { beforeEach, expect, it } from 'vitest'
import { accounts } from '../world/accounts'
import { openOrder } from '../world/orders'
import { strangerIn } from './belonging'
import { installDemo } from './in_process'

let mother: string
beforeEach(() => {
  installDemo()()
  mother = accounts.value[0].patients[1].USER_VS_ID
})

it.each([
  ['a card of another patient', { userVsId: '李桂兰', CARD_NO: '0010026718' }, 'CARD_NO'],
  ['a card of another hospital', { CARD_NO: '0010026718', hospitalID: '2201' }, 'CARD_NO'],
  [
    'a booking under another name',
    { REG_ID: '880001', postdata: '{"PATIENT_NAME":"李桂兰"}' },
    'PATIENT_NAME',
  ],
  ['an order of another hospital', { TRADE_NO: '', HOSPITAL_ID: '2201' }, 'HOSPITAL_ID'],
  [
    'the current patient beside a card of another one',
    { USER_VS_ID: '李桂兰', CARD_NO: '0010026718' },
    undefined,
  ],
  [
    'the current hospital beside the one that is asked',
    { hospitalID: '2201', HOSPITAL_ID: '2101' },
    undefined,
  ],
  ['a card that nobody has', { CARD_NO: '0000000000', hospitalID: '2201' }, undefined],
])('%s', (_, sent, stranger) => {
  const { USER_ID } = accounts.value[0].record
  const order = openOrder({ HOSPITAL_ID: '2101', USER_ID, amount: 1, title: '', detail: '' })
  const known: Record<string, string> = { 李桂兰: mother, '': order.TRADE_NO }
  const params = Object.entries(sent).map(([name, value]) => [name, known[value] ?? value])
  expect(strangerIn(Object.fromEntries(params))).toBe(stranger)
})
