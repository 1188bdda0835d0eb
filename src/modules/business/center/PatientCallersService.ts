import { SelectCustomPatientDef } from '@/app/filters/SelectCustomPatientDef'
import { leaveScreen } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { InpatientPaymentService } from '../my_wallet/inpatient_payment/InpatientPaymentService'
import { PerpaidPayInfoService } from '../my_wallet/perpaid/PerpaidPayInfoService'
import { PerpaidService } from '../my_wallet/perpaid/PerpaidService'
import { PatientCardRechargeService } from '../patient_card_recharge/PatientCardRechargeService'

/** Leads from the patient list back to whoever opened it, once a patient is chosen. */
export class PatientCallersService extends Live {
  constructor(
    private readonly router: Router,
    private readonly filter: SelectCustomPatientDef,
    private readonly deposits: PerpaidService,
    private readonly depositTopUp: PerpaidPayInfoService,
    private readonly inpatientBills: InpatientPaymentService,
    private readonly cardTopUp: PatientCardRechargeService,
  ) {
    super()
  }

  /** A feature waits for the choice. */
  get isFromFiler() {
    return this.filter.isFromFiler && this.filter.isUnFinash
  }

  goOn() {
    const { router } = this
    if (this.isFromFiler) return this.filter.doFinashIfNeed({ onBefore: () => router.makeBehindCurrent() })
    switch (router.behind) {
      case 'perpaid':
        return this.deposits.changePatientOrHospital(leaveScreen)
      case 'perpaid_pay_info':
        return this.depositTopUp.changePatientOrHospital(false, leaveScreen)
      case 'inpatient_payment_record':
        return this.inpatientBills.changePatient(leaveScreen)
      case 'patient_card_recharge':
        return this.cardTopUp.getModule(() => {
          this.cardTopUp.isFirstEnter = true
          leaveScreen()
        }, router)
      default:
        leaveScreen()
    }
  }

  /** The patient list is being left: only who corrects a patient comes back to choose. */
  forget(to: string) {
    if (to !== 'comm_patient_detail') this.filter.isFromFiler = false
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PatientCallersService: PatientCallersService
  }
}

VumoModule()
  .group('vumo.helvaran.center.patient_callers.service')
  .type('service')
  .name('PatientCallersService')
  .params([
    'Router',
    'SelectCustomPatientDef',
    'PerpaidService',
    'PerpaidPayInfoService',
    'InpatientPaymentService',
    'PatientCardRechargeService',
  ])
  .action((...services) => new PatientCallersService(...services))
  .build()
