import dayjs from 'dayjs'
import { now } from '@/common/dates'
import { Current } from '@/common/Current'
import { isCode, isSameId } from '@/common/flags'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus, isYes } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { listOf } from '@/common/requests'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  byReadFlag,
  latest,
  LISTS,
  newestFirst,
  NoticeLists,
  READ,
  UNREAD,
  WELCOME,
} from '../messagecenter/notice_lists'
import type { NoticeMessage } from '../messagecenter/notices'

const CENTRE = '/messageCenter/action/MessageCenterActionC.jspx'
/** Types that concern the account, whichever patient it acts for. */
const ACCOUNT_TYPES = [7, 14, 29, 50, 51, 52, 54, 55, 56, 57, 66, 67]
const RARE_TYPES = [7, 14, 29]
const MOST_RARE = 40
/** So many days a welcome stays, whatever the user wants. */
const WELCOME_DAYS = 7

/** Notices that the device has kept from before say nothing of their source. */
const isOfGroups = ({ MESSAGE_SOURCE }: Pick<NoticeMessage, 'MESSAGE_SOURCE'>) => isCode(MESSAGE_SOURCE, 2)
const isOfAccount = (notice: NoticeMessage) =>
  isOfGroups(notice) || isCode(notice.MESSAGE_TYPE, ...ACCOUNT_TYPES)
const isWelcome = (notice: NoticeMessage) => isCode(notice.MESSAGE_TYPE, isOfGroups(notice) ? 1 : 14)

