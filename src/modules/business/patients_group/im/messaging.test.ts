/*
 * Runs the app against a played messaging service and checks what a user would notice. start()
 * logs a patient in, waits until the service has had time to answer, and only then begins to
 * record broadcasts. The tests act as the other side through the shared world: they deliver,
 * recall, cut the line or take the account over. Time moves on through pass(), so the results of a
 * step can be looked at only after enough of it. What is expected is read from the recorded
 * broadcasts, the session list and the device's store.
 */
import demoKit from '@demo/messaging/kit'
import { accountByPhone } from '@demo/world/accounts'
import { friendshipsOf, patientAccount, personOf } from '@demo/world/people'
import { groups } from '@demo/world/groups'
import { deliver, mentionInGroup, recall, take, takeOver, world } from '@demo/world/messaging'
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { CacheServiceBus } from '@/app/CacheServiceBus'
import type { KitMessage } from './kit'
import type { IMMessage, IMSession } from './records'

type Storage = ReturnType<CacheServiceBus['getStorageCache']>
const me = () => patientAccount(accountByPhone('13800138000')!.record.USER_ID)
/**
 * The same person is the partner in the single chats and the owner of the group, so DOCTOR writes
 * in both.
 */
const [{ owner: DOCTOR, tid: GROUP }] = groups.value

/** `happen`: before the device reaches the service. */
async function start(happen = (_kept: Storage) => {}) {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101', provinceCode: '110000' } } })
  const kept = app.get('CacheServiceBus').getStorageCache()
  async function logIn() {
    app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' }, undefined)
    // Runs before anything is awaited, so what it stores is there when the connection reads
    // heardUntil. A second logIn() runs it again.
    happen(kept)
    await app.pass()
    // YX holds the first kit back for 5000 ms unless a question waits; the seven rounds of 1000 ms
    // leave about two seconds for login, sync and names.
    app.get('LoginService').getIMLoginInfo()
    // The kit leaves the app time to stand, and asks one thing after the other.
    for (let round = 0; round < 7; round++) await app.pass(1000)
  }
  await logIn()
  // Listening starts after the login, so broadcasts from the first sync are not in here.
  const heard: { event: string; data: unknown }[] = []
  const events = [
    'receiveMsg',
    'sendMsgDone',
    'revokeMsg',
    'SESSION_LIST',
    'messageReceiptsListener',
  ] as const
  for (const event of events)
    app
      .get('VumoBroadcastService')
      .doRegister(app.get('AppScope'), event, (data) => heard.push({ event, data }))
  // Undefined when the event never came; the cast hides that, and T is not checked.
  const last = <T = IMMessage>(event: (typeof events)[number]) =>
    heard.filter((one) => one.event === event).at(-1)?.data as T
  // Reads the store at each call, so call it anew after time has passed. A list that is not there
  // yet counts as empty.
  return { ...app, kept, logIn, heard, last, sessions: () => app.get('SessionListService').sessions ?? [] }
}
const hello = { type: 'text', to: DOCTOR, scene: 0, content: '头晕怎么办' } as const

it('shows the chats of the account with their names once the service knows the user', async () => {
  const friend = personOf('810001')!
  const app = await start(() =>
    friendshipsOf(accountByPhone('13800138000')!.record.USER_ID).remarks.set(friend.userId, '邻床老张'),
  )
  const [doctor] = app.sessions().filter(({ id }) => id === DOCTOR)
  expect(doctor).toMatchObject({ scene: 0, unreadCount: 0, lastMsg: { sessionId: DOCTOR } })
  expect(doctor.petname).toBeTruthy()
  // The remark the user gave this friend is what the chat is called.
  expect(app.sessions().find(({ id }) => id === friend.yxUser)?.petname).toBe('邻床老张')
  expect(app.sessions().find(({ id }) => id === GROUP)).toMatchObject({
    scene: 1,
    petname: '高血压自我管理群',
  })
})

