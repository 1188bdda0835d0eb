import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** How the outpatient to-pay pages ask for their bills. */
export class ClinicPaymentReviseService extends Live implements KeepsPerson {
  /** Set by the entries of a QR code. */
  useNewPaymentInterface = false
  /** The hospital whose bills are asked for, and whether a record of it led here. */
  HOSPITALID_TREE?: string
  fromRecordHospitalId?: string
  CLINIC_NO?: string
  /** The card number that a QR code's page has asked for. */
  queryObj?: { patientId: string }

  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  forgetPerson() {
    this.CLINIC_NO = this.queryObj = undefined
  }

  /** Names the page that shows the bills; `flag` 1 stands for the current hospital's grid. */
  isMedicalInsurance(flag: Code | undefined, onState: (state: string) => void) {
    const others = Number(flag) === 1 ? 'clinic_payment_hos' : 'clinic_payment_revise'
    this.http.connect({
      url: 'payment/action/PaymentActionC.jspx',
      params: { op: 'getIfMedicalInsurance' },
      onSuccess: ({ success }) => onState(success ? 'clinicPayment' : others),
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
