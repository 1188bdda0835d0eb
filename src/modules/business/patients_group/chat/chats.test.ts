/*
 * Runs whole chat screens against a demo messaging world and a demo server, and reads the outcome
 * from rows, popups, routes and storage. A test starts an app that is logged in, opens a chat
 * through the helpers, then changes the world by cutting the line, delivering messages, taking the
 * account over or setting a fault on a server operation. Nothing of this shows until time is
 * passed, so nearly every step is followed by a wait. The world is shared by the apps of a test,
 * which lets a second start play the reopened app.
 */
import '@demo/messaging/kit'
import { setFault } from '@demo/core/operations'
import { accountByPhone } from '@demo/world/accounts'
import { consultations } from '@demo/world/consultations'
import { groups } from '@demo/world/groups'
import { deliver, takeOver, world } from '@demo/world/messaging'
import { patientAccount } from '@demo/world/people'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import { TIP_TAG, type IMMessage, type IMNotification } from '../im/records'
import type { ChatScreen } from './ChatScreen'
import type { ConversationController } from './ConversationController'
import type { NicknamePanel } from './NicknamePanel'
import type { PersonalChatController } from './PersonalChatController'

const me = patientAccount(accountByPhone('13800138000')!.record.USER_ID)
/**
 * The owner of the first group is also the partner in the personal chats, so one account serves
 * both kinds of chat.
 */
const [{ owner: DOCTOR, tid: GROUP }] = groups.value
const receiverInfo = { yxUser: DOCTOR, userRole: 2, userPetname: '许怀瑾' }

/**
 * Entries of stored come last and win over the default hospital. Passing what an earlier app had
 * stored, such as unsentMessages, imitates closing the app and opening it again.
 */
async function start(stored = {}) {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101', provinceCode: '110000' }, ...stored } })
  app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' }, undefined)
  await app.pass()
  // Passes the time in five equal slices of 200 ms per second asked for: wait(5) makes five passes
  // of 1000 ms.
  const wait = async (seconds = 1) => {
    for (let round = 0; round < 5; round++) await app.pass(seconds * 200)
  }
  /** Goes to the home tab and opens the chat anew. */
  async function open<S extends ChatScreen>(state: string, record: object) {
    // Without the way over the home tab, a chat that is already on the screen would not be left
    // and built anew.
    await app.go('home->MAIN_TAB')
    const screen = await app.go<S>(state, { ...record })
    await wait()
    return screen
  }
  return {
    ...app,
    wait,
    // What is given in more replaces the default receiverInfo as a whole, so a test that changes
    // one field has to spread the others itself.
    openDoctor: (more = {}) => open<PersonalChatController>('personal_chat', { receiverInfo, ...more }),
    // Goes through the service instead of the router, since a question about the nickname can
    // stand before the group. The scope is read last, because the conversation is shown only after
    // that popup has closed.
    async openGroup() {
      await app.go('home->MAIN_TAB')
      app.get('ConversationService').goConversation(GROUP)
      await wait()
      // They may keep their name.
      app.get('Overlays').closePopup()
      await wait()
      return app.router.shown!.scope as ConversationController
    },
    toast: () => app.get('Overlays').toast?.content,
    popup: () => app.get('Overlays').popup?.spec,
  }
}
const said = ({ rows }: ChatScreen) => rows.talkData.map(({ content }) => content)
/**
 * The caret is put behind the text, as if it had just been typed. A text that is refused stays in
 * the composer.
 */
const write = (screen: ChatScreen, text: string) => {
  screen.composer.edit(text, text.length)
  screen.sendImMsg()
}
// The set of cut lines belongs to the shared world, so an account left in it would be offline in
// the next test too.
afterEach(() => {
  world.value.cut.clear()
  vi.unstubAllEnvs()
})

it('a chat that was opened before the names had come gets its own', async () => {
  const app = await start()
  const screen = await app.openDoctor({ receiverInfo: { yxUser: DOCTOR, userRole: 2 } })
  // The first round leaves the name unknown, which must read as an empty text and not as
  // undefined; the second brings the name while the screen is already open.
  for (const petname of [undefined, '许怀瑾']) {
    app.get('SessionListService').change(DOCTOR, { petname })
    expect(screen.name).toBe(petname ?? '')
  }
})

