import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** How a hospital takes deposits. */
export interface DepositPermission {
  /** "0": not at all. */
  PERMISSION?: Code
  /** 1: the top-up comes without an input screen before it. */
  SHOW_INPUT_VIEW?: Code
  /** 1: an inpatient number is required. */
  QUERY_TYPE?: Code
  INP_NO?: string
  PERMISSION_TIP?: string
  BOTTOM_TIP?: string
  HOSPITAL_TIP?: string
}

/** How the deposit pages were opened, and what the hospital allows there. */
export class PerpaidService extends Live implements KeepsPerson {
  /** Back leads home. */
  isFromQRCode = false
  permissionData?: DepositPermission

  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  forgetPerson() {
    this.permissionData = undefined
  }

  /** Names the page that suits the hospital; calls back on success only. */
  loadPermission(onState: (state: string) => void) {
    this.ask({}, ({ PERMISSION, SHOW_INPUT_VIEW }) =>
      onState(isCode(PERMISSION, 0) || Number(SHOW_INPUT_VIEW) !== 1 ? 'perpaid' : 'perpaid_pay_info'),
    )
  }

  /** Asks again after a change of patient or hospital; calls back on success only. */
  changePatientOrHospital(onDone: (isAllowed: true) => void) {
    this.ask({ SWITCH: 1 }, () => onDone(true))
  }

  private ask(params: { SWITCH?: 1 }, onPermission: (permission: DepositPermission) => void) {
    this.http.connect<DepositPermission>({
      url: '/inHospitalPat/action/InHosPatientFeeActionC.jspx',
      params: { op: 'queryPreChargePermission', ...params },
      onSuccess: ({ success, data, message }) => {
        if (!success) return this.message.refused({ message })
        this.permissionData = data
        onPermission(data)
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PerpaidService: PerpaidService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaid.service')
  .type('service')
  .name('PerpaidService')
  .params(['HttpServiceBus', 'VumoMessageService'])
  .action((...services) => new PerpaidService(...services))
  .build()
