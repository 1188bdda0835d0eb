import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { benefitsOf, LOCKED_ACCOUNT } from '@demo/world/benefits'
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { BlacklistNotice } from '../regist/locked_account'
import type { ApplyCashController } from './apply_cash/ApplyCashController'
import type { PhoneFeeRechargeController } from './apply_cash/PhoneFeeRechargeController'
import { convertAmount, convertFlag } from './apply_cash/rebates'
import type { CouponsController } from './coupons/CouponsController'
import type { EditBankCardMsgController } from './my_bank_card/EditBankCardMsgController'
import type { RebateBankAddController } from './my_bank_card/RebateBankAddController'
import type { RebateBankController } from './my_bank_card/RebateBankController'

async function start() {
  const app = await startAtHospital()
  const { record } = accounts.value[0]
  return { app, record, own: benefitsOf(record.USER_ID), toast: () => app.get('Overlays').toast?.content }
}
type Started = Awaited<ReturnType<typeof start>>
const shown = <S>({ app }: Started) => app.router.shown!.scope as S

it('money is taken out once, also when nobody hears that it was', async () => {
  const all = await start()
  const { app, own } = all
  const account = await app.go<ApplyCashController>('apply_cash')
  account.toBankCard()
  await app.pass()
  await app.pass()
  const screen = shown<RebateBankController>(all)
  screen.amount = '12.349'
  setFault('getPersonalAccount', 'lose')
  for (let tap = 0; tap < 3; tap++) screen.onSubmitBtn()
  await app.pass(3000)
  await app.pass()
  expect([own.balance, own.movements.length]).toEqual([74.16, 5])
  // What has become of it can be seen.
  expect([app.router.name, account.account.data?.CURRENT_BALANCE]).toEqual(['apply_cash', '74.16'])
  expect(all.toast()).toContain('以免重复提现')
})

it('who leaves while money is taken out, and comes back, takes it out once and sees so', async () => {
  const { app, own } = await start()
  const send = globalThis.fetch
  let release = () => {}
  const held = new Promise<void>((resolve) => (release = resolve))
  globalThis.fetch = async (input, init) => {
    const reply = await send(input, init)
    if (String(input).includes('doPhoneFeeChargeProcess')) await held
    return reply
  }
  await app.go('apply_cash')
  for (const isFirst of [true, false]) {
    const screen = await app.go<PhoneFeeRechargeController>('phone_fee_charging', { AMOUNT: '86.50' })
    await app.pass()
    screen.amount = '10'
    screen.submit()
    await app.pass()
    if (isFirst) app.router.back()
  }
  release()
  await app.pass()
  await app.pass()
  expect([own.movements.length, app.router.name]).toEqual([5, 'apply_cash'])
})

it.each([
  ['', '输入金额有误'],
  ['1,5', '输入金额有误'],
  ['1-5', '输入金额有误'],
  ['0.5', '最少申请一元'],
  ['0.999', '最少申请一元'],
])('an amount of %j is not sent: %s', async (amount, text) => {
  const { app, own } = await start()
  const screen = await app.go<RebateBankController>('rebateBank')
  await app.pass()
  screen.amount = amount
  screen.onSubmitBtn()
  await app.pass()
  expect(app.get('Overlays').popup?.spec.content).toBe(text)
  expect(own.movements).toHaveLength(4)
})

it('a card that is no longer there is not paid to, and nobody chooses another one unasked', async () => {
  const all = await start()
  const { app, own } = all
  const enter = async () => {
    const screen = await app.go<RebateBankController>('rebateBank')
    await app.pass()
    return screen
  }
  const screen = await enter()
  expect(screen.card?.BANK_CARD_ID).toBe('B1')
  screen.doShowRebateBankAdd()
  await app.pass()
  const list = shown<RebateBankAddController>(all)
  await app.pass()
  list.onBankCardListTap(list.cards.data![1])
  await app.pass()
  expect(shown<RebateBankController>(all).card?.BANK_CARD_ID).toBe('B2')

  own.bankCards.splice(1, 1)
  app.router.back()
  await app.pass()
  const next = await enter()
  expect(next.card).toBeUndefined()
  next.amount = '10'
  next.onSubmitBtn()
  expect(app.get('Overlays').popup?.spec.content).toBe('请您先选择银行卡！')
})

it.each([
  [2, 2],
  [-1, ''],
])('who has not proved their name is led there: state %s', async (FLAG, asked) => {
  const all = await start()
  const { app, record } = all
  record.FLAG = FLAG
  const screen = await app.go<PhoneFeeRechargeController>('phone_fee_charging', { AMOUNT: '86.50' })
  await app.pass()
  screen.amount = '10'
  screen.submit()
  await app.pass()
  app.get('Overlays').popup!.close(true)
  await app.pass()
  expect(app.get('AuthenticationService').HOSPITAL_SM).toMatchObject({ OFTEN_NAME: '陈思远', FLAG: asked })
  expect([app.router.name, all.own.movements.length]).toEqual(['phone_fee_charging', 4])
})

