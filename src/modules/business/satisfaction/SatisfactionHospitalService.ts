/*
 * Supplies the hospital's half of rating a visit, next to the doctor's: its own operations, texts
 * and way of sending. What `VisitSurvey` does for both sides is inherited. Unlike the doctor's
 * side, it has no later remark.
 */
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Saved, SurveyAnswers } from './Survey'
import { FORCED, type SurveyRecord, VisitSurvey } from './visit_survey'

/** What patients say of the hospital that they visited. */
export class SatisfactionHospitalService extends VisitSurvey {
  protected readonly side = {
    url: '/satisfaction/action/HospitalSurveyActionC.jspx',
    itemType: 1,
    status: 'IS_SCORE',
    savedOp: 'getHospitalSuggestAndScore',
    checkOp: 'calHospitalScore',
  } as const

  get texts() {
    const text = textsOf('satisfaction_menu')
    return {
      incomplete: text(
        'satisfaction_hospital.hos_weiXuanZe',
        '您有未评价项，未评价项将默认为5颗星，确定要提交？',
      ),
      leaving: text('statAlertText', '是否提交已填写的医院评价（未选择项将默认为五颗星）？'),
      done: text('satisfaction_hospital.hos_pingLunTiJiaoOk', '您已成功完成对医院的评价！'),
    }
  }

  /**
   * The comment travels under the name `OTHER`, which `send` reads back out of `postdata`.
   */
  protected said({ comment: OTHER }: SurveyAnswers) {
    return { OTHER }
  }
  protected send(
    { HOSPITAL_ID, REG_ID, USER_VS_ID = this.current.patient.USER_VS_ID }: SurveyRecord,
    postdata: { OTHER?: string },
    onAnswer: (answer: Saved | null) => void,
  ) {
    const { OTHER } = postdata
    // The visit's ids and the comment go as parameters of their own, beside the full `postdata`,
    // which holds the comment too.
    this.http.connect<Code | null>({
      url: this.side.url,
      type: 'POST',
      params: { op: 'saveHospitalScore', HOSPITAL_ID, REG_ID, USER_VS_ID, OTHER, postdata, ...FORCED },
      onSuccess: onAnswer,
      // Null stands for a request without an answer, as opposed to a refusal, which arrives as a
      // reply.
      onError: () => onAnswer(null),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SatisfactionHospitalService: SatisfactionHospitalService
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.satisfactionHospital.service')
  .type('service')
  .name('SatisfactionHospitalService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new SatisfactionHospitalService(...services))
  .build()
