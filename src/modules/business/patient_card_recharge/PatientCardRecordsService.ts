import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { Amount } from '@/common/money'
import type { PageAnswer } from '@/common/PagedRows'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { RECHARGE } from './recharge'

/** The platform's own id, under which the top-ups of the regional health card are kept. */
const PLATFORM = '100000'
const ROWS = 10

/** A top-up of a visit card. */
export interface RechargeRecordRow {
  PATD_ID?: string
  OUT_TRADE_NO?: string
  /** How the payment and the hospital's side stand: "green|支付成功". */
  ERROR_MSG?: string
  STATUS?: string
  PAY_TIME?: string
  CREATE_TIME?: string
  AMOUNT?: Amount
  CARD_NO?: string
  HOSPITAL_NAME?: string
}

export class PatientCardRecordsService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  /** `known` rows are shown already. */
  queryChargeRecord(
    PAGE: number,
    known: number,
    { isHealthCard = false, fromHospital = false },
    answer: PageAnswer<RechargeRecordRow>,
    patient = this.current.patient,
  ) {
    this.http.connect<{ total?: number; rows?: RechargeRecordRow[] } | null>({
      url: RECHARGE,
      params: {
        op: 'queryPatientRechargeRecord',
        USER_VS_ID: patient.USER_VS_ID,
        QUERY_PLACE: fromHospital ? '1' : '0',
        PAGE,
        ROWS,
        VUMO_HOSPITAL: isHealthCard ? PLATFORM : '',
      },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data, message }) => {
        const rows = data?.rows ?? []
        const total = data?.total ?? 0
        const shown = PAGE === 1 ? rows.length : known + rows.length
        if (Number(total) > 0) answer.rows(rows, !rows.length || shown >= Number(total))
        else if (message) answer.refuse(message)
        else answer.rows([])
      },
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }

  delCardRechargeRecords(onOk: () => void, UNION_ID?: string, { USER_VS_ID } = this.current.patient) {
    this.http.connect({
      url: RECHARGE,
      params: { op: 'hiddenPatientRechargeByPrimaryKey', UNION_ID, USER_VS_ID },
      refusal: 'TOAST',
      onSuccess: onOk,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PatientCardRecordsService: PatientCardRecordsService
  }
}

VumoModule()
  .group('vumo.helvaran.patient_card_records.service')
  .type('service')
  .name('PatientCardRecordsService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new PatientCardRecordsService(...services))
  .build()
