import { Current } from '@/common/Current'
import { isCode, isOn } from '@/common/flags'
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
  /** 0 deposits, 1 stays. */
  isPaid: number
  isPulled = false
  /** Other numbers are asked for than those that were used. */
  isModifyMode = false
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
    this.hasDeposits = !hospitalId && isCode(permissionData?.PRECHARGE_PERMISSION, 1)
    this.isPaid = this.hasDeposits ? 0 : 1
    this.deposits = new DepositList(deposits, router, message)
    let isSame = current.mark('user', 'patient')
    this.past = new LoadedRecord((onReply, onError) => {
      service.loadRecordData(
        this.queryObj,
        { hospitalID: hospitalId, isChange: this.isModifyMode },
        (reply) => {
          onReply(reply)
          this.isModifyMode = false
        },
        onError,
      )
    })
    listeners.regist({
      when: 'ENTER',
      direction: 'back',
      action: () => {
        if (!isSame()) {
          isSame = current.mark('user', 'patient')
          this.past.data = null
          this.queryObj = { hospitalCode: '', invoiceNo: '' }
          this.deposits.rows.rows = []
          this.deposits.rows.refresh()
        }
        this.past.load()
      },
    })
  }

  get isForm() {
    const { stays = [], SHOW_INPUT_VIEW } = this.past.data ?? {}
    return this.isModifyMode || (!stays.length && isCode(SHOW_INPUT_VIEW, 1))
  }
  asks(switchName: 'SHOW_INP' | 'SHOW_INVOICE') {
    return isOn(this.past.data?.[switchName])
  }

  doRefresh() {
    this.isPulled = false
    this.past.load()
  }
  modifyMode() {
    if (isOn(this.past.data?.SHOW_PERSION)) return this.patients.editPatient(this.current.patient)
    this.isModifyMode = true
    this.queryObj = { hospitalCode: '', invoiceNo: '' }
  }
  nextStep() {
    const [hospitalCode, invoiceNo] = [this.queryObj.hospitalCode.trim(), this.queryObj.invoiceNo.trim()]
    const text = textsOf('inpatient_paid_record')
    const complain = (content: string, field: string) => this.message.broadcast({ content, field })
    if (this.asks('SHOW_INP')) {
      if (!hospitalCode) return complain(text('checkHospitalCode', '请输入住院号'), 'hospitalCode')
    } else if (this.asks('SHOW_INVOICE') && !invoiceNo)
      return complain(text('checkInvoice', '请输入发票号'), 'invoiceNo')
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
