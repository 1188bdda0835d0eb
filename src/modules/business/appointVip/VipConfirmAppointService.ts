import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import type { DoctorRecord } from '@/modules/business/appointment/booking'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { VipOrderRecord } from './vip_order'

/** Some day within these, "YYYY/MM/DD". */
export interface VipRequest {
  hospitalID: string
  doctor: DoctorRecord
  REG_DATE_START: string
  REG_DATE_END: string
  AMOUNT: Code
  PATIENT_NAME?: string
  ID_NO?: string
  PHONE_NUMBER?: string
  USER_ID?: string
  USER_VS_ID?: string
}
/** Asks for a visit that the hospital finds a day for. */
export class VipConfirmAppointService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** What the server says; a refusal is shown here. Null: nobody knows whether it was ordered. */
  vipConfirmAppointPay({ doctor, ...request }: VipRequest) {
    const { DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, LOC_INFO } = doctor
    // The order's number stands beside the data.
    return this.http.request<{ OUT_TRADE_NO?: string } | null, { ORDER_NO?: string }>({
      url: 'appointVip/action/AppontVipActionC.jspx',
      type: 'POST',
      params: {
        op: 'sendAppointVipActionC',
        ...request,
        ...{ DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, LOC_INFO },
        PATIENT_ID: '',
        DIAG_FEE: request.AMOUNT,
        VIP_BUSINESS_TYPE: 1,
      },
      refusal: 'TOAST',
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VipConfirmAppointService: VipConfirmAppointService
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    /** For a doctor with a `VIP_FEE`, or to ask for the same once more. */
    vip_confirm_appoint: {
      DOCTOR_TOTAL_INFO: VipOrderRecord
      /** What was chosen so far. */
      DATE_SELECT?: { START_DATE: string; END_DATE: string; IS_AGREE: boolean }
    }
    vip_appoint_rule: { VIP_APPOINT_TERM: string }
    vip_appoint_detail: { VIP_APPOINT_INFO: VipOrderRecord }
  }
}

VumoModule()
  .group('vumo.helvaran.vip.confirm.appoint.service')
  .type('service')
  .name('VipConfirmAppointService')
  .params(['HttpServiceBus'])
  .action((...services) => new VipConfirmAppointService(...services))
  .build()
