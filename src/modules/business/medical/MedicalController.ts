/*
 * Keeps a paged list of examinations for two screens; the router state decides whether it reads
 * the cloud or the current hospital. PagedRows asks load for a page, load calls the service, and
 * the reply goes back through the page's answer before openFirst picks the row to expand. A search
 * and the way back both work by changing the question shared with PagedRows and loading again.
 * Replies that arrive after a change of person are dropped.
 */
import { Current } from '@/common/Current'
import { dayText } from '@/common/dates'
import { isSameId } from '@/common/flags'
import { followPerson } from '@/common/follow_person'
import { leaveScreen, onBack } from '@/common/navigation'
import { Question } from '@/common/owner'
import { type PageAnswer, PagedRows } from '@/common/PagedRows'
import { ScrollArea } from '@/common/ScrollArea'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MedicalService } from './MedicalService'
import type { PhysicalExam } from './physical_exams'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The record that the list opens on; without one there is no list. */
    my_medical: { recordId?: string }
  }
}

/**
 * PagedRows and the cloud request both use this size, so that they count pages alike.
 */
const PAGE_SIZE = 5
/** No number of an examination has more characters. */
const LONGEST = 50

/** Physical examinations: at the current hospital, or as the cloud keeps them for a record of the patient's visits. */
export class MedicalController extends Scope {
  readonly exams: PagedRows<PhysicalExam>
  readonly isCloud: boolean
  /**
   * The one expanded row, or null when all are closed.
   */
  opened: PhysicalExam | null = null
  emptyText = ''
  words = ''
  /** What the list was searched for; without it, it shows all. */
  private readonly question = new Question<{ EXAM_ID: string }>()
  private readonly recordId?: string

  constructor(
    private readonly service: MedicalService,
    private readonly router: Router,
    readonly current: Current,
    private readonly message: VumoMessageService,
  ) {
    super()
    // Set before the list is built, because the list takes its kind from it.
    this.isCloud = router.present === 'my_medical'
    this.recordId = router.opened('my_medical').recordId
    this.exams = new PagedRows(
      this.isCloud ? 'patient' : 'person',
      (page, answer) => this.load(page, answer),
      {
        size: PAGE_SIZE,
        question: this.question,
        // The expanded row and the empty text belong to the rows, so they go with them.
        onClear: () => {
          this.opened = null
          this.emptyText = ''
        },
      },
    )
    followPerson({ forget: () => (this.words = '') })
    if (!this.isCloud)
      onBack(() => {
        // Only undefined means that nothing was searched. After a search, the first step back
        // restores the full list and the next one leaves.
        if (this.question.fields.EXAM_ID === undefined) return leaveScreen()
        this.words = ''
        this.question.fields = {}
        this.exams.load()
      })
  }

  private load(page: number, answer: PageAnswer<PhysicalExam>) {
    // The mark is taken before the request, so that the reply can be compared with the person it
    // was asked for. Only the hospital list also depends on the hospital.
    const { isCloud } = this
    // The cloud keeps those of all hospitals.
    const isSame = isCloud
      ? this.current.mark('user', 'patient')
      : this.current.mark('user', 'hospital', 'patient')
    // Without a record the list is answered as empty at once and no request is sent.
    if (isCloud && !this.recordId) return answer.rows([])
    const onReply: Parameters<MedicalService['loadData']>[1] = (reply) => {
      if (!isSame()) return
      const { success, message = '', alertType, data } = reply
      const isAlert = alertType === 'ALERT' && !!message
      if (!success) {
        // "0|text" carries a text meant for patients: the part after the bar is shown. An ALERT is
        // shown whole, and anything else becomes the general network text.
        const [kind, text] = message.split('|')
        const shown = kind === '0' && text ? text : isAlert ? message : ''
        return answer.refuse(shown || textsOf('commonText')('networkErrorMsg', '网络异常，请稍后重试！'))
      }
      // A missing total gives NaN and so counts as empty, but only for the hospital list; the
      // cloud list is empty here only on an alert.
      const isEmpty = isAlert || (!isCloud && !Number(data?.total))
      this.emptyText = isEmpty ? message : ''
      const rows = isEmpty ? [] : (data?.rows ?? [])
      // True ends the list, as the hospital sends everything at once; undefined leaves that to
      // PagedRows.
      answer.rows(rows, isCloud && !isEmpty ? undefined : true)
      // Comes after answer.rows, because openFirst looks through the rows of the list.
      this.openFirst(page === 1)
    }
    if (isCloud) this.service.loadDataFromCloud(page, PAGE_SIZE, onReply, answer.fail)
    else this.service.loadData(this.question.fields.EXAM_ID ?? '', onReply, answer.fail)
  }

  /** The record that was asked for, as soon as it has come; else the first one. */
  private openFirst(isNew: boolean) {
    const { rows } = this.exams
    const found = this.recordId && rows.find(({ C_ID }) => isSameId(C_ID, this.recordId))
    // While the wanted record is open, later pages leave it alone. If it first comes with page 2,
    // it replaces the row that page 1 had opened.
    const wasFound = this.opened && isSameId(this.opened.C_ID, this.recordId)
    if (found && !wasFound) {
      this.opened = found
      new ScrollArea(this).toElement('[aria-expanded=true]')
    } else if (isNew) this.opened = found || rows[0] || null
  }

  search() {
    // Counted after trimming: 50 characters pass, 51 clear the field and leave list and question
    // as they were.
    if (this.words.trim().length > LONGEST) {
      this.words = ''
      const content = textsOf('medical')('overLengthTips', '体检单号不能超过50字')
      return this.message.broadcast({ content, duration: 3000 })
    }
    this.question.fields = { EXAM_ID: this.words.trim() }
    this.exams.load()
  }
  turn(exam: PhysicalExam) {
    this.opened = this.opened === exam ? null : exam
  }

  delete(exam: PhysicalExam) {
    const text = textsOf('commonText')
    // Both the report number and the hospital must match for a row to be taken out.
    const isGone = ({ EXAM_REPORT_ID, HOSPITAL_ID }: PhysicalExam) =>
      isSameId(EXAM_REPORT_ID, exam.EXAM_REPORT_ID) && isSameId(HOSPITAL_ID, exam.HOSPITAL_ID)
    this.message.confirm({
      about: `${exam.EXAM_NAME ?? ''} ${dayText(exam.EXAM_DATE)}`,
      content: textsOf('medical')('isDelete', '是否确认删除？'),
      okText: text('delete', '删除'),
      isLoss: true,
      // The row goes only once the service reports the deletion done; the list is not loaded
      // again.
      onSelect: (isOk) => isOk && this.service.deletePhysicalRecord(exam, () => this.exams.remove(isGone)),
    })
  }

  openDetail(medicalDetailData: PhysicalExam) {
    // The mark is taken on opening, so the next screen can tell when user or patient has changed
    // since.
    const isOwn = this.current.mark('user', 'patient')
    this.router.go('medical_detail', { medicalDetailData, isOwn })
  }
  openStatement(exam: PhysicalExam) {
    const isOwn = this.current.mark('user', 'patient')
    this.router.go('medical_statement', { MEDICAL_STATE: exam.STATEMENT ?? '', isOwn })
  }
}

VumoModule()
  .group('vumo.helvaran.medical.controller')
  .type('controller')
  .name('MedicalController')
  .params(['MedicalService', 'Router', 'Current', 'VumoMessageService'])
  .action((...services) => new MedicalController(...services))
  .build()
