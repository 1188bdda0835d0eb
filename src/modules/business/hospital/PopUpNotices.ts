/*
 * Holds the notices shown over the home tab, with their remaining time, their deletion and the
 * screens they lead to. Loading is asked of NoticeCenterService, and the rows come back through
 * the handler that the constructor sets there. A single countdown runs for all rows, and each
 * row's time is derived from it. The number of rows is copied to appScope.noticeNum when they
 * arrive and when one is deleted.
 */
import { isCode } from '@/common/flags'
import { clockText, Countdown } from '@/common/Countdown'
import { lateForUser } from '@/common/late'
import type { KeepsPerson } from '@/common/person'
import { answerNow } from '@/screen_framework/answers'
import { parsed } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeService } from '../home/HomeService'
import { type GuideWindowNotice, NoticeCenterService } from '../home/NoticeCenterService'

type LinkParams = Partial<Record<'HOSPITAL_ID' | 'REG_ID' | 'CLINIC_NO' | 'ORDER_NO', string>>

/**
 * Both addresses open the same report screen; a notice of type 4 with another one has no link.
 */
const REPORTS = ['VUMH.view.report.LabInfo', 'VUMH.view.report.ExamInfo']

const bills = lateForUser(
  'ClinicPaymentReviseService',
  () => import('../my_wallet/clinic_payment/ClinicPaymentReviseService'),
)

/**
 * A COUNT_DOWN that is missing or no number becomes NaN, which is not above 0, so such a notice
 * does not count.
 */
const countsDown = ({ MESSAGE_ID, COUNTDOWN_FLAG, COUNT_DOWN }: GuideWindowNotice) =>
  !isCode(MESSAGE_ID, 0) && isCode(COUNTDOWN_FLAG, 1) && Number(COUNT_DOWN) > 0

/** Short notices over the home tab. Some count down, most lead to a screen. */
export class PopUpNotices extends Live implements KeepsPerson {
  rows: GuideWindowNotice[] = []
  isShown = false
  isRefreshing = false
  /**
   * The seconds the shared countdown started with; less what is left of it, they give the time
   * passed since the rows arrived.
   */
  private longest = 0
  private readonly countdown = new Countdown()

  constructor(
    private readonly center: NoticeCenterService,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly appScope: AppScope,
    private readonly router: Router,
    private readonly home: HomeService,
  ) {
    super()
    // The center has one such handler, so setting it elsewhere would cut this list off from its
    // rows.
    center.loadNoticeSucess = (data, show) => this.take(data?.rows ?? [], show)
  }

  show() {
    this.center.loadNotice(true)
  }
  refresh() {
    this.center.loadNotice(false, () => (this.isRefreshing = false))
  }

  close() {
    // Rows and countdown go on, so the times still fit when the list is shown again.
    this.isShown = false
  }
  /** The home tab is left. */
  stop() {
    this.close()
    this.countdown.stop()
  }

  /**
   * Stopping alone would keep the rows, and the next person could see them.
   */
  forgetPerson() {
    this.stop()
    this.rows = []
  }

  delNotice({ MESSAGE_ID: msgId }: GuideWindowNotice) {
    this.message.confirm({
      title: this.i18n.get('commonText.confirmTitle', '温馨提示'),
      content: this.i18n.get('home->MAIN_TAB.sureDelete', '您确认要删除？'),
      okText: this.i18n.get('commonText.deleteMsg', '删除'),
      isLoss: true,
      // The row goes only in the callback of the deletion, not as soon as the user agrees.
      onSelect: (isOk) => isOk && this.center.delNotice({ msgId }, () => this.drop(msgId)),
    })
  }

  /** Nothing for a notice that does not count down. */
  timeLeft(notice: GuideWindowNotice): string | undefined {
    if (!countsDown(notice)) return undefined
    // With notices of 90 and 30 seconds the countdown starts at 90. When 70 are left, 20 have
    // passed, and the shorter notice has 10 to go.
    const seconds = Math.floor(Number(notice.COUNT_DOWN)) - (this.longest - this.countdown.left)
    // A shorter notice runs out before the shared countdown does and then stays at 00:00.
    return seconds > 0 ? clockText(seconds) : '00:00'
  }

  noticeLookMore(notice: GuideWindowNotice) {
    // Closed first, so that the list does not lie over the screen that opens; a notice without a
    // link just closes it.
    this.close()
    this.linkOf(notice)?.()
  }

  /** What opens the notice's screen, if it has one. */
  linkOf({ MESSAGE_TYPE, URL, URL_PARAMETER }: GuideWindowNotice): (() => unknown) | null {
    // Decided before the parameters are read, because a report notice needs none.
    if (isCode(MESSAGE_TYPE, 4)) return URL && REPORTS.includes(URL) ? () => this.openReports() : null
    const link = parsed<LinkParams>(URL_PARAMETER)
    // This also holds for type 2, though its screen uses none of the parameters.
    if (!link) return null
    const { HOSPITAL_ID, REG_ID, ORDER_NO } = link
    switch (String(MESSAGE_TYPE)) {
      case '1':
      case '5':
        return () => this.router.go('appointment_regist_detil', { RECORD: { HOSPITAL_ID, REG_ID } })
      case '2':
        return () => this.home.goQueueView()
      case '3':
        return () => this.openBills(link)
      case '7':
        return () => this.router.go('paid_record', { params: { PLACE: '1', ORDER_NO, HOSPITAL_ID } })
      default:
        return null
    }
  }

  private take(rows: GuideWindowNotice[], show: boolean) {
    // Works on copies, turning the dashes of CREATE_DATE into slashes; a row without a date keeps
    // none.
    this.rows = rows.map((row) => ({ ...row, CREATE_DATE: row.CREATE_DATE?.replace(/-/g, '/') }))
    this.appScope.noticeNum = rows.length
    // The leading 0 covers a list where nothing counts down, for which Math.max would give
    // -Infinity.
    this.longest = Math.max(
      0,
      ...rows.filter(countsDown).map(({ COUNT_DOWN }) => Math.floor(Number(COUNT_DOWN))),
    )
    this.countdown.start(this.longest)
    // If the user has left the screen before the reply, the rows are kept but do not pop up
    // elsewhere. A load that is not meant to show leaves an open list open.
    if (show && !answerNow().hasLeft) this.isShown = true
  }

  private drop(msgId: string) {
    this.rows = this.rows.filter(({ MESSAGE_ID }) => MESSAGE_ID !== msgId)
    this.appScope.noticeNum = this.rows.length
    // When the last row is gone the list is asked for again, without popping up.
    if (!this.rows.length) this.center.loadNotice(false)
  }

  private openReports() {
    this.router.go('report_multiple', { IS_TAP_TAB: 'REC' })
  }

  private openBills({ HOSPITAL_ID, CLINIC_NO }: LinkParams) {
    // The service's answer names the state to open, so the screen is not known until it arrives.
    // The notice's hospital is passed under both names.
    bills((service) =>
      service.isMedicalInsurance(2, (state) => {
        this.router.go(state, { HOSPITALID_TREE: HOSPITAL_ID, fromRecordHospitalId: HOSPITAL_ID, CLINIC_NO })
      }),
    )
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PopUpNotices: PopUpNotices
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.pop_up_notices')
  .type('service')
  .name('PopUpNotices')
  .params([
    'NoticeCenterService',
    'VumoMessageService',
    'VumoI18nService',
    'AppScope',
    'Router',
    'HomeService',
  ])
  .action((...services) => new PopUpNotices(...services))
  .build()
