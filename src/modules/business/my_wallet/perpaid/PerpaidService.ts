import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import { whileHere } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DepositPermission } from '../../screens_to_come'

/** The way to the deposits for a stay. */
export class PerpaidService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly router: Router,
  ) {}

  /** Opens the page that suits the hospital. */
  loadPermission() {
    this.http.connect<DepositPermission>({
      url: '/inHospitalPat/action/InHosPatientFeeActionC.jspx',
      params: { op: 'queryPreChargePermission' },
      onSuccess: whileHere(({ success, data: permissionData, message }) => {
        if (!success) return this.message.refused({ message })
        const isReady = !isCode(permissionData.PERMISSION, 0) && isCode(permissionData.SHOW_INPUT_VIEW, 1)
        this.router.go(isReady ? 'perpaid_pay_info' : 'perpaid', { permissionData })
      }),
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
  .params(['HttpServiceBus', 'VumoMessageService', 'Router'])
  .action((...services) => new PerpaidService(...services))
  .build()
