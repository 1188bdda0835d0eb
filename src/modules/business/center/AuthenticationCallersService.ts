import { Live, type Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AccountAuthenticationService } from '../login/AccountAuthenticationService'
import { ClinicPaidService } from '../my_wallet/clinic_payment/ClinicPaidService'
import { ClinicPaymentReviseService } from '../my_wallet/clinic_payment/ClinicPaymentReviseService'
import { ClinicPaymentService } from '../my_wallet/clinic_payment/ClinicPaymentService'
import { InpatientPaidService } from '../my_wallet/inpatient_payment/InpatientPaidService'
import { InpatientPaymentService } from '../my_wallet/inpatient_payment/InpatientPaymentService'
import { SelectPatientListService } from '../patients_group/SelectPatientListService'
import { ZeredeService } from '../zerede/ZeredeService'
import type { AuthenticationService } from './AuthenticationService'
import { CommPatientDetailService } from './CommPatientDetailService'
import { CustomPatientService } from './CustomPatientService'

/** A screen that loads anew when the real-name modal over it closes. */
type Opener = Scope & { doRefresh?(...options: boolean[]): void }

/** Finds what has to load anew when the real-name modal closes. */
export class AuthenticationCallersService extends Live {
  constructor(
    private readonly detail: CommPatientDetailService,
    private readonly patients: CustomPatientService,
    private readonly account: AccountAuthenticationService,
    private readonly visits: ZeredeService,
    private readonly picker: SelectPatientListService,
    private readonly inpatientBills: InpatientPaymentService,
    private readonly stays: InpatientPaidService,
    private readonly insuredBills: ClinicPaymentService,
    private readonly bills: ClinicPaymentReviseService,
    private readonly paidBills: ClinicPaidService,
  ) {
    super()
  }

  /** By the opener's mark, or else by the payment page that has the modal open. */
  refreshOf(mark: AuthenticationService['lastClass'], opener: Opener | null): () => void {
    switch (mark) {
      case 'COMM_PATIENT_DETAIL':
        return () => this.detail.updateView()
      case 'CustomPatient':
        return () => this.patients.updateView()
      case 'ACCOUNT_AUTHENTICATION':
        return () => this.account.updateView()
      case 'ZeRede':
        return () => this.visits.updateView()
      case 'report_multiple':
        return () => opener?.doRefresh?.(true, true)
    }
    const { inpatientBills, stays, insuredBills, bills, paidBills } = this
    const payment = [inpatientBills, stays, insuredBills, bills, paidBills].find(({ authFlag }) => authFlag)
    if (payment) {
      const isOutpatient = payment !== inpatientBills && payment !== stays
      return () => {
        payment.authFlag = false
        opener?.doRefresh?.(isOutpatient)
      }
    }
    return () => mark === 'selectPatientList' && this.picker.updateView?.()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AuthenticationCallersService: AuthenticationCallersService
  }
}

VumoModule()
  .group('vumo.helvaran.center.authentication_callers.service')
  .type('service')
  .name('AuthenticationCallersService')
  .params([
    'CommPatientDetailService',
    'CustomPatientService',
    'AccountAuthenticationService',
    'ZeredeService',
    'SelectPatientListService',
    'InpatientPaymentService',
    'InpatientPaidService',
    'ClinicPaymentService',
    'ClinicPaymentReviseService',
    'ClinicPaidService',
  ])
  .action((...services) => new AuthenticationCallersService(...services))
  .build()
