/*
 * Lists the reports that the current hospital holds for the current patient, page by page, and
 * lets the user change the number they are found by. A load first needs the hospital's modes,
 * handed over by the entry or asked for once, and then sends the query. The first page's answer
 * goes through take into reply, mode, selectedNumber and the daily query flag, and the getters for
 * the screen read from these. A new choice, a tab or the daily switch changes one of the fields
 * first and then loads, because the query is built from the fields.
 */
import { now } from '@/common/dates'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { isCode } from '@/common/flags'
import { followPerson } from '@/common/follow_person'
import { leaveScreen, onBack } from '@/common/navigation'
import type { PageAnswer } from '@/common/PagedRows'
import type { CardInfo, Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { bridge, hasHost } from '@/vumo_framework/bridge'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalService } from '../hospital/HospitalService'
import {
  type HospitalReports,
  itemsIn,
  noticeParts,
  numberShown,
  numbersIn,
  notOpened,
  type ReportItem,
  reportsIn,
} from './hospital_reports'
import { byTime, ReportListScreen, type ReportListServices } from './ReportListScreen'
import type { ReportRecord } from './reports'
import { BY_CARD, BY_ID, BY_INPATIENT_NUMBER, BY_PHONE, switchSentence, tipsFor } from './report_tips'

/**
 * Merged into the shared Opened interface, which types what router.go hands over and what
 * router.opened gives back for these two screens.
 */
declare module '@/screen_framework/states' {
  interface Opened {
    /** How the current hospital finds reports, and the numbers to find them by. */
    index_hosp: {
      /** 0 not offered, 1 or 2 card number, 3 ID number, 4 phone number. */
      QUERY_TYPE?: Code
      /** The same for inpatient reports; 6 inpatient number. */
      QUERY_TYPE_INHOSPITAL?: Code
      CLINIC_NUM?: string
      INHOSPITAL_NUM?: string
      /** An inpatient number that was just added. */
      addNo?: string
      /** For whom and where the entry was opened: what came with it counts for nobody else. */
      isSameHospital?: () => boolean
      /**
       * Narrower than isSameHospital: it also marks the user and the patient. A change of patient
       * therefore keeps the modes but no longer sends the two numbers above.
       */
      isSamePerson?: () => boolean
    }
    details_page: { reportSupport: ReportItem[] }
  }
}

type QueryTypes = Partial<Record<'checkType' | 'inHospitalCheckType', Code>>

/**
 * These values are also what switchPage takes and what is sent as REPORT_SOURCE.
 */
const CLINIC = 0
const INPATIENT = 1
/** Whoever has read a report finds the list as it was left. */
const REPORTS = ['lab_detail', 'exam_detail']

/** The patient's reports at the current hospital, found by the number that it wants. */
export class ReportMultipleHospController extends ReportListScreen {
  reportSource: 0 | 1 = CLINIC
  /**
   * The answer to the last first page; null before one has come, after forget and after a first
   * page that failed. Later pages do not replace it.
   */
  reply: HospitalReports | null = null
  isChoosingNumber = false
  /** Where the modes were asked for; those that were handed over count first. */
  private modes: { clinic?: Code; inpatient?: Code } | null = null
  /**
   * Sent as KEY_NO when the mode works with a number. findBy sets it ahead of the answer, and take
   * then replaces it with the number that the answer marks as selected.
   */
  private selectedNumber = ''
  /** By what the reports were found last: it stays when an answer is lost. */
  private mode?: Code
  /**
   * Set to 1 by twentyFour for inpatient reports and sent with each query until the next ENTER
   * puts it back to 0.
   */
  private IS_REQUEST_T: 0 | 1 = 0
  private wasEntered = false
  private IS_AGREE_HV_QUERY: Code = ''
  private readonly opened

