import type { Router } from '@/screen_framework/router'
import { followPerson } from '@/common/follow_person'
import { openedQuestion } from '@/common/owner'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { InpatientPaymentService } from './InpatientPaymentService'
import { type InpatientPermission, isFound } from './stays'

declare module '@/screen_framework/states' {
  interface Opened {
    inpatient_payment_query: { permissionData?: InpatientPermission }
  }
}

/** The inpatient number, where the hospital finds a stay by nothing else. */
export class InpatientPaymentQueryController extends Scope {
  private readonly opened: { permissionData?: InpatientPermission }
  readonly userInfo = { hospitalCode: '' }
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly service: InpatientPaymentService,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.opened = router.opened('inpatient_payment_query')
    const numbers = openedQuestion(this.opened, ['permissionData'])
    const forget = () => {
      numbers.forgetOthers()
      this.userInfo.hospitalCode = this.permission.INP_NO ?? ''
    }
    followPerson({ forget })
    forget()
  }

  get permission() {
    return this.opened.permissionData ?? {}
  }

  submit() {
    const hospitalCode = this.userInfo.hospitalCode.trim()
    const complain = (content: string) => this.message.broadcast({ content, field: 'hospitalCode' })
    if (!hospitalCode)
      return complain(textsOf('inpatient_payment_query')('checkHospitalCode', '请输入住院号'))
    const show = this.whileShown(() => {
      this.router.makeBehindCurrent()
      this.router.returnTo('inpatient_payment_record', { permissionData: this.permission, hospitalCode })
    })
    this.sending.start(() =>
      this.service.loadRecordData(
        hospitalCode,
        ({ success, message, data }) => {
          if (success && data && (isFound(data) || data.QUERY_PROGRESS === 'QUERYING')) show()
          else complain((success ? data?.RESULT_TIP : message) || '没有找到该住院号')
        },
        () => {},
      ),
    )
  }
  goPaidRecord() {
    this.router.go('inpatient_paid_record', { permissionData: this.permission })
  }
  goPerpaidRecord() {
    this.router.go('perpaid_record')
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPaymentQueryController.controller')
  .type('controller')
  .name('InpatientPaymentQueryController')
  .params(['Router', 'InpatientPaymentService', 'VumoMessageService'])
  .action((...services) => new InpatientPaymentQueryController(...services))
  .build()