it('who is on the black list reads why, and can write to those who put them there', async () => {
  const all = await start()
  const { app, record } = all
  record.PHONE_NUMBER = LOCKED_ACCOUNT
  const screen = await app.go<ApplyCashController>('apply_cash')
  screen.toPhone()
  await app.pass()
  const notice = app.get('Overlays').popup!.spec.scope as BlacklistNotice
  expect(notice.blacklistDetail).toContain('<a onclick="gofeedback()">意见反馈</a>')
  notice.gofeedback()
  await app.pass()
  expect(app.router.name).toBe('abouthelv_feedback')
})

it('who has given no ID number gives it first', async () => {
  const all = await start()
  Object.assign(all.app.get('Current').user, { ID_NO: '' })
  const screen = await all.app.go<ApplyCashController>('apply_cash')
  const ask = vi.spyOn(all.app.get('ApplyCashService'), 'checkBlackList')
  screen.toPhone()
  await all.app.pass()
  expect([all.app.router.name, ask.mock.calls.length]).toEqual(['account_authentication', 0])
})

it('a new card has the place of its own bank, province and city, and gets the next money', async () => {
  const all = await start()
  const { app, own } = all
  await app.go('rebateBank')
  const form = await app.go<EditBankCardMsgController>('editBankCardMsg')
  await app.pass()
  Object.assign(form.formMsgs, { CARD_NAME: '陈思远 ', CARD_NO: '6217 0012 3456 7890 122' })
  form.chooseBank()
  await app.pass()
  const choose = app.router.opened('bank_list').onChosen!
  choose({ BANK_ID: '202', BANK_CODE: '309', BANK_NAME: '锦禾城市银行', MAINTYPE_STATUS: 0 })
  await app.pass()
  form.onProvinceChange('江苏省')
  await app.pass()
  form.onCityChange('南京市')
  form.formMsgs.BANK_BRANCH = '中山路支行'
  form.onProvinceChange('四川省')
  await app.pass()
  expect([form.formMsgs.BANK_CITY_NAME, form.formMsgs.BANK_BRANCH]).toEqual(['', ''])
  form.onSubmitBtn()
  expect(all.toast()).toBe('请选择或输入省份和城市！')

  const save = vi.spyOn(app.get('EditBankCardMsgService'), 'save')
  form.onCityChange('成都市')
  form.formMsgs.BANK_BRANCH = '中山路支行'
  // Nobody hears that it was added; the list of cards says so.
  setFault('saveUserBankMsg', 'lose')
  form.onSubmitBtn()
  await app.pass(1000)
  await app.pass()
  expect(save.mock.calls[0][0]).toMatchObject({ BANK_OWNER: '陈思远', BANK_BELONG: '四川省成都市' })
  expect(own.bankCards).toHaveLength(3)
  expect(shown<RebateBankController>(all).card?.BANK_CARD_NO).toBe('6217001234567890122')
})

it('the number names the bank, and another bank’s is not taken for it', async () => {
  const { app, toast } = await start()
  const form = await app.go<EditBankCardMsgController>('editBankCardMsg')
  await app.pass()
  // Its issuer stands in the table with a point after it.
  form.formMsgs.CARD_NO = '6222150000000002'
  form.onInputCardNo()
  expect(form.formMsgs).toMatchObject({ BANK_CODE: '101', BANK_NAME: '中国工商银行' })
  expect(form.needsPlace).toBe(false)
  Object.assign(form.formMsgs, { CARD_NAME: '陈思远', BANK_CODE: '102', BANK_NAME: '中国农业银行' })
  form.onSubmitBtn()
  expect(toast()).toBe('银行卡号和开户银行不匹配，请重新选择或输入！')
})

it('a voucher is redeemed once, and none while that is closed', async () => {
  const { app, own, toast } = await start()
  const screen = await app.go<CouponsController>('coupons')
  await app.pass()
  screen.number = ' DYQ10 '
  for (let tap = 0; tap < 2; tap++) screen.exchangeCoupons()
  await app.pass()
  expect([own.vouchers.length, toast()]).toEqual([2, '兑换成功，可提现金额10元'])
  screen.records.data!.couponsOpen = '0'
  screen.number = 'DYQ20'
  screen.exchangeCoupons()
  await app.pass()
  expect([own.vouchers.length, toast()]).toEqual([2, '抵用券兑换活动暂未开放'])
})

it.each([
  [{ TYPE: '1', AMOUNT: '30', FLAG: '10' }, '-¥30.00', '正在处理', 'warning'],
  [{ TYPE: 1, FLAG: '' }, '-0', '正在处理', 'warning'],
  [{ TYPE: 1, AMOUNT: 5, FLAG: 9 }, '-¥5.00', '充值失败', 'danger'],
  [{ TYPE: 1, AMOUNT: 5, FLAG: 3 }, '-¥5.00', '申请失败', 'danger'],
  [{ TYPE: 1, AMOUNT: 5, FLAG: 8 }, '-¥5.00', '充值成功', 'success'],
  [{ AMOUNT: 12.5, FLAG: undefined }, '+¥12.50', '正在处理', 'warning'],
])('a movement %j', async (record, amount, ...status) => {
  await start()
  expect([convertAmount(record), convertFlag(record.FLAG)]).toEqual([amount, status])
})