it('opened from an order it shows the picture of the doctor, and a second tap leaves it though the server hangs', async () => {
  const app = await start()
  const consultParam = { scMsgType: 5, scRecordId: 6003 }
  const screen = await app.openDoctor({ receiverInfo: { ...receiverInfo, userPhoto: '' }, consultParam })
  app.get('SessionListService').change(DOCTOR, { sessionIcon: 'doctor.png' })
  expect(screen.senderOf().photo).toBe('doctor.png')
  // The fault is set after the chat has opened, so only the leaving meets the server that never
  // answers. The first tap is still waiting after a second, and the second tap goes home without
  // the answer.
  setFault('pay_consult/order/view', 'hang')
  for (const state of ['personal_chat', 'home->MAIN_TAB']) {
    screen.back()
    await app.wait()
    expect(app.router.name).toBe(state)
  }
})

it('taken over by another device it says so, and comes back with what was missed, only when somebody looks', async () => {
  const app = await start()
  const { get, wait } = app
  await wait(5)
  const screen = await app.openDoctor()
  const isElsewhere = () => get('AppScope').isMessagingElsewhere
  // This draft is never sent: sendImMsg gets its own text below, and the draft must still be there
  // after the connection has come back.
  screen.composer.edit('胸口疼', 3)
  const logIn = vi.spyOn(get('MessagingLoginService'), 'getIMLoginInfo')
  // The service never says what came of this one.
  vi.spyOn(get('IMDispatch'), 'sendTextMessage').mockImplementationOnce(() => {})
  screen.sendImMsg('在吗')
  takeOver(me)
  await wait(2)
  const missed = Array.from({ length: 7 }, (_, at) => `请马上去急诊${at}`)
  // Each message is a millisecond later than the one before, which gives the seven a definite
  // order to be compared with at the end.
  const sent = missed.map((text, at) =>
    deliver({ type: 'text', scene: 'p2p', from: DOCTOR, to: me, text, time: Date.now() + at }),
  )
  // The last one comes by itself, and the others only to who asks for them.
  vi.spyOn(get('IMEventService'), 'receiveSynced').mockImplementation(() => {})
  // On the return only the seventh message is broadcast, and receiveSynced is silenced, so the
  // chat has to fetch the first six itself. A screen that trusted the newest message to follow
  // directly on its last row would leave a gap.
  get('VumoBroadcastService').doRegister(get('AppScope'), 'messagingBack', () => {
    const { idClient: id, text: content, time } = sent[6]
    const last = { id, content, time, type: 'text', scene: 0, sessionId: DOCTOR, flow: 1 } as IMMessage
    // The microtask puts the message behind the code that is running for messagingBack at that
    // moment.
    queueMicrotask(() => get('VumoBroadcastService').doSend('receiveMsg', last))
  })
  // Its consultation ends meanwhile.
  screen.consult.take({ scConsultId: 6003, isChatOpen: true, dueTime: 30 })
  // Two minutes are well beyond the 30 given as dueTime, so the order runs out on the server while
  // the account is elsewhere. In all that time no login may be tried.
  await wait(120)
  expect(consultations.value.find(({ id }) => id === 6003)!.state).toBe(9)
  expect([isElsewhere(), said(screen).includes(missed[0])]).toEqual([true, false])
  expect(logIn).not.toHaveBeenCalled()

  // This event stands for somebody looking at the page, and it is what brings the account back.
  document.dispatchEvent(new Event('visibilitychange'))
  await wait(4)
  expect([isElsewhere(), said(screen).slice(-7), screen.composer.foo]).toEqual([false, missed, '胸口疼'])
  deliver({ type: 'text', scene: 'p2p', from: DOCTOR, to: me, text: '到了吗' })
  await wait(2)
  expect(said(screen).at(-1)).toBe('到了吗')
  // The messages came in while their chat was open, so they must not count as unread.
  const { unreadCount } = get('SessionListService').sessions!.find(({ id }) => id === DOCTOR)!
  expect(unreadCount).toBe(0)
})

