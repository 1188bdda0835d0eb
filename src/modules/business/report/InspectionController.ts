import { followPerson } from '@/common/follow_person'
import { isCode, isOn } from '@/common/flags'
import type { PageAnswer } from '@/common/PagedRows'
import { usableAddress } from '../report_multiple/reports'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type LabRecord, linesOf } from './legacy_reports'
import { LegacyList, type LegacyServices } from './LegacyList'
import { ReportService } from './ReportService'

/** Lab reports of the current hospital, also by their number. */
export class InspectionController extends LegacyList<LabRecord> {
  words = ''
  /** The hospital lets reports be searched. */
  private isSearchOffered = false
  /** The last answer leaves something to search for. */
  private hasAnswer = false

  constructor(
    private readonly service: ReportService,
    services: LegacyServices,
  ) {
    super(services)
    followPerson({
      forget: () => {
        this.words = ''
        this.hasAnswer = false
      },
    })
    service.getIsDisplayQueryParam((value) => (this.isSearchOffered = isOn(value)))
  }

  get canSearch() {
    return this.isSearchOffered && this.hasAnswer
  }
  protected dateOf({ REQUESTED_DATE_TIME }: LabRecord) {
    return REQUESTED_DATE_TIME
  }

  search() {
    this.question.fields = { words: this.words.trim() }
    this.reports.load()
  }

  protected load(page: number, answer: PageAnswer<LabRecord>) {
    if (this.question.fields.words) return this.find(this.question.fields.words, answer)
    this.service.loadData(
      page,
      this.answers((reply) => {
        if (reply.success) {
          this.hasAnswer = true
          this.take(page, reply, answer, reply.message || '您目前还没有检验单记录')
        } else {
          const kind = this.refuse(reply, answer)
          this.hasAnswer = kind === null || isCode(kind, 'CARD', 'WARN')
        }
      }),
      answer.fail,
    )
  }

  private find(words: string, answer: PageAnswer<LabRecord>) {
    this.service.searchData(
      words,
      this.answers((reply) => {
        const { success, message = '', alertType, data } = reply
        const isAlert = alertType === 'ALERT' && !!message
        if (!success) {
          const [kind, text] = message.split('|')
          return answer.refuse(kind === 'WARN' && text ? text : isAlert ? message : '当前网络不太给力')
        }
        const isEmpty = isAlert || !Number(data?.total)
        this.emptyText = isEmpty ? message : ''
        this.notice = isEmpty ? '' : message
        answer.rows(isEmpty ? [] : data?.rows, true)
      }),
      answer.fail,
    )
  }

  canOpen(report: LabRecord) {
    return !!usableAddress(report.PHOTO_URL) || !!linesOf(report).length
  }
  open(INSPECTION_DETAIL: LabRecord) {
    const { router, current } = this.services
    if (this.canOpen(INSPECTION_DETAIL))
      router.go('inspectiondetail', { INSPECTION_DETAIL, isOwn: current.mark('user', 'patient') })
  }
}

VumoModule()
  .group('vumo.helvaran.report.inspection.controller')
  .type('controller')
  .name('InspectionController')
  .params(['ReportService', 'Router', 'Current', 'VumoMessageService', 'AuthenticationService'])
  .action(
    (service, router, current, message, authentication) =>
      new InspectionController(service, { router, current, message, authentication }),
  )
  .build()
