import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FORCED } from '../satisfaction/visit_survey'
import { type ConsultOrder, doctorIn, type RatedConsultItem } from './consult_order'

const SURVEY = '/satisfaction/action/EachBusinessSatisfactionActionC.jspx'
const [CONSULTATION, DOCTOR] = [1, 2]
/** Below it the hospital may want to read why. */
const POOR = 3

/** The evaluation as the servers take it. */
type Evaluation = ReturnType<ConsultSatisfactionService['evaluationOf']>

/** What a patient says of the doctor whom they consulted. */
export class ConsultSatisfactionService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  querySurveyItems(
    itemHospitalId: string | undefined,
    onReply: OnReply<RatedConsultItem[]>,
    onError: () => void,
  ) {
    this.http.connect<unknown, { rows?: RatedConsultItem[] }>({
      url: SURVEY,
      params: { op: 'getSatisfactionItem', itemHospitalId, businessType: CONSULTATION, itemType: DOCTOR },
      showLoading: false,
      onSuccess: ({ success, message, rows }) => onReply({ success, message, data: rows }),
      onError,
    })
  }

  /** Rated is the doctor who served, whoever was chosen. */
  evaluationOf(order: ConsultOrder, ITEM_SCORES: RatedConsultItem[], SUGGEST_VALUE: string) {
    const { code: DOCTOR_CODE, name: DOCTOR_NAME } = doctorIn(order)
    return {
      USER_ID: this.current.user.USER_ID,
      PATIENT_ID: '-1',
      PATIENT_NAME: order.patientName,
      TRADE_ORDER_NO: order.scConsultId,
      REG_ID: order.scConsultId,
      SUGGEST_VALUE,
      PHONE_NUMBER: order.patientPhone,
      ITEM_SCORES,
      HOSPITAL_ID: order.hospitalId,
      DEPT_CODE: order.deptCode,
      DEPT_NAME: order.deptName,
      DOCTOR_CODE,
      DOCTOR_NAME,
    }
  }

  /** Nothing when no score came: the evaluation cannot be saved then. */
  async calculateDoctorScore(postdata: Evaluation) {
    const reply = await this.http.request<{ score?: number; isBadPopup?: Code } | null>({
      url: SURVEY,
      type: 'POST',
      params: { op: 'calculateDataScore', ...FORCED, postdata, hospitalId: postdata.HOSPITAL_ID },
    })
    if (!reply?.success || !reply.data) return null
    const { score, isBadPopup } = reply.data
    return { score, isPoor: Number(score) < POOR && isCode(isBadPopup, 1) }
  }

  submitSatisfactionData(postData: Evaluation & { DOCTOR_SCORE?: number }) {
    return this.http.request({
      url: 'third:pay_consult/doctor/satisfy/write',
      type: 'POST',
      params: { ...FORCED, postData },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsultSatisfactionService: ConsultSatisfactionService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_satisfaction.service')
  .type('service')
  .name('ConsultSatisfactionService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new ConsultSatisfactionService(...services))
  .build()
