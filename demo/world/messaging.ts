/*
 * Plays the messaging service in memory: it keeps the chats, tracks who has read what and lets the
 * other people react after a few seconds. `send` checks a draft, `deliver` stores it and puts an
 * event into the queue of each device concerned, and an app empties its queue through `newsFor`; a
 * device that starts later catches up with `syncFor`. All state hangs on `world`. Chats have one
 * key for both sides, whereas session ids are made from one account's view. The first `personOf`
 * for a patient also writes their past, so `messagesOf` and `chatsOf` call it before they look.
 */
import type { KitMessage, KitScene, KitSession } from '../../src/modules/business/patients_group/im/kit'
import { store } from '../core/operations'
import { groupOf, groups } from './groups'
import { profileOf } from './people'
import { slide } from './pictures'

/** A message as the service keeps it; `seenBy` makes of it what somebody's app gets. */
export type Kept = Pick<KitMessage, 'scene' | 'from' | 'to' | 'type' | 'time' | 'idClient'> & {
  /**
   * Counted up by `keep` and used by `recall` to find the message; `idClient` may come from the
   * sender instead.
   */
  idServer: string
} & Partial<Pick<KitMessage, 'text' | 'tip' | 'content' | 'custom' | 'file' | 'attach'>>

/** What the apps of an account hear, in the order in which it happened. */
export type Heard =
  | { event: 'message'; message: KitMessage; session: KitSession }
  | { event: 'recalled'; message: KitMessage }
  | { event: 'session'; session: KitSession }
  | { event: 'ports'; ports: { deviceId: string; time: number }[] }
  | { event: 'kicked' }

/** Where an account is logged in. */
interface Line {
  account: string
  device: string
  since: number
  /** When the app last asked for news. */
  asked: number
  /**
   * Events wait here until the device asks; `newsFor` takes them all out.
   */
  heard: Heard[]
  /** The session that is on the screen. */
  current?: string
}
interface Person {
  /** Until when they have read each session, and until when others have read theirs. */
  read: Map<string, number>
  receipts: Map<string, number>
  /** Until when one of their devices has had each session. */
  had: Map<string, number>
  /** Sessions whose messages no device is to get any more at its start, and since when. */
  hidden: Map<string, number>
  /** What others have taken back, and when. */
  recalled: { message: KitMessage; at: number }[]
}

const firstWorld = () => ({
  lines: new Map<string, Line>(),
  people: new Map<string, Person>(),
  /** Messages by `chatOf`, the oldest first. */
  chats: new Map<string, Kept[]>(),
  /** "team/account" */
  muted: new Set<string>(),
  /** Accounts that reach nobody. */
  cut: new Set<string>(),
  lastId: 0,
})
export const world = store(firstWorld)

const SECOND = 1000
const DAY = 24 * 3600 * SECOND

/** Doctors belong to an app of their own: "doctor#hvdr…" */
export const bare = (account: string) => account.slice(account.lastIndexOf('#') + 1)
/**
 * A team's id is the key of its chat. Two accounts are sorted first, so that a writing to b and b
 * writing to a both end in "a/b".
 */
const chatOf = (scene: KitScene, one: string, other: string) =>
  scene === 'team' ? other : [one, other].sort().join('/')
/**
 * The other side from the account's view: the team, the receiver of an own message or the sender
 * of a foreign one.
 */
const otherOf = (account: string, { scene, from, to }: Kept) =>
  scene === 'team' || from === account ? to : from
const sessionIdOf = (scene: KitScene, other: string) => `${scene}-${other}`
/**
 * Notes of this kind appear in a chat but do not count as unread.
 */
const isQuiet = ({ type }: Kept) => type === 'tip' || type === 'notification'

/**
 * In a team the name borne there goes first; the profile's name serves between two people and for
 * a sender who is no longer a member.
 */
const nickOf = ({ scene, from, to }: Kept) =>
  (scene === 'team' && groupOf(to)?.members.get(from)) || profileOf(from).nick

/**
 * The same stored message looks different to each side: one from a to b is 'out' in session p2p-b
 * for a, and 'in' in session p2p-a for b.
 */
export function seenBy(account: string, message: Kept): KitMessage {
  const other = otherOf(account, message)
  return {
    ...message,
    userUpdateTime: message.time,
    fromNick: nickOf(message),
    fromClientType: message.from.startsWith('hvdr') ? 'iOS' : 'Web',
    flow: message.from === account ? 'out' : 'in',
    status: 'success',
    target: other,
    sessionId: sessionIdOf(message.scene, other),
  }
}