  constructor(
    services: ReportListServices,
    listeners: VumoListenerRegister,
    private readonly hospitals: HospitalService,
  ) {
    super('index_hosp', services)
    const { router, monitor, current } = services
    const opened = (this.opened = router.opened('index_hosp'))
    // The marks are kept on the entry, and ??= leaves existing ones alone. If the screen is built
    // again from the same entry after a change of patient, the first marks still count; fresh ones
    // would make the old numbers pass as those of the new patient.
    opened.isSameHospital ??= current.mark('hospital')
    opened.isSamePerson ??= current.mark('user', 'hospital', 'patient')
    this.takeModes()
    // After a change of person the modes are judged again: at the same hospital they are taken
    // from the entry, at another they become null and the next load asks for them.
    followPerson({ forget: () => this.takeModes() })
    listeners.regist({
      when: 'ENTER',
      direction: 'both',
      action: () => {
        monitor.record('countReportMultipleHospVisit', 'report_multiple')
        this.IS_REQUEST_T = 0
        // A number just added has to be in place before the load below, which sends it. It is then
        // removed from the entry so that a later ENTER does not choose it again.
        if (opened.addNo) this.findBy(opened.addNo)
        opened.addNo = undefined
        // The list has begun to load by itself when the screen is entered first.
        if (this.wasEntered && !REPORTS.includes(router.ahead ?? '')) this.reports.load()
        this.wasEntered = true
      },
    })
    // Inside the host the web view is closed. Elsewhere someone who came through the login goes to
    // the main tab, since a step back would show the login again.
    onBack(() => {
      if (hasHost()) bridge.closeWebview({})
      else if (router.behind === 'login') router.go('home->MAIN_TAB')
      else leaveScreen()
    })
  }

  /**
   * Empties what belongs to the person. The modes and the tab depend on the hospital and are left
   * to takeModes.
   */
  protected forget() {
    super.forget()
    this.reply = null
    this.selectedNumber = ''
    this.mode = undefined
    this.IS_AGREE_HV_QUERY = ''
    this.isChoosingNumber = false
  }

  // How the hospital finds reports

  private takeModes() {
    const { QUERY_TYPE, QUERY_TYPE_INHOSPITAL, isSameHospital } = this.opened
    // The templates turn a 0 into '0', which is truthy, so 'not offered' counts as known while a
    // missing value does not. With 0 and 3 the modes are taken over; with 1 and nothing for
    // inpatient reports they stay null, and load asks the hospital.
    const isKnown = isSameHospital?.() && `${QUERY_TYPE ?? ''}` && `${QUERY_TYPE_INHOSPITAL ?? ''}`
    this.modes = isKnown ? { clinic: QUERY_TYPE, inpatient: QUERY_TYPE_INHOSPITAL } : null
    this.chooseSource()
  }
  private chooseSource() {
    // Opens on the inpatient tab when clinic reports are not offered: 0 and 3 give INPATIENT, 1
    // and 6 give CLINIC.
    this.reportSource = isCode(this.modes?.clinic, 0) ? INPATIENT : CLINIC
  }
  /** Both kinds of report are offered. */
  get isQueryInhosOpen() {
    // Stays false until the modes are known, so the choice of tabs is not offered too early.
    return !!this.modes && !isCode(this.modes.clinic, 0) && !isCode(this.modes.inpatient, 0)
  }
  get reportSourceShow() {
    const text = textsOf('index_hosp')
    return this.reportSource === INPATIENT
      ? text('hospitalReport', '住院检查检验单')
      : text('clinicReport', '门诊检查检验单')
  }

  switchPage(source: number) {
    if (source === this.reportSource) return
    // Anything but 1 counts as clinic, so the field keeps to its two values.
    this.reportSource = source === INPATIENT ? INPATIENT : CLINIC
    this.reports.loadOther()
  }

  protected load(page: number, answer: PageAnswer<ReportRecord>) {
    // One guard is taken per load and passed on, so the question for the modes and the query after
    // it count as the same request.
    const isNewest = this.ifNewest()
    if (this.modes) return this.loadReports(page, answer, isNewest)
    this.hospitals.getParamValueByName<QueryTypes>(
      this.current.hospital.id,
      'checkType,inHospitalCheckType',
      isNewest(({ success, data }: ServerResult<QueryTypes | undefined>) => {
        // The modes stay null here, so the next load asks for them again.
        if (!success || !data) return answer.fail()
        this.modes = { clinic: data.checkType, inpatient: data.inHospitalCheckType }
        // Has to come before loadReports, which sends reportSource: a hospital with inpatient
        // reports only would otherwise be asked for clinic ones.
        this.chooseSource()
        this.loadReports(page, answer, isNewest)
      }),
      isNewest(answer.fail),
    )
  }

