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

const SURVEY = '/satisfaction/action/HospitalSurveyActionC.jspx'

/** What patients say of the hospital that they visited. */
export class SatisfactionHospitalService implements SurveySubject<SurveyRecord> {
  readonly defaultStars = 5

  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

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

  isRated({ IS_SCORE }: SurveyRecord) {
    return !isCode(IS_SCORE, 0, '')
  }

  load(record: SurveyRecord, onReply: OnReply<SurveyContent>, onError?: () => void) {
    const { HOSPITAL_ID, REG_ID } = record
    if (!this.isRated(record)) return loadSurveyItems(this.http, HOSPITAL_ID, 1, onReply, onError)
    this.http.connect({
      url: SURVEY,
      params: { op: 'getHospitalSuggestAndScore', HOSPITAL_ID, REG_ID, ...FORCED },
      onSuccess: readSaved(onReply),
      onError,
    })
  }

  check(record: SurveyRecord, answers: SurveyAnswers, onDone: (isPoor: boolean) => void) {
    const postdata = postdataOf(record, answers, { OTHER: answers.comment })
    this.http.connect({
      url: SURVEY,
      type: 'POST',
      params: { op: 'calHospitalScore', hospitalId: record.HOSPITAL_ID, postdata, ...FORCED },
      onSuccess: readCheck(onDone),
    })
  }

  save(record: SurveyRecord, answers: SurveyAnswers, onSaved: (score?: Code | null) => void) {
    const { HOSPITAL_ID, REG_ID } = record
    const { USER_VS_ID } = this.current.patient
    const OTHER = answers.comment
    this.http.connect<Code | null>({
      url: SURVEY,
      type: 'POST',
      params: {
        op: 'saveHospitalScore',
        ...{ HOSPITAL_ID, REG_ID, USER_VS_ID, OTHER },
        postdata: postdataOf(record, answers, { OTHER }),
        ...FORCED,
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) => {
        Object.assign(record, { IS_SCORE: 1, SUGGEST_TIME: today() })
        onSaved(data)
      },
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
