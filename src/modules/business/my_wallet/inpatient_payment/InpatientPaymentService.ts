import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import { whileHere } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { InpatientPermission } from '../../screens_to_come'

/** The way to the inpatient fees. */
export class InpatientPaymentService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly router: Router,
  ) {}

  /** Opens the page that suits the hospital; none when it has none. */
  loadPermission() {
    this.http.connect<InpatientPermission>({
      url: 'inHospitalPat/action/InHosPatientFeeActionC.jspx',
      params: { op: 'getHospitalFeePermission' },
      onSuccess: whileHere(({ success, data, message }) => {
        if (success) this.open(data)
        else this.message.refused({ message })
      }),
    })
  }

  private open(permissionData: InpatientPermission) {
    const { router } = this
    const hasInputView = !isCode(permissionData.SHOW_INPUT_VIEW, 1)
    if (isCode(permissionData.INHOSPITAL_PERMISSION, 1)) {
      const needsNumber = hasInputView && isCode(permissionData.INHOSPITA_QUERYTYPE, 1)
      router.go(needsNumber ? 'inpatient_payment_query' : 'inpatient_payment_record', { permissionData })
    } else if (isCode(permissionData.PRECHARGE_PERMISSION, 1)) {
      const { PRECHARGE_QUERYTYPE: QUERY_TYPE, PREFEE_PERMISSION_TIP, BOTTOM_TIP } = permissionData
      const deposits = { PERMISSION: 1, QUERY_TYPE, PERMISSION_TIP: PREFEE_PERMISSION_TIP, BOTTOM_TIP }
      router.go(hasInputView ? 'perpaid' : 'perpaid_pay_info', { permissionData: deposits })
    } else if (permissionData.INHOSPITALHISTORY_PERMISSION) {
      router.go('inpatient_paid_record', { permissionData })
    }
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
  .params(['HttpServiceBus', 'VumoMessageService', 'Router'])
  .action((...services) => new InpatientPaymentService(...services))
  .build()
