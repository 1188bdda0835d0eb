import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { CardInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AuthenticationService } from '../../center/AuthenticationService'
import type { ToPay } from '../clinic_payment/bills'
import { type BillQuery, ClinicPaymentReviseService } from '../clinic_payment/ClinicPaymentReviseService'
import { ReviseScreen } from '../clinic_payment/ReviseScreen'
import { PatientNumbers } from './PatientNumbers'

declare module '@/screen_framework/states' {
  interface Opened {
    clinic_payment_hos: BillQuery
  }
}

/** What the patient owes the current hospital, found by the number that it wants. */
export class ClinicPaymentReviseHosController extends ReviseScreen {
  protected readonly state = 'clinic_payment_hos'
  readonly numbers: PatientNumbers

  constructor(
    private readonly router: Router,
    readonly current: Current,
    service: ClinicPaymentReviseService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    authentication: AuthenticationService,
  ) {
    const query = router.opened('clinic_payment_hos')
    query.fromHospitalView = router.behind === 'home->MAIN_TAB' ? '1' : undefined
    query.fromMedicalGuide = 0
    const services = { router, current, message, listeners, authentication }
    super(query, service, services, 'clinic_payment_revise', true, 'person')
    this.numbers = new PatientNumbers(current, query)
  }

  protected get asked() {
    const { hospital, patient } = this.services.current
    const PHONE_NUMBER = this.query.PHONE_NUMBER ?? patient.PHONE
    return { ...this.query, HOSPITALID_TREE: hospital.id, PHONE_NUMBER }
  }

  protected show(toPay: ToPay) {
    super.show(toPay)
    this.numbers.show(toPay)
  }

  get isClosed() {
    const { PAYMENT_FLAG, PAY_SUBMIT_FLAG } = this.toPay.data ?? {}
    return super.isClosed || (isCode(PAYMENT_FLAG, 0) && isCode(PAY_SUBMIT_FLAG, 0))
  }
  get isShowHisData() {
    const { PAYMENT_PAYHIS_FLAG, PAY_SUBMIT_FLAG } = this.toPay.data ?? {}
    return isCode(PAYMENT_PAYHIS_FLAG, 1) || isCode(PAY_SUBMIT_FLAG, 1)
  }
  get byCard() {
    const { QUERY_PAY_TYPE, QUERY_PAYMENT_PAYRESTYPE } = this.toPay.data ?? {}
    return isCode(QUERY_PAY_TYPE, 1, 2) || isCode(QUERY_PAYMENT_PAYRESTYPE, 1, 2)
  }
  get byPhone() {
    return isCode(this.toPay.data?.QUERY_PAY_TYPE, 4)
  }
  get byClinicNumber() {
    return isCode(this.toPay.data?.QUERY_PAY_TYPE, 8)
  }

  selectItem(card: CardInfo) {
    this.numbers.card = card
    this.query.queryObj = { patientId: card.PATIENT_ID, cardNo: card.CARD_NO }
    this.toPay.loadOther()
  }
  addCard() {
    this.router.go('patient_card_add', { patient: this.current.patient })
  }
  /** Numbers go along with every load until the patient is another one. */
  ask() {
    Object.assign(this.query, { ...this.numbers.take(), queryObj: undefined })
    this.toPay.loadOther()
  }

  protected order(...[group, chosen, isByInsurance, more]: Parameters<ReviseScreen['order']>) {
    super.order(group, chosen, isByInsurance, { ...more, isHealthCard: this.numbers.isHealthCard })
  }

  toClinicPaid() {
    const { QUERY_PAYMENT_PAYRESTYPE, PAYMENT_FLAG, PAYMENT_PAYHIS_FLAG, PAY_SUBMIT_FLAG } =
      this.toPay.data ?? {}
    this.router.go('clinicPaidHos', {
      paymentPayhisParms: {
        QUERY_PAY_TYPE: QUERY_PAYMENT_PAYRESTYPE,
        ...{ PAYMENT_FLAG, PAYMENT_PAYHIS_FLAG, PAY_SUBMIT_FLAG },
      },
    })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaymentReviseHos.controller')
  .type('controller')
  .name('ClinicPaymentReviseHosController')
  .params([
    'Router',
    'Current',
    'ClinicPaymentReviseService',
    'VumoMessageService',
    'VumoListenerRegister',
    'AuthenticationService',
  ])
  .action((...services) => new ClinicPaymentReviseHosController(...services))
  .build()
