/*
 * Loads the present stay and shows its fees, or leads to the form for the number when the hospital
 * needs one. A load has two steps: the permission, unless it was handed over or is already kept,
 * and then the stay. The getters draw on that reply and the permission, and the deposit methods
 * choose their page from the same two. Coming back to the screen loads again, so that what was
 * changed elsewhere is seen.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { openedQuestion } from '@/common/owner'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AuthenticationService } from '../../center/AuthenticationService'
import { CommPatientDetailService } from '../../center/CommPatientDetailService'
import { depositsOf, InpatientPaymentService } from './InpatientPaymentService'
import { type FeeDay, type InpatientPermission, isAsking, isFound, stayIn, type StayReply } from './stays'

declare module '@/screen_framework/states' {
  interface Opened {
    inpatient_payment_record: {
      permissionData?: InpatientPermission
      /** Of the stay that is shown; else the one that the hospital finds. */
      hospitalCode?: string
    }
  }
}

/** What the present stay has cost so far, and what is left of the deposit. */
export class InpatientPaymentRecordController extends Scope {
  readonly opened
  readonly reply: LoadedRecord<StayReply>
  isPulled = false
  /** What the hospital offers, where nobody has said so before. */
  private offered: InpatientPermission | null = null

  constructor(
    private readonly router: Router,
    readonly current: Current,
    service: InpatientPaymentService,
    private readonly patients: CommPatientDetailService,
    private readonly authentication: AuthenticationService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened('inpatient_payment_record')
    this.reply = new LoadedRecord(
      'person',
      (onReply, onError) => {
        const load = () =>
          service.loadRecordData(
            this.opened.hospitalCode,
            (reply) => {
              // A reply that onReply does not accept must neither empty the data nor lead away
              // from the screen.
              if (!onReply(reply)) return
              const { success, data } = reply
              // After a refusal no earlier fees may stay on the screen, as they would pass for the
              // answer to this question.
              if (!success) this.reply.data = null
              // The form comes up just for a successful reply that has data, finds no stay and
              // sets SHOW_INP_INPUT to 1. With TOTAL "1" the fees are shown, whatever
              // SHOW_INP_INPUT says.
              if (!success || !data || isFound(data) || !isCode(data.SHOW_INP_INPUT, 1)) return
              // A number that is still being looked up may be the right one.
              if (!this.opened.hospitalCode || !isAsking(data)) this.askNumber(data)
            },
            onError,
          )
        if (this.opened.permissionData || this.offered) return load()
        // What another hospital offers does not count here.
        const take = current.whileSame(
          (permission: InpatientPermission) => {
            this.offered = permission
            load()
          },
          'user',
          'patient',
          'hospital',
        )
        service.queryPermission(take, onError)
      },
      {
        question: openedQuestion(this.opened, ['hospitalCode', 'permissionData']),
        // The kept permission goes with the data; otherwise the next load would skip
        // queryPermission and work by the former offer.
        onClear: () => (this.offered = null),
      },
    )
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.reply.load() })
    onBack(() => {
      // Both values are read when back is pressed, not when the screen opens, so the way out
      // follows the latest reply: home while the hospital is still being asked or when
      // msgSourceFlag is set, else the usual way.
      if (this.isAsking || current.launch.msgSourceFlag) router.go('home->MAIN_TAB')
      else leaveScreen()
    })
  }

  get permission() {
    return this.opened.permissionData ?? this.offered ?? {}
  }
  get stay() {
    return this.reply.data && isFound(this.reply.data) ? stayIn(this.reply.data) : null
  }
  get isAsking() {
    return !!this.reply.data && isAsking(this.reply.data)
  }
  get emptyText() {
    const { QUERY_PROGRESS, RESULT_TIP, KIND_TIP } = this.reply.data ?? {}
    // Once the search is "DONE" its result is what needs explaining; for other progress KIND_TIP
    // is shown. Before a reply both are undefined.
    return QUERY_PROGRESS === 'DONE' ? RESULT_TIP : KIND_TIP
  }
  get hasDeposits() {
    return isCode(this.permission.PRECHARGE_PERMISSION, 1)
  }

  doRefresh() {
    this.isPulled = false
    this.reply.load()
  }

  /** The number that was found wrong can be mended there. */
  private askNumber({ TOP_TIP, INP_NO, RESULT_TIP }: StayReply) {
    // The reply may arrive after the user has gone on, and a hidden screen must not push a form
    // over the page in view.
    if (!this.$isShown) return
    const { hospitalCode } = this.opened
    this.router.makeBehindCurrent()
    // The number that failed wins over the one in the reply: after "ZY1" the form starts with
    // "ZY1" and shows RESULT_TIP. Without a number nobody typed anything wrong, so complaint stays
    // undefined and the field starts with the reply's INP_NO. The spread makes a new object, so
    // this screen's own permission keeps its values.
    this.router.go('inpatient_payment_query', {
      permissionData: { ...this.permission, TOP_TIP, INP_NO: hospitalCode ?? INP_NO },
      complaint: hospitalCode && RESULT_TIP,
    })
  }

  goDetailRecord(detailItem: FeeDay) {
    this.router.go('inpatient_payment_detail', { detailItem })
  }
  /** The stay that is paid for is the one shown. */
  goPerpaid() {
    const { INP_NO } = this.stay ?? {}
    const { SHOW_INPUT_VIEW, PRECHARGE_QUERYTYPE } = this.reply.data ?? {}
    // Both codes have to match. With SHOW_INPUT_VIEW 1 the number is still passed as HOME_INP_NO,
    // but INPATIENT_NO is left undefined.
    const isAsked = isCode(SHOW_INPUT_VIEW, 0) && isCode(PRECHARGE_QUERYTYPE, 1)
    this.router.go('perpaid_pay_info', {
      permissionData: depositsOf(this.permission),
      INPATIENT_NO: isAsked ? INP_NO : undefined,
      HOME_INP_NO: INP_NO,
    })
  }
  /** Fees may not be known yet when the deposit is due. The number that the hospital has on record counts. */
  nextStep() {
    const { PRE_INP_NO, PRECHARGE_QUERYTYPE } = this.reply.data ?? {}
    const permissionData = depositsOf(this.permission)
    // Three ways: without PRECHARGE_QUERYTYPE 1 the payment form opens with no number; with it and
    // PRE_INP_NO "ZY1" the form opens for "ZY1"; with it and no number on record, "perpaid" opens
    // with QUERY_TYPE 1.
    if (!isCode(PRECHARGE_QUERYTYPE, 1)) this.router.go('perpaid_pay_info', { permissionData })
    else if (PRE_INP_NO) this.router.go('perpaid_pay_info', { permissionData, INPATIENT_NO: PRE_INP_NO })
    else this.router.go('perpaid', { permissionData: { ...permissionData, QUERY_TYPE: 1 } })
  }
  modifyMode() {
    // The patient's details are edited just when the stay asks for them and does not let the
    // number be changed; if SHOW_INP is set too, the number comes first.
    if (this.stay && !this.stay.SHOW_INP && this.stay.SHOW_PERSION)
      return this.patients.editPatient(this.current.patient)
    // INP_NO is overwritten with undefined so that the form starts empty instead of with the
    // number that is to be replaced.
    this.router.go('inpatient_payment_query', { permissionData: { ...this.permission, INP_NO: undefined } })
  }
  goCustomPatient() {
    this.router.go('custom_patient')
  }
  goPaidRecord() {
    this.router.go('inpatient_paid_record', { permissionData: this.permission })
  }
  goPerpaidRecord() {
    this.router.go('perpaid_record')
  }
  goToHospitalView() {
    this.router.go('hospital_selector')
  }
  goToAuthentication() {
    this.authentication.openFor(this, this.current.patient, { onDone: () => this.reply.load() })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPaymentRecord.controller')
  .type('controller')
  .name('InpatientPaymentRecordController')
  .params([
    'Router',
    'Current',
    'InpatientPaymentService',
    'CommPatientDetailService',
    'AuthenticationService',
    'VumoListenerRegister',
  ])
  .action((...services) => new InpatientPaymentRecordController(...services))
  .build()