it('sends a text, hears of its arrival, of its being read and of the answer', async () => {
  const app = await start()
  let pending: IMMessage | undefined
  app.get('IMDispatch').sendTextMessage(hello, (message) => (pending = message))
  // The callback has run before any time passes, so the message can be shown while it is still on
  // its way.
  expect(pending).toMatchObject({ status: 'sending', content: '头晕怎么办', remoteExtension: { ver: '0.0' } })
  await app.pass(10)
  expect(app.last('sendMsgDone')).toMatchObject({ id: pending!.id, status: 'success', flow: 0 })
  await app.pass(5000)
  expect(app.last('messageReceiptsListener')).toMatchObject({ sessionId: DOCTOR })
  expect(app.last('receiveMsg')).toMatchObject({ flow: 1, from: DOCTOR, sessionId: DOCTOR })
  // A session whose last message has a new id moves to the front. Only the answer is unread, not
  // the user's own text.
  expect(app.last<IMSession[]>('SESSION_LIST')[0]).toMatchObject({ id: DOCTOR, unreadCount: 1 })
})

it('says of a message on a dead line that it failed, and sends it again under the same id', async () => {
  const app = await start()
  const dispatch = app.get('IMDispatch')
  world.value.cut.add(me())
  dispatch.sendTextMessage(hello)
  await app.pass(3000)
  const failed = app.last('sendMsgDone') as IMMessage & { type: 'text' }
  expect(failed).toMatchObject({ status: 'fail', errorCode: 415 })
  world.value.cut.delete(me())
  await app.pass(3000)
  dispatch.sendTextMessage({ ...failed, resend: true })
  await app.pass(10)
  const sent = app.last('sendMsgDone')
  expect(sent).toMatchObject({ id: failed.id, status: 'success' })
  // The spread above brought the old errorCode 415 along; it must not outlive the success.
  expect(sent.errorCode).toBeUndefined()
})

it('uploads a picture anew when it is sent again', async () => {
  const app = await start()
  const filePath = 'data:image/png;base64,AAAA'
  const outbox = app.get('MessageOutbox')
  const picture = { type: 'image', from: me(), to: DOCTOR, sessionId: DOCTOR, scene: 0, filePath } as const
  world.value.cut.add(me())
  outbox.send(picture)
  await app.pass(3000)
  const [failed] = outbox.of(me(), DOCTOR)
  // The session list drops filePath from its last message, so the outbox has to keep the picture
  // for another try.
  expect(failed).toMatchObject({ status: 'fail', filePath })
  world.value.cut.delete(me())
  await app.pass(3000)
  outbox.send(failed)
  await app.pass(10)
  expect(app.last('sendMsgDone')).toMatchObject({ status: 'success', attach: { url: filePath } })
  expect(outbox.of(me(), DOCTOR)).toEqual([])
})

it('logs in to the service again for who was taken over by another device, when they next write', async () => {
  const app = await start()
  takeOver(me())
  await app.pass(1500)
  // With the account gone from the store, send() falls back on the one the old connection had.
  expect(app.get('SessionListService').account).toBeUndefined()
  app.get('IMDispatch').sendTextMessage(hello)
  // A waiting message makes connect() open the kit at once, so 30 ms do instead of more than 5000.
  for (let round = 0; round < 3; round++) await app.pass(10)
  expect(app.last('sendMsgDone')).toMatchObject({ status: 'success' })
})

it('who was offline while another device came is not left in silence', async () => {
  const open = vi.spyOn(demoKit, 'getInstance')
  const app = await start()
  await app.pass(10)
  // Calls the handler YX gave the kit. It is heard only while its connection is the current one,
  // and 417 counts there as taken over.
  open.mock.lastCall![0].ondisconnect?.({ code: 417 } as never)
  open.mockRestore()
  expect(app.get('AppScope').isMessagingElsewhere).toBe(true)
})

it('tries again with the next question when the kit could not be started', async () => {
  // Only the first call throws; later ones reach the real getInstance.
  const open = vi.spyOn(demoKit, 'getInstance').mockImplementationOnce(() => {
    throw new Error('no kit')
  })
  const app = await start()
  app.get('IMDispatch').sendTextMessage(hello)
  for (let round = 0; round < 3; round++) await app.pass(10)
  expect(app.last('sendMsgDone')).toMatchObject({ status: 'success' })
  // One call that threw and one for the message: nothing tried again by itself in between.
  expect(open).toHaveBeenCalledTimes(2)
})