/** Somebody's part in the service, with what they have written so far. */
function personOf(account: string): Person {
  const known = world.value.people.get(account)
  if (known) return known
  const person: Person = {
    read: new Map(),
    receipts: new Map(),
    had: new Map(),
    hidden: new Map(),
    recalled: [],
  }
  // Stored before `begin` runs, because `begin` comes back here through `fill` for the same
  // account and would otherwise start over without end.
  world.value.people.set(account, person)
  if (account.startsWith('hvpa')) begin(account)
  // What the made-up past marks as read also counts as received by a device. `syncFor` therefore
  // brings it as roaming, and only the unread rest as offline.
  person.had = new Map(person.read)
  return person
}

export function messagesOf(account: string, scene: KitScene, to: string) {
  personOf(account)
  // An existing chat is returned as the stored list itself, not as a copy, so callers must not
  // change it.
  return world.value.chats.get(chatOf(scene, account, bare(to))) ?? []
}

/** The messages of each chat in which an account takes part. */
function chatsOf(account: string) {
  personOf(account)
  // The first message tells which kind of chat it is: a team's key is looked up among the groups,
  // the key of two people is split into their accounts.
  const takesPart = (chat: string, [first]: Kept[]) =>
    first?.scene === 'team' ? groupOf(chat)?.members.has(account) : chat.split('/').includes(account)
  // `recall` can leave a chat empty. Such chats are dropped here because callers read
  // `messages[0]` without a check.
  const chats = [...world.value.chats].filter(
    ([chat, messages]) => messages.length && takesPart(chat, messages),
  )
  return chats.map(([, messages]) => messages)
}
const placeOf = (account: string, message: Kept) => sessionIdOf(message.scene, otherOf(account, message))

function unreadOf(account: string, messages: Kept[]) {
  // Without a mark everything counts as unread. The comparison is strict, so a message written at
  // the very time of the mark is read.
  const since = personOf(account).read.get(placeOf(account, messages[0])) ?? 0
  return messages.filter((message) => message.time > since && message.from !== account && !isQuiet(message))
}

/** Of each chat the service keeps so many messages for devices that start later. */
const MOST = 100

/** What the chats of an account bring to a device that starts: all that is new since it last did. */
export function syncFor(account: string, since: number) {
  const { had, hidden, recalled } = personOf(account)
  // Splits the messages in two: roaming are those that the account wrote or that some device has
  // had, offline the rest.
  const batches = (isHad: boolean) =>
    chatsOf(account).flatMap((messages) => {
      const id = placeOf(account, messages[0])
      // Only roaming messages are held against `since`. With `had` at 500 and `since` at 400, a
      // foreign message of time 600 is offline, one of 450 is roaming, and one of 300 is left out
      // because this device got it earlier. Nothing up to the time of hiding comes back.
      const wanted = messages.filter(
        ({ from, time }) =>
          time > (hidden.get(id) ?? 0) &&
          isHad === (from === account || time <= (had.get(id) ?? 0)) &&
          (!isHad || time > since),
      )
      // Cuts off the oldest: of 300 wanted messages the last 100 go out. Sessions with nothing to
      // bring vanish through the empty array.
      const msgs = wanted.slice(-MOST).map((message) => seenBy(account, message))
      return msgs.length ? { scene: msgs[0].scene, sessionId: id, to: msgs[0].target, msgs } : []
    })
  const takenBack = recalled.filter(({ at }) => at > since).map(({ message }) => message)
  return { offline: batches(false), roaming: batches(true), takenBack }
}
/** A device has had the messages of a session until then. */
export function take(account: string, sessionId: string, time: number) {
  const { had } = personOf(account)
  // The mark only moves forward: a late report of 400 after 500 leaves it at 500, so messages do
  // not turn into offline ones again.
  had.set(sessionId, Math.max(time, had.get(sessionId) ?? 0))
}

/**
 * Hidden sessions give undefined, which becomes an empty array and drops out.
 */
export const sessionsOf = (account: string) =>
  chatsOf(account).flatMap((messages) => sessionWith(account, messages) ?? [])

