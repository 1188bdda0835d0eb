/*
 * Tests the message tab within a running test app, against the demo messaging world: previews,
 * unread counts, loading without a line, deleting, and the ways from notices to other screens.
 * `open` starts the app with an account, enters the tab and returns helpers. A test then changes
 * the world, by writing as the doctor or cutting the account's line, and lets time pass before it
 * looks at the rows.
 */
import '@demo/messaging/kit'
import { groups } from '@demo/world/groups'
import { mentionInGroup, world, writeAsDoctor } from '@demo/world/messaging'
import { expect, it } from 'vitest'
import type { IMMessage } from '../im/records'
import type { PatientsGroupMessageController } from '../reminder/PatientsGroupMessageController'
import { startWithAccount } from '../testing'
import { startTestApp } from '@/app/testing'
import { type MessageController, previewOf } from './MessageController'

/**
 * The first demo group provides both partners: its owner is the doctor who writes, and its `tid`
 * is the session id of the group's chat.
 */
const [{ owner: DOCTOR, tid: GROUP }] = groups.value

// The application's type is given as text and the other card's as a number, which covers both
// forms of a code. The last two cases differ in `flow`, which decides whether `localContent` is
// read; its leading control character must not show.
it.each<[string, IMMessage, string]>([
  ['markup as it was written', { type: 'text', content: '<b>好</b>[微笑]' }, '<b>好</b>[微笑]'],
  [
    'a reminder in the sender’s words',
    { type: 'text', content: '正在等您回复，请尽快查看' },
    '提醒信息已为您发送',
  ],
  ['an application', { type: 'custom', attach: { scMsgType: '3' } }, '[购药开单信息]'],
  ['a card of another kind', { type: 'custom', attach: { scMsgType: 9 } }, ''],
  [
    'the own end of a consultation',
    { type: 'tip', flow: 0, content: '患者已结束', remoteExtension: { localContent: '\b图文咨询已结束' } },
    '图文咨询已结束',
  ],
  [
    'the end that the other one has set',
    { type: 'tip', flow: 1, content: '已结束', remoteExtension: { localContent: '\b图文咨询已结束' } },
    '已结束',
  ],
])('a chat shows of its last message: %s', (_, message, expected) => {
  expect(previewOf(message)).toBe(expected)
})

async function open() {
  const { app } = await startWithAccount()
  const settle = async (seconds: number) => {
    // Passes the time second by second, each step awaited before the next one starts.
    for (let round = 0; round < seconds; round++) await app.pass(1000)
  }
  const tab = await app.go<MessageController>('message->MAIN_TAB')
  await settle(3)
  // Searches anew at every call, because `rows` builds new objects each time and a kept row would
  // show old values. Despite the `!` the result can be undefined, which the test of deletion
  // relies on.
  const row = (id: string) => tab.rows.find(({ session }) => session.id === id)!
  return { app, tab, row, settle, badge: () => app.get('AppScope').unreadImMessageCount }
}

it('counts in the badge what is unread in all chats, until a chat is opened', async () => {
  const { app, tab, row, settle, badge } = await open()
  // The demo world may hold unread messages already, so only the growth is checked: one message
  // from the doctor and one in the group make 2.
  const before = badge()
  const account = app.get('SessionListService').account!
  writeAsDoctor(account)
  mentionInGroup(account)
  await settle(2)
  expect(badge()).toBe(before + 2)
  expect(tab.rows.reduce((sum, { unread }) => sum + unread, 0)).toBe(badge())
  expect(row(GROUP)).toMatchObject({ isAt: true, isGroup: true })

  tab.onMessageClick(row(GROUP).session)
  await settle(1)
  expect(app.router.name).toBe('conversation')
  expect(row(GROUP)).toMatchObject({ isAt: false, unread: 0 })
  // The tab has to be entered again, as the click on the group has led to its conversation.
  await app.go('message->MAIN_TAB')
  tab.onMessageClick(row(DOCTOR).session)
  await app.pass()
  expect(app.router.opened('personal_chat').receiverInfo).toMatchObject({ yxUser: DOCTOR, userRole: 2 })
})

