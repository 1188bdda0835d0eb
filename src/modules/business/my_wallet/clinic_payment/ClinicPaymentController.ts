/*
 * Lists unpaid bills in groups by hospital, of which one at a time is open for choosing. The
 * constructor completes the query from the way the patient came before the base screen receives
 * it, and the tips and the link to the paid bills read it later. Choosing a hospital or typing
 * numbers happens on other pages, which return here with changed query fields.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AuthenticationService } from '../../center/AuthenticationService'
import type { ClinicBill, ClinicBillGroup } from './bills'
import type { BillQuery } from './ClinicPaymentReviseService'
import { ClinicPaymentService } from './ClinicPaymentService'
import { dueOf } from './insurance'
import { ToPayScreen } from './ToPayScreen'

declare module '@/screen_framework/states' {
  interface Opened {
    clinicPayment: BillQuery
  }
}

/** What an insured patient owes, at all hospitals unless a record of one has led here. */
export class ClinicPaymentController extends ToPayScreen {
  /**
   * Only narrows the type of the base's field; without declare, a field of its own could overwrite
   * what super has set.
   */
  declare protected readonly service: ClinicPaymentService

  constructor(
    private readonly router: Router,
    readonly current: Current,
    service: ClinicPaymentService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    authentication: AuthenticationService,
  ) {
    const query = router.opened('clinicPayment')
    // Set anew on each opening, so a query that is used again doesn't keep the mark of an earlier
    // way in.
    query.fromHospitalView = router.behind === 'home->MAIN_TAB' ? '1' : undefined
    const services = { router, current, message, listeners, authentication }
    super(query, service, services, 'clinicPayment', false, 'person')
  }

  /** Of one bill the insurance's share is taken off. */
  priceOf(bill: ClinicBill) {
    return dueOf(bill)
  }

  /**
   * The service's own tips go first. The standard sentence advises switching hospitals only when
   * the patient didn't come from the home tab.
   */
  get tips() {
    return (
      this.service.tips ||
      this.text('tip', '已成功为您刷新费用记录') +
        (this.query.fromHospitalView ? '' : '，如果需查看其它医院费用记录，请切换医院')
    )
  }
  get canBeSelect() {
    return !this.current.isHospitalFixed
  }

  /** One hospital's bills at a time can be read and chosen. */
  showInfo(group: ClinicBillGroup) {
    // Dropped on every tap, whether a group is opened or closed. Tapping the open group passes
    // null, which closes it.
    this.booking = null
    this.openGroup(this.group === group ? null : group)
  }

  goToHospitalView() {
    this.router.go('hospital_selector', {
      // The chosen hospital isn't read from the answer: the query merely loses its hospital and
      // the numbers typed before, which would otherwise still narrow the bills.
      onChosen: () =>
        this.router.returnTo('clinicPayment', { HOSPITALID_TREE: undefined, queryObj: undefined }),
    })
  }
  goToQueryView() {
    this.router.go('clinic_payment_query', {
      configTips: this.service.configTips,
      isByCardOnly: true,
      onChosen: (queryObj) => this.router.returnTo('clinicPayment', { queryObj }),
    })
  }
  toClinicPaid() {
    const { fromHospitalView, HOSPITALID_TREE } = this.query
    // Without HOSPITALID_TREE the hospitalId is undefined, and the paid bills are then those of
    // the current hospital.
    this.router.go('clinicPaid', { fromHospitalView, hospitalId: HOSPITALID_TREE })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPayment.controller')
  .type('controller')
  .name('ClinicPaymentController')
  .params([
    'Router',
    'Current',
    'ClinicPaymentService',
    'VumoMessageService',
    'VumoListenerRegister',
    'AuthenticationService',
  ])
  .action((...services) => new ClinicPaymentController(...services))
  .build()
