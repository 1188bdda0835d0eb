import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { CardInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AuthenticationService } from '../../center/AuthenticationService'
import { ClinicPaidService, type PaidBills, type PaidQuery } from '../clinic_payment/ClinicPaidService'
import { PaidScreen } from '../clinic_payment/PaidScreen'
import { PatientNumbers } from './PatientNumbers'

declare module '@/screen_framework/states' {
  interface Opened {
    clinicPaidHos: PaidQuery
  }
}

/** What the patient has paid at the current hospital, found by the number that it wants. */
export class ClinicPaidHosController extends PaidScreen {
  readonly numbers: PatientNumbers

  constructor(
    private readonly router: Router,
    readonly current: Current,
    service: ClinicPaidService,
    listeners: VumoListenerRegister,
    authentication: AuthenticationService,
  ) {
    const query = router.opened('clinicPaidHos')
    query.isOwnPage = true
    super(query, service, { router, current, listeners, authentication }, 'clinicPaidHos', 'person')
    this.numbers = new PatientNumbers(current, query)
  }

  protected get asked() {
    const PHONE_NUMBER = this.query.PHONE_NUMBER ?? this.services.current.patient.PHONE
    return this.byPhone ? { ...this.query, PHONE_NUMBER } : this.query
  }
  protected show(bills: PaidBills) {
    super.show(bills)
    this.numbers.show(bills)
  }

  private get switches() {
    return this.query.paymentPayhisParms ?? {}
  }
  get byCard() {
    return isCode(this.switches.QUERY_PAY_TYPE, 1, 2)
  }
  get byPhone() {
    return isCode(this.switches.QUERY_PAY_TYPE, 4)
  }
  /** The hospital's payments are made at its windows alone. */
  get showTip() {
    return isCode(this.switches.PAYMENT_PAYHIS_FLAG, 1) && isCode(this.switches.PAY_SUBMIT_FLAG, 0)
  }

  selectItem(card: CardInfo) {
    this.numbers.card = card
    this.query.queryObj = { patientId: card.PATIENT_ID, cardNo: card.CARD_NO }
    this.paid.loadOther()
  }
  addCard() {
    this.router.go('patient_card_add', { patient: this.current.patient })
  }
  ask() {
    this.query.PHONE_NUMBER = this.numbers.take().PHONE_NUMBER
    this.paid.loadOther()
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaidHos.controller')
  .type('controller')
  .name('ClinicPaidHosController')
  .params(['Router', 'Current', 'ClinicPaidService', 'VumoListenerRegister', 'AuthenticationService'])
  .action((...services) => new ClinicPaidHosController(...services))
  .build()