  private loadReports(
    page: number,
    answer: PageAnswer<ReportRecord>,
    isNewest: ReturnType<ReportMultipleHospController['ifNewest']>,
  ) {
    const { modes, opened, current } = this
    // With 0 for both kinds no query is sent at all.
    if (isCode(modes?.clinic, 0) && isCode(modes?.inpatient, 0)) return this.refuseAll(answer)
    const isFirst = page === 1
    // KEY_NO goes by mode and not by reply, because a failed first page sets reply to null. The
    // first query sends '' as no mode is known yet; after an answer with mode 6 and number
    // ZY240902, a retry following a failure still sends ZY240902. When isSamePerson is false, the
    // spread adds no keys, so the two typed numbers are absent and not merely empty.
    this.services.service.loadDataHosp(
      page,
      {
        REPORT_SOURCE: this.reportSource,
        USER_VS_ID: current.patient.USER_VS_ID,
        KEY_NO: isCode(this.mode, ...BY_CARD, BY_INPATIENT_NUMBER) ? this.selectedNumber : '',
        IS_REQUEST_T: this.IS_REQUEST_T,
        IS_AGREE_HV_QUERY: this.IS_AGREE_HV_QUERY,
        // Typed for this very visit.
        ...(opened.isSamePerson?.() && {
          CLINIC_NUM: opened.CLINIC_NUM,
          INHOSPITAL_NUM: opened.INHOSPITAL_NUM,
        }),
      },
      isNewest(({ success, message, data }) => {
        if (!success) {
          // A later page that is refused leaves the number, the notice and the tips of the first
          // page standing.
          if (isFirst) {
            this.reply = null
            this.explain({ tips: '', emptyText: '' })
          }
          return answer.refuse(textsOf('commonText')('networkErrorMsg', '网络异常，请稍后重试！'))
        }
        const rows = reportsIn(data)
        answer.rows(rows)
        // Missing data becomes an empty object, so reply is not null after a successful first
        // page.
        if (isFirst) this.take(data ?? {}, message, !!rows.length)
      }),
      isNewest(() => {
        // mode and selectedNumber are left as they are, so that trying again asks for the same
        // number.
        if (isFirst) this.reply = null
        answer.fail()
      }),
    )
  }

  private refuseAll(answer: PageAnswer<ReportRecord>) {
    const content = '此功能暂未开放，敬请期待！'
    answer.refuse(content)
    // The list carries the refusal in any case; the dialog is added only while the screen is
    // shown.
    if (this.$isShown)
      this.services.message.message({
        title: '提示',
        content,
        okText: textsOf('home->MAIN_TAB')('iKnow', '我知道了'),
      })
  }

  /**
   * The order matters: hasDailyQuery reads both reply and check, so these two are brought up to
   * date before the daily flag is worked out.
   */
  private take(reply: HospitalReports, message: string | undefined, hasRows: boolean) {
    this.reply = reply
    this.mode = reply.QUERY_TYPE
    this.check.take(reply.IS_SHOW_REPORT_MESSAGE_CHECK)
    // The server's 1 counts only where the daily query is offered; otherwise the flag is 0 even if
    // the answer says 1.
    this.IS_AGREE_HV_QUERY = this.hasDailyQuery && isCode(reply.IS_AGREE_HV_QUERY, 1) ? 1 : 0
    // Should several numbers be marked as selected, the last one wins. With none marked the chosen
    // number becomes ''.
    const selected = numbersIn(reply)
      .filter(({ IS_SELECTED }) => isCode(IS_SELECTED, 1))
      .pop()
    this.selectedNumber = selected?.NUMBER_NO ?? ''
    const lead = textsOf('index_hosp')('preNewLookInfo', '如需查看其他医院的最新检查检验记录，请')
    const found = { message, offer: reply, hasRows, cardNo: this.selectedNumber }
    const tips = tipsFor(found, this.current, switchSentence(lead))
    this.explain(tips ?? { tips: '', emptyText: '' })
  }

  get groups() {
    const text = textsOf('index_hosp')
    const today = now()
    const start = today.subtract(1, 'month')
    // With today as 15 May, a report of 20 April is after 15 April and fits the second group. One
    // of 10 April passes no test, and the last group's own test never holds.
    return byTime(this.reports.rows, [
      [text('today', '今天'), (date) => date.isSame(today, 'day')],
      [text('lastMonth', '近一个月'), (date) => date.isAfter(start)],
      [text('earlier', '更早'), () => false],
    ])
  }

  // The number that the reports are found by