it('taken over by another tab it leaves that one its account, and nothing but a person takes it back', async () => {
  const app = await start()
  await app.wait(5)
  // The line is cut before the chat opens and restored before the takeover, so the screen is still
  // busy asking for its history when the account goes to the other tab.
  world.value.cut.add(me)
  // Its history can't be loaded, so it is asked for again and again.
  await app.openDoctor()
  const storage = app.get('CacheServiceBus').getStorageCache()
  // The same login with a new askedAt is what the other tab would have stored. If this app logged
  // in again within the minute, the entry would differ or the spy would have a call.
  const ofOther = { ...storage.get<object>('yxLoginInfo'), askedAt: Date.now() }
  world.value.cut.clear()
  takeOver(me)
  storage.set('yxLoginInfo', ofOther)
  const logIn = vi.spyOn(app.get('MessagingLoginService'), 'getIMLoginInfo')
  await app.wait(60)
  expect([storage.get('yxLoginInfo'), logIn.mock.calls]).toEqual([ofOther, []])
  // Opening a chat is the act of a person, and unlike the repeated loading it may take the account
  // back.
  await app.openDoctor()
  await app.wait(2)
  expect(app.get('AppScope').isMessagingElsewhere).toBe(false)
})

describe('a message on a dead line', () => {
  it('stays in its chat, and arrives once when it is sent again', async () => {
    const app = await start()
    let screen = await app.openDoctor()
    // Cut only after opening, so the history is there and just the sending fails: the row stands
    // at once as sending and turns to failed within five seconds.
    world.value.cut.add(me)
    write(screen, '头很晕')
    expect(screen.rows.last).toMatchObject({ content: '头很晕', status: 'sending' })
    await app.wait(5)
    expect(screen.isFailed(screen.rows.last!)).toBe(true)

    // The reopened screen gets the unsent text back from what was kept, and it must not appear
    // twice.
    screen = await app.openDoctor()
    expect(said(screen).filter((text) => text === '头很晕')).toHaveLength(1)
    world.value.cut.clear()
    await app.wait(8)
    screen.reSend(screen.rows.find(screen.rows.talkData.find(({ content }) => content === '头很晕')!.id)!)
    await app.wait(5)
    // Opened once more to see the history as the service has it: a second copy made by the
    // repeated sending would show here as a second row.
    screen = await app.openDoctor()
    const found = screen.rows.talkData.filter(({ content }) => content === '头很晕')
    expect(found.map((row) => [screen.isFailed(row), screen.readMsg(row)])).toEqual([[false, '已读']])
  })

  it('counts as arrived once the service tells of it, though its answer was lost', async () => {
    const first = await (await start()).openDoctor()
    // The first app only serves to find a message of one’s own that the service already has.
    // Stored as failed for the second app, it is a message that arrived while its answer did not.
    const own = first.rows.talkData.find((row) => first.isOwn(row))!
    const unsentMessages = [{ ...own, from: me, to: DOCTOR, status: 'fail', errorCode: 408 }]
    const app = await start({ unsentMessages })
    // With the line cut the history can’t be loaded, so nothing contradicts the stored failure
    // yet. Once the line is back, the copy of the service clears both the mark on the row and the
    // outbox.
    world.value.cut.add(me)
    const screen = await app.openDoctor()
    await app.wait(20)
    const row = () => screen.rows.find(own.id)!
    expect(screen.isFailed(row())).toBe(true)
    world.value.cut.clear()
    await app.wait(8)
    expect([screen.isFailed(row()), app.get('MessageOutbox').of(me, DOCTOR)]).toEqual([false, []])
  })

  it('stands once when it had arrived before the app was closed', async () => {
    const first = await (await start()).openDoctor()
    const own = first.rows.talkData.find((row) => first.isOwn(row))!
    // Here the line is up from the start, so the stored copy and the one from the history meet
    // under the same id and have to become one row, with the service’s word winning.
    const app = await start({ unsentMessages: [{ ...own, from: me, to: DOCTOR, status: 'sending' }] })
    const screen = await app.openDoctor()
    const found = screen.rows.talkData.filter(({ id }) => id === own.id)
    expect(found.map((row) => screen.isFailed(row))).toEqual([false])
  })

  it('outlives the app, but not the login', async () => {
    const app = await start()
    world.value.cut.add(me)
    write(await app.openDoctor(), '只给医生看')
    // Read before any time passes, while the message is still on its way. The next app can’t know
    // what became of it and shows it as failed, so that it can be sent again.
    const kept = app.get('CacheServiceBus').getStorageCache().get('unsentMessages')

    const next = await start({ unsentMessages: kept })
    const outbox = next.get('MessageOutbox')
    expect(outbox.of(me, DOCTOR)).toMatchObject([{ content: '只给医生看', status: 'fail' }])
    // A log-off has to empty the outbox in memory as well as the storage, or the text would reach
    // whoever logs in next.
    next.get('LoginService').logoff()
    expect(outbox.of(me, DOCTOR)).toEqual([])
    expect(localStorage.getItem('unsentMessages')).toBeNull()
  })
})

