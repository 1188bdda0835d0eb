import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { CardInfo } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { OfPatient } from '../payment/after_payment'
import type { RechargeRecordRow } from '../patient_card_recharge/PatientCardRecordsService'
import { RECHARGE } from '../patient_card_recharge/recharge'
import { opVersion } from './PatientRechargeService'

export class RechargeRecordsService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  queryChargeRecord(
    onReply: OnReply<RechargeRecordRow[]>,
    onError: () => void,
    { card = {}, patient = this.current.patient }: OfPatient & { card?: CardInfo },
  ) {
    const { PATIENT_ID = '', CARD_NO = '' } = card
    const { USER_VS_ID } = patient
    this.http.connect<{ rows?: RechargeRecordRow[] } | null>({
      url: RECHARGE,
      params: { op: 'queryPatientRechargeRecord', opVersion, USER_VS_ID, PATIENT_ID, CARD_NO },
      showLoading: false,
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.rows }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RechargeRecordsService: RechargeRecordsService
  }
}

VumoModule()
  .group('vumo.helvaran.recharge_records.service')
  .type('service')
  .name('RechargeRecordsService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new RechargeRecordsService(...services))
  .build()