  get number() {
    return this.reply && numberShown(this.reply, this.selectedNumber, this.current.patient)
  }
  get isByInpatientNumber() {
    return isCode(this.reply?.QUERY_TYPE, BY_INPATIENT_NUMBER)
  }
  get canChooseNumber() {
    // Asks reply and not mode, so nothing can be chosen while there is no answer, even though mode
    // is still remembered.
    return isCode(this.reply?.QUERY_TYPE, ...BY_CARD, BY_INPATIENT_NUMBER)
  }
  get numbers(): CardInfo[] {
    // Renamed to the fields of a card; selectItem gets such an item back and reads the number from
    // CARD_NO.
    return numbersIn(this.reply).map(({ NUMBER_NO, NUMBER_NAME }) => ({
      CARD_NO: NUMBER_NO,
      CARD_NAME: NUMBER_NAME,
    }))
  }
  get chosenNumber() {
    return this.selectedNumber
  }
  /** ID and phone number come with the proof of who the patient is. */
  get isByIdentity() {
    return isCode(this.reply?.QUERY_TYPE, BY_ID, BY_PHONE)
  }
  /**
   * Mode 6 or a card mode opens the choice, ID and phone number lead to the proof of identity, and
   * other modes do nothing.
   */
  showpatientCardNo() {
    if (this.canChooseNumber) this.isChoosingNumber = true
    else if (this.isByIdentity) this.goToAuth()
  }
  selectItem({ CARD_NO = '' }: CardInfo) {
    this.findBy(CARD_NO)
    this.reports.load()
  }
  /** The reports of another number go; by what the hospital finds them stays. */
  private findBy(selectedNumber: string) {
    // Read before clear and put back after it, so that the mode and the label of the number
    // survive while the old rows go. Without mode the next query would send an empty KEY_NO.
    const { reply, mode, IS_AGREE_HV_QUERY } = this
    if (!this.reports.isNew) this.reports.clear()
    Object.assign(this, { reply, mode, IS_AGREE_HV_QUERY, selectedNumber })
  }
  goAddInpatientNumberPage() {
    const { router, current } = this.services
    const mode = this.reply?.QUERY_TYPE
    if (isCode(mode, BY_INPATIENT_NUMBER))
      router.go('add_inpatient_number', {
        // The added number comes back on the entry as addNo, where the ENTER action picks it up
        // and loads by it.
        onChosen: (addNo) => void router.returnTo('index_hosp', { addNo }),
      })
    else if (isCode(mode, ...BY_CARD)) router.go('patient_card_add', { patient: current.patient })
    else if (this.isByIdentity) this.goToAuth()
  }

  // What the hospital offers besides

  /** What can't be looked up there. */
  get notice() {
    // Stays empty while the patient still has to be checked.
    return this.reply && !this.check.isNeeded ? notOpened(this.reply, this.reportSource === INPATIENT) : ''
  }
  get items() {
    return itemsIn(this.reply)
  }
  goDetailsPage() {
    if (this.items.length) this.services.router.go('details_page', { reportSupport: this.items })
  }

  /** The hospital can be asked again for a day, with a message when there is something. */
  get hasDailyQuery() {
    return !this.check.isNeeded && isCode(this.reply?.IS_AGREE_XIAOLAN_SHOW, 1)
  }
  get isDailyQueryOn() {
    return isCode(this.IS_AGREE_HV_QUERY, 1)
  }
  /** What the daily query has done so far. */
  get dailyState() {
    const text = textsOf('index_hosp')
    const { JOB_SYN_COUNT, LAST_SEND_TIME } = this.reply ?? {}
    if (!this.isDailyQueryOn) return ''
    // A count of 1 without a time gives '已查询1次'; a count of 0 or none leaves its part out, and the
    // separator appears only between two parts.
    return [
      Number(JOB_SYN_COUNT) ? text('queried', '已查询{{count}}次', { count: JOB_SYN_COUNT }) : '',
      LAST_SEND_TIME ? text('lastSent', '上次短信：{{time}}', { time: LAST_SEND_TIME }) : '',
    ]
      .filter(Boolean)
      .join(' · ')
  }
  get dailyNotice() {
    return noticeParts(this.reply)
  }
  /**
   * Without IS_CHECK_PASS the server's message is shown and nothing changes. Otherwise the flag is
   * flipped before the load, because the query carries it, and the answer then sets it anew in
   * take.
   */
  twentyFour() {
    if (!isCode(this.reply?.IS_CHECK_PASS, 1))
      return this.services.message.broadcast({ content: this.reply?.MESSAGE })
    if (this.reportSource === INPATIENT) this.IS_REQUEST_T = 1
    this.IS_AGREE_HV_QUERY = this.isDailyQueryOn ? 0 : 1
    this.reports.load()
  }
}

// The names are handed over by position: the first six become the services object, and the rest
// must stay in the order of the constructor's last two parameters.
VumoModule()
  .group('vumo.helvaran.report.multiple.hosp.controller')
  .type('controller')
  .name('ReportMultipleHospController')
  .params([
    'Router',
    'Current',
    'ReportMultipleService',
    'AuthenticationService',
    'VumoMessageService',
    'OperationMonitor',
    'VumoListenerRegister',
    'HospitalService',
  ])
  .action(
    (router, current, service, authentication, message, monitor, ...rest) =>
      new ReportMultipleHospController(
        { router, current, service, authentication, message, monitor },
        ...rest,
      ),
  )
  .build()
