/*
 * Takes the card or visit number by which bills are looked up, for the unpaid and the paid page
 * alike. When a page has opened the form, the numbers go back through its onChosen. When none
 * waits, the form finds the target itself: the paid bills by the router's name, the unpaid ones by
 * asking ClinicPaymentReviseService which page applies.
 */
import type { Choosing } from '@/common/choosing'
import { Current } from '@/common/Current'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CommPatientDetailService } from '../../center/CommPatientDetailService'
import './ClinicPaymentReviseService'
import type { BillNumbers } from './ToPayService'

type Query = Choosing<BillNumbers> & {
  /** Where the numbers stand, as the hospital says. */
  configTips?: string
  /** The hospital finds bills by the number of a visit. */
  byClinicNumber?: boolean
  /** It knows cards alone. */
  isByCardOnly?: boolean
}

declare module '@/screen_framework/states' {
  interface Opened {
    clinic_payment_query: Query
    clinic_paid_query: Query
  }
}

/** The numbers by which a hospital finds somebody's bills. */
export class ClinicPaymentQueryController extends Scope {
  readonly opened: Partial<Query>
  readonly queryObj = { patientId: '', clinicNumber: '' }

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly patients: CommPatientDetailService,
  ) {
    super()
    // Both entries are merged into a copy, so isByCardOnly can be set below without touching the
    // router's objects. Where both hold a field, that of clinic_paid_query wins.
    this.opened = { ...router.opened('clinic_payment_query'), ...router.opened('clinic_paid_query') }
    // A page that waits has already said which numbers count, and the paid page needs no such
    // question.
    if (this.opened.onChosen || router.name !== 'clinic_payment_query') return
    // Holds until the answer comes: the form starts with cards alone, and any state but
    // 'clinicPayment' then opens it to visit numbers.
    this.opened.isByCardOnly = true
    this.bills.isMedicalInsurance(0, (state) => (this.opened.isByCardOnly = state === 'clinicPayment'))
  }

  /** Opened by its address: the hospital says which page shows its bills. */
  private get bills() {
    // Fetched at the moment of use, as only a form without onChosen needs it.
    return injector.get('ClinicPaymentReviseService')
  }

  submit() {
    const patientId = this.queryObj.patientId.trim()
    const clinicNumber = this.queryObj.clinicNumber.trim()
    // One number is enough; the other then goes along as an empty string. Blanks count as nothing,
    // so "  " in both fields leads to the warning.
    if (patientId || clinicNumber) return this.find({ patientId, clinicNumber })
    const { byClinicNumber } = this.opened
    this.message.broadcast({
      content: byClinicNumber
        ? '请输入门诊号'
        : textsOf('clinic_payment_query')('checkPatient', '请输入就诊卡号！'),
      field: byClinicNumber ? 'clinicNumber' : 'patientId',
    })
  }
  private find(queryObj: BillNumbers) {
    const { opened, router } = this
    // Must come first: a waiting page gets the numbers even if the router's name would lead
    // elsewhere.
    if (opened.onChosen) return opened.onChosen(queryObj)
    // No page waits for the numbers.
    if (router.name === 'clinic_paid_query') return void router.returnTo('clinicPaid', { queryObj })
    // The state that the answer names is also the page to go to, so the numbers land where this
    // hospital's bills are shown.
    this.bills.isMedicalInsurance(0, (state) => router.returnTo(state, { queryObj }))
  }
  goPatientDetail() {
    this.patients.editPatient(this.current.patient)
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaymentQueryController.controller')
  .type('controller')
  .name('ClinicPaymentQueryController')
  .params(['Router', 'Current', 'VumoMessageService', 'CommPatientDetailService'])
  .action((...services) => new ClinicPaymentQueryController(...services))
  .build()
