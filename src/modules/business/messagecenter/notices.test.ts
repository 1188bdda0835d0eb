/*
 * Checks how notices are kept on the device, listed, opened and counted as read, in an app started
 * at one hospital with demo data. The first tests call the message service directly and look at
 * the store it leaves; the later ones mostly work through the screen, where they search, tap a row
 * and let time pass before they look at the router. `setFault` makes a named operation hang or
 * fail, so its place before or after a load decides what the screen has already received. An
 * expectation ahead of `app.pass` demands an effect at once, one behind it may rely on an answer.
 */
import { operation, setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it } from 'vitest'
import { forgetStored } from '@/common/person'
import { startAtHospital } from '../appointment/testing'
import type { MessageCenterController } from './MessageCenterController'
import type { NoticeMessage, NoticeStore } from './notices'

/**
 * The number of a notice doubles as its minute, so a higher id is a newer notice; ids must stay
 * below 60 to give a real time. The padding keeps the texts in date order: minute 9 becomes
 * "10:09:00", which sorts before "10:10:00".
 */
const at = (minute: number) => `2026-01-01 10:${String(minute).padStart(2, '0')}:00`
const notice = (id: number, more: Partial<NoticeMessage> = {}): NoticeMessage => ({
  MESSAGE_ID: String(id),
  MESSAGE_TYPE: 1,
  READ_FLAG: 0,
  USER_ID: 'u',
  USER_VS_ID: 'p',
  CREATE_DATE: at(id),
  ...more,
})
/**
 * Returns with the first page loaded: `load` only starts the request, and the rows of the answer
 * are there after `pass`. A fault meant for this first request has to be set before the call.
 */
async function openList(app: Awaited<ReturnType<typeof startAtHospital>>) {
  const screen = await app.go<MessageCenterController>('messagecenter')
  // The template asks for the first page.
  screen.shown.load()
  await app.pass()
  return screen
}
/**
 * A missing list stays undefined, so an expected empty list doesn't match one that was never
 * written.
 */
const ids = (notices?: NoticeMessage[]) => notices?.map(({ MESSAGE_ID }) => MESSAGE_ID)
/**
 * The end is left out: `range(1, 51)` gives 1 to 50.
 */
const range = (from: number, to: number) => Array.from({ length: to - from }, (_, index) => from + index)

/**
 * Puts the store in place before the service is fetched. `kept` asks the service anew on each
 * call, so an expectation sees the state after the last change and not a copy from the start.
 */
async function start(store: NoticeStore = {}) {
  const app = await startAtHospital('2101')
  app.get('CacheServiceBus').getStorageCache().set('localMessageData', store)
  const service = app.get('MessageCenterService')
  return { app, service, kept: () => service.getLocalMessage('LOCAL_MESSAGE') }
}

it('keeps what is new, drops the oldest of a full group and leaves the notices of the groups alone', async () => {
  // Twenty notices, oldest first and with the type as text, while the rows merged below carry
  // numbers: both forms of a code have to count as the same.
  const rare = range(0, 20).map((id) => notice(id, { MESSAGE_TYPE: '7' }))
  const foreign = notice(21, { MESSAGE_SOURCE: 2 })
  const { service, kept } = await start({ UNREAD_MESSAGE_DATA: [...rare, foreign] })
  // Each row is a case of its own: 19 is already kept, 21 shares its number with a notice of the
  // patient groups, 22 is new, and 23 is read already, with its flag as text.
  const rows = [notice(19), notice(21), notice(22, { MESSAGE_TYPE: 29 }), notice(23, { READ_FLAG: '1' })]
  service.mergeMessages(rows, 'p', 'u')
  // Types 7 and 29 share one limit of 20: notice 22 joins 0 to 19, which makes 21, so 0 as the
  // oldest has to go. Both notices numbered 21 lie outside that limit, and they stay apart because
  // their sources differ.
  expect(ids(kept().UNREAD_MESSAGE_DATA)).toEqual(['22', '21', '21', ...range(1, 20).reverse().map(String)])
  expect(ids(kept().READ_MESSAGE_DATA)).toEqual(['23'])
  // The number alone is ambiguous here; the notice of the message centre goes and the one with
  // source 2 has to survive.
  service.deleteMessage('21', 0)
  expect(kept().UNREAD_MESSAGE_DATA).toContainEqual(foreign)
  expect(ids(kept().UNREAD_MESSAGE_DATA)?.filter((id) => id === '21')).toHaveLength(1)
})

it('remembers the newest date of patient and account, and never goes back behind it', async () => {
  const { service, kept } = await start()
  // Type 50 is dated by account `u`, type 1 by patient `p`. The newest, 8, stands in the middle,
  // so taking the first or last row as the newest would fail.
  service.mergeMessages([notice(3), notice(8), notice(5, { MESSAGE_TYPE: 50 })], 'p', 'u')
  // 8 comes a second time and 4 is older than the remembered 5, so neither date may move.
  service.mergeMessages([notice(8), notice(4, { MESSAGE_TYPE: 50 })], 'p', 'u')
  expect(kept()).toMatchObject({ LAST_DATE: { p: at(8) }, COMM_LAST_DATE: { u: at(5) } })
})

