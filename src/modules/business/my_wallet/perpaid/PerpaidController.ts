import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { openedQuestion } from '@/common/owner'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DepositPermission } from './deposits'
import { PerpaidService } from './PerpaidService'

declare module '@/screen_framework/states' {
  interface Opened {
    perpaid: { permissionData?: DepositPermission }
  }
}

/** For whom, and at which hospital, a deposit is paid in. */
export class PerpaidController extends Scope {
  readonly permission: LoadedRecord<DepositPermission>
  inHospitalNo = ''

  constructor(
    private readonly router: Router,
    readonly current: Current,
    service: PerpaidService,
    private readonly message: VumoMessageService,
  ) {
    super()
    const opened = router.opened('perpaid')
    // What was handed over is asked for only once it is about somebody before.
    let isOther = !!opened.permissionData
    const show = (permission: DepositPermission) => (this.inHospitalNo = permission.INP_NO ?? '')
    this.permission = new LoadedRecord(
      'person',
      (onReply, onError) => {
        const take = (data: DepositPermission) => {
          if (onReply({ success: true, data })) show(data)
        }
        if (opened.permissionData) take(opened.permissionData)
        else service.queryPermission(take, onError, isOther ? 1 : undefined)
      },
      {
        question: openedQuestion(opened, ['permissionData']),
        onClear: () => {
          isOther = true
          this.inHospitalNo = ''
        },
      },
    )
  }

  get needsNumber() {
    return isCode(this.permission.data?.QUERY_TYPE, 1)
  }
  /** Only the pages about fees know. */
  get hasPastStays() {
    return isCode(this.permission.data?.INHOSPITALHISTORY_PERMISSION, 1)
  }
  get isClosed() {
    return !isCode(this.permission.data?.PERMISSION, 1)
  }

  goRecharge() {
    const INPATIENT_NO = this.inHospitalNo.trim()
    if (this.needsNumber && !INPATIENT_NO)
      return this.message.broadcast({
        content: textsOf('perpaid')('warnInHospitalMsg', '请输入住院号'),
        field: 'inHospitalNo',
      })
    this.router.go('perpaid_pay_info', { permissionData: this.permission.data ?? {}, INPATIENT_NO })
  }
  goHistoryRecord() {
    this.router.go('perpaid_record')
  }
  goPaidRecord() {
    this.router.go('inpatient_paid_record')
  }
  changeHospital() {
    this.router.go('hospital_selector')
  }
  goCustomPatient() {
    this.router.go('custom_patient')
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaid.controller')
  .type('controller')
  .name('PerpaidController')
  .params(['Router', 'Current', 'PerpaidService', 'VumoMessageService'])
  .action((...services) => new PerpaidController(...services))
  .build()
