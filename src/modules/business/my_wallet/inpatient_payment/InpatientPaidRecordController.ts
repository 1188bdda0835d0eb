/*
 * Shows the deposits of a patient beside the stays that are over, and a form for numbers where
 * those are needed to find stays. The form's state is shared: modifyMode opens it and empties
 * queryObj, nextStep checks the input and stores it trimmed, and the loader in the constructor
 * sends it. A successful reply ends modify mode, after which isForm decides by the loaded record
 * alone whether the form stays.
 */
import { Current } from '@/common/Current'
import { isCode, isOn } from '@/common/flags'
import { knownHospital } from '@/common/known_hospitals'
import { LoadedRecord } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AuthenticationService } from '../../center/AuthenticationService'
import { CommPatientDetailService } from '../../center/CommPatientDetailService'
import { DepositList } from '../perpaid/DepositList'
import { PerpaidRecordService } from '../perpaid/PerpaidRecordService'
import { InpatientPaidService, type PastStays } from './InpatientPaidService'
import type { InpatientPermission, Stay } from './stays'

declare module '@/screen_framework/states' {
  interface Opened {
    inpatient_paid_record: {
      permissionData?: InpatientPermission
      /** Of whose stays; absent: the current one. */
      hospitalId?: string
    }
  }
}

/** The deposits of a patient, and the stays that are over. */
export class InpatientPaidRecordController extends Scope {
  readonly deposits: DepositList
  readonly past: LoadedRecord<PastStays>
  readonly hasDeposits: boolean
  private readonly hospitalId?: string
  /** 0 deposits, 1 stays. */
  isPaid: number
  isPulled = false
  /** Other numbers are asked for than those that were used. */
  isModifyMode = false
  /** And they are to take the place of those that the hospital has on record. */
  private isChange = false
  queryObj = { hospitalCode: '', invoiceNo: '' }

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    service: InpatientPaidService,
    deposits: PerpaidRecordService,
    private readonly message: VumoMessageService,
    private readonly patients: CommPatientDetailService,
    private readonly authentication: AuthenticationService,
    listeners: VumoListenerRegister,
  ) {
    super()
    const { permissionData, hospitalId } = router.opened('inpatient_paid_record')
    this.hospitalId = hospitalId
    // Once a hospitalId is given there are no deposits, whatever the permission says.
    this.hasDeposits = !hospitalId && isCode(permissionData?.PRECHARGE_PERMISSION, 1)
    this.isPaid = this.hasDeposits ? 0 : 1
    this.deposits = new DepositList(deposits, router, message)
    this.past = new LoadedRecord(
      hospitalId ? 'patient' : 'person',
      (onReply, onError) => {
        // isChange keeps its value after modify mode has ended, so it counts just together with
        // isModifyMode; otherwise a plain reload would ask for a change again.
        service.loadRecordData(
          this.queryObj,
          { hospitalID: hospitalId, isChange: this.isModifyMode && this.isChange },
          (reply) => {
            // Taken before onReply brings in the new record, because isForm reads past.data. It is
            // true when a number was sent from the form, so a first load without numbers raises no
            // complaint.
            const wasForm = this.isForm && !!(this.queryObj.hospitalCode || this.queryObj.invoiceNo)
            // A reply that is not taken must change neither the mode nor the data.
            if (!onReply(reply)) return
            const { success, message, data } = reply
            // Has to come before isForm is asked again below. Stays that were found then close the
            // form, while an empty list with SHOW_INPUT_VIEW 1 keeps it open and brings the
            // complaint. After a failure modify mode stays on, and the typed numbers with it.
            if (success) this.isModifyMode = false
            // A number that finds nothing is there to be mended.
            if (wasForm && this.isForm)
              this.complain((success ? data?.RESULT_TIP : message) || '没有找到住院记录')
            else if (!success) this.past.data = null
          },
          onError,
        )
      },
      {
        // The form's state goes with the record, so that a later load does not send numbers typed
        // for the one before.
        onClear: () => {
          this.isModifyMode = false
          this.queryObj = { hospitalCode: '', invoiceNo: '' }
        },
      },
    )
    // Numbers that are being typed are not sent yet.
    listeners.regist({
      when: 'ENTER',
      direction: 'back',
      action: () => this.isModifyMode || this.past.load(),
    })
  }

  /** Undefined: the current one. */
  get hospital() {
    const known = knownHospital(this.hospitalId)
    return known && { name: known.HOSPITAL_NAME, logo: known.LOGO_PHOTO }
  }
  get isForm() {
    const { stays = [], SHOW_INPUT_VIEW } = this.past.data ?? {}
    // Stays that were found outweigh SHOW_INPUT_VIEW: with one stay and code 1 the list is shown,
    // unless modify mode is on.
    return this.isModifyMode || (!stays.length && isCode(SHOW_INPUT_VIEW, 1))
  }
  asks(switchName: 'SHOW_INP' | 'SHOW_INVOICE') {
    const { SHOW_INP, SHOW_INVOICE } = this.past.data ?? {}
    // At least one field is asked for: with both switches off, SHOW_INP gives true and
    // SHOW_INVOICE false. With both on, both give true.
    return switchName === 'SHOW_INVOICE' ? isOn(SHOW_INVOICE) : isOn(SHOW_INP) || !isOn(SHOW_INVOICE)
  }
  private complain(content: string) {
    // Where both fields are asked for, the complaint points at the hospital number.
    const field = this.asks('SHOW_INP') ? 'hospitalCode' : 'invoiceNo'
    this.message.broadcast({ content, field })
  }

  doRefresh() {
    this.isPulled = false
    this.past.load()
  }
  /**
   * By default the next load sends CHANGE_QUERY 1; after modifyMode(false) it asks with the new
   * numbers but without that mark.
   */
  modifyMode(isChange = true) {
    // Where details of the patient are missing, other numbers are no help, so the patient is
    // edited and the form stays as it was.
    if (isOn(this.past.data?.SHOW_PERSION)) return this.patients.editPatient(this.current.patient)
    this.isModifyMode = true
    this.isChange = isChange
    this.queryObj = { hospitalCode: '', invoiceNo: '' }
  }
  nextStep() {
    const [hospitalCode, invoiceNo] = [this.queryObj.hospitalCode.trim(), this.queryObj.invoiceNo.trim()]
    const text = textsOf('inpatient_paid_record')
    // Where both are asked for, the hospital number is the one that must be there; the invoice
    // number is sent along, empty or not.
    if (this.asks('SHOW_INP')) {
      if (!hospitalCode) return this.complain(text('checkHospitalCode', '请输入住院号'))
    } else if (!invoiceNo) return this.complain(text('checkInvoice', '请输入发票号'))
    // Stored before the load, because the loader reads queryObj and takes no arguments from here.
    this.queryObj = { hospitalCode, invoiceNo }
    this.past.load()
  }

  showDetail(stay: Stay) {
    this.router.go('inpatient_paid_detail', { stay })
  }
  goToAuthentication() {
    this.authentication.openFor(this, this.current.patient, { onDone: () => this.past.load() })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPaidRecord.controller')
  .type('controller')
  .name('InpatientPaidRecordController')
  .params([
    'Router',
    'Current',
    'InpatientPaidService',
    'PerpaidRecordService',
    'VumoMessageService',
    'CommPatientDetailService',
    'AuthenticationService',
    'VumoListenerRegister',
  ])
  .action((...services) => new InpatientPaidRecordController(...services))
  .build()
