import { markRaw } from 'vue'
import { login } from '@/modules/business/login/late_login'
import { attempt } from '@/screen_framework/exception'
import { loadSurely } from '@/screen_framework/late_code'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { IMEventService } from './IMEventService'
import { IMUtil } from './IMUtil'
import { forgetPictures } from './kept_pictures'
import type {
  KitClass,
  KitDisconnect,
  KitMessage,
  KitNotice,
  KitOptions,
  KitSession,
  MessagingKit,
} from './kit'
import { CONNECT_STATE as STATE } from './records'
import { SessionListService } from './SessionListService'

interface Question {
  ask: (kit: MessagingKit) => void
  /** Of what the kit keeps on the device: until its first sync is done it knows nothing, and says that there is nothing. */
  isLocal?: boolean
  /** There is no line; without it the question waits for one. */
  refuse?: () => void
}
interface Connection {
  account: string
  /** Absent while the kit is on its way. */
  kit?: MessagingKit
  /** What was asked before the service could be reached. */
  waiting: Question[]
  isSynced?: boolean
  /** Another device or tab has the account: only who sends something wants it back. */
  isTaken?: boolean
  /** Until when the device had had everything as the connection was made. */
  heardUntil?: number
  /** The app has asked its servers for a login, the kit logs in, it answers, or will hear nothing any more. */
  state: 'asked' | 'connecting' | 'open' | 'over'
  since: number
  /** Fetches the kit, unless that has begun. */
  open?: () => void
}

/** What the kit's reasons for giving up say of the connection. 417: while it was offline, another device has come. */
const ENDS: Record<string, number> = {
  302: STATE.WRONG_TOKEN,
  417: STATE.TAKEN_OVER,
  kicked: STATE.TAKEN_OVER,
}
/** The kit keeps messages on the device, each account's in a database of its own. */
const DATABASE = 'nim-'
const PATIENCE = 3000
const LONGEST_SENDING = 55_000
/** The kit keeps a slow phone busy for a while: the app has to stand first, unless somebody waits for a message. */
const QUIET = 5000

const loadKit = async (): Promise<KitClass> => {
  const kit = await loadSurely(() => import('@yxim/nim-web-sdk/dist/SDK/NIM_Web_NIM'))
  return kit.default
}

/** The connection to the messaging service in a browser, one at a time. What it hears goes to `IMEventService`. */
export class YX {
  private connection?: Connection
  /** Until an earlier connection has ended: the service lets nobody in twice. */
  private ending = Promise.resolve()

  constructor(
    private readonly events: IMEventService,
    private readonly sessions: SessionListService,
  ) {
    // The kit is none of the views' business.
    markRaw(this)
  }

  /** An account that is connected already stays so. */
  connect(appKey: string, account: string, token: string) {
    const { connection: known } = this
    if (known?.account === account && ['connecting', 'open'].includes(known.state)) return
    const connection = this.begin(account, 'connecting')
    connection.open = () => {
      connection.open = undefined
      this.open(connection, appKey, token)
    }
    // Who was connected before has the app standing already.
    if (known || connection.waiting.length) connection.open()
    else setTimeout(() => connection.open?.(), QUIET)
  }

  private open(connection: Connection, appKey: string, token: string) {
    const { account } = connection
    Promise.all([loadKit(), this.ending.then(() => forgetOthers(account))])
      .then(([Kit]) => {
        if (connection !== this.connection) return
        connection.kit = Kit.getInstance({
          ...{ appKey, account, token, ...OPTIONS },
          ...this.handlers(connection),
        })
      })
      .catch((error) => {
        // Whatever is asked next tries again.
        connection.state = 'over'
        this.events.onError(error)
      })
  }

  /** Takes the place of the connection before; what the same account has asked there still wants an answer. */
  private begin(account: string, state: Connection['state']): Connection {
    const waiting = this.connection?.account === account ? this.connection.waiting : []
    this.end()
    return (this.connection = { account, state, waiting, since: Date.now() })
  }

  /** The account has logged off: none of its messages stays on the device, unless another tab sees to that. */
  disconnect(isElsewhere = false) {
    const { account } = this.connection ?? {}
    this.end()
    if (isElsewhere) return
    void forgetPictures()
    this.ending = this.ending.then(() => {
      if (account) forget(DATABASE + account)
      return forgetOthers()
    })
  }

  private end() {
    const kit = this.connection?.kit
    this.connection = undefined
    if (!kit) return
    this.ending = new Promise((resolve) => {
      kit.destroy({ done: () => resolve() })
      setTimeout(resolve, PATIENCE)
    })
  }

  /**
   * What the user sends: logs in again even where another device has taken the account over. After some time they have
   * read that it failed, and may have sent it anew.
   */
  send(question: (kit: MessagingKit) => void) {
    const until = Date.now() + LONGEST_SENDING
    this.put({ ask: (kit) => Date.now() < until && question(kit) }, this.connection?.account)
  }
  /** Asks the service, if need be once the user is logged in there again. */
  ask(question: Question['ask']) {
    this.put({ ask: question })
  }
  /** Asks for what the kit keeps on the device. */
  askLocal(question: Question['ask'], refuse?: () => void) {
    this.put({ ask: question, isLocal: true, refuse })
  }

