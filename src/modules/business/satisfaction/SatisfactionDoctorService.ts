/*
 * Supplies the doctor's half of rating a visit: addresses of the server's operations, texts, and
 * the shape of what is sent. The general course is inherited from `VisitSurvey`. `append` uses the
 * same `send` as its last step, so a later remark reaches the server by the same operation as a
 * rating.
 */
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Saved, SurveyAnswers } from './Survey'
import { FORCED, type SurveyRecord, VisitSurvey } from './visit_survey'

/** What patients say of the doctor whom they visited. */
export class SatisfactionDoctorService extends VisitSurvey {
  protected readonly side = {
    url: '/satisfaction/action/DoctorSurveyActionC.jspx',
    itemType: 2,
    status: 'IS_SUGGEST',
    savedOp: 'getDoctorSuggestedData',
    checkOp: 'calculateDataScore',
  } as const

  get texts() {
    const text = textsOf('satisfaction_menu')
    return {
      incomplete: text(
        'satisfaction_doctor.selectAlertTxt',
        '您有未评价项，未评价项将默认为5颗星，确定要提交？',
      ),
      leaving: text('statAlertTextDoctor', '是否提交已填写的医生评价（未选择项将默认为五颗星）？'),
      done: text('satisfaction_doctor.pingLunTiJiaoOk', '您已成功完成对医生的评价！'),
    }
  }

  /** What somebody adds to what they said. */
  append(record: SurveyRecord, answers: SurveyAnswers, added: string, onSaved: () => void) {
    // The first answers are sent again with the remark, which is set last so that nothing in the
    // spread can replace it.
    this.send(record, { ...this.postdata(record, answers), SUGGEST_APPEND: added }, (reply) => {
      // A refusal is shown to the user; a null reply, when the request failed, ends here without a
      // message. Neither calls `onSaved`.
      if (!reply?.success) return void (reply && injector.get('VumoMessageService').refused(reply))
      // Changes the caller's own record, before `onSaved`, so that whoever runs there already sees
      // the new state.
      record.IS_SUGGEST = 2
      onSaved()
    })
  }

  protected said({ comment }: SurveyAnswers) {
    return { SUGGEST_VALUE: comment, USER_ID: this.current.user.USER_ID }
  }
  /**
   * The record is not needed here: all that this operation sends is in `postdata` and `FORCED`.
   */
  protected send(_: SurveyRecord, postdata: object, onAnswer: (answer: Saved | null) => void) {
    this.http.connect<Code | null>({
      url: this.side.url,
      type: 'POST',
      params: { op: 'saveDoctorSatisfiedData', postdata, ...FORCED },
      onSuccess: onAnswer,
      onError: () => onAnswer(null),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SatisfactionDoctorService: SatisfactionDoctorService
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.satisfactionDoctor.service')
  .type('service')
  .name('SatisfactionDoctorService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new SatisfactionDoctorService(...services))
  .build()
