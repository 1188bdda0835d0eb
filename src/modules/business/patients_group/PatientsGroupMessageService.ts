import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type NoticeMessage, NOTICES, type NoticeStore } from '../messagecenter/notices'

/** Types that concern the account, whichever patient it acts for. */
const ACCOUNT_TYPES = [7, 14, 29, 50, 51, 52, 54, 55, 56, 57, 66, 67]

/** The notices of the message tab: from the message centre and from the patient groups. */
export class PatientsGroupMessageService extends Live {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly appScope: AppScope,
  ) {
    super()
  }

  /**
   * Counts what lies unread here and on both servers into the tab bar's badge, as the answers arrive. The messages of the
   * account may have been counted up to `age` seconds ago.
   */
  loadUnreadMessageNum(done?: () => void, age = 0) {
    const userId = this.current.user.USER_ID ?? ''
    const patientId = this.current.patient.USER_VS_ID ?? ''
    const { LAST_DATE, COMM_LAST_DATE } = this.store
    const accountDate = COMM_LAST_DATE?.[userId]

    const local = this.loadLocalUnreadMessageNum(userId, patientId)
    this.appScope.unreadMessageCount = local
    this.loadAppUnreadMessage(LAST_DATE?.[patientId], accountDate, age, (centre) => {
      this.appScope.unreadMessageCount = local + centre
      this.loadPatientsGroupMsgNum(accountDate, (groups) => {
        this.appScope.unreadMessageCount = local + centre + groups
        done?.()
      })
      this.appScope.OperationMonitor?.record('msgMessageInfo', 'message->MAIN_TAB')
    })
  }

  loadLocalUnreadMessageNum(userId: string, patientId: string) {
    const { UNREAD_MESSAGE_DATA = [], WELCOME_MESSAGE_DATA = [] } = this.store
    const unread = [
      ...UNREAD_MESSAGE_DATA,
      ...WELCOME_MESSAGE_DATA.filter(({ READ_FLAG }) => Number(READ_FLAG) === 0),
    ]
    return this.filterMessagesByUserVsId(patientId, userId, unread).length
  }

  /** What the account sees while it acts for the patient. */
  filterMessagesByUserVsId(patientId: string, userId: string, notices: NoticeMessage[]) {
    return notices.filter((notice) => {
      const ofPatient = !!patientId && patientId !== '-1' && String(notice.USER_VS_ID) === patientId
      const ofAccount = notice.MESSAGE_SOURCE === 2 || ACCOUNT_TYPES.includes(Number(notice.MESSAGE_TYPE))
      return ofPatient || (ofAccount && isSameId(notice.USER_ID, userId))
    })
  }

  /** A refusal says nothing of the count: it is not handed on. */
  private loadAppUnreadMessage(
    patientDate: string | undefined,
    accountDate: string | undefined,
    age: number,
    done: (count: number) => void,
  ) {
    this.http.connect<{ messageWindowNum: number; messageCenterNum: Code }>({
      url: '/messageCenter/action/MessageCenterActionC.jspx',
      params: { op: 'queryMessageNum', LAST_DATE: patientDate, USER_LAST_DATE: accountDate },
      showLoading: false,
      cache: age ? { by: 'TIME', value: age } : undefined,
      onSuccess: ({ success, data }) => {
        if (!success) return
        this.appScope.noticeNum = data.messageWindowNum
        done(Number(data.messageCenterNum) || 0)
      },
      onError: () => done(0),
    })
  }

  private loadPatientsGroupMsgNum(accountDate: string | undefined, done: (count: number) => void) {
    this.http.connect<{ MsgNum: Code }>({
      url: 'third:messageController/getMessageNum',
      params: { userLastDate: accountDate },
      showLoading: false,
      onSuccess: ({ success, data }) => success && done(Number(data.MsgNum) || 0),
      onError: () => done(0),
    })
  }

  private get store() {
    return this.caches.getStorageCache().get<NoticeStore>(NOTICES) ?? {}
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
