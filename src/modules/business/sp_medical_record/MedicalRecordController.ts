/*
 * Loads the list of visits for one of two askers and lets the patient choose the days. With a
 * message id in the opened state the visits come from quickSugSearchRecord; without one they come
 * from loadData, for the current patient and the two days. The loader given to LoadedList decides
 * this at each load, so going back, refresh and chooseDay share one path. The patient's path alone
 * fills satInfo, which editInfo hands on to the screen that changes it.
 */
import dayjs from 'dayjs'
import { now } from '@/common/dates'
import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import { Question } from '@/common/owner'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type MedicalRecordItem, MedicalRecordService, type SatInfo } from './MedicalRecordService'

const FORM = 'YYYY-MM-DD'
const HALF_A_YEAR = 182.5
/** A year and a day. */
const LONGEST = 366

/** The visits of which each doctor can be rated: those of a text message, or the current patient's. */
export class MedicalRecordController extends Scope {
  private readonly opened
  readonly visits: LoadedList<MedicalRecordItem>
  /**
   * Both days are kept as text in the form that chooseDay compares. The start goes back half a
   * year and then to the first of that month: 2026-12-20 leads into June and gives 2026-06-01.
   */
  startTime = now().subtract(HALF_A_YEAR, 'day').startOf('month').format(FORM)
  endTime = now().format(FORM)
  satInfo: SatInfo | null = null
  isPulled = false
  private readonly question = new Question<{ messageId: Code; phoneNumber: string }>({}, 'opened')

  constructor(
    private readonly router: Router,
    current: Current,
    private readonly message: VumoMessageService,
    service: MedicalRecordService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened('sp_medical_record')
    // Spreading null gives an empty object, so without a message the question has no fields.
    this.question.fields = { ...this.quick }
    this.visits = new LoadedList(
      this.quick ? 'opened' : 'patient',
      (onReply, onError) => {
        // Read at each load and not once in the constructor, because a message can be proved while
        // this list already exists.
        const { quick } = this
        const show = (reply: { success: boolean; data: MedicalRecordItem[] | null }) =>
          onReply({ ...reply, message: service.failed })
        if (quick) return service.quickSugSearchRecord(quick, show, onError)
        const { OFTEN_NAME: patientName, ID_NO: idNo, PHONE: phoneNumber } = current.patient
        const { startTime, endTime } = this
        service.loadData(
          { patientName, idNo, phoneNumber },
          { startTime, endTime },
          (reply) => {
            const { TREATMENT_CARD_NO, PHONE_NUMBER } = reply
            const isKnown = TREATMENT_CARD_NO || PHONE_NUMBER
            // The result of onReply decides whether satInfo may change: a falsy one leaves it as
            // it was. Neither card nor number in the reply makes it null.
            if (show(reply))
              this.satInfo = isKnown ? { TREATMENT_CARD_NO, PHONE_NUMBER, OFTEN_NAME: patientName } : null
          },
          onError,
        )
      },
      {
        empty: textsOf('sp_medical_record')('empty', '没有就诊记录'),
        question: this.question,
        onClear: () => (this.satInfo = null),
      },
    )
    listeners.regist({
      when: 'BEFORE_ENTER',
      direction: 'back',
      action: () => {
        // Somebody may have proved meanwhile that a message is theirs.
        this.question.fields = { ...this.quick }
        // Comes after the new fields, so that the question and the request speak of the same
        // message.
        this.visits.load()
      },
    })
  }

  /** The message that somebody came with. */
  get quick() {
    const { messageId, phoneNumber = '' } = this.opened
    return messageId ? { messageId, phoneNumber } : null
  }

  refresh() {
    this.isPulled = false
    this.visits.load()
  }

  /** "2026/12/01"; what does not fit yet stays, since the other end may have to follow. */
  chooseDay(end: 'startTime' | 'endTime', day: string) {
    this[end] = day.replace(/\//g, '-')
    const text = textsOf('sp_medical_record')
    const tell = (content: string) => this.message.broadcast({ content })
    // Comparing text gives the order of the dates only because months and days have two digits:
    // "2026-9-01" would count as later than "2026-12-01". Equal days pass.
    if (this.startTime > this.endTime)
      return tell(text('order', '开始时间必须小于结束时间，请重新选择时间！'))
    // Exactly 366 days still pass: 2025-12-19 until 2026-12-20 is loaded, while a start on
    // 2025-12-18 makes 367 and is refused.
    if (dayjs(this.endTime).diff(dayjs(this.startTime), 'day') > LONGEST)
      return tell(text('tooLong', '查询间隔不能超过一年，请重新选择时间！'))
    this.visits.load()
  }

  open(medicalRecordItem: MedicalRecordItem) {
    this.router.go('sp_clinic_hos_record', { medicalRecordItem })
  }
  editInfo() {
    // A copy goes out, and null becomes an empty object, so the form opens blank when nothing is
    // known.
    this.router.go('add_sat_extend_patient_info', { satInfo: { ...this.satInfo } })
  }
  quickEntry() {
    this.router.go('sms_quick_evaluate')
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    /** Without a message: the current patient's visits. */
    sp_medical_record: { messageId?: Code; phoneNumber?: string }
  }
}

VumoModule()
  .group('vumo.helvaran.medicalRecordController.controller')
  .type('controller')
  .name('MedicalRecordController')
  .params(['Router', 'Current', 'VumoMessageService', 'MedicalRecordService', 'VumoListenerRegister'])
  .action((...services) => new MedicalRecordController(...services))
  .build()
