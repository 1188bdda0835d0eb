import { AppConfig } from '../../src/app/AppConfig'
import type {
  KitClass,
  KitMessage,
  KitOptions,
  KitPicture,
  KitSession,
  MessagingKit,
} from '../../src/modules/business/patients_group/im/kit'
import type { Answers } from '../operations/messaging'
import type { Heard } from '../world/messaging'
import { databaseOf } from './database'

type Question = keyof Answers
type Answer<Q extends Question> = ReturnType<Answers[Q]>
type Done = ((error: never, result: never) => void) | undefined
type Sending = Parameters<MessagingKit['sendText']>[0]

const PAUSE = 1000
const NO_LINE = { code: 415, message: '网络连接已断开' }
const NO_DATABASE = { code: 'NO_DB', message: '无数据库' }
const newId = () => Math.random().toString(36).slice(2) + Date.now().toString(36)
const pause = () => new Promise((resolve) => setTimeout(resolve, PAUSE))

type Batch = Parameters<NonNullable<KitOptions['onofflinemsgs']>>[0]
const batchOf = (message: KitMessage): Batch => {
  const { scene, sessionId, target: to } = message
  return { scene, sessionId, to, msgs: [message] }
}

const recallOf = ({ message }: { message: KitMessage }) => {
  const { from, to, time, scene } = message
  return { from, to, time, scene, type: 'deleteMsg' as const, msg: message }
}

/** What no screen needs. */
const missing = ({ done }: { done?: (error: object, ...nothing: never[]) => void }) =>
  done?.({ code: 404, message: '演示医院的消息服务没有此功能' })