function sessionWith(account: string, messages: Kept[]): KitSession | undefined {
  const last = messages.at(-1)
  if (!last) return
  const { receipts, hidden } = personOf(account)
  const id = placeOf(account, last)
  // A hidden session comes back by itself once it gets a message later than the time of hiding.
  if ((hidden.get(id) ?? 0) >= last.time) return
  return {
    ...{ id, scene: last.scene, to: otherOf(account, last) },
    unread: unreadOf(account, messages).length,
    updateTime: last.time,
    lastMsg: seenBy(account, last),
    msgReceiptTime: receipts.get(id),
  }
}

/**
 * Online means that a device has asked for news within the last ten seconds. A closed app thus
 * goes offline without saying so, and its account starts to answer by itself.
 */
const isOnline = (account: string) => linesOf(account).some(({ asked }) => Date.now() - asked < 10 * SECOND)
const linesOf = (account: string) =>
  [...world.value.lines.values()].filter((line) => line.account === account)
/**
 * Reaches only devices that are logged in; others learn of it from the stored state when they
 * start.
 */
const tell = (account: string, heard: Heard) => linesOf(account).forEach((line) => line.heard.push(heard))

function tellSession(account: string, scene: KitScene, other: string) {
  // Worked out anew, so the count of unread messages is right only if the read mark was set before
  // this call.
  const session = sessionWith(account, messagesOf(account, scene, other))
  if (session) tell(account, { event: 'session', session })
}

/** Whoever takes part in the chat of a message. */
const partnersOf = ({ scene, from, to }: Kept) =>
  scene === 'team' ? [...(groupOf(to)?.members.keys() ?? [])] : [from, to]

/**
 * A time may be given so that messages can be written into the past.
 */
export type Draft = Omit<Kept, 'idServer' | 'idClient' | 'time'> & { idClient?: string; time?: number }

function keep(draft: Draft): Kept {
  const id = String(++world.value.lastId)
  // The draft may replace the time and the client's id, but `idServer` stands last and stays
  // unique.
  const message: Kept = { idClient: `demo-${id}`, time: Date.now(), ...draft, idServer: id }
  const chat = chatOf(message.scene, message.from, message.to)
  const messages = world.value.chats.get(chat) ?? []
  world.value.chats.set(chat, messages)
  // Appends without looking at the time. Whoever writes into the past must keep the order or sort
  // afterwards, as `fill` does, because `messages.at(-1)` is taken for the latest.
  messages.push(message)
  return message
}

/** Delivers a message to everybody else, and to the sender's other devices. */
export function deliver(draft: Draft, sender?: string): Kept {
  const message = keep(draft)
  const { scene, from } = message
  for (const account of partnersOf(message)) {
    // Writing in a session counts as having read it up to that message.
    if (account === from)
      personOf(account).read.set(sessionIdOf(scene, otherOf(account, message)), message.time)
    for (const line of linesOf(account)) {
      // The sending device is left out, as it gets its message from the result of `send`.
      if (line.device === sender) continue
      const id = sessionIdOf(scene, otherOf(account, message))
      // Has to come before `sessionWith`, or a message that lands in the open session would be
      // counted as unread.
      if (line.current === id) personOf(account).read.set(id, message.time)
      const session = sessionWith(account, messagesOf(account, scene, otherOf(account, message)))!
      line.heard.push({ event: 'message', message: seenBy(account, message), session })
    }
  }
  return message
}

export function send(device: string, draft: Draft) {
  // Takes off the part before '#', so that "doctor#hvdr1" and "hvdr1" lead to the same chat.
  const message = { ...draft, to: bare(draft.to) }
  const { scene, from, to } = message
  // In a team only members who are not muted may write; a refused draft is neither stored nor
  // answered.
  const isMember = scene !== 'team' || groupOf(to)?.members.has(from)
  if (!isMember || world.value.muted.has(`${to}/${from}`))
    return { error: { code: 802, message: '没有权限' } }
  const sent = deliver(message, device)
  // Only `send` triggers an answer. Replies go straight through `deliver`, so two played people do
  // not keep answering each other.
  answer(sent)
  return { message: seenBy(from, sent) }
}

