/*
 * Keeps the filter for a doctor's patients, has the matching ones loaded and opens the message
 * board of one of them. The controller hands itself to the service as the filter, so a request
 * carries whatever the fields hold at that moment. For this reason the setters change their field
 * first and load afterwards.
 */
import dayjs from 'dayjs'
import { dayText, now } from '@/common/dates'
import { isCode } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { ScrollArea } from '@/common/ScrollArea'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PatientScreeningService, type ScreenedPatient, type VisitCount } from './patientScreeningService'

/**
 * With the year first and fixed widths, dates compare correctly as plain text, on which setDate
 * and timeOf rely.
 */
const FORM = 'YYYY/MM/DD'

/** The patients who registered with a doctor, by day, visit and how often they have come. */
export class PatientScreeningController extends Scope {
  startDate = now().format(FORM)
  endDate = this.startDate
  visitStatus = ''
  visitCount: VisitCount = 0
  isFilterShown = true
  readonly patients: LoadedList<ScreenedPatient>
  private readonly text = textsOf('patientScreening')
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    service: PatientScreeningService,
  ) {
    super()
    // The list supplies the callbacks for reply and error, which are passed on behind the filter.
    this.patients = new LoadedList('account', (...answers) => service.loadData(this, ...answers), {
      empty: this.text('empty', '没有符合条件的病人'),
    })
  }

  /** Ten years back and ahead. */
  get years() {
    const year = now().year()
    // In 2024 this gives "2014->2034".
    return `${year - 10}->${year + 10}`
  }

  private load() {
    this.patients.loadOther()
    // Another filter makes another list, which should be read from its beginning.
    this.area.toTop()
  }

  move(days: 1 | -1) {
    // Counts from the start date and turns a range into a single day: one day back from 2024/03/01
    // to 2024/03/10 sets both sides to 2024/02/29.
    this.startDate = this.endDate = dayjs(this.startDate, FORM).add(days, 'day').format(FORM)
    this.load()
  }
  setDate(side: 'startDate' | 'endDate', date: string) {
    // The new date is tried in a copy, so a refused one changes neither the fields nor the list.
    // Equal dates pass, as a range of one day.
    const range = { startDate: this.startDate, endDate: this.endDate, [side]: date }
    if (range.startDate > range.endDate) {
      this.message.broadcast({ content: this.text('startDateTips', '起始日期不能大于结束日期！') })
      return
    }
    this[side] = date
    this.load()
  }
  /** One choice at a time: of two that are marked the new one counts, and none takes the choice back. */
  setStatus(marked: string[]) {
    this.visitStatus = marked.find((status) => status !== this.visitStatus) ?? ''
    this.load()
  }
  setCount(marked: VisitCount[]) {
    // With 2 chosen, [2, 6] gives 6, while [] gives 0, the choice that stands for any number.
    this.visitCount = marked.find((count) => count !== this.visitCount) ?? 0
    this.load()
  }

  isSeen({ VISIT_STATUS }: ScreenedPatient) {
    return isCode(VISIT_STATUS, 2)
  }
  statusOf(patient: ScreenedPatient) {
    return this.isSeen(patient) ? this.text('seeDoctor', '已就诊') : this.text('notSeeDoctor', '未就诊')
  }
  /** Of somebody who has come several times no single time says anything. */
  timeOf({ REG_DATE, CLINIC_DURATION }: ScreenedPatient) {
    if (this.visitCount > 1) return ''
    // Within several days the date tells the patients apart; on a single day it would be the same
    // for everyone, so the duration is shown.
    return this.startDate < this.endDate ? dayText(REG_DATE) : CLINIC_DURATION
  }

  open(patient: ScreenedPatient) {
    this.router.go('patientInfo.doctorMessageBoard', {
      paramData: patient,
      // Writes into the same object that was passed to open, so the count is renewed without
      // loading the list again.
      onRead: (unread) => (patient.READ_NUM = unread),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.screening.controller')
  .type('controller')
  .name('patientScreeningController')
  .params(['Router', 'VumoMessageService', 'patientScreeningService'])
  .action((...services) => new PatientScreeningController(...services))
  .build()