it('loads older messages until there are none, each once', async () => {
  const app = await start()
  const screen = await app.openGroup()
  // The bound of 40 pages keeps a history that never ends from hanging the test; the check of
  // noMoreMessage below then fails instead.
  for (let page = 0; page < 40 && !screen.noMoreMessage; page++) {
    screen.doRefresh()
    await app.pass(100)
  }
  const ids = screen.rows.talkData.map(({ id }) => id)
  // Pages that overlap would repeat an id, which makes the set smaller than the list.
  expect(new Set(ids).size).toBe(ids.length)
  expect(screen.noMoreMessage).toBe(true)
  const times = screen.rows.talkData.map(({ time }) => time!)
  expect(times).toEqual([...times].sort((one, other) => one - other))
})

it('opened before the line stands it has the whole history all the same, in its order', async () => {
  const app = await start()
  // The chat opens on a dead line and a message is delivered meanwhile, so the rows are first
  // filled by other ways than the usual loading of a page.
  world.value.cut.add(me)
  const screen = await app.openDoctor()
  deliver({ type: 'text', scene: 'p2p', from: DOCTOR, to: me, text: '线路恢复前发的' })
  world.value.cut.clear()
  await app.wait(8)
  expect(screen.rows.last?.content).toBe('线路恢复前发的')
  // These have come by other ways; the history goes on behind them.
  const shown = screen.rows.talkData.length
  // Three pages bring 15 rows, five each. Fewer would mean that a page repeated rows already
  // shown, and noMoreMessage must not be set by such a page.
  for (let page = 0; page < 3; page++) {
    screen.doRefresh()
    await app.pass(100)
  }
  expect([screen.noMoreMessage, screen.rows.talkData.length]).toEqual([false, shown + 15])

  world.value.cut.add(me)
  await app.wait(3)
  write(screen, '断线时写的')
  // These few milliseconds set the time of the written text apart from that of the delivered one,
  // so that their order is certain.
  await app.pass(10)
  deliver({ type: 'text', scene: 'p2p', from: DOCTOR, to: me, text: '断线时来的' })
  await app.wait(5)
  deliver({ type: 'text', scene: 'p2p', from: DOCTOR, to: me, text: '断线后来的' })
  world.value.cut.clear()
  await app.wait(5)
  // The own text was written first but could arrive last, after the line is back; it still has to
  // keep its place by the time of writing.
  expect(said(screen).slice(-3)).toEqual(['断线时写的', '断线时来的', '断线后来的'])
})

it('keeps a text that is too long, and sends none of blanks', async () => {
  const app = await start()
  const screen = await app.openDoctor()
  const before = screen.rows.talkData.length
  // Blanks and line breaks alone are not sent. The next write replaces them, so the 1001
  // characters counted below are those of the long text.
  write(screen, '  \n ')
  write(screen, '长'.repeat(1001))
  expect([screen.rows.talkData.length, screen.composer.foo.length]).toEqual([before, 1001])
  // 1000 characters are the most that is sent: this one adds a row and empties the composer, while
  // 1001 did neither.
  write(screen, '长'.repeat(1000))
  expect([screen.rows.talkData.length, screen.composer.foo]).toEqual([before + 1, ''])
})

