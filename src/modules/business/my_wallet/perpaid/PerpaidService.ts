import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DepositPermission } from './deposits'

/** The way to the deposits for a stay. */
export class PerpaidService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly router: Router,
  ) {}

  /** Opens the page that suits the hospital. */
  loadPermission() {
    this.queryPermission((permissionData) => {
      const isReady = !isCode(permissionData.PERMISSION, 0) && isCode(permissionData.SHOW_INPUT_VIEW, 1)
      this.router.go(isReady ? 'perpaid_pay_info' : 'perpaid', { permissionData })
    })
  }

  /**
   * How the current hospital takes deposits for the current patient. `SWITCH` 1: patient or hospital have just become
   * others.
   */
  queryPermission(onPermission: (permission: DepositPermission) => void, onError?: () => void, SWITCH?: 1) {
    this.http.connect<DepositPermission>({
      url: 'inHospitalPat/action/InHosPatientFeeActionC.jspx',
      params: { op: 'queryPreChargePermission', SWITCH },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onPermission(data),
      onRefused: onError,
      onError,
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
  .params(['HttpServiceBus', 'Router'])
  .action((...services) => new PerpaidService(...services))
  .build()