/** Nobody finds a message again that was taken back. */
export function recall(account: string, idServer: string) {
  for (const messages of world.value.chats.values()) {
    const place = messages.findIndex((message) => message.idServer === idServer)
    // In a chat without the message `place` is -1 and this is undefined. A message that somebody
    // else wrote is passed over too, and the call ends with code 404.
    const message = messages[place]
    if (!message || message.from !== account) continue
    // Two minutes after sending it is too late, and the message stays.
    if (Date.now() - message.time > 120 * SECOND) return { error: { code: 508, message: '已超过撤回时间' } }
    messages.splice(place, 1)
    for (const partner of partnersOf(message)) {
      if (partner === account) continue
      const recalled = seenBy(partner, message)
      // Noted as well as told: `tell` reaches the devices that are logged in, the note lets
      // `syncFor` inform those that start later.
      personOf(partner).recalled.push({ message: recalled, at: Date.now() })
      tell(partner, { event: 'recalled', message: recalled })
    }
    return {}
  }
  return { error: { code: 404, message: '消息不存在' } }
}

/** They have read a session; with a receipt the other person hears of it. */
export function read(account: string, sessionId: string, receipt = false) {
  // Splits at the first hyphen only, so the other part may contain more of them. An id that begins
  // with neither scene makes this line throw.
  const [, scene, other] = /^(p2p|team)-(.*)$/.exec(sessionId) as unknown as [string, KitScene, string]
  const peer = bare(other)
  personOf(account).read.set(sessionIdOf(scene, peer), Date.now())
  tellSession(account, scene, peer)
  if (!receipt || scene !== 'p2p') return
  // The receipt is kept under the peer's view of the session, in which the reader is the other
  // side.
  personOf(peer).receipts.set(sessionIdOf(scene, account), Date.now())
  tellSession(peer, scene, account)
}
/** The session on the screen of a device: what arrives there is read. */
export function look(account: string, device: string, sessionId: string | null) {
  const line = world.value.lines.get(device)
  // Null clears it when the user leaves the session; otherwise `deliver` would go on marking new
  // messages there as read.
  if (line) line.current = sessionId ?? undefined
  if (sessionId) read(account, sessionId)
}

export function hide(account: string, sessionId: string) {
  // Takes effect only for an id in the form that `sessionIdOf` makes. The chat itself stays, and
  // the other side notices nothing.
  personOf(account).hidden.set(sessionId, Date.now())
}

// What the others do

const after = (seconds: number, action: () => void) => {
  // Remembers the present world and drops the action if another has taken its place by then, so
  // that old replies do not turn up in a fresh start.
  const { value } = world
  setTimeout(() => value === world.value && action(), seconds * SECOND)
}
const text = (scene: KitScene, from: string, to: string, content: string): Draft => ({
  ...{ scene, from, to, type: 'text', text: content },
})
const file = (from: string, to: string, scene: KitScene = 'p2p'): Draft => {
  const url = slide('用药说明', '早晚各一次，饭后服用', 'leaf')
  return {
    scene,
    from,
    to,
    type: 'image',
    file: { name: 'picture.svg', ext: 'svg', url, size: 900, w: 1242, h: 498 },
  }
}

/** What an account does that nobody sits behind, when it is written to. */
function answer({ scene, from, to, type, text: asked = '', custom }: Kept) {
  if (scene === 'team') return answerInGroup(from, to, asked, custom)
  // Somebody with a running app answers for themselves.
  if (isOnline(to)) return
  // Reading comes after one second and the reply after two, so the receipt arrives before the
  // reply.
  after(1, () => read(to, sessionIdOf(scene, from), true))
  if (type === 'tip') return
  if (/图/.test(asked)) return after(2, () => deliver(file(to, from)))
  if (/撤回/.test(asked)) {
    return after(2, () => {
      const { idServer } = deliver(text(scene, to, from, '这条消息发错了'))
      // Counted from the delivery, so about five seconds after the question and well within the
      // limit of `recall`.
      after(3, () => recall(to, idServer))
    })
  }
  const isDoctor = to.startsWith('hvdr')
  const reply = type === 'image' ? '图片收到了，我看一下。' : isDoctor ? adviceOn(asked) : '好的，谢谢您！'
  after(2, () => deliver(text(scene, to, from, reply)))
}

/**
 * The first pattern that fits wins: a text that mentions both 药 and 痛 gets the advice on medicine.
 */
const adviceOn = (asked: string) =>
  ([
    [/药/, '请继续按原剂量服药，不要自行停药。'],
    [/疼|痛/, '疼痛持续多久了？如果加重，请及时到急诊就诊。'],
    [/血压/, '请每天早晚各测一次血压，连续记录一周后发给我。'],
    [/谢/, '不客气，祝您早日康复。'],
  ].find(([word]) => (word as RegExp).test(asked))?.[1] as string) ??
  '您好，我看到您的消息了。请再具体描述一下症状。'

