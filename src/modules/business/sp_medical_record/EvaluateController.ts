/*
 * Takes a patient's rating of one doctor of a visit and shows it next to what others said. A
 * doctor who is already rated brings the saved rating; otherwise the reasons for poor scores are
 * loaded for the form. `submit` checks the form and keeps a second sending out, `send` settles
 * what became of the rating, and `thank` turns the screen to the rated state. The doctor's record
 * is shared with the screen before and carries the mark.
 */
import type { ServerResult } from '@/app/HttpServiceBusService'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { PagedRows } from '@/common/PagedRows'
import { type RatedItem, Rating } from '@/common/Rating'
import type { Code } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { UnansweredService } from '@/common/UnansweredService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  type Evaluation,
  type EvaluationSubmission,
  EVALUATIONS_PER_PAGE,
  type MedicalContent,
  type MedicalRecordItem,
  MedicalRecordService,
} from './MedicalRecordService'
import { lostText } from '../satisfaction/Survey'

/** Scores that the hospital wants reasons for. */
const POOR = [0, 1]

/** What a patient says of one doctor of a visit, and what others say of that doctor. */
export class EvaluateController extends Scope {
  /**
   * Partial, because the screen can be opened without a visit or a doctor.
   */
  private readonly opened: Partial<Opened['sp_evaluate']>
  /** 0: the patient's own, 1: everybody's. */
  view = 0
  /**
   * Stays null until there is a rating to show, be it loaded or just sent.
   */
  own: LoadedRecord<Evaluation> | null = null
  /**
   * A single question whose score starts empty, which is not the same as a score of 0.
   */
  rating = new Rating<RatedItem>([{ SCORE_VALUE: '' }], true)
  /** What can be wrong, by score. */
  private readonly reasonsOf: Record<number, string[]> = {}
  /**
   * May still hold reasons for a score that was changed since; `submit` sorts them out.
   */
  chosenReasons: string[] = []
  avgScore: Code = ''
  total = 0
  readonly all: PagedRows<Evaluation>
  readonly sending = new Sending()

  constructor(
    router: Router,
    private readonly message: VumoMessageService,
    private readonly service: MedicalRecordService,
    private readonly unanswered: UnansweredService,
  ) {
    super()
    this.opened = router.opened('sp_evaluate')
    // Pages count from 0 here. Each answer also brings the total, which is kept apart from the
    // rows.
    this.all = new PagedRows(
      'opened',
      (page, answer) =>
        this.service.queryAllSuggest(this.visit, this.doctor!, page, answer, (total) => (this.total = total)),
      { firstPage: 0, size: EVALUATIONS_PER_PAGE },
    )
    // Everything below asks about the doctor, so without one nothing is loaded.
    if (!this.doctor) return
    // Reasons are needed for a new rating alone, and each poor score has its own list.
    if (this.isEvaluated) this.loadOwn()
    else
      for (const score of POOR)
        service.queryDisSatReasonList(
          score,
          (reasons) => (this.reasonsOf[score] = reasons.flatMap(({ reasonName }) => reasonName || [])),
        )
    this.loadOthers()
  }

  get visit(): MedicalRecordItem {
    return this.opened.medicalRecordItem ?? {}
  }
  get doctor() {
    return this.opened.medicalContent
  }
  get isEvaluated() {
    return isCode(this.doctor?.isEvaluated, 1)
  }

  /** What was sent just now shows until the server has it. */
  private loadOwn(sent: Evaluation | null = null) {
    // If the server answers without a rating yet, the one just sent stays in view instead of
    // vanishing.
    this.own = new LoadedRecord('opened', (onReply, onError) =>
      this.service.querySuggest(
        this.doctor!,
        (reply) => onReply({ ...reply, data: reply.data ?? sent }),
        onError,
      ),
    )
    // Fills the record right away, before the server has answered.
    this.own.data = sent
  }
  /**
   * Runs again after a rating, since that changes both the rows and the average.
   */
  private loadOthers() {
    this.all.load()
    this.service.queryDoctorAvgScore(
      this.visit,
      this.doctor!,
      ({ avgScore = '' }) => (this.avgScore = avgScore),
    )
  }