it('says why a message can’t be taken back', async () => {
  const app = await start()
  const screen = await app.openDoctor()
  const old = screen.rows.talkData.find((row) => screen.isOwn(row))!
  // A message from the history is older than two minutes, so the refusal is about its age. The one
  // written below is fresh, and with the line cut only the network can be the reason.
  screen.revokeMessage(old)
  await app.wait()
  expect(app.popup()?.content).toBe('发送时间超过2分钟的消息，不能被撤回。')
  write(screen, '写错了')
  await app.wait()
  world.value.cut.add(me)
  screen.revokeMessage(screen.rows.talkData.find(({ content }) => content === '写错了')!)
  await app.wait(3)
  expect(app.popup()?.content).toBe('网络异常，请稍后重试！')
  // A message that could not be taken back has to stay in the chat, since the other side still has
  // it.
  expect(said(screen)).toContain('写错了')
})

it('keeps a text that was begun for its chat, and for nobody after a log-off', async () => {
  const app = await start()
  let screen = await app.openDoctor()
  screen.composer.edit('最近总是', 4)
  // Another chat in between shows that the draft is held per chat: the group starts empty, and the
  // doctor’s chat gets its text back.
  const group = await app.openGroup()
  expect(group.composer.foo).toBe('')
  screen = await app.openDoctor()
  expect(screen.composer.foo).toBe('最近总是')
  screen.sendImMsg()
  screen = await app.openDoctor()
  expect(screen.composer.foo).toBe('')
  screen.composer.edit('只给医生看', 5)
  app.get('LoginService').logoff()
  // Searches the whole storage and not one key, so the draft may not survive the log-off under any
  // name.
  expect(JSON.stringify(localStorage)).not.toContain('只给医生看')
})