it('counts the chats that the device knows before the messaging service has been reached', async () => {
  const unread = (id: string, unreadCount: number) => ({ id, scene: 0, unreadCount, lastMsg: { id } })
  const app = startTestApp({
    stored: { patientsGroupSwitch: true, sessionList: [unread('hvdr1', 2), unread('hvpa2', 3)] },
  })
  app.get('LoginService').getIMLoginInfo()
  // No time has passed since the start of the login, so the 5 is the 2 and 3 of the stored
  // sessions.
  expect(app.get('AppScope').unreadImMessageCount).toBe(5)
})

it('a chat that could not be loaded stays unread', async () => {
  const { app, tab, row, settle } = await open()
  const account = app.get('SessionListService').account!
  writeAsDoctor(account)
  await settle(2)
  // The line is cut only after the message has arrived: the row already counts 1, and it is the
  // loading of the chat's messages that fails.
  world.value.cut.add(account)
  await settle(2)
  tab.onMessageClick(row(DOCTOR).session)
  await settle(3)
  expect(row(DOCTOR).unread).toBe(1)
  world.value.cut.clear()
  // There is no second click: once the line is back, the opened chat gets its messages by itself
  // and the count falls to 0.
  await settle(8)
  expect(row(DOCTOR).unread).toBe(0)
})

it('without a line a first login says that the chats are not loaded, not that there are none', async () => {
  const { app } = await startWithAccount()
  const account = app.get('SessionListService').account!
  world.value.cut.add(account)
  const tab = await app.go<MessageController>('message->MAIN_TAB')
  for (let round = 0; round < 3; round++) await app.pass(1000)
  // Both are checked because no rows alone could also mean "empty", which would tell the user that
  // there are no chats.
  expect([tab.state, tab.rows]).toEqual(['failed', []])
  tab.loadSessions()
  // Read before any time passes: `loadSessions` takes the failure back at once, not with the
  // answer.
  expect(tab.state).toBe('loading')
  world.value.cut.clear()
  for (let round = 0; round < 5; round++) await app.pass(1000)
  expect(tab.rows).not.toEqual([])
})

it('a chat that was deleted stays away until somebody writes again', async () => {
  const { app, tab, row, settle } = await open()
  const { session } = row(DOCTOR)
  tab.deleteSession(session)
  // Answers the confirmation with yes; until then `deleteSession` has removed nothing.
  app.get('Overlays').closePopup(true)
  expect(row(DOCTOR)).toBeUndefined()
  // Pulling the list must not bring the deleted chat back; only the new message further down may,
  // and it counts as 1 unread.
  tab.refresh()
  await settle(2)
  expect(row(DOCTOR)).toBeUndefined()
  writeAsDoctor(app.get('SessionListService').account!)
  await settle(2)
  expect(row(DOCTOR)).toMatchObject({ unread: 1 })
})

it.each([
  ['群里有新公告', 'conversation'],
  ['推荐给您的群', 'group_details'],
  ['医生给您留言', 'personal_chat'],
  ['好友给您留言', 'personal_chat'],
])('the notice "%s" leads to %s, counts as read and stays in the list', async (title, state) => {
  const { app, settle } = await open()
  const list = await app.go<PatientsGroupMessageController>('patients_group_message')
  list.shown.load()
  await settle(1)
  // Loads all pages first, so that the notice is found wherever it stands in the list.
  while (!list.shown.isFinished) list.shown.more()
  const find = () => list.shown.rows.find(({ MESSAGE_TITLE }) => MESSAGE_TITLE === title)!
  // Taken after loading and just before the click, so that the difference of 1 comes from this
  // notice alone.
  const { unreadMessageCount } = app.get('AppScope')
  list.messageClick(find())
  expect(find().READ_FLAG).toBe(1)
  expect(app.get('AppScope').unreadMessageCount).toBe(unreadMessageCount - 1)
  // Being read shows at once, but the screen may change only after a lookup has answered, hence
  // the wait before the route is checked.
  await settle(1)
  expect(app.router.name).toBe(state)
})

it('a menu that is open does not lie over the screen to which a push leads', async () => {
  const { app, tab } = await open()
  tab.onRightPopoverMenu(new MouseEvent('click'))
  expect(app.get('Overlays').floatMenu).not.toBeNull()
  // Going to another screen leaves the tab, and its `leave` closes the menu.
  await app.go('group_list')
  expect(app.get('Overlays').floatMenu).toBeNull()
})
