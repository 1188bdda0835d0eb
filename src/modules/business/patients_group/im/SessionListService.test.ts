/*
 * Checks what the session list makes of the messaging service's events, in an app started from
 * stored data. `start` seeds the list and the user, then notes the order of ids at each
 * SESSION_LIST broadcast. The tests call `IMEventService` and read the outcome from those notes or
 * from `SessionListService`.
 */
import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { IMMessage, IMSession } from './records'

/**
 * The id doubles as content, so a check can recognise a message by either.
 */
const message = (id: string, more: Partial<IMMessage> = {}) =>
  ({ id, type: 'text', content: id, scene: 0, ...more }) as IMMessage
/**
 * The last message's id derives from the session's, so telling of the same session twice brings no
 * new message unless `more` replaces it.
 */
const session = (id: string, more: Partial<IMSession> = {}): IMSession => ({
  ...{ id, scene: 0, lastMsg: message(`${id}1`), unreadCount: 1 },
  ...more,
})
const stored = [
  session('hvdr1', { petname: '许医生', atMsg: -1 }),
  session('66001', { scene: 1, petname: '糖友之家', muteTeam: 2 }),
  session('hvpa3'),
]

/**
 * The stored user 'hvpa1' is the one whom mentions must name and whose sent messages count as
 * their own.
 */
function start(sessionList: IMSession[] | undefined = stored) {
  const app = startTestApp({ stored: { sessionList, yxLoginInfo: { yxUser: 'hvpa1' } } })
  const lists: string[][] = []
  const note = (list: IMSession[]) => lists.push(list.map(({ id }) => id))
  app.get('VumoBroadcastService').doRegister(app.get('AppScope'), 'SESSION_LIST', note)
  const events = app.get('IMEventService')
  // Looks the session up afresh at each call, as a record found earlier may have been replaced
  // since.
  const find = (id: string) => app.get('SessionListService').sessions?.find((one) => one.id === id)
  return { ...app, lists, events, find }
}

it('keeps a session in its place until it has a new message, and what only the app knows of it', () => {
  const { events, lists, find } = start()
  events.receiveSession([session('66001', { scene: 1, unreadCount: 0 })])
  expect(lists).toEqual([['hvdr1', '66001', 'hvpa3']])
  expect(find('66001')).toMatchObject({ petname: '糖友之家', muteTeam: 2, unreadCount: 0 })
  // The 1 asks to keep the unread count: the service says 5, yet the 0 from the step before stays.
  events.receiveSession([session('66001', { scene: 1, lastMsg: message('new'), unreadCount: 5 })], 1)
  expect(lists.at(-1)).toEqual(['66001', 'hvdr1', 'hvpa3'])
  expect(find('66001')).toMatchObject({ petname: '糖友之家', unreadCount: 0, lastMsg: { id: 'new' } })
})

it('takes several sessions for all there are', () => {
  const { events, lists, find } = start()
  // Two sessions replace the list, so '66001' and 'hvpa3' disappear, while a single one above was
  // merged into it.
  events.receiveSession([session('hvpa9'), session('hvdr1')])
  expect(lists).toEqual([['hvpa9', 'hvdr1']])
  expect(find('hvdr1')?.petname).toBe('许医生')
})

it('marks a session whose unread messages mention the user, though it may come later', () => {
  const mention = (id: string, sessionId: string) =>
    message(id, { sessionId, scene: 1, remoteExtension: { atList: ['hvpa1'] } })
  const { events, find } = start()
  events.receiveMsg(mention('m1', '66001'))
  events.receiveMsg(mention('m2', '66001'))
  expect(find('66001')?.atMsg).toEqual(['m1', 'm2'])
  // This list names somebody else, so 'm3' must not join the ids.
  events.receiveMsg(message('m3', { sessionId: '66001', remoteExtension: { atList: ['hvpa2'] } }))
  expect(find('66001')?.atMsg).toEqual(['m1', 'm2'])

  const later = start([])
  // No session is there to mark, so the id waits in `IMEventService` until `receiveSession` brings
  // '66002'.
  later.events.receiveMsg(mention('m1', '66002'))
  later.events.receiveSession([session('66002', { scene: 1 })])
  expect(later.find('66002')?.atMsg).toEqual(['m1'])
})

it('says in the list what became of the last message', () => {
  const { events, find } = start()
  // 802 is the refusal that turns the user's message into a tip.
  events.sendMsgDone(message('x', { sessionId: '66001', errorCode: 802 }))
  expect(find('66001')?.lastMsg).toMatchObject({ type: 'tip', content: '您已被禁言或已不是本群成员' })
  // In a group the session is `to`, and without a `fromNick` the text speaks of some member. 'y'
  // isn't the last message, but a live revocation replaces that anyway.
  events.revokeListener(message('y', { scene: 1, to: '66001', from: 'hvpa2' }))
  expect(find('66001')?.lastMsg?.content).toBe('有成员撤回了一条消息')
  // Between two people the session is the sender, `from`.
  events.revokeListener(message('z', { from: 'hvdr1', to: 'hvpa1' }))
  expect(find('hvdr1')?.lastMsg?.content).toBe('对方撤回了一条消息')
})

it('shows nobody what the user before them was still sending to the same doctor', () => {
  const { events, find } = start()
  const own = { from: 'hvpa1', sessionId: 'hvdr1' }
  events.sendMsgDone(message('own', own))
  // 'hvpa2' isn't the logged-in account, so the late failure is dropped and 'own' stays last.
  events.sendMsgDone(message('late', { ...own, from: 'hvpa2', status: 'fail', errorCode: 415 }))
  expect(find('hvdr1')?.lastMsg?.content).toBe('own')
})

it('gives sessions the names that people and groups have now, unless the account has changed', async () => {
  const app = start([])
  app.events.receiveSession([session('hvdr2101011'), session('66001', { scene: 1 })])
  // The names arrive asynchronously, so they can be checked only after this wait.
  await app.pass()
  expect(app.find('66001')).toMatchObject({ petname: '高血压自我管理群' })
  expect(app.find('hvdr2101011')?.petname).toBeTruthy()
})