function answerInGroup(from: string, tid: string, asked: string, custom?: string) {
  const others = [...(groupOf(tid)?.members.keys() ?? [])].filter((account) => account !== from)
  const { atList = [] } = JSON.parse(custom || '{}') as { atList?: string[] }
  // Somebody mentioned speaks first. Otherwise the length of the text picks one: five characters
  // among three others give index 2. With nobody else the remainder is NaN, which `at` treats as
  // 0, and an empty list yields no speaker.
  const speaker =
    others.find((account) => atList.includes(account)) ?? others.at(asked.length % others.length)
  if (!speaker || isOnline(speaker)) return
  after(2, () =>
    atList.length ? mention(speaker, tid, from) : deliver(text('team', speaker, tid, '同感，谢谢分享！')),
  )
}

export function mention(from: string, tid: string, account: string) {
  const name = groupOf(tid)?.members.get(account) ?? ''
  // The list of accounts is what marks a mention; the name in the text is only for reading.
  const custom = JSON.stringify({ ver: '0.0', atList: [account] })
  deliver({ ...text('team', from, tid, `@${name} 我也是这样，坚持记录很有帮助。`), custom })
}

// What the page of the messaging service makes them do

const doctorOf = (account: string) => groupsWith(account)[0].owner
/**
 * `doctorOf`, `othersIn` and `talkInGroup` use the first group without a check, so they need an
 * account that is in at least one.
 */
const groupsWith = (account: string) => groups.value.filter(({ members }) => members.has(account))

/**
 * The devices hear of it when they next ask; until then their lines remain.
 */
export const takeOver = (account: string) => kick(linesOf(account).map(({ device }) => device))
export function writeAsDoctor(account: string, how?: 'picture' | 'recall') {
  const doctor = doctorOf(account)
  if (how === 'picture') return deliver(file(doctor, account))
  const { idServer } = deliver(text('p2p', doctor, account, '今天感觉怎么样？血压记录发给我看看。'))
  if (how === 'recall') after(3, () => recall(doctor, idServer))
}
export const readAsDoctor = (account: string) => read(doctorOf(account), sessionIdOf('p2p', account), true)
const othersIn = (account: string) =>
  [...groupsWith(account)[0].members.keys()].filter((member) => member !== account)
export function talkInGroup(account: string) {
  const [{ tid }] = groupsWith(account)
  // A Map keeps its order and the owner was put in first, so with a patient's account the first of
  // the others is the doctor.
  const [doctor, ...others] = othersIn(account)
  deliver(text('team', others.at(-1)!, tid, '有人知道周六的讲座几点开始吗？'))
  deliver(text('team', others.at(-2)!, tid, '晚上七点半。'))
  deliver(text('team', doctor, tid, '是的，周六晚上 19:30，在群里直播。'))
}
export const mentionInGroup = (account: string) =>
  mention(othersIn(account)[1], groupsWith(account)[0].tid, account)
export function mute(account: string, isMuted: boolean) {
  for (const { tid } of groupsWith(account))
    world.value.muted[isMuted ? 'add' : 'delete'](`${tid}/${account}`)
}
/**
 * Adds only what is missing: with 301 messages there and 500 wanted, 199 more. If there are
 * enough, the length is zero or negative, `Array.from` makes an empty list and no message is
 * added.
 */
export const fillUp = (account: string, count: number) =>
  fill(account, doctorOf(account), count - messagesOf(account, 'p2p', doctorOf(account)).length)

// How it was before

const DIARY = [
  '今天早上血压 138/86。',
  '收到，比上周好一些。',
  '昨晚睡得不太好，有点头晕。',
  '头晕时先坐下休息，测一次血压告诉我。',
  '刚测了，142/90。',
  '可以接受。晚饭少放盐，今晚早点休息。',
  '好的，谢谢医生。',
  '不客气。',
]

/** The doctor says that a consultation is over. */
const endOfTalk = (doctor: string, account: string): Draft => ({
  ...{ scene: 'p2p', from: doctor, to: account, type: 'tip', tip: '医生已结束本次咨询' },
  custom: JSON.stringify({ ver: '0.0', type: 'hvpa-tip-1002' }),
})