describe('a consultation', () => {
  // Looked up anew at each call, so the tests read the state that the server has given the order
  // in the meantime.
  const order = () => consultations.value.find(({ id }) => id === 6003)!
  const consultParam = { scMsgType: 5, scRecordId: 6003, visitName: '陈思远', sex: '男', age: '42岁' }
  const cards = ({ rows }: ChatScreen) => rows.talkData.filter(({ type }) => type === 'custom')

  it('gives the doctor the card of the patient once, also after a dead line', async () => {
    const app = await start()
    world.value.cut.add(me)
    await app.openDoctor({ consultParam })
    await app.wait(5)
    // The mark under the id of the order may be set only once the card has gone out. Set on the
    // dead line, it would keep the card from being sent at the next opening.
    expect(localStorage.getItem('6003')).toBeNull()
    world.value.cut.clear()
    await app.wait(3)
    await app.openDoctor({ consultParam })
    await app.wait(3)
    expect(localStorage.getItem('6003')).toBe('true')
    // The third opening finds the mark and adds no card. The one card carries converted values: 男
    // has become 1 and 42岁 has become 42.
    const screen = await app.openDoctor({ consultParam })
    expect(cards(screen).map(({ attach }) => attach)).toMatchObject([{ sex: 1, age: '42', scRecordId: 6003 }])
  })

  it('ends when the doctor ends it, and not with any other one’s words', async () => {
    const app = await start()
    const screen = await app.openDoctor()
    const custom = JSON.stringify({ type: TIP_TAG.CONSULTATION_ENDED })
    const end = { scene: 'p2p', to: me, type: 'tip', tip: '咨询已结束', custom } as const
    // The same tip from another account comes first and must change nothing; only the partner of
    // this chat can end the consultation, which then hides the input and sets the order to 5.
    deliver({ ...end, from: 'hvdr2101012' })
    await app.wait(2)
    expect(screen.consult.isShowRightBtn).toBe(true)
    deliver({ ...end, from: DOCTOR })
    await app.wait(2)
    expect(screen.consult).toMatchObject({ isShowRightBtn: false, isHideInputForm: true })
    expect(order().state).toBe(5)
  })

  it('is not ended by what was said before it was paid, wherever the phone is', async () => {
    // Set before the app starts, so that every time it reads is taken in that zone. A server time
    // read as local time would shift the order against the tip and could make the old tip count.
    vi.stubEnv('TZ', 'Asia/Tokyo')
    const app = await start()
    const now = (order().createdAt = Date.now())
    const custom = JSON.stringify({ type: TIP_TAG.CONSULTATION_ENDED })
    const end = { scene: 'p2p', to: me, from: DOCTOR, type: 'tip', tip: '咨询已结束', custom } as const
    // The tip is half an hour older than the order, so it belongs to an earlier consultation: it
    // is shown in the chat but leaves the input open.
    deliver({ ...end, time: now - 1800_000 })
    const screen = await app.openDoctor()
    await app.wait(2)
    expect([said(screen).includes('咨询已结束'), screen.consult.isHideInputForm]).toEqual([true, false])
  })

  it('of the mother goes on beside that of her son, each in its own chat, and ends by a word of its own', async () => {
    const app = await start()
    // A copy of the son’s order with its own id and the second patient of the same account. Both
    // orders are with the same doctor, and as separate objects they change state independently.
    const mother = { ...order(), id: 6099, person: accountByPhone('13800138000')!.patients[1] }
    consultations.value.push(mother)
    const openFor = (scRecordId: number) => app.openDoctor({ consultParam: { ...consultParam, scRecordId } })
    expect((await openFor(6099)).consult).toMatchObject({ scConsultId: 6099, isHideInputForm: false })

    const custom = JSON.stringify({ type: TIP_TAG.CONSULTATION_ENDED })
    // The tip doesn’t say which order it means, and two are open with this doctor, so the user is
    // asked: one button for each patient and one for neither.
    deliver({ scene: 'p2p', to: me, from: DOCTOR, type: 'tip', tip: '咨询已结束', custom })
    await app.wait(2)
    const sheet = () => app.get('Overlays').sheet
    const names = ['陈思远', mother.person.OFTEN_NAME, '都没有结束']
    expect([...sheet()!.buttons.map(({ text }) => text)].sort()).toEqual([...names].sort())
    // Closing with null is no answer, so both orders stay at 2 and the question remains open.
    app.get('Overlays').closeSheet(null)
    expect([mother.state, order().state]).toEqual([2, 2])

    // Who has not answered is asked again, and nothing ends without the word of the server.
    setFault('pay_consult/order/list', 'fail')
    await openFor(6099)
    await app.wait(2)
    expect([sheet(), mother.state, order().state]).toEqual([null, 2, 2])
    setFault('pay_consult/order/list', null)
    await openFor(6099)
    await app.wait(2)
    // The button is found by the mother’s name, as the order of the buttons is not fixed here.
    // Only her order goes to 5, and her chat then points to the son’s, 6003.
    app.get('Overlays').closeSheet(sheet()!.buttons.findIndex(({ text }) => text === names[1]))
    await app.wait(2)
    const talk = app.router.shown!.scope as PersonalChatController
    expect([mother.state, order().state, talk.consult.other]).toEqual([5, 2, 6003])
    talk.goOther()
    await app.wait()
    expect(app.router.opened('wait_chatting')).toEqual({ consultOrderID: 6003 })
    expect((await openFor(6003)).consult).toMatchObject({ scConsultId: 6003, isHideInputForm: false })
    // The tip has been answered for the mother, so opening the son’s chat afterwards must not use
    // it to end his order as well.
    await app.wait(2)
    expect(order().state).toBe(2)
  })

  it('of the mother outlives that of her son, which another device has finished', async () => {
    const app = await start()
    const mother = { ...order(), id: 6099, person: accountByPhone('13800138000')!.patients[1] }
    consultations.value.push(mother)
    const custom = JSON.stringify({ type: TIP_TAG.CONSULTATION_ENDED })
    deliver({ scene: 'p2p', to: me, from: DOCTOR, type: 'tip', tip: '咨询已结束', custom })
    // Ended on the server without this app knowing, so the son is no longer offered. Though only
    // the mother remains, she is not ended unasked.
    order().state = 5
    await app.openDoctor({ consultParam: { ...consultParam, scRecordId: 6099 } })
    await app.wait(2)
    const { sheet } = app.get('Overlays')
    expect(sheet?.buttons.map(({ text }) => text)).toEqual([mother.person.OFTEN_NAME, '都没有结束'])
    // Index 1 is the button for neither, so her order stays at 2.
    app.get('Overlays').closeSheet(1)
    await app.wait(2)
    expect(mother.state).toBe(2)
  })

  it('is finished for the patient whom the question names', async () => {
    const app = await start()
    const screen = await app.openDoctor()
    screen.completeConsultation()
    await app.wait()
    // The popup has to name the patient, because one account can have consultations for several.
    expect(app.popup()?.about).toBe('陈思远')
  })

  it('stays ended, whatever the server said of it before', async () => {
    const app = await start()
    const screen = await app.openDoctor()
    const service = app.get('PersonalChatService')
    const ask = vi.spyOn(service, 'getIsChatOpen').mockImplementation(() => {})
    // The jump of an hour makes the screen ask for the state again. The mocked service keeps that
    // question unanswered, and its third argument is the callback used below.
    vi.setSystemTime(Date.now() + 3600_000)
    await app.wait(2)
    const [[, , answer]] = ask.mock.calls
    // The consultation stops while the question is still out. The late answer says it is open with
    // 600 left, and must not bring the input back.
    screen.consult.stop()
    answer({ success: true, data: { scConsultId: 6003, isChatOpen: true, dueTime: 600 } })
    expect(screen.consult).toMatchObject({ isShowRightBtn: false, isHideInputForm: true })
  })

  it.each(['the chat', 'a reload'])(
    'is over when the patient has finished it, though the answer to %s got lost',
    async (place) => {
      const app = await start()
      let screen = await app.openDoctor()
      // The server carries the finishing out, but its answer never comes. The screen can then
      // learn the truth only by asking for the order.
      setFault('pay_consult/order/finish', 'lose')
      if (place === 'a reload') {
        // With the order unreadable too, the screen can’t tell whether it was finished and keeps
        // its button. After both faults are lifted, a second try has to end in the same place as a
        // first one.
        setFault('pay_consult/order/view', 'fail')
        screen.completeConsultation()
        await app.wait()
        app.get('Overlays').closePopup(true)
        await app.wait()
        expect(screen.consult.isShowRightBtn).toBe(true)
        setFault('pay_consult/order/view', null)
        setFault('pay_consult/order/finish', null)
      }
      screen.completeConsultation()
      await app.wait()
      app.get('Overlays').closePopup(true)
      await app.wait()
      expect([order().state, app.router.name]).toEqual([5, 'consult_satisfaction'])
      screen = await app.openDoctor()
      // The reopened chat shows that the end was also said in the conversation, although the
      // answer was lost.
      expect(said(screen)).toContain('患者已结束本次咨询')
    },
  )

  it('is to be had where a chat is closed for want of one', async () => {
    const app = await start()
    // There is no consultation with this doctor, so the input is hidden. The codes expected below
    // agree with the digits of the account: 2101, 210108 and 2101083.
    const other = 'hvdr2101083'
    const screen = await app.openDoctor({ receiverInfo: { yxUser: other, userRole: 2 } })
    expect(screen.consult.isHideInputForm).toBe(true)
    screen.goConsult()
    await app.wait()
    expect(app.router.name).toBe('doctor_info')
    expect(app.router.opened('doctor_info')).toMatchObject({
      activeTab: 1,
      doctorInfo: { HOSPITAL_ID: '2101', DEPT_CODE: '210108', DOCTOR_CODE: '2101083' },
    })
  })

  it('goes on when the server does not end it', async () => {
    const app = await start()
    const screen = await app.openDoctor()
    // Unlike a lost answer, a refusal is a clear no: the order goes on, the button and the input
    // stay, and the reason is shown as a toast.
    setFault('pay_consult/order/finish', 'refuse')
    screen.completeConsultation()
    await app.wait()
    app.get('Overlays').closePopup(true)
    await app.wait()
    expect(screen.consult).toMatchObject({ isShowRightBtn: true, isHideInputForm: false })
    expect(app.toast()).toBe('服务器拒绝了请求')
  })
})