it('an unread notice more pushes the oldest out of a full list', async () => {
  // 50 down to 1, fifty notices with the newest first, which is the order the store keeps.
  const unread = range(1, 51).reverse()
  const { service, kept } = await start({
    UNREAD_MESSAGE_DATA: unread.map((id) => notice(id)),
    READ_MESSAGE_DATA: [notice(55, { READ_FLAG: 1 })],
  })
  service.updateStatus('55', 0)
  // 55 enters at the top by its date and the list stays at fifty: `slice(0, 49)` is 50 down to 2,
  // so 1 has dropped out.
  expect(ids(kept().UNREAD_MESSAGE_DATA)).toEqual(['55', ...unread.slice(0, 49).map(String)])
  expect(kept().READ_MESSAGE_DATA).toEqual([])
})

// Each row holds the title to search for, the screen it must open and the part of the screen's
// record that matters; fields beyond that part are not compared. The last one has no screen of its
// own: the tap leaves the message centre open and still counts as read.
it.each([
  ['预约成功', 'appointment_regist_detil', { RECORD: { HOSPITAL_ID: '2101', REG_ID: '880001' } }],
  ['报告已出', 'report_reminder', { reportData: { PUSH_DATE: expect.stringMatching(/ \d\d:\d\d$/) } }],
  ['缴费成功', 'paid_record', { params: { PLACE: '1', HOSPITAL_ID: '2101' } }],
  ['退款已到账', 'refund_history', { messageHospital: '2101' }],
  ['预交金不足', 'clound_his_message', { MESSAGE: { patientName: '李桂兰' } }],
  ['查卡结果', 'query_card_result', { data: { HOSPITAL_ID: '2101' } }],
  ['冬季流感疫苗开始接种', 'show_web_page', { buttoText: '去预约', jumpRouter: 'appointment' }],
  ['春节期间门诊安排', 'show_html', { messageHtml: expect.stringContaining('<h3>') }],
  ['健康讲堂', 'homeWeb', { ADV_DATA: { ADV_NAME: '健康讲堂' } }],
  ['随访问卷', 'questionnaire_search', { zenthMsgType: 1 }],
  ['诊室调整', 'messagecenter', {}],
])('"%s" leads to %s and counts as read', async (title, state, record) => {
  const { app, kept } = await start()
  const screen = await openList(app)
  screen.searchText = title
  screen.searchContent()
  // The count is not narrowed by the search: it is above 10 although the list shows the one match.
  // The check against 10 also makes sure that the demo notices are really loaded.
  const unread = app.get('AppScope').unreadMessageCount
  expect(unread).toBeGreaterThan(10)
  screen.messageClick(screen.shown.rows[0])
  // Count and list must change at once, before any answer. The read notice leaves the list of
  // unread ones, which is empty then because the search matched nothing else.
  expect(app.get('AppScope').unreadMessageCount).toBe(unread - 1)
  expect(screen.shown.rows).toEqual([])
  await app.pass()
  await app.pass()
  expect(app.router.name).toBe(state)
  expect(app.router.shown!.record).toMatchObject(record)
  expect(kept().READ_MESSAGE_DATA?.[0].MESSAGE_TITLE).toBe(title)
})

it('a second tap opens no other notice that has moved under the finger', async () => {
  const { app } = await start()
  const screen = await openList(app)
  screen.searchText = '春节期间门诊安排'
  screen.searchContent()
  // The row is held on to, because clearing the search below brings the other notices back into
  // the list.
  const [slow] = screen.shown.rows
  screen.searchText = ''
  screen.searchContent()
  const count = () => app.get('AppScope').unreadMessageCount
  const before = count()
  // This notice needs its page from the server before its screen can open, so with a hanging
  // request it stays in the middle of being opened.
  setFault('queryHtmlMessageById', 'hang')
  screen.messageClick(slow)
  // The first tap has taken its notice out of the list, so `rows[0]` is now a different one. A tap
  // on it must be ignored, or a double tap would mark an unseen notice as read.
  screen.messageClick(screen.shown.rows[0])
  expect(count()).toBe(before - 1)
  // The lock holds for as long as the request is pending, not just for the moment of a double tap:
  // two seconds later a tap still does nothing.
  await app.pass(2000)
  screen.messageClick(screen.shown.rows[0])
  expect(count()).toBe(before - 1)
  await app.pass(60_000)
  screen.messageClick(screen.shown.rows[0])
  // After the long wait taps work again, but of these two, 200 apart, just one may count: one from
  // the slow notice and one from here make `before - 2`.
  await app.pass(200)
  screen.messageClick(screen.shown.rows[0])
  expect(count()).toBe(before - 2)
})

