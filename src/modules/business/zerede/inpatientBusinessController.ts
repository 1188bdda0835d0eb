/*
 * Connects the page of a current hospital stay with its data and with the pages that lead on from
 * it. Loading is left to the base class, which gets the stay already known and a function to fetch
 * it; the methods here only navigate.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type CurrentStay, inpatientBusinessService } from './inpatientBusinessService'
import { VisitsPage } from './VisitsPage'

/** For patients who are in hospital: their stay, and what each day has cost. */
export class inpatientBusinessController extends VisitsPage<CurrentStay> {
  constructor(
    private readonly router: Router,
    current: Current,
    service: inpatientBusinessService,
  ) {
    // The kept stay is read once, at construction, and is null unless user, patient and hospital
    // still match. The arrow function keeps `loadData` bound to its service.
    super(current, service.inPaymentData, (...answers) => service.loadData(...answers))
  }

  /** By the inpatient number. */
  goQueryView() {
    this.router.go('inpatient_payment_record')
  }
  inpaitentPayment() {
    this.router.go('inpatient_paid_record')
  }
  inpaitentReport() {
    this.router.go('report_multiple', {})
  }
  inpaitentSatisfication() {
    this.router.go('satisfaction_hospital_list')
  }
}

VumoModule()
  .group('vumo.helvaran.zerede.inpatientBusiness.controller')
  .type('controller')
  .name('inpatientBusinessController')
  .params(['Router', 'Current', 'inpatientBusinessService'])
  .action((...services) => new inpatientBusinessController(...services))
  .build()