  private put(question: Question, takenOver?: string) {
    const { kit, state, since = 0, isSynced, isTaken } = this.connection ?? {}
    if (kit && state === 'open' && (isSynced || !question.isLocal)) return question.ask(kit)
    const account = (isTaken ? undefined : this.sessions.account) ?? takenOver
    if (!account) return kit ? question.ask(kit) : this.events.onError('nim实例不存在')
    if (!state || state === 'over' || (state === 'asked' && Date.now() - since > PATIENCE)) {
      this.begin(account, 'asked')
      login((service) => service.getIMLoginInfo())
    }
    this.connection!.waiting.push(question)
    this.connection!.open?.()
  }

  /** A connection that was given up may still report: nobody listens to it any more. */
  private handlers(connection: Connection): Partial<KitOptions> {
    const { events } = this
    const heard =
      <T>(handle: (value: T) => void) =>
      (value: T) => {
        if (connection === this.connection) attempt(() => handle(value))
      }
    const receiveSynced = (msgs: KitMessage[], newsSince?: number) =>
      events.receiveSynced(IMUtil.dealMsgs(msgs), newsSince)
    const receiveNotice = (notice: KitNotice, isLive = false) => {
      const { msg } = notice as { msg?: KitMessage }
      if (notice.type === 'deleteMsg' && msg) events.revokeListener(IMUtil.dealMsg(msg), isLive)
      events.receiveSysNotice(IMUtil.dealSysNotice(notice))
    }
    const receiveNotices = heard((notices: KitNotice[]) => notices.forEach((notice) => receiveNotice(notice)))
    /** Until the first login has ended, one way or the other, the kit refuses whatever it is asked. */
    const answerable = () => {
      if (connection.state !== 'over') connection.state = 'open'
      for (const question of connection.waiting.splice(0)) {
        if (connection.isSynced || !question.isLocal) question.ask(connection.kit!)
        else if (question.refuse) question.refuse()
        else connection.waiting.push(question)
      }
    }
    return {
      onconnect: heard<unknown>(() => {
        connection.heardUntil = this.sessions.heardUntil
        events.onConnectStateListener(STATE.CONNECTED)
      }),
      onwillreconnect: heard(() => {
        answerable()
        events.onConnectStateListener(STATE.RECONNECTING)
      }),
      ondisconnect: heard((reason: KitDisconnect) => {
        connection.state = 'over'
        connection.isTaken = ENDS[reason?.code] === STATE.TAKEN_OVER
        answerable()
        this.disconnected(reason)
      }),
      onerror: heard((error: unknown) => events.onError(error)),
      onofflinemsgs: heard(({ msgs }) => receiveSynced(msgs, connection.heardUntil)),
      onroamingmsgs: heard(({ msgs }) => receiveSynced(msgs)),
      onmsg: heard((message: KitMessage) => events.receiveMsg(IMUtil.dealAnyMsg(message))),
      onsessions: heard((sessions: KitSession[]) => this.receiveSessions(sessions)),
      onupdatesession: heard((session: KitSession) => this.receiveSessions([session])),
      onloginportschange: heard((ports) => ports.forEach((port) => events.onLoginPortsChange(port))),
      onsyncdone: () =>
        heard(() => {
          connection.isSynced = true
          answerable()
          events.onSyncDone()
        })(null),
      onsysmsg: heard((notice: KitNotice) => receiveNotice(notice, true)),
      onofflinesysmsgs: receiveNotices,
      // What was taken back meanwhile.
      onroamingsysmsgs: receiveNotices,
    }
  }

  private disconnected(reason?: KitDisconnect) {
    if (!reason) return
    this.events.onError(reason)
    this.events.onConnectStateListener(ENDS[reason.code] ?? STATE.LOGGED_OUT)
  }

  private receiveSessions(reported: KitSession[]) {
    const sessions = IMUtil.dealSessions(reported)
    for (const { id, msgReceiptTime } of sessions)
      if (msgReceiptTime) this.events.messageReceiptsListener({ sessionId: id, time: msgReceiptTime })
    this.events.receiveSession(sessions)
  }
}

const OPTIONS: Partial<KitOptions> = {
  // On iPhones the kit can't use its database, and would refuse what needs none.
  db: !/iPhone|iPad|iPod/.test(navigator.userAgent),
  // Its log would keep messages and tokens.
  dbLog: false,
  debug: import.meta.env.DEV,
  logLevel: import.meta.env.DEV ? 'warn' : 'off',
  autoMarkRead: false,
  syncMsgReceipts: true,
  // Only so do the sessions of an account come back to a device that has forgotten it.
  syncRoamingMsgs: true,
  // What was read here is read on every device, and after the next start.
  syncSessionUnread: true,
  quickReconnect: true,
  // Pictures.
  httpsEnabled: true,
  // The kit's publisher gets no statistics.
  privateConf: { isDataReportEnable: false, isABTestEnable: false } as KitOptions['privateConf'],
}

const forget = (database: string) => void globalThis.indexedDB?.deleteDatabase(database)

/** Who used the app last may have left without logging off. Older browsers don't say what they keep. */
async function forgetOthers(account?: string) {
  const kept = (await globalThis.indexedDB?.databases?.().catch(() => [])) ?? []
  for (const { name = '' } of kept) if (name.startsWith(DATABASE) && name !== DATABASE + account) forget(name)
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    YX: YX
  }
}

VumoModule()
  .group('vumo.helvaran.im.yx')
  .type('service')
  .name('YX')
  .params(['IMEventService', 'SessionListService'])
  .action((...services) => new YX(...services))
  .build()