/** The notices of the message tab: from the message centre and from the patient groups. */
export class PatientsGroupMessageService extends Live {
  private readonly lists: NoticeLists

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    caches: CacheServiceBus,
    private readonly appScope: AppScope,
  ) {
    super()
    this.lists = new NoticeLists(caches, {
      lists: LISTS,
      isOwn: () => true,
      idOf: (notice) => `${isOfGroups(notice) ? 2 : 1}/${notice.MESSAGE_ID}`,
      isRare: (notice) => isOfGroups(notice) || isCode(notice.MESSAGE_TYPE, ...RARE_TYPES),
      mostRare: MOST_RARE,
    })
  }

  // What lies unread

  /**
   * Counts what lies unread here and on both servers into the tab bar's badge, as the answers arrive. The messages of the
   * account may have been counted up to `age` seconds ago.
   */
  loadUnreadMessageNum(done?: () => void, age = 0) {
    const { userId, patientId } = this
    const dates = this.dates
    const local = this.loadLocalUnreadMessageNum(userId, patientId)
    this.appScope.unreadMessageCount = local
    this.loadAppUnreadMessage(dates.ofPatient, dates.ofAccount, age, (centre) => {
      this.appScope.unreadMessageCount = local + centre
      this.loadPatientsGroupMsgNum(dates.ofGroups, (groups) => {
        this.appScope.unreadMessageCount = local + centre + groups
        done?.()
      })
      this.appScope.OperationMonitor?.record('msgMessageInfo', 'message->MAIN_TAB')
    })
  }

  loadLocalUnreadMessageNum(userId: string, patientId: string) {
    return this.filterMessagesByUserVsId(patientId, userId, this.unread).length
  }
  private get unread() {
    return [
      ...this.lists.get(WELCOME).filter(({ READ_FLAG }) => isCode(READ_FLAG, 0)),
      ...this.lists.get(UNREAD),
    ]
  }

  /** A refusal says nothing of the count: it is not handed on. */
  private loadAppUnreadMessage(
    patientDate: string | undefined,
    accountDate: string | undefined,
    age: number,
    done: (count: number) => void,
  ) {
    this.http.inBackground(() =>
      this.http.connect<{ messageWindowNum: number; messageCenterNum: Code } | null>({
        url: CENTRE,
        params: { op: 'queryMessageNum', LAST_DATE: patientDate, USER_LAST_DATE: accountDate },
        showLoading: false,
        cache: age ? { by: 'TIME', value: age } : undefined,
        onSuccess: ({ success, data }) => {
          if (!success) return
          this.appScope.noticeNum = data?.messageWindowNum ?? 0
          done(Number(data?.messageCenterNum) || 0)
        },
        onError: () => done(0),
      }),
    )
  }

  private loadPatientsGroupMsgNum(userLastDate: string | undefined, done: (count: number) => void) {
    this.http.inBackground(() =>
      this.http.connect<{ MsgNum: Code } | null>({
        url: 'third:messageController/getMessageNum',
        params: { userLastDate },
        showLoading: false,
        onSuccess: ({ success, data }) => success && done(Number(data?.MsgNum) || 0),
        onError: () => done(0),
      }),
    )
  }

  // The notices themselves

  /** Brings the notices up to date; `onFail` when neither server can be reached and there is nothing to show. */
  queryMessages(showLoading: boolean, done: (notices: NoticeMessage[]) => void, onFail?: () => void) {
    const { userId, patientId } = this
    const isHere = this.current.mark('user')
    const { ofPatient, ofAccount, ofGroups } = this.dates
    const {
      dates: [accountDate, patientDate],
      restore,
    } = this.lists.ask(
      {
        isOf: (notice) => !isOfGroups(notice) && isOfAccount(notice) && isSameId(notice.USER_ID, userId),
        date: ofAccount,
      },
      {
        isOf: (notice) => !!patientId && !isOfAccount(notice) && isSameId(notice.USER_VS_ID, patientId),
        date: ofPatient,
      },
    )
    const finish = this.current.whileSame(
      (hasAnswer: boolean) => {
        this.appScope.unreadMessageCount = this.loadLocalUnreadMessageNum(userId, patientId)
        const notices = this.queryLocalMessage(patientId, userId)
        if (!notices.length && !hasAnswer && onFail) onFail()
        else done(notices)
      },
      'user',
      'patient',
    )
    const askGroups = (hasAnswer: boolean) =>
      this.queryPatientsGroupMsg(showLoading, ofGroups, (isReached) => finish(hasAnswer || isReached))
    this.http.connect<{ rows?: NoticeMessage[] } | null>({
      url: CENTRE,
      params: {
        op: 'queryMessagesList',
        ...{ USER_LAST_DATE: accountDate, LAST_DATE: patientDate },
        ...{ USER_ID: userId, USER_VS_ID: patientId || undefined },
      },
      showLoading,
      onSuccess: (reply) => {
        // What is somebody's is not kept after their log-off.
        if (!isHere()) return
        const rows = listOf(reply.data?.rows)
        if (rows.length || isYes(reply)) this.mergeMessages(rows, patientId, userId, 1, restore)
        askGroups(true)
      },
      onError: () => askGroups(false),
    })
  }

  private queryPatientsGroupMsg(
    showLoading: boolean,
    userLastDate: string | undefined,
    done: (isReached: boolean) => void,
  ) {
    const { userId, patientId } = this
    const isHere = this.current.mark('user')
    const { dates, restore } = this.lists.ask({
      isOf: (notice) => isOfGroups(notice) && isSameId(notice.USER_ID, userId),
      date: userLastDate,
    })
    this.http.connect<NoticeMessage[] | null>({
      url: 'third:messageController/getMessageList',
      params: { userLastDate: dates[0] },
      showLoading,
      onSuccess: ({ data }) => {
        if (!isHere()) return
        const rows = listOf(data)
        if (data) this.mergeMessages(rows, patientId, userId, 2, restore)
        done(true)
      },
      onError: () => done(false),
    })
  }

  /** Keeps what a server has sent, and how far it has got with the patient and the account. */
  mergeMessages(
    sent: NoticeMessage[],
    patientId: string,
    userId: string,
    source: 1 | 2,
    restore = (rows: NoticeMessage[]) => rows,
  ) {
    const rows = restore(
      sent.map((row) => ({
        ...row,
        MESSAGE_SOURCE: source,
        CREATE_DATE: String(row.CREATE_DATE ?? '').replaceAll('/', '-') || undefined,
      })),
    )
    if (!rows.length) return
    const { ofGroups } = this.dates
    const [unread, read] = byReadFlag(rows.filter((row) => !isWelcome(row)))
    this.lists.merge(WELCOME, rows.filter(isWelcome))
    this.lists.merge(UNREAD, unread)
    this.lists.merge(READ, read)

    const { LAST_DATE, COMM_LAST_DATE, GROUP_LAST_DATE } = this.lists.all
    if (source === 2) {
      const date = latest(ofGroups, rows)
      return this.lists.set('GROUP_LAST_DATE', { ...GROUP_LAST_DATE, [userId]: date })
    }
    const ofPatient = latest(
      LAST_DATE?.[patientId],
      rows.filter((row) => !isOfAccount(row)),
    )
    const ofAccount = latest(COMM_LAST_DATE?.[userId], rows.filter(isOfAccount))
    if (patientId && ofPatient) this.lists.set('LAST_DATE', { ...LAST_DATE, [patientId]: ofPatient })
    if (ofAccount) this.lists.set('COMM_LAST_DATE', { ...COMM_LAST_DATE, [userId]: ofAccount })
  }

  /** What the device has: the welcomes, then what is unread, then the rest, each the newest first. */
  queryLocalMessage(patientId = this.patientId, userId = this.userId) {
    const kept = LISTS.flatMap((list) => this.lists.get(list))
    return this.filterMessagesByUserVsId(patientId, userId, kept).filter(({ isBare }) => !isBare)
  }
  /** The newest one that is unread. */
  get newest() {
    const unread = this.filterMessagesByUserVsId(this.patientId, this.userId, this.unread)
    return newestFirst(unread).find(({ isBare }) => !isBare)
  }
  /** Only a welcome of these days can't be deleted. */
  canDelete(notice: NoticeMessage) {
    const age = now().startOf('day').diff(dayjs(notice.CREATE_DATE).startOf('day'), 'day')
    return !isWelcome(notice) || !(age < WELCOME_DAYS)
  }

  /** A welcome stays where it is, read or not. */
  updateStatus(notice: NoticeMessage, readFlag: 0 | 1) {
    if (!isWelcome(notice)) this.lists.move(notice, readFlag)
    else this.lists.change(WELCOME, notice, { READ_FLAG: readFlag })
    this.appScope.unreadMessageCount = Math.max(0, this.appScope.unreadMessageCount + (readFlag ? -1 : 1))
  }
  deleteMessage(notice: NoticeMessage) {
    const isUnread = isCode(notice.READ_FLAG, 0)
    this.lists.remove(isWelcome(notice) ? WELCOME : isUnread ? UNREAD : READ, notice)
    if (isUnread) this.appScope.unreadMessageCount = Math.max(0, this.appScope.unreadMessageCount - 1)
  }

  /** What the account sees while it acts for the patient. */
  filterMessagesByUserVsId(patientId: string, userId: string, notices: NoticeMessage[]) {
    return notices.filter((notice) => {
      const ofPatient = !!patientId && patientId !== '-1' && String(notice.USER_VS_ID) === patientId
      return ofPatient || (isOfAccount(notice) && isSameId(notice.USER_ID, userId))
    })
  }

  private get userId() {
    return this.current.user.USER_ID ?? ''
  }
  private get patientId() {
    return this.current.patient.USER_VS_ID ?? ''
  }
  /** Until when each server has told of its notices. */
  private get dates() {
    const { LAST_DATE, COMM_LAST_DATE, GROUP_LAST_DATE } = this.lists.all
    const { userId, patientId } = this
    const ofAccount = COMM_LAST_DATE?.[userId]
    // Earlier versions kept one date for both.
    const hadGroups = LISTS.some((list) => this.lists.get(list).some(isOfGroups))
    return {
      ofPatient: LAST_DATE?.[patientId],
      ofAccount,
      ofGroups: GROUP_LAST_DATE?.[userId] ?? (hadGroups ? ofAccount : undefined),
    }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PatientsGroupMessageService: PatientsGroupMessageService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.patients_group_message.service')
  .type('service')
  .name('PatientsGroupMessageService')
  .params(['Current', 'HttpServiceBus', 'CacheServiceBus', 'AppScope'])
  .action((...services) => new PatientsGroupMessageService(...services))
  .build()