/** Writes `count` messages of a long talk, the last of them some minutes ago. */
export function fill(account: string, doctor: string, count: number) {
  const chat = chatOf('p2p', account, doctor)
  // Places the messages 20 minutes apart with the last one 30 minutes ago: 300 of them begin 100
  // hours and 10 minutes back.
  const begun = Date.now() - count * 20 * 60 * SECOND - 600 * SECOND
  const earlier = Array.from({ length: count }, (_, place): Draft => {
    // Even places are the patient's, odd ones the doctor's. DIARY alternates in the same way and
    // must keep an even length, or the lines would change sides when it repeats.
    const [from, to] = place % 2 ? [doctor, account] : [account, doctor]
    const time = begun + place * 20 * 60 * SECOND
    // Places 39, 79 and so on are pictures; being odd, they come from the doctor.
    if (place % 40 === 39) return { ...file(from, to), time }
    return { ...text('p2p', from, to, DIARY[place % DIARY.length]), time }
  })
  earlier.forEach(keep)
  // Needed because `keep` appended these behind messages that may be later. The chat must exist by
  // now, so a call with no messages to add needs one already there.
  world.value.chats.get(chat)!.sort((one, other) => one.time - other.time)
  personOf(account).read.set(sessionIdOf('p2p', doctor), Date.now())
}

const TALK = [
  '大家早上好！',
  '今天降温，注意保暖。',
  '请问降压药是早上吃好还是晚上吃好？',
  '医生说固定时间吃就行。',
]
/** What was said in a group since yesterday. */
function talk(tid: string, owner: string, others: string[]) {
  for (let place = 0; place < 60; place++) {
    // Places 8, 17, 26 and so on are the owner's, the others take turns. Sixty messages at 15
    // minutes begin a day ago and end 9.25 hours ago.
    const from = place % 9 === 8 ? owner : others[place % others.length]
    const time = Date.now() - DAY + place * 900 * SECOND
    keep({ ...text('team', from, tid, TALK[place % TALK.length]), time })
  }
}

function begin(account: string) {
  const teams = groupsWith(account)
  // Who belongs to no group has written to nobody yet.
  if (!teams.length) return
  // An earlier consultation.
  keep({ ...endOfTalk(teams[0].owner, account), time: Date.now() - 0.8 * DAY })
  // Has to follow the note above: its sort moves that note, 19.2 hours old, in among the talk.
  fill(account, teams[0].owner, 300)
  for (const { tid, members, owner } of teams) {
    const others = [...members.keys()].filter((member) => member !== account && member !== owner)
    // The chat belongs to the whole team, so only the first member to arrive has it written.
    if (!world.value.chats.has(tid)) talk(tid, owner, others)
    // The last three are news.
    const seen = world.value.chats.get(tid)!.at(-4)
    // The mark is the time of the fourth message from the end. A chat with fewer than four gets 0,
    // which leaves everything unread.
    personOf(account).read.set(sessionIdOf('team', tid), seen?.time ?? 0)
  }
  const friend = [...teams[0].members.keys()].find(
    (member) => member !== account && member.startsWith('hvpa'),
  )
  if (!friend) return
  const question = text('p2p', friend, account, '您好，我们在同一个群里。您的血压现在怎么样？')
  // No read mark is set for this session, so the question begins as unread.
  keep({ ...question, time: Date.now() - 2 * DAY })
}

export function connect(account: string, device: string) {
  personOf(account)
  // Listed before this device gets its line, so it hears only of those logged in earlier.
  const ports = linesOf(account).map((line) => ({ deviceId: line.device, time: line.since }))
  const now = Date.now()
  const heard: Heard[] = ports.length ? [{ event: 'ports', ports }] : []
  // A device that connects again gets a new line, and news that it had not fetched is dropped with
  // the old one.
  world.value.lines.set(device, { account, device, since: now, asked: now, heard })
}
export const disconnect = (device: string) => world.value.lines.delete(device)
export const kick = (devices: string[]) =>
  devices.forEach((device) => world.value.lines.get(device)?.heard.push({ event: 'kicked' }))

export const isCut = (account: string) => world.value.cut.has(account)

/** What an app has not heard yet. */
export function newsFor(device: string) {
  const line = world.value.lines.get(device)
  // Null says that the device is not logged in; an empty array says that there is no news.
  if (!line) return null
  // Asking is also the sign of life that `isOnline` looks for.
  line.asked = Date.now()
  // Empties the queue, so each event is handed over once.
  const news = line.heard.splice(0)
  // The event still goes out with this answer; the next request finds no line and gets null.
  if (news.some(({ event }) => event === 'kicked')) disconnect(line.device)
  return news
}
