import { Current } from '@/common/Current'
import { type Choosing, goOnWith } from '@/common/choosing'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ReportMultipleService } from './ReportMultipleService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The new number is handed over once the hospital has taken it. */
    add_inpatient_number: Choosing<string>
  }
}

/** Adds an inpatient number by which the hospital finds the current patient's reports. */
export class AddInpatientNumberController extends Scope {
  INP_NO = ''
  readonly sending = new Sending()
  private readonly opened

  constructor(
    private readonly service: ReportMultipleService,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    router: Router,
  ) {
    super()
    this.opened = router.opened('add_inpatient_number')
  }

  submit() {
    const INP_NO = this.INP_NO.trim()
    if (!INP_NO) {
      const content = textsOf('add_inpatient_number')('pleaseInputHosNum', '请输入住院号')
      return this.message.broadcast({ content, field: 'INP_NO' })
    }
    const { USER_VS_ID } = this.current.patient
    const goOn = this.current.whileSame(() => goOnWith(INP_NO, this.opened), 'user', 'patient')
    this.sending.start(() => this.service.addHospNo({ INP_NO, USER_VS_ID }, goOn))
  }
}

VumoModule()
  .group('vumo.helvaran.report.multiple.add.inpatient.number.controller')
  .type('controller')
  .name('AddInpatientNumberController')
  .params(['ReportMultipleService', 'Current', 'VumoMessageService', 'Router'])
  .action((...services) => new AddInpatientNumberController(...services))
  .build()
