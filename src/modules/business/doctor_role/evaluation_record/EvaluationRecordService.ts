/*
 * Fetches one page of what patients said about the logged-in doctor. A successful reply goes
 * through answerWhole, shared with the followers list; a refusal passes on the server's message,
 * and a failed request goes to the answer's fail.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { answerWhole } from '../care_me/CareMeService'
import { DoctorLoginService } from '../login/DoctorLoginService'

/** What a patient thinks of a doctor. */
export interface Evaluation {
  PATIENT_NAME?: string
  PATIENT_AGE?: Code
  /** 1 a man. */
  PATIENT_SEX?: Code
  SUGGEST_SCORE?: Code
  SUGGEST_VALUE?: string
}
/**
 * Both the limit asked for and the measure of a full page: 8 rows with one incomplete show 7 and
 * more may follow, while 5 rows end the list.
 */
const EVALUATIONS = 8
/**
 * SUGGEST_VALUE is left out, so a score without any words is still shown.
 */
const needed = ['PATIENT_NAME', 'PATIENT_AGE', 'PATIENT_SEX', 'SUGGEST_SCORE'] as const

export class EvaluationRecordService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly doctors: DoctorLoginService,
  ) {}

  queryDoctorSatisfactionRecord(page: number, answer: PageAnswer<Evaluation>) {
    // Read at each request, so the page follows the doctor of that moment.
    const { code, hospitalId } = this.doctors.doctor
    this.http.connect<{ rows?: Evaluation[] } | null>({
      url: '/satisfaction/action/DoctorSurveyActionC.jspx',
      params: {
        op: 'queryDoctorSatisfactionRecord',
        ...{ doctorCode: code, hospitalId, page, limit: EVALUATIONS },
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) =>
        success ? answerWhole(answer, data?.rows, needed, EVALUATIONS) : answer.refuse(message),
      onError: answer.fail,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    EvaluationRecordService: EvaluationRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.evaluations.service')
  .type('service')
  .name('EvaluationRecordService')
  .params(['HttpServiceBus', 'DoctorLoginService'])
  .action((...services) => new EvaluationRecordService(...services))
  .build()
