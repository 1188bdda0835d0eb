/*
 * Lists paid outpatient bills of one hospital or of all, and leads to other hospitals, the query
 * form and the unpaid bills. The query that the router hands over is the shared state: the base
 * screen is built on it, the heading is derived from it, and a change of hospital is a change of
 * its fields. A choice in the action sheet alters it in place and reloads; choices made on other
 * pages come back through router.returnTo.
 */
import { Current } from '@/common/Current'
import { underHeadings } from '@/common/headings'
import { knownHospital } from '@/common/known_hospitals'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AuthenticationService } from '../../center/AuthenticationService'
import { CommPatientDetailService } from '../../center/CommPatientDetailService'
import { AddCardForm } from '../../frequent_info/AddCardForm'
import { ClinicPaidService, type PaidQuery } from './ClinicPaidService'
import { PaidScreen } from './PaidScreen'

declare module '@/screen_framework/states' {
  interface Opened {
    clinicPaid: PaidQuery
  }
}

/** What the patient has paid at one hospital, or at all. */
export class ClinicPaidController extends PaidScreen {
  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly service: ClinicPaidService,
    listeners: VumoListenerRegister,
    authentication: AuthenticationService,
    private readonly message: VumoMessageService,
    private readonly patients: CommPatientDetailService,
  ) {
    const query = router.opened('clinicPaid')
    const services = { router, current, listeners, authentication }
    // Decided once, from the query as it was opened: only one that names no hospital and doesn't
    // ask for all is bound to 'person'.
    const isOfCurrent = !query.isAllHospital && !query.hospitalId
    super(query, service, services, 'clinicPaid', isOfCurrent ? 'person' : 'patient')
  }

  /** Whose bills these are; no name for those of all. */
  get hospital() {
    // The hospital picked from the list goes before the one of the query, and that before the
    // current one.
    const { isAllHospital, popupHospitalId, hospitalId } = this.query
    if (isAllHospital && !popupHospitalId) return null
    const { id, name } = this.current.hospital
    const known = knownHospital(popupHospitalId ?? hospitalId ?? id)
    return { logo: known?.LOGO_PHOTO, name: known?.HOSPITAL_NAME ?? name }
  }

  /** Narrows the bills of all hospitals to one; else another hospital is chosen. */
  changeHospital() {
    const { rows = [] } = this.paid.data ?? {}
    if (!this.query.isAllHospital) return this.goToHospitalView()
    // The choice is built from the bills now loaded, so a hospital without any is reached by the
    // last button alone.
    const hospitals = underHeadings(rows, ({ HOSPITAL_NAME }) => HOSPITAL_NAME)
    this.message.actionsheet({
      title: '选择医院',
      buttons: ['全部医院', ...hospitals.map(({ heading }) => heading), '其他医院'].map((text) => ({ text })),
      cancelButton: true,
      // With two hospitals the buttons are 0 for all, 1 and 2 for the hospitals and 3 for another
      // one; a negative index means that nothing was picked.
      onClick: (index) => {
        if (index < 0) return
        if (index > hospitals.length) return this.selectOtherHospital()
        // Index 0 reads hospitals[-1], which is undefined: the narrowing is lifted and sortRule
        // goes back to 1, by time.
        const popupHospitalId = hospitals[index - 1]?.rows[0].HOSPITAL_ID
        // The typed numbers are dropped, since a card is good at its own hospital alone.
        Object.assign(this.query, { popupHospitalId, sortRule: index ? 2 : 1, queryObj: undefined })
        this.paid.loadOther()
      },
    })
  }
  /** Shows what was paid at another hospital; the current one stays. */
  selectOtherHospital() {
    const { router, service } = this
    const { isAllHospital } = this.query
    router.go('patient_card_hospital', {
      form: new AddCardForm(this.current.hospital),
      // The choice goes through only when the service calls choose, that is for a hospital that is
      // open.
      beforeChoice: ({ HOSPITAL_ID }, choose) => service.getHospitalClose(HOSPITAL_ID, choose),
      // The page keeps its mode: one of all hospitals is narrowed by popupHospitalId and sorted by
      // hospital, one of a single hospital gets another hospitalId.
      onChosen: ({ HOSPITAL_ID }) =>
        router.returnTo('clinicPaid', {
          ...(isAllHospital ? { popupHospitalId: HOSPITAL_ID, sortRule: 2 } : { hospitalId: HOSPITAL_ID }),
          queryObj: undefined,
        }),
    })
  }
  goToHospitalView() {
    this.router.go('hospital_selector', {
      onChosen: ({ HOSPITAL_ID }) =>
        this.router.returnTo('clinicPaid', { hospitalId: HOSPITAL_ID, queryObj: undefined }),
    })
  }
  goToQueryView() {
    this.router.go('clinic_paid_query', {
      configTips: this.paid.data?.configTips,
      // The form hands back numbers only; the hospital isn't part of its answer.
      onChosen: (queryObj) => this.router.returnTo('clinicPaid', { queryObj }),
    })
  }
  toClinicPayment() {
    this.router.go('clinicPayment')
  }
  goPatientDetail() {
    this.patients.editPatient(this.current.patient)
  }
}

// The names in params must keep the order of the constructor's parameters, because action spreads
// the services by position.
VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaid.controller')
  .type('controller')
  .name('ClinicPaidController')
  .params([
    'Router',
    'Current',
    'ClinicPaidService',
    'VumoListenerRegister',
    'AuthenticationService',
    'VumoMessageService',
    'CommPatientDetailService',
  ])
  .action((...services) => new ClinicPaidController(...services))
  .build()
