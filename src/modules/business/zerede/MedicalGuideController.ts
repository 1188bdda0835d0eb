/*
 * Gives the base page both the groups kept from an earlier load and the loader for new ones, then
 * turns taps into moves of the router. A tapped row takes its own hospital along, while the plain
 * links open a whole list. The way to the bills goes through the payment service, which names the
 * state to open.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ListedRecord } from '../appointment/AppointmentRegistListService'
import { ClinicPaymentReviseService } from '../my_wallet/clinic_payment/ClinicPaymentReviseService'
import { type MedicalGuideGroup, MedicalGuideService, type UnpaidFee } from './MedicalGuideService'
import { VisitsPage } from './VisitsPage'

const STATE = 'zerede->MAIN_TAB.medicalGuide'

/** The latest bookings, open bills and reports, at all hospitals. */
export class MedicalGuideController extends VisitsPage<MedicalGuideGroup[]> {
  /** 0 bookings, 1 bills, 2 reports. */
  showIndex = 0

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    service: MedicalGuideService,
    private readonly bills: ClinicPaymentReviseService,
  ) {
    // The kept groups are read once, here; they are null unless user, patient and hospital are
    // still those they were loaded for.
    super(current, service.resultData, (...answers) => service.loadStore(...answers))
  }

  showRecords(index: number) {
    this.showIndex = index
  }

  onAppointListTap({ HOSPITAL_ID, REG_ID }: ListedRecord) {
    this.router.go('appointment_regist_detil', { RECORD: { HOSPITAL_ID, REG_ID }, ROUTE_STATE: STATE })
  }
  onPaymentListTap({ HOSPITAL_ID, HOSPITAL_NAME }: UnpaidFee) {
    const { hospital } = this.current
    // Id and name are chosen by the same test: a bill without HOSPITAL_ID takes both from the
    // current hospital, even if it carries a HOSPITAL_NAME, so the two stay a pair.
    const query = {
      HOSPITALID_TREE: HOSPITAL_ID || hospital.id,
      hospitalName: HOSPITAL_ID ? HOSPITAL_NAME : hospital.name,
      fromMedicalGuide: 1 as const,
    }
    this.bills.isMedicalInsurance(2, (state) => this.router.go(state, query))
  }
  report() {
    this.router.go('report_multiple', { IS_TAP_TAB: 'REC' })
  }
  appointMent() {
    this.router.go('appointment_regist_list')
  }
  payMent() {
    this.router.go('clinicPaid', {})
  }
  satisfication() {
    this.router.go('satisfaction_clinic')
  }
}

VumoModule()
  .group('vumo.helvaran.zerede.medicalGuide.controller')
  .type('controller')
  .name('MedicalGuideController')
  .params(['Router', 'Current', 'MedicalGuideService', 'ClinicPaymentReviseService'])
  .action((...services) => new MedicalGuideController(...services))
  .build()