  /** Not given: below 0. */
  get score() {
    const [{ SCORE_VALUE }] = this.rating.items
    // The empty check comes first because `Number('')` is 0, a real and poor score: '' gives -1,
    // while 0 gives 0.
    return String(SCORE_VALUE ?? '') === '' ? -1 : Number(SCORE_VALUE)
  }
  /**
   * Empty for scores above 1, and for a poor score as long as its reasons have not arrived. In
   * both cases `submit` asks for none.
   */
  get reasons() {
    return this.reasonsOf[this.score] ?? []
  }

  submit() {
    const text = textsOf('sp_evaluate')
    const tell = (content: string) => this.message.broadcast({ content, duration: 1000 })
    if (this.score < 0) return tell(text('noScore', '请先给出星值再提交！'))
    // Those of another score do not belong to this one.
    const reasons = this.chosenReasons.filter((reason) => this.reasons.includes(reason))
    if (this.reasons.length && !reasons.length)
      return tell(text('noReason', '评分过低，请选择不满意原因后提交！'))
    const { comment } = this.rating
    const given = { scoreValue: this.score, dissatisfactionReasons: reasons.join(','), comment }
    // A second tap ends here while the first is under way. `finally` lets go also after a failure,
    // so the user can try again.
    if (this.sending.isBusy) return
    const release = this.sending.hold()
    void this.send(given).finally(release)
  }
  /** An answer may get lost after the hospital has taken the rating: then what it has counts. */
  private async send(given: EvaluationSubmission) {
    const { visit, opened, service, message } = this
    const doctor = this.doctor!
    // The record's number names the matter. Looking up gives the rating if the hospital has one,
    // null or no data if it has none, and undefined if the question itself went wrong.
    const { reply, found } = await this.unanswered.send(['evaluation', doctor.recordId], null, {
      send: () =>
        new Promise<ServerResult | null>((resolve) =>
          service.saveSuggestData(visit, doctor, opened.queryType, given, resolve),
        ),
      look: () =>
        new Promise<Evaluation | null | undefined>((resolve) =>
          service.querySuggest(
            doctor,
            ({ success, data }) => resolve(success ? data : undefined),
            () => resolve(undefined),
          ),
        ),
    })
    // The order matters: a clear success shows what was typed, a rating that was found shows what
    // the hospital has, and a refusal gives its reason. If neither came, the user hears of it only
    // while still on this screen.
    if (reply?.success) this.thank({ scoreValue: given.scoreValue, suggestValue: given.comment })
    else if (found) this.thank(found)
    else if (reply) message.refused(reply)
    else if (this.$isShown) message.refused(null, lostText(found))
  }

  private thank(said: Evaluation) {
    // Marks the shared record, which makes `isEvaluated` true and changes the form into the
    // rating.
    Object.assign(this.doctor!, { isEvaluated: 1, SUGGEST_FLAG: 1 })
    this.loadOwn(said)
    this.loadOthers()
    // The marking and loading above also happen after the user has left; the popup would then
    // disturb another screen.
    if (!this.$isShown) return
    const text = textsOf('commonText')
    this.message.message({
      title: text('warmTipMsg', '温馨提示'),
      content: textsOf('satisfaction_menu')(
        'satisfaction_doctor.pingLunTiJiaoOk',
        '您已成功完成对医生的评价！',
      ),
      okText: text('iknowMsg', '我知道了'),
    })
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    sp_evaluate: { medicalRecordItem?: MedicalRecordItem; medicalContent?: MedicalContent; queryType?: Code }
  }
}

VumoModule()
  .group('vumo.helvaran.evaluateController.controller')
  .type('controller')
  .name('EvaluateController')
  .params(['Router', 'VumoMessageService', 'MedicalRecordService', 'UnansweredService'])
  .action((...services) => new EvaluateController(...services))
  .build()
