import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PerpaidService } from '../perpaid/PerpaidService'

/** Which inpatient pages a hospital offers. */
export interface InpatientPermission {
  /** "1": the fees of the present stay. */
  INHOSPITAL_PERMISSION?: Code
  /** 1: they are found by the inpatient number. */
  INHOSPITA_QUERYTYPE?: Code
  /** 1: no input screen comes first. */
  SHOW_INPUT_VIEW?: Code
  /** "1": deposits. */
  PRECHARGE_PERMISSION?: Code
  PRECHARGE_QUERYTYPE?: Code
  PREFEE_PERMISSION_TIP?: string
  BOTTOM_TIP?: string
  /** Given: earlier stays. */
  INHOSPITALHISTORY_PERMISSION?: unknown
}

/** The way into the inpatient fees, and the notice that `zerede_inpatient_payment` shows. */
export class InpatientPaymentService extends Live implements KeepsPerson {
  /** Opened from a status-bar push, whose record is `inPatientData`. */
  isOutPush = false
  inPatientData?: Record<string, unknown>
  /** Opened from a message link: the notice is loaded by its id. */
  isFromWeiXin = false
  messageId?: string
  permissionData?: InpatientPermission
  /** The number that deposits of the present patient go to. */
  PerInpNo?: string

  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly deposits: PerpaidService,
  ) {
    super()
  }

  forgetPerson() {
    this.inPatientData = this.PerInpNo = undefined
  }

  /** Names the page that suits the hospital; does not call back when it has none. */
  loadPermission(onState: (state: string) => void) {
    this.http.connect<InpatientPermission>({
      url: 'inHospitalPat/action/InHosPatientFeeActionC.jspx',
      params: { op: 'getHospitalFeePermission' },
      onSuccess: ({ success, data, message }) => {
        if (!success) return this.message.refused({ message })
        this.permissionData = data
        const hasInputView = Number(data.SHOW_INPUT_VIEW) !== 1
        if (Number(data.INHOSPITAL_PERMISSION) === 1) {
          const needsNumber = hasInputView && Number(data.INHOSPITA_QUERYTYPE) === 1
          onState(needsNumber ? 'inpatient_payment_query' : 'inpatient_payment_record')
        } else if (Number(data.PRECHARGE_PERMISSION) === 1) {
          this.deposits.permissionData = {
            PERMISSION: 1,
            QUERY_TYPE: data.PRECHARGE_QUERYTYPE,
            PERMISSION_TIP: data.PREFEE_PERMISSION_TIP,
            BOTTOM_TIP: data.BOTTOM_TIP,
          }
          onState(hasInputView ? 'perpaid' : 'perpaid_pay_info')
        } else if (data.INHOSPITALHISTORY_PERMISSION) {
          onState('inpatient_paid_record')
        }
      },
    })
  }

  /** Asks for the new patient's number; calls back on success only. */
  changePatient(onDone: (isAllowed: true) => void) {
    this.http.connect<{ PRE_INP_NO?: string } | undefined>({
      url: 'inHospitalPat/action/InHosPatientFeeActionC.jspx',
      params: { op: 'queryPreChargePermission' },
      onSuccess: ({ success, data, message }) => {
        if (!success) return this.message.refused({ message })
        if (data) this.PerInpNo = data.PRE_INP_NO
        onDone(true)
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    InpatientPaymentService: InpatientPaymentService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPayment.service')
  .type('service')
  .name('InpatientPaymentService')
  .params(['HttpServiceBus', 'VumoMessageService', 'PerpaidService'])
  .action((...services) => new InpatientPaymentService(...services))
  .build()
