import { HttpServiceBus } from '@/app/HttpServiceBus'
import { whileHere } from '@/common/navigation'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The way to the outpatient bills. */
export class ClinicPaymentReviseService {
  constructor(private readonly http: HttpServiceBus) {}

  /** Names the page that shows the bills; `flag` 1 stands for the current hospital's grid. */
  isMedicalInsurance(
    flag: Code | undefined,
    onState: (state: 'clinicPayment' | 'clinic_payment_hos' | 'clinic_payment_revise') => void,
  ) {
    const others = Number(flag) === 1 ? 'clinic_payment_hos' : 'clinic_payment_revise'
    this.http.connect({
      url: 'payment/action/PaymentActionC.jspx',
      params: { op: 'getIfMedicalInsurance' },
      onSuccess: whileHere(({ success }) => onState(success ? 'clinicPayment' : others)),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicPaymentReviseService: ClinicPaymentReviseService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaymentRevise.service')
  .type('service')
  .name('ClinicPaymentReviseService')
  .params(['HttpServiceBus'])
  .action((...services) => new ClinicPaymentReviseService(...services))
  .build()
