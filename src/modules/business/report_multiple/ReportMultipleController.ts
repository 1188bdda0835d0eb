import { now } from '@/common/dates'
import { leaveScreen, onBack } from '@/common/navigation'
import type { PageAnswer } from '@/common/PagedRows'
import { ScrollArea } from '@/common/ScrollArea'
import { escapeMarkup, textsOf } from '@/common/text'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { byTime, ReportListScreen, type ReportListServices } from './ReportListScreen'
import type { ReportRecord } from './reports'
import { switchSentence, tipsFor } from './report_tips'

declare module '@/screen_framework/states' {
  interface Opened {
    report_multiple: {
      /** "HOS": opened as a hospital's own reports, "REC": as those of all. */
      IS_TAP_TAB?: 'HOS' | 'REC'
      /** A typed number of a visit card; reports are fetched by it once. */
      queryObj?: { card_no: string }
    }
  }
}

/** The patient's reports from all hospitals. */
export class ReportMultipleController extends ReportListScreen {
  private readonly opened

  constructor(services: ReportListServices, listeners: VumoListenerRegister) {
    super('report_multiple', services)
    const { router, monitor } = services
    this.opened = router.opened('report_multiple')
    listeners.regist({
      when: 'ENTER',
      direction: 'both',
      action: () => {
        monitor.record('countReportMultipleVisit', 'report_multiple')
        if (this.opened.queryObj && !this.reports.isNew) this.reports.load()
      },
    })
    onBack(() => {
      if (router.behind === 'login') router.go('zerede->MAIN_TAB.medicalGuide')
      else leaveScreen()
    })
  }

  get groups() {
    const text = textsOf('report_multiple')
    const start = now().subtract(3, 'month')
    return byTime(this.reports.rows, [
      [text('recent', '近三个月'), (date) => date.isAfter(start)],
      [text('earlier', '三个月以前'), () => false],
    ])
  }

  /** The hospital's own system takes its time; the list does not wait for it. */
  private tellSearch(typed: string) {
    const number = escapeMarkup(typed)
    const text = textsOf('mulreport_query_by_card')
    new ScrollArea(this).toTop()
    this.services.message.broadcast({
      content: text('searching', '正在按就诊卡{{number}}向医院查询，新的报告稍后下拉刷新可见', { number }),
    })
  }

  protected load(page: number, answer: PageAnswer<ReportRecord>) {
    const { service, current } = this.services
    const { IS_TAP_TAB, queryObj } = this.opened
    const isNewest = this.ifNewest()
    const isFirst = page === 1
    if (isFirst) this.opened.queryObj = undefined
    if (queryObj?.card_no) this.tellSearch(queryObj.card_no)
    service.loadData(
      page,
      { IS_TAP_TAB, cardNo: queryObj?.card_no, isSynced: isFirst },
      isNewest((reply) => {
        if (!reply.success) {
          this.explain({ tips: '', emptyText: '' })
          return answer.refuse(textsOf('commonText')('networkErrorMsg', '网络异常，请稍后重试！'))
        }
        const rows = reply.data?.rows ?? []
        answer.rows(rows)
        if (!isFirst) return
        this.check.take(reply.IS_SHOW_REPORT_MESSAGE_CHECK)
        const lead = textsOf('index_hosp')('preLookInfo', '如需查看其他医院的检查检验单记录，请')
        const other = IS_TAP_TAB === 'HOS' ? '' : switchSentence(lead)
        const found = { message: reply.message, offer: reply, hasRows: !!rows.length }
        this.explain(tipsFor(found, current, other) ?? { tips: '', emptyText: '' })
      }),
      isNewest(answer.fail),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.report.multiple.controller')
  .type('controller')
  .name('ReportMultipleController')
  .params([
    'Router',
    'Current',
    'ReportMultipleService',
    'AuthenticationService',
    'VumoMessageService',
    'OperationMonitor',
    'VumoListenerRegister',
  ])
  .action(
    (router, current, service, authentication, message, monitor, listeners) =>
      new ReportMultipleController({ router, current, service, authentication, message, monitor }, listeners),
  )
  .build()