describe('a group', () => {
  it('asks once who would show under their real name', async () => {
    const app = await start()
    const overlays = app.get('Overlays')
    const open = () => app.get('ConversationService').goConversation(GROUP)
    app.get('LoginService').getIMLoginInfo()
    await app.wait()
    open()
    await app.wait()
    const panel = app.popup()!.scope as NicknamePanel
    // Each try sets the name, clicks the first button of the popup and waits. A refused name
    // leaves the popup open with its fault, so the same panel serves all three tries.
    const confirm = async (name: string) => {
      panel.name = name
      app.popup()!.buttons[0].click!()
      await app.wait()
    }
    await confirm(' ')
    expect(panel.fault).toBe('昵称不能为空！')
    // The angle brackets are what is refused here; the Chinese characters and the letter are
    // allowed. The route is still the home tab, since the group opens only after a valid name.
    await confirm('晨光<b>')
    expect([panel.fault, app.router.name]).toEqual([
      '请勿输入中文、英文、数字和空格之外的内容！',
      'home->MAIN_TAB',
    ])
    await confirm('晨光')
    expect([overlays.isPopupShown, app.router.name]).toEqual([false, 'conversation'])
    expect(groups.value[0].members.get(me)).toBe('晨光')

    // One may keep it, and is not asked again.
    app.get('PersonalSettingService').updateStorageCache({ userPetname: app.get('Current').user.NAME })
    await app.go('home->MAIN_TAB')
    open()
    await app.wait()
    expect([overlays.isPopupShown, app.router.name]).toEqual([false, 'conversation'])
  })
  it('opens for who closes that question, too', async () => {
    const app = await start()
    app.get('LoginService').getIMLoginInfo()
    await app.wait()
    expect((await app.openGroup()).groupInfo?.tid).toBe(GROUP)
  })

  it('tells who is mentioned, and lets nobody write who is muted', async () => {
    const app = await start()
    const screen = await app.openGroup()
    // The caret stands right behind the @, which opens the choice of members. The user is not
    // among them.
    screen.composer.edit('请问@', 3)
    await app.pass()
    const { members, onChosen } = app.router.opened('choose_at_members')
    expect(members!.some(({ accid }) => accid === me)).toBe(false)
    onChosen!(members![0])
    app.router.back()
    await app.wait()
    screen.sendImMsg()
    await app.wait()
    const sent = world.value.chats.get(GROUP)!.find(({ text }) => text?.startsWith('请问@'))!
    // The mention travels beside the text: custom lists the accid of the chosen member, so the
    // receiver needn’t search the text for names.
    expect(JSON.parse(sent.custom!)).toMatchObject({ atList: [members![0].accid] })

    // The key joins group and account, so the mute holds for this user in this group. The refusal
    // appears as a line in the chat itself.
    world.value.muted.add(`${GROUP}/${me}`)
    write(screen, '还能说话吗')
    await app.wait()
    expect(screen.rows.talkData.map((row) => screen.lineOf(row))).toContain('您已被禁言或已不是本群成员')
  })

  // The first case names 小明 from the users sent along, and leaves out hvpa2, for whom no nick is
  // given. The doctor’s name is not in the notification and has to be known already. Without
  // accounts, the line has no name at all.
  it.each<[IMNotification, string]>([
    [
      { type: 0, accounts: ['hvpa1', 'hvpa2'], users: [{ account: 'hvpa1', nick: '小明' }] },
      '小明 加入了群聊',
    ],
    [{ type: 3, accounts: ['hvpa1'] }, '群信息更新了'],
    [{ type: 10, accounts: [DOCTOR], mute: true }, '许怀瑾 被禁言了'],
    [{ type: 10, accounts: [DOCTOR], mute: false }, '许怀瑾 被解除禁言'],
    [{ type: 2 }, '退出了群聊'],
  ])('reads %j as "%s"', async (attach, text) => {
    const app = await start()
    const screen = await app.openGroup()
    const message: IMMessage = { type: 'notification', id: 'n', sessionId: GROUP, attach, time: Date.now() }
    // Broadcast directly, without the service, so the case depends only on how the screen reads
    // it. The current time makes it the last row.
    app.get('VumoBroadcastService').doSend('receiveMsg', message)
    expect(screen.lineOf(screen.rows.last!)).toBe(text)
  })
})