/** Plays the kit of the messaging service; the demo hospital plays the service itself, and is asked for news. */
function connect(options: KitOptions): MessagingKit {
  const { account } = options
  const device = newId()
  let state: 'new' | 'online' | 'offline' | 'over' = 'new'
  const sessions = new Map<string, KitSession>()
  /** Those that a message has brought here, now or earlier. */
  const known = new Set<string>()
  const isKept = options.db !== false
  const database = databaseOf(account, isKept)
  /** Until the first sync is done there is no database to ask. */
  let isSynced = false
  const isOpen = () => isSynced || !isKept
  /** What has no answer to fail with fails where nobody hears it. */
  const failUnheard = () => void Promise.reject(new Error(NO_DATABASE.code))

  async function ask<Q extends Question>(question: Q, about?: unknown): Promise<Answer<Q>> {
    const body = JSON.stringify({ ask: question, account, device, about })
    const response = await fetch(`${AppConfig.SERVER_URL_REGISTRY.third}demo/messaging`, {
      method: 'POST',
      body,
    })
    const { data } = (await response.json()) as { data?: { answer: Answer<Q> } }
    if (!data || !('answer' in data)) throw NO_LINE
    return data.answer
  }
  /** Asks on behalf of the app; whatever it makes of the answer is its own affair. */
  function tell<Q extends Question>(
    question: Q,
    about: unknown,
    done: Done,
    read = (answer: Answer<Q>): unknown => answer,
  ) {
    const heard = done as ((error: unknown, result?: unknown) => void) | undefined
    ask(question, about).then(
      (answer) => {
        const { error } = Object(answer) as { error?: unknown }
        heard?.(error ?? null, error ? undefined : read(answer))
      },
      () => pause().then(() => heard?.(NO_LINE)),
    )
  }

  async function listen() {
    let retryCount = 0
    while (state !== 'over') {
      await catchUp().then(
        () => (retryCount = 0),
        () => {
          if (state === 'over') return
          state = 'offline'
          options.onwillreconnect?.({ retryCount: ++retryCount, duration: PAUSE })
        },
      )
      await pause()
    }
  }
  async function catchUp() {
    const news = state === 'new' ? null : await ask('news')
    if (!news) return start()
    if (state === 'online') return news.forEach(hear)
    greet()
    const isSynced = ({ event }: Heard) => event === 'message' || event === 'recalled'
    news.filter((heard) => !isSynced(heard)).forEach(hear)
    for (const heard of news) if (heard.event === 'message') bring([batchOf(heard.message)], 'onofflinemsgs')
    options.onroamingsysmsgs?.(news.flatMap((heard) => (heard.event === 'recalled' ? recallOf(heard) : [])))
    finish(await ask('sessions'))
  }
  /** All that has happened since the device last knew of everything. */
  async function start() {
    await ask('connect')
    const kept = await database?.read().catch(() => undefined)
    const { offline, roaming, takenBack } = await ask('sync', kept?.since ?? 0)
    const all = await ask('sessions')
    if (state === 'over') return
    greet()
    for (const id of kept?.sessions ?? []) known.add(id)
    if (options.syncRoamingMsgs !== false) bring(roaming, 'onroamingmsgs')
    bring(offline, 'onofflinemsgs')
    options.onroamingsysmsgs?.(takenBack.map((message) => recallOf({ message })))
    if (options.syncSessionUnread) return finish(all)
    // Nobody has told it what was read: whatever has come counts as new.
    const heard = [...roaming, ...offline].flatMap(({ msgs }) => msgs).filter(({ flow }) => flow === 'in')
    const countOf = (id: string) => heard.filter(({ sessionId }) => sessionId === id).length
    finish(all.map((session) => ({ ...session, unread: countOf(session.id) })))
  }
  function bring(batches: Batch[], event: 'onroamingmsgs' | 'onofflinemsgs') {
    for (const batch of batches) {
      known.add(batch.sessionId)
      take(batch.msgs)
      options[event]?.(batch)
    }
  }
  function finish(all: KitSession[]) {
    for (const session of all) if (known.has(session.id)) sessions.set(session.id, session)
    options.onsessions?.([...sessions.values()])
    isSynced = true
    void database?.write({ since: Date.now(), sessions: [...known] })
    options.onsyncdone?.()
  }
  /** Unless the app does so itself, the service learns that a device has them. */
  function take(msgs: KitMessage[]) {
    if (options.autoMarkRead !== false) markMsgRead({ msgs })
  }
  const markMsgRead = ({ msgs }: { msgs: KitMessage[] }) =>
    tell(
      'take',
      msgs.map(({ sessionId, time }) => [sessionId, time]),
      undefined,
    )
  function greet() {
    state = 'online'
    options.onconnect?.({ lastLoginDeviceId: '', connectionId: device, ip: '', port: '' })
  }

  function hear(heard: Heard) {
    if (state === 'over') return
    if (heard.event === 'message') {
      known.add(heard.session.id)
      take([heard.message])
      options.onmsg?.(heard.message)
    }
    if ('session' in heard && known.has(heard.session.id)) {
      sessions.set(heard.session.id, heard.session)
      options.onupdatesession?.(heard.session)
    }
    if (heard.event === 'recalled') options.onsysmsg?.(recallOf(heard))
    if (heard.event === 'ports') {
      const port = { type: 'Web', os: '', mac: '', account, connectionId: 0, ip: '', online: true }
      options.onloginportschange?.(heard.ports.map((other) => ({ ...port, ...other })))
    }
    if (heard.event === 'kicked') {
      state = 'over'
      const reason = {
        reason: 'samePlatformKick',
        message: '',
        custom: '',
        from: 'Web' as const,
        customClientType: 0,
      }
      options.ondisconnect?.({ code: 'kicked', ...reason })
    }
  }

  function send(
    { done, ...sending }: Sending | Omit<Sending, 'text'>,
    more: Partial<KitMessage>,
  ): KitMessage {
    const { scene, to, custom, apns, pushContent } = sending
    const time = Date.now()
    const message: KitMessage = {
      ...{ scene, to, custom, apns, pushContent, from: account, time, userUpdateTime: time },
      ...{ target: to, sessionId: `${scene}-${to}`, flow: 'out', status: 'sending', type: 'text' },
      idClient: newId(),
      ...more,
    }
    const { type, text, tip, content, file, idClient } = message
    const heard = done as ((error: unknown, result: KitMessage) => void) | undefined
    // What was not uploaded has no address.
    const fail = (error: unknown) => heard?.(error, { ...message, file: undefined, status: 'fail' })
    ask('send', { scene, to, custom, type, text, tip, content, file, idClient }).then(
      (answer) => {
        if (!answer.message) return fail(answer.error)
        known.add(message.sessionId)
        heard?.(null, { ...message, ...answer.message })
      },
      () => pause().then(() => fail(NO_LINE)),
    )
    return message
  }
  const fileAt = (url = '') => {
    // A made-up voice clip says how long it is.
    const [, dur] = /^data:audio.*dur=(\d+)/.exec(url) ?? []
    return { name: 'file', ext: 'jpg', size: url.length, url, ...(dur && { dur: Number(dur) }) }
  }

  void listen()
  return {
    destroy({ done }) {
      state = 'over'
      tell('disconnect', null, done as Done)
    },
    kick: ({ deviceIds, done }) => tell('kick', deviceIds, done as Done),

    sendText: ({ text, ...options }) => send(options, { type: 'text', text }),
    sendTipMsg: ({ tip, ...options }) => send(options, { type: 'tip', tip }),
    sendCustomMsg: ({ content, ...options }) => send(options, { type: 'custom', content }),
    sendFile({ beforesend, ...options }) {
      const { type, dataURL } = options as KitPicture
      const message = send(options as Sending, { type, file: fileAt(dataURL) })
      void pause().then(() => beforesend?.(message))
      // Until it has been uploaded, a file has no address.
      return { ...message, file: undefined }
    },
    resendMsg({ msg, done, ...options }) {
      const { dataURL } = options as { dataURL?: string }
      const file = msg.file ?? (dataURL ? fileAt(dataURL) : undefined)
      return send({ ...msg, done } as Sending, { ...msg, file, time: Date.now(), status: 'sending' })
    },
    forwardMsg: ({ msg, scene, to, done }) =>
      send({ scene, to, done, custom: msg.custom }, { ...msg, scene, to, idClient: newId() }),
    recallMsg: ({ msg, done }) => tell('recall', msg.idServer, done as Done),

    getHistoryMsgs: ({ done, ...wanted }) => tell('history', wanted, done as Done, (msgs) => ({ msgs })),
    markMsgRead,
    sendMsgReceipt: ({ msg, done }) => tell('receipt', msg.sessionId, done as Done),
    isMsgRemoteRead: ({ msg }) => (sessions.get(msg.sessionId)?.msgReceiptTime ?? 0) >= msg.time,

    getLocalSessions: ({ limit = 100, done }) =>
      done(null, { sessions: [...sessions.values()].slice(0, limit) }),
    deleteLocalSession({ id, isDeleteRoaming, done }) {
      const heard = done as ((error: unknown) => void) | undefined
      if (!isOpen()) return heard?.(NO_DATABASE)
      sessions.delete(id)
      known.delete(id)
      void database?.write({ since: Date.now(), sessions: [...known] })
      if (isDeleteRoaming) tell('hide', id, done as Done)
      else heard?.(null)
    },
    setCurrSession: (id) => (isOpen() ? tell('look', id, undefined) : failUnheard()),
    resetCurrSession: () => tell('look', null, undefined),
    resetSessionUnread: (id) => (isOpen() ? tell('read', id, undefined) : failUnheard()),

    ...{ insertLocalSession: missing, updateLocalSession: missing },
    ...{ getTeam: missing, getTeams: missing, getTeamMembers: missing, getMutedTeamMembers: missing },
    ...{ notifyForNewTeamMsg: missing, updateNickInTeam: missing },
    ...{ markSysMsgRead: missing, sendCustomSysMsg: missing },
    ...{ getUser: missing, getUsers: missing, updateMyInfo: missing },
  }
}

export default { getInstance: connect } satisfies KitClass
