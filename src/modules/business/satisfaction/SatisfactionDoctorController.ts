/*
 * Shows the doctor's side of a visit survey and lets the patient add a remark to a rating already
 * given. The survey comes from the parent menu through `SurveyPage`, and is null when no visit was
 * chosen. A remark goes from `add`, which starts an empty one, to `sendAdded`, which sends it
 * along with the first answers. When it is saved, the loaded content is updated in place, so
 * nothing has to be fetched again.
 */
import { nextTick } from 'vue'
import { isCode } from '@/common/flags'
import { Rating } from '@/common/Rating'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Injector } from '@/screen_framework/injector'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorFollow } from '../appointment/doctor_info/DoctorFollow'
import '../appointment/doctor_info/DoctorFollow'
import { SatisfactionDoctorService } from './SatisfactionDoctorService'
import { today } from './Survey'
import { SurveyPage } from './SurveyMenu'
import { FORCED, type SurveyRecord } from './visit_survey'

/** What a patient says of the doctor; later they may add something, once. */
export class SatisfactionDoctorController extends SurveyPage<SurveyRecord> {
  readonly follow: DoctorFollow | null = null
  /** Being written. */
  added: Rating | null = null
  readonly adding = new Sending()
  readonly loginToken = 'satisfaction_menu.satisfaction_doctor'

  constructor(
    injector: Injector,
    private readonly message: VumoMessageService,
    private readonly service: SatisfactionDoctorService,
  ) {
    super('doctor')
    // Without a survey there is no doctor to follow, so `follow` stays null.
    if (!this.survey) return
    this.follow = injector.createController('DoctorFollow', this) as DoctorFollow
    this.follow.load()
  }

  get key() {
    // With no survey the hospital id becomes an empty string and both codes are undefined.
    const { HOSPITAL_ID, DOCTOR_CODE: doctorCode, DEPT_CODE: deptCode } = this.survey?.visit ?? {}
    return { hospitalId: String(HOSPITAL_ID ?? ''), doctorCode, deptCode, ...FORCED }
  }

  get canAdd() {
    // `append` sets `IS_SUGGEST` to 2 and `sendAdded` fills in `appended`; either one ends the
    // offer.
    return isCode(this.survey?.visit.IS_SUGGEST, 1) && !this.survey?.content.data?.appended
  }
  add() {
    this.added = new Rating()
    // Vue has to render the new state before the comment can be asked for; by then `added` may be
    // null again.
    void nextTick(() => this.added?.askForComment())
  }
  sendAdded() {
    const { survey, added } = this
    const content = survey?.content.data
    if (!content || !added) return
    const text = textsOf('commonText')
    if (!added.comment.trim())
      return void this.message.message({
        title: text('warmTipMsg', '温馨提示'),
        content: textsOf('satisfaction_menu')(
          'satisfaction_doctor.zhujiaAlertContent',
          '追加评论内容不能为空！',
        ),
        okText: text('iknowMsg', '我知道了'),
      })
    const said = { items: content.items, comment: content.comment ?? '' }
    this.adding.start(() =>
      this.service.append(survey.visit, said, added.comment, () => {
        // Runs only after a successful save. A refused or unanswered remark leaves `added` alone,
        // so the text is not lost.
        Object.assign(content, { appended: added.comment, appendedAt: today() })
        this.added = null
      }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.satisfactionDoctor.controller')
  .type('controller')
  .name('SatisfactionDoctorController')
  .params(['Injector', 'VumoMessageService', 'SatisfactionDoctorService'])
  .action((...services) => new SatisfactionDoctorController(...services))
  .build()
