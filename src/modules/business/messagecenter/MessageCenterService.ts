import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus, isYes } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode, isSameId } from '@/common/flags'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { byReadFlag, latest, NoticeLists, type NoticeList, READ, UNREAD } from './notice_lists'
import type { NoticeMessage, NoticeStore } from './notices'

const CENTRE = '/messageCenter/action/MessageCenterActionC.jspx'
/** Types that concern the account, whichever patient it acts for. */
const ACCOUNT_TYPES = [7, 14, 29, 50, 51, 52, 54]
/** Of these fewer are kept. */
const RARE_TYPES = [7, 14, 29]
const MOST_RARE = 20

const isOfAccount = ({ MESSAGE_TYPE }: NoticeMessage) => isCode(MESSAGE_TYPE, ...ACCOUNT_TYPES)
/** The patient groups' notices lie in the same lists: they are left alone. */
const isForeign = ({ MESSAGE_SOURCE }: NoticeMessage) => isCode(MESSAGE_SOURCE, 2)
const isOwn = (notice: NoticeMessage) => !isForeign(notice)

/** The notices of the platform: the device keeps what it has fetched, and asks only for what is newer. */
export class MessageCenterService extends Live {
  private readonly lists: NoticeLists

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    caches: CacheServiceBus,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.lists = new NoticeLists(caches, {
      lists: [UNREAD, READ],
      isOwn,
      idOf: ({ MESSAGE_ID }) => String(MESSAGE_ID),
      isRare: ({ MESSAGE_TYPE }) => isCode(MESSAGE_TYPE, ...RARE_TYPES),
      mostRare: MOST_RARE,
    })
  }

  /**
   * The read ones (`readFlag` 1) lie on the device, the unread ones are brought up to date first. `onProblem` only when
   * there is nothing to show either: with what the server said, if it has answered.
   */
  queryMessages(
    showLoading: boolean,
    readFlag: 0 | 1,
    done: (notices: NoticeMessage[]) => void,
    onProblem?: (refusal: { message?: string } | null) => void,
  ) {
    const userId = this.current.user.USER_ID ?? ''
    const patientId = this.current.patient.USER_VS_ID ?? ''
    const view = (notices: NoticeMessage[]) =>
      this.filterMessagesByUserVsId(patientId, userId, notices).filter(({ isBare }) => !isBare)
    const show = (notices: NoticeMessage[]) => done(view(notices))
    const showKept = (refusal: { message?: string } | null) => {
      const kept = view(this.getLocalMessage(UNREAD))
      if (!kept.length && onProblem) return onProblem(refusal)
      if (refusal) this.message.refused(refusal)
      done(kept)
    }
    if (readFlag === 1) return show(this.getLocalMessage(READ))

    const { LAST_DATE, COMM_LAST_DATE } = this.getLocalMessage('LOCAL_MESSAGE')
    const {
      dates: [accountDate, patientDate],
      restore,
    } = this.lists.ask(
      {
        isOf: (notice) => isOwn(notice) && isOfAccount(notice) && isSameId(notice.USER_ID, userId),
        date: COMM_LAST_DATE?.[userId],
      },
      {
        isOf: (notice) =>
          !!patientId && isOwn(notice) && !isOfAccount(notice) && isSameId(notice.USER_VS_ID, patientId),
        date: LAST_DATE?.[patientId],
      },
    )
    this.http.connect<{ rows?: NoticeMessage[] } | null>({
      url: CENTRE,
      params: {
        op: 'queryMessagesList',
        USER_LAST_DATE: accountDate ?? '',
        LAST_DATE: patientDate ?? '',
        USER_ID: userId,
        USER_VS_ID: patientId || undefined,
      },
      showLoading,
      // What is somebody's is not kept after their log-off.
      onSuccess: this.current.whileSame((reply) => {
        const rows = reply.data?.rows ?? []
        if (!rows.length && !isYes(reply)) return showKept(reply)
        show(this.mergeMessages(restore(rows), patientId, userId))
      }, 'user'),
      onError: () => showKept(null),
    })
  }

  /** Keeps what has come, and how far the patient and the account have got; gives all unread notices. */
  mergeMessages(rows: NoticeMessage[], userVsId: string, userId: string) {
    if (!rows.length) return this.getLocalMessage(UNREAD)
    const [isUnread, isRead] = byReadFlag(rows)
    this.lists.merge(READ, isRead)
    const unread = this.lists.merge(UNREAD, isUnread)
    const { LAST_DATE, COMM_LAST_DATE } = this.getLocalMessage('LOCAL_MESSAGE')
    const ofPatient = latest(
      LAST_DATE?.[userVsId],
      rows.filter((row) => !isOfAccount(row)),
    )
    const ofAccount = latest(COMM_LAST_DATE?.[userId], rows.filter(isOfAccount))
    if (userVsId && ofPatient) this.applyLocalMessage('LAST_DATE', { ...LAST_DATE, [userVsId]: ofPatient })
    if (ofAccount) this.applyLocalMessage('COMM_LAST_DATE', { ...COMM_LAST_DATE, [userId]: ofAccount })
    return unread
  }

  /** Moves a notice to the list of the read or of the unread ones. */
  updateStatus(messageId: string, readFlag: 0 | 1) {
    this.lists.move({ MESSAGE_ID: messageId }, readFlag)
    this.tell({ op: 'updateMessageReadStatus', MESSAGE_ID: messageId, READ_FLAG: readFlag })
  }

  deleteMessage(messageId: string, readFlag: NoticeMessage['READ_FLAG']) {
    this.lists.remove(isCode(readFlag, 0) ? UNREAD : READ, { MESSAGE_ID: messageId })
    this.tell({ op: 'deleteMessageById', MESSAGE_ID: messageId })
  }

  /** One of the lists, or everything that is kept. */
  getLocalMessage(part: NoticeList): NoticeMessage[]
  getLocalMessage(part: 'LOCAL_MESSAGE'): NoticeStore
  getLocalMessage(part: NoticeList | 'LOCAL_MESSAGE') {
    return part === 'LOCAL_MESSAGE' ? this.lists.all : this.lists.get(part)
  }
  applyLocalMessage<P extends keyof NoticeStore>(part: P, value: NoticeStore[P]) {
    this.lists.set(part, value)
  }

  /** What the account sees while it acts for the patient. */
  filterMessagesByUserVsId(userVsId: string, userId: string, notices: NoticeMessage[]) {
    return notices.filter(
      (notice) =>
        isOwn(notice) &&
        ((!!userVsId && isSameId(notice.USER_VS_ID, userVsId)) ||
          (isOfAccount(notice) && isSameId(notice.USER_ID, userId))),
    )
  }

  /** The text of an "html" notice. */
  getHtml(messageId: string, done: (html: string) => void) {
    this.http.connect<string>({
      url: CENTRE,
      params: { op: 'queryHtmlMessageById', MESSAGE_ID: messageId },
      refusal: 'TOAST',
      onSuccess: ({ data }) => done(data),
    })
  }

  /** What the device keeps holds, whatever becomes of this. */
  private tell(params: { op: string; MESSAGE_ID: string; READ_FLAG?: number }) {
    this.http.inBackground(() => this.http.connect({ url: CENTRE, params, showLoading: false }))
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MessageCenterService: MessageCenterService
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.messageCenter.service')
  .type('service')
  .name('MessageCenterService')
  .params(['Current', 'HttpServiceBus', 'CacheServiceBus', 'VumoMessageService'])
  .action((...services) => new MessageCenterService(...services))
  .build()
