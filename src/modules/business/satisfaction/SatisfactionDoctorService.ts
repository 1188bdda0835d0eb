import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { loadSurveyItems } from './survey_items'
import { type SurveyAnswers, type SurveyContent, type SurveySubject, today } from './Survey'
import { FORCED, postdataOf, readCheck, readSaved, type SurveyRecord } from './visit_survey'

const SURVEY = '/satisfaction/action/DoctorSurveyActionC.jspx'

/** What patients say of the doctor whom they visited. */
export class SatisfactionDoctorService implements SurveySubject<SurveyRecord> {
  readonly defaultStars = 5

  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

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

  isRated({ IS_SUGGEST }: SurveyRecord) {
    return !isCode(IS_SUGGEST, 0, '')
  }

  load(record: SurveyRecord, onReply: OnReply<SurveyContent>, onError?: () => void) {
    const { HOSPITAL_ID, REG_ID: TRADE_ORDER_NO } = record
    if (!this.isRated(record)) return loadSurveyItems(this.http, HOSPITAL_ID, 2, onReply, onError)
    this.http.connect({
      url: SURVEY,
      params: { op: 'getDoctorSuggestedData', HOSPITAL_ID, TRADE_ORDER_NO, ...FORCED },
      onSuccess: readSaved(onReply),
      onError,
    })
  }

  check(record: SurveyRecord, answers: SurveyAnswers, onDone: (isPoor: boolean) => void) {
    this.http.connect({
      url: SURVEY,
      type: 'POST',
      params: {
        op: 'calculateDataScore',
        hospitalId: record.HOSPITAL_ID,
        postdata: this.postdata(record, answers),
        ...FORCED,
      },
      onSuccess: readCheck(onDone),
    })
  }

  save(record: SurveyRecord, answers: SurveyAnswers, onSaved: (score?: Code | null) => void) {
    this.send(this.postdata(record, answers), (score) => {
      Object.assign(record, { IS_SUGGEST: 1, SUGGEST_TIME: today() })
      onSaved(score)
    })
  }
  /** What somebody adds to what they said. */
  append(record: SurveyRecord, { items, comment }: SurveyAnswers, added: string, onSaved: () => void) {
    const postdata = { ...this.postdata(record, { items, comment }), SUGGEST_APPEND: added }
    this.send(postdata, () => {
      record.IS_SUGGEST = 2
      onSaved()
    })
  }

  private postdata(record: SurveyRecord, answers: SurveyAnswers) {
    const { USER_ID } = this.current.user
    return postdataOf(record, answers, { SUGGEST_VALUE: answers.comment, USER_ID })
  }
  private send(postdata: object, onSaved: (score?: Code | null) => void) {
    this.http.connect<Code | null>({
      url: SURVEY,
      type: 'POST',
      params: { op: 'saveDoctorSatisfiedData', postdata, ...FORCED },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onSaved(data),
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