it('leaves nothing for the next account, whatever still arrives for the one before', async () => {
  const app = await start()
  // Copied before logging off, as the list is gone afterwards. The 3 unread would give away a
  // session that got through.
  const late = app.sessions().map((session) => ({ ...session, unreadCount: 3 }))
  app.get('LoginService').loginOff()
  deliver({ type: 'text', scene: 'p2p', from: DOCTOR, to: me(), text: '检查结果出来了' })
  // Goes past YX, whose handlers ignore an old connection, so the event service has to refuse it
  // by itself.
  app.get('IMEventService').receiveSession(late)
  await app.pass(3000)
  expect(app.get('AppScope').unreadImMessageCount).toBe(0)
  expect(app.heard.filter(({ event }) => event === 'receiveMsg')).toEqual([])
  expect(Object.keys(localStorage).filter((key) => /session|receipts|yx/i.test(key))).toEqual([])
  // Finds the doctor's id under keys the pattern above doesn't match, too.
  expect(JSON.stringify(localStorage)).not.toContain(DOCTOR)
})

it.each([
  ['no device has had', 1, () => {}, [true, false]],
  ['this device has had', 9e12, () => {}, [false, true]],
  ['another device has had', 1, () => take(me(), `team-${GROUP}`, Date.now()), [false, true]],
])('tells of a mention and an announcement that %s', async (_, time, takeElsewhere, expected) => {
  const attach = { type: 'updateTeam', team: { announcement: '周六讲座' } } as unknown as KitMessage['attach']
  const { kept, sessions } = await start((kept) => {
    mentionInGroup(me())
    deliver({ type: 'notification', scene: 'team', from: DOCTOR, to: GROUP, attach })
    takeElsewhere()
    kept.set('groupAnnouncement', { [GROUP]: true })
    // heardUntil comes from this message, as flow 1 counts as heard. With time 1 what was
    // delivered is newer; with 9e12 it is older, so atMsg stays -1 and the announcement stays
    // closed. The third case also has 1: there take() alone makes the difference.
    kept.set('sessionList', [{ id: GROUP, scene: 1, atMsg: -1, lastMsg: { id: 'a', flow: 1, time } }])
  })
  const { atMsg } = sessions().find(({ id }) => id === GROUP)!
  const closed = kept.get<Record<string, boolean>>('groupAnnouncement')
  expect([Array.isArray(atMsg), closed?.[GROUP]]).toEqual(expected)
})

it('says of a message that was taken back while the line was dead that it is gone', async () => {
  const app = await start()
  const { idServer, idClient } = deliver({
    type: 'text',
    scene: 'p2p',
    from: DOCTOR,
    to: me(),
    text: '写错人了',
  })
  // The message has to arrive before the line is cut, or there would be nothing to take back.
  await app.pass(2000)
  world.value.cut.add(me())
  await app.pass(2000)
  recall(DOCTOR, idServer)
  world.value.cut.delete(me())
  await app.pass(3000)
  expect(app.last('revokeMsg')).toMatchObject({ id: idClient })
  expect(JSON.stringify(app.sessions())).not.toContain('写错人了')
})

it('brings the chats back to a device that has forgotten them, but none that was deleted', async () => {
  const app = await start()
  const before = app.sessions().map(({ id }) => id)
  app.get('IMDispatch').deleteRecentContact(DOCTOR, 0)
  await app.pass(100)
  app.get('LoginService').loginOff()
  await app.pass(3000)
  expect(app.sessions()).toEqual([])
  await app.logIn()
  // Without this the next check would also pass if the doctor's chat had never been there.
  expect(before).toContain(DOCTOR)
  // Compares the order as well as the ids.
  expect(app.sessions().map(({ id }) => id)).toEqual(before.filter((id) => id !== DOCTOR))
})