it('opens the next notice while the server is still to hear that the last one was read', async () => {
  const { app } = await start()
  const screen = await openList(app)
  // Reporting a notice as read runs beside the opening. If the lock waited for this report too,
  // the second title would never open.
  setFault('updateMessageReadStatus', 'hang')
  const titles = ['诊室调整', '冬季流感疫苗开始接种']
  for (const title of titles) {
    screen.searchText = title
    screen.searchContent()
    screen.messageClick(screen.shown.rows[0])
    await app.pass(1000)
  }
  expect(app.router.name).toBe('show_web_page')
})

it('finds the screen in the older field, and takes a broken record for an empty one', async () => {
  const { app } = await start()
  await app.go('messagecenter')
  const open = (more: Partial<NoticeMessage>) => app.get('NoticeLinkService').open(notice(1, more))
  // Every plain object inherits a `constructor`, so a careless lookup of the screen by name would
  // find something here. The name must count as unknown, and the app stays where it is.
  open({ URL_FLAG: '1', URL_NEW: 'constructor' })
  // The name is a known one this time, but with the flag at "0" `linkOf` gives null.
  open({ URL_FLAG: '0', URL_NEW: 'rebate' })
  expect(app.router.name).toBe('messagecenter')
  const nameOf = (URL_NEW: string) => app.get('NoticeLinkService').textOf(notice(1, { URL_FLAG: 1, URL_NEW }))
  // The wording comes from type 1, but it is offered just for a screen the app knows; an unknown
  // name gives an empty text instead of a link to nowhere.
  expect([nameOf('rebate'), nameOf('made_up_later')]).toEqual(['预约挂号详情', ''])
  // Without `URL_NEW` the name is taken from the outer JSON. The inner text can't be parsed, so
  // the screen opens with an empty record.
  open({ URL_FLAG: 1, MESSAGE_PARAMETER: '{"URL":"clound_his_message","URL_DATA":"{broken"}' })
  expect(app.router.name).toBe('clound_his_message')
})

it('shows 8 at a time, and without a network what the device has', async () => {
  const { app } = await start()
  const screen = await openList(app)
  const [first, second] = screen.shown.rows
  expect(screen.shown.rows).toHaveLength(8)
  screen.delete(first)
  screen.changeStatus(second)
  // Two of the 8 rows have left the list, so 6 and the next 8 make 14. The set of ids shows that
  // the next page neither repeats a notice nor skips any because of the two gone.
  screen.shown.more()
  expect(new Set(ids(screen.shown.rows)).size).toBe(14)

  // From here on the lists come from the device: the changed notice must appear among the read
  // ones, and the deleted one must not return.
  setFault('queryMessagesList', 'fail')
  screen.selectStatus(1)
  expect(ids(screen.shown.rows)).toContain(second.MESSAGE_ID)
  screen.selectStatus(0)
  await app.pass()
  expect(screen.shown.rows).toHaveLength(8)
  expect(ids(screen.shown.rows)).not.toContain(first.MESSAGE_ID)

  // With the store gone as well there is nothing to fall back on, and only then does the list
  // report the failure.
  app.get('CacheServiceBus').getStorageCache().remove('localMessageData')
  screen.selectStatus(0)
  await app.pass()
  expect(screen.shown.problem).toMatchObject({ state: 'failed' })
})

it('shows nothing after a log-off until the texts have come again', async () => {
  const { app } = await start()
  const before = ids((await openList(app)).shown.rows)
  // User and patient are held here and put back after the log-off, so that the same person is
  // logged in again and the kept notices are theirs.
  const user = app.get('Current').user
  const patient = app.get('Current').patient
  forgetStored(app.get('CacheServiceBus'))
  app.get('CacheServiceBus').getMemoryCache().set('currentUserRecord', user)
  app.get('CacheServiceBus').getMemoryCache().set('currentCustomPatient', patient)
  // With the server failing, what the device kept is all there is. The log-off has taken the
  // texts, so the list must stay empty and not show bare notices.
  setFault('queryMessagesList', 'fail')
  const screen = await openList(app)
  expect(screen.shown.rows).toEqual([])
  setFault('queryMessagesList', null)
  screen.selectStatus(0)
  await app.pass()
  expect(ids(screen.shown.rows)).toEqual(before)
})

it('shows nothing of the patient before, and a gap in the answer hides no notice', async () => {
  const { app } = await start()
  const screen = await openList(app)
  expect(screen.shown.rows).toHaveLength(8)
  const [, mother] = accounts.value[0].patients
  const ofMother = notice(1, { USER_VS_ID: mother.USER_VS_ID })
  // Replaces the demo answer for the second patient; the null in front stands for a gap that must
  // be skipped without losing the row behind it.
  operation('messageCenter/action/MessageCenterActionC.jspx', 'queryMessagesList', () => ({
    rows: [null, ofMother],
  }))
  app.get('CacheServiceBus').getStorageCache().remove('localMessageData')
  app.get('CustomPatientService').makeCurrent(patientRow(mother, '2101'), 'chosen')
  // Checked before time passes: the rows of the former patient must go with the switch itself, not
  // when the new answer comes.
  expect(screen.shown.rows).toEqual([])
  await app.pass()
  expect(ids(screen.shown.rows)).toEqual(['1'])
})
