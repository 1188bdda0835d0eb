/*
 * Pins down the rules of consultation orders that patients notice: which screen a state leads to,
 * which pictures and which doctor belong to an order, what typed text becomes before it is sent,
 * and what the waiting page says. Most cases are tables of input and expected result. Tests that
 * produce wording or messages start the test app first; the others call plain functions.
 */
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import { inReadableSigns, isReadable } from './consult_text'
import { type ConsultOrder, isPassedOn, picturesIn } from './consult_order'
import { getNextRouterByOrderState } from './order_states'
import { waitingStatusOf } from './waiting_status'

// States come as numbers or as numeric strings, and both must lead to the same screen; 11 and
// undefined lead to none.
it.each([
  [[0, '0'], 'consult_pay'],
  [['1', 2, 3, 7, 8, 10], 'wait_chatting'],
  [[4, 5, 6, 9], 'consult_order_detail'],
  [[11, undefined], undefined],
])('shows the states %j on %s', (states, screen) => {
  for (const state of states) expect(getNextRouterByOrderState(state)).toBe(screen)
})

it('skips what is no address of a picture', () => {
  const order = { scConsultId: 1, diseaseImg: ',/a.jpg,,/b.jpg,' }
  expect(picturesIn(order)).toEqual(['/a.jpg', '/b.jpg'])
  expect(picturesIn({ scConsultId: 1, diseaseImg: null })).toEqual([])
})

// Sharing alone is not enough: the id must also name a doctor, which 0, -1 and a missing id do
// not.
it.each([
  [{ isShare: 1, shareScDoctorId: 77 }, true],
  [{ isShare: 1, shareScDoctorId: 0 }, false],
  [{ isShare: 1, shareScDoctorId: -1 }, false],
  [{ isShare: 1 }, false],
  [{ isShare: 0, shareScDoctorId: 77 }, false],
])('knows from %j whether another doctor serves', (order, expected) => {
  expect(isPassedOn(order as ConsultOrder)).toBe(expected)
})

// Whatever the conversion yields must also pass the check without a message, so the two have to be
// changed together.
it.each([
  ['', ''],
  ['血压150/95，头晕（早晨）…  ', '血压150/95，头晕（早晨）…  '],
  ['38.5℃，昨晚39 °C', '38.5度，昨晚39 度'],
  ['5mg×28片，10μg，㎎', '5mg*28片，10微克，mg'],
  ['\n发烧\r\n \n咳嗽。\n怕冷\n', '发烧；咳嗽。 怕冷'],
  ['①≥140 ②≤90 Ⅱ型 3–5天', '(1)>=140 (2)<=90 II型 3-5天'],
  ['‘好’＋１２Ａ％！\u3000\t完\u200b\ufeff', "'好'+12A%！  完"],
])('sends %j as %j', (text, expected) => {
  const app = startTestApp()
  const broadcast = vi.spyOn(app.get('VumoMessageService'), 'broadcast')
  const sent = inReadableSigns(text)
  expect(sent).toBe(expected)
  expect(isReadable(sent, 'description')).toBe(true)
  expect(broadcast).not.toHaveBeenCalled()
})

// Signs without a replacement survive the conversion and are named in the complaint. Length counts
// after it: eleven '≥' become 22 characters, 2 over the limit of 20.
it.each([
  ['血糖↑，血压↑↓', '不能输入“↑”、“↓”，请改用文字'],
  ['白细胞10²', '不能输入“²”，请改用文字'],
  ['发烧😷', '不能输入“😷”，请改用文字'],
  ['≥'.repeat(11), '内容过长，请删减2个字'],
])('says of %j: %s', (text, complaint) => {
  const app = startTestApp()
  const broadcast = vi.spyOn(app.get('VumoMessageService'), 'broadcast')
  expect(isReadable(inReadableSigns(text), 'description', 20)).toBe(false)
  expect(broadcast).toHaveBeenCalledWith(
    expect.objectContaining({ content: complaint, field: 'description' }),
  )
})

const place = { hospitalName: '一院', deptName: '内科', doctorName: '甲' }
const other = { isShare: 1, shareScDoctorId: 7, shareDoctorName: '乙' }
// Only the start of the first notice is compared, so later notices may change freely.
it.each([
  ['nobody else is asked', { orderState: 1 }, /^1\.您的订单已提交/],
  ['others are asked', { orderState: 1, isShare: 1, shareScDoctorId: 0 }, /^甲医生可能正在忙/],
  ['another doctor has taken it', { orderState: 2, consultType: 1, ...other }, /^一院内科乙医生已接诊，快去/],
  ['nobody of the department had time', { orderState: 8, isShare: 1 }, /^一院内科医生较忙/],
  ['no video came', { orderState: 10, consultType: 3 }, /^医生未按时向您发起视频/],
])('says what happens when %s', (_, order, notice) => {
  startTestApp()
  const status = waitingStatusOf({ scConsultId: 1, ...place, ...order })
  expect(status?.notices[0]).toMatch(notice)
})

// '退' occurs in the refund wording, which an order of 0 yuan must not show.
it.each([
  [1, 30, true],
  [3, 30, true],
  [7, 30, true],
  [8, 30, true],
  [1, 0, false],
  [3, 0, false],
  [7, 0, false],
  [8, 0, false],
])('speaks in state %i of money for an order of %i yuan: %s', (orderState, payAmount, expected) => {
  startTestApp()
  const { notices } = waitingStatusOf({ scConsultId: 1, orderState, payAmount })!
  expect(notices.join()).toEqual(expected ? expect.stringContaining('退') : expect.not.stringContaining('退'))
})
