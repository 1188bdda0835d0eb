/*
 * Shows the unpaid bills of one hospital and leads to its paid bills, to other hospitals and to
 * the query form. The constructor notes in the query how the patient came and which hospital is
 * meant, and only then passes it to the base screen. These marks steer what follows: whether the
 * hospital can be changed, and whether the paid bills are shown for one hospital or for all.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AuthenticationService } from '../../center/AuthenticationService'
import { CommPatientDetailService } from '../../center/CommPatientDetailService'
import { type BillQuery, ClinicPaymentReviseService } from './ClinicPaymentReviseService'
import { ReviseScreen } from './ReviseScreen'

/**
 * The router's name for the page behind when the patient comes from the medical guide.
 */
const GUIDE = 'zerede->MAIN_TAB.medicalGuide'

declare module '@/screen_framework/states' {
  interface Opened {
    clinic_payment_revise: BillQuery
  }
}

/** What the patient owes one hospital. */
export class ClinicPaymentReviseController extends ReviseScreen {
  /**
   * Gets its value only after super has returned, so super is given the same name as a literal.
   */
  protected readonly state = 'clinic_payment_revise'

  constructor(
    private readonly router: Router,
    readonly current: Current,
    service: ClinicPaymentReviseService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    authentication: AuthenticationService,
    private readonly patients: CommPatientDetailService,
  ) {
    const query = router.opened('clinic_payment_revise')
    const { behind } = router
    // A patient with a QR code isn't counted as coming from the home tab, even if that tab lies
    // behind.
    query.fromHospitalView = behind === 'home->MAIN_TAB' && !query.isFromCode ? '1' : undefined
    // Kept as 1 or 0, and toClinicPaid compares with 1: from the guide the paid bills of all
    // hospitals are opened.
    query.fromMedicalGuide = behind === GUIDE ? 1 : 0
    // The hospital that is shown is the one asked for, however often.
    query.HOSPITALID_TREE ??= current.hospital.id
    const services = { router, current, message, listeners, authentication }
    super(query, service, services, 'clinic_payment_revise', true, 'patient')
  }

  /** Who came by a QR code asks for the bills of that hospital alone. */
  get canBeSelect() {
    return !this.current.isHospitalFixed && !this.query.isFromCode
  }
  /**
   * False in one case only: the new payment interface is used and there is nothing to show.
   */
  get isShowHisData() {
    return !this.query.useNewPaymentInterface || !this.isNothing
  }

  goToHospitalView() {
    this.router.go('hospital_selector', {
      // All that belonged to the former hospital is cleared together: the record's hospital, the
      // visit number and the typed numbers. Any that stayed would be used to look for bills at the
      // new one.
      onChosen: ({ HOSPITAL_ID, HOSPITAL_NAME }) =>
        this.router.returnTo('clinic_payment_revise', {
          HOSPITALID_TREE: HOSPITAL_ID,
          hospitalName: HOSPITAL_NAME,
          fromRecordHospitalId: undefined,
          CLINIC_NO: undefined,
          queryObj: undefined,
        }),
    })
  }
  goToQueryView() {
    // String() lets 8 and "8" count alike; before any data is there it yields "undefined", and the
    // form asks for a card number.
    this.router.go('clinic_payment_query', {
      configTips: this.service.configTips,
      byClinicNumber: String(this.toPay.data?.QUERY_PAY_TYPE) === '8',
      onChosen: (queryObj) => this.router.returnTo('clinic_payment_revise', { queryObj }),
    })
  }
  goPatientDetail() {
    this.patients.editPatient(this.current.patient)
  }
  toClinicPaid() {
    const { fromMedicalGuide, HOSPITALID_TREE } = this.query
    // With isAllHospital on, hospitalId doesn't narrow the list, as ClinicPaidService then takes
    // only popupHospitalId for that.
    this.router.go('clinicPaid', { hospitalId: HOSPITALID_TREE, isAllHospital: fromMedicalGuide === 1 })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaymentRevise.controller')
  .type('controller')
  .name('ClinicPaymentReviseController')
  .params([
    'Router',
    'Current',
    'ClinicPaymentReviseService',
    'VumoMessageService',
    'VumoListenerRegister',
    'AuthenticationService',
    'CommPatientDetailService',
  ])
  .action((...services) => new ClinicPaymentReviseController(...services))
  .build()
