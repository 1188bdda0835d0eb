import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import type { MessagingAccount } from '@/modules/business/login/login_records'
import { VumoBroadcastService } from '@/vumo_framework/VumoBroadcastService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MessageService } from '../message/MessageService'
import type { IMMessage, IMSession } from './records'
import { unreadIn } from './unread'

const { SESSION_LIST, YX_LOGIN_INFO } = CACHE_CONSTANTS.STORAGE_CACHE

/**
 * The user's chats, the latest first, as the device keeps them. Everything that changes them goes through here, and
 * "SESSION_LIST" tells of it.
 */
export class SessionListService {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
    private readonly broadcasts: VumoBroadcastService,
    private readonly names: MessageService,
  ) {}

  /** A copy; null before the first have come. */
  get sessions() {
    return this.caches.getStorageCache().get<IMSession[]>(SESSION_LIST)
  }
  /** The messaging account of the user. */
  get account() {
    return this.caches.getStorageCache().get<MessagingAccount>(YX_LOGIN_INFO)?.yxUser
  }

  /** When the newest message was written that this device has from the service. */
  get heardUntil() {
    const last = (this.sessions ?? []).flatMap(({ lastMsg }) => lastMsg ?? [])
    // What is still to be sent has the time of the device.
    const heard = last.filter(({ flow, status }) => flow === 1 || status === 'success')
    return Math.max(0, ...heard.map(({ time = 0 }) => time))
  }

  /**
   * Takes in what the messaging service reports: several sessions are all there are, a single one has changed. With
   * `keepsUnread` it is known already how much of it is unread.
   */
  receiveSession(incoming?: IMSession[], keepsUnread: boolean | 0 | 1 = false) {
    if (!incoming) return
    const stored = this.sessions
    const known = new Map(stored?.map((session) => [session.id, session]))
    const merged = incoming.map((session) => merge(session, known.get(session.id), !!keepsUnread))
    const [single] = merged

    if (merged.length < 2 && !single?.lastMsg) return stored?.length ? this.publish(stored) : this.store([])
    if (merged.length > 1 || !stored?.length) {
      this.publish(merged)
      return this.refreshNames()
    }
    const { lastMsg } = known.get(single.id) ?? {}
    const isSameMessage = lastMsg && lastMsg.id === single.lastMsg?.id
    const others = stored.filter(({ id }) => id !== single.id)
    others.splice(isSameMessage ? stored.findIndex(({ id }) => id === single.id) : 0, 0, single)
    this.publish(others)
    if (!known.has(single.id)) this.refreshNames()
  }

  /** Changes one session where it stands; does nothing when there is none of that id. */
  change(id: string, change: Partial<IMSession>) {
    const { sessions } = this
    const session = sessions?.find((candidate) => candidate.id === id)
    if (!sessions || !session) return
    Object.assign(session, change)
    this.publish(sessions)
  }
  remove(id: string) {
    const { sessions } = this
    if (sessions) this.publish(sessions.filter((session) => session.id !== id))
  }
  /** A session has a new last message. */
  setLastMessage(id: string, lastMsg: IMMessage) {
    const session = this.sessions?.find((candidate) => candidate.id === id)
    const lastMsgTime = lastMsg.time ?? session?.lastMsgTime
    if (session) this.receiveSession([{ ...session, lastMsg, lastMsgTime }])
  }

  private store(sessions: IMSession[]) {
    this.caches.getStorageCache().set(SESSION_LIST, sessions.map(light))
  }
  private publish(sessions: IMSession[]) {
    this.store(sessions)
    this.broadcasts.doSend('SESSION_LIST', this.sessions ?? [])
    this.broadcasts.doSend('unreadImMessage', unreadIn(sessions))
  }

  /** Asks how the people and groups are called; the answers hold for the sessions that there are by then. */
  private refreshNames() {
    const idsOf = (wanted: number) =>
      (this.sessions ?? []).filter(({ scene }) => scene === wanted).map(({ id }) => id)
    const [people, teams] = [idsOf(0), idsOf(1)]
    const { account } = this
    if (people.length)
      this.names.getUsersInfo(
        JSON.stringify(people),
        null,
        this.named((users, { id }) => {
          const { userPhoto, userPetname } = users[id] ?? {}
          return users[id] && { sessionIcon: userPhoto, petname: userPetname }
        }),
        () => {},
      )
    if (teams.length && account)
      this.names.getGroupsInfo(
        teams,
        account,
        this.named((groups, { id }) => {
          const { icon, tname, muteTeam } = groups[id] ?? {}
          return groups[id] && { sessionIcon: icon, petname: tname, muteTeam }
        }),
      )
  }
  private named<T>(nameOf: (names: T, session: IMSession) => Partial<IMSession> | undefined) {
    return this.current.whileSame((names: T) => {
      const sessions = this.sessions
      if (sessions) this.publish(sessions.map((session) => ({ ...session, ...nameOf(names, session) })))
    }, 'user')
  }
}

/** What the service doesn't know of a session is kept: names, mentions, what the user has set. */
function merge(incoming: IMSession, known: IMSession | undefined, keepsUnread: boolean): IMSession {
  const { extension, ...session } = incoming
  const said = Object.entries(session).filter(([, value]) => value !== undefined && value !== null)
  const atMsg = extension?.atMsg ?? session.atMsg ?? known?.atMsg
  return {
    ...(known as IMSession),
    ...Object.fromEntries(said),
    ...(known && { petname: known.petname, sessionIcon: known.sessionIcon }),
    ...(known && keepsUnread && { unreadCount: known.unreadCount }),
    ...(atMsg && { atMsg }),
  }
}

/** A picture on its way is too large for the device's store. */
function light(session: IMSession): IMSession {
  const { lastMsg } = session
  if (!lastMsg?.filePath) return session
  return { ...session, lastMsg: { ...lastMsg, filePath: undefined, attach: undefined } }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SessionListService: SessionListService
  }
}

VumoModule()
  .group('vumo.helvaran.im.sessions')
  .type('service')
  .name('SessionListService')
  .params(['CacheServiceBus', 'Current', 'VumoBroadcastService', 'MessageService'])
  .action((...services) => new SessionListService(...services))
  .build()
