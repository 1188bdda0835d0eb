/*
 * Asks for an inpatient number and goes on to the fees once the hospital finds a stay by it or is
 * still looking it up. What the hospital offers comes with the opened state or, without that, from
 * the service; it is handed on, so that the next page need not ask again. The same data fills the
 * number field if that is empty. A complaint, brought along by the opened state or raised by a
 * submit, goes out as a message tied to the field.
 */
import { LoadedRecord } from '@/common/LoadedRecord'
import { openedQuestion } from '@/common/owner'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { InpatientPaymentService } from './InpatientPaymentService'
import { type InpatientPermission, isFound } from './stays'

declare module '@/screen_framework/states' {
  interface Opened {
    inpatient_payment_query: {
      permissionData?: InpatientPermission
      /** What the hospital has said of the number that was typed before. */
      complaint?: string
    }
  }
}

/** The inpatient number, where the hospital finds a stay by nothing else. */
export class InpatientPaymentQueryController extends Scope {
  private readonly opened: Partial<RecordOf<'inpatient_payment_query'>>
  /** What the hospital offers; whoever came by a link or a reload has not asked yet. */
  private readonly offer: LoadedRecord<InpatientPermission>
  readonly userInfo = { hospitalCode: '' }
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly service: InpatientPaymentService,
    private readonly message: VumoMessageService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened('inpatient_payment_query')
    this.offer = new LoadedRecord(
      'person',
      (onReply, onError) => {
        const take = (data: InpatientPermission) => {
          // A reply that onReply turns down must not touch the field. The ||= keeps what is
          // already there: with "330099" in the field an INP_NO of "ZY1" is ignored, while an
          // empty field takes it.
          if (onReply({ success: true, data })) this.userInfo.hospitalCode ||= data.INP_NO ?? ''
        }
        if (this.opened.permissionData) take(this.opened.permissionData)
        else service.queryPermission(take, onError)
      },
      {
        question: openedQuestion(this.opened, ['permissionData', 'complaint']),
        // The number has to go with the data, because the ||= above would otherwise keep it when
        // the next offer arrives.
        onClear: () => (this.userInfo.hospitalCode = ''),
      },
    )
    listeners.regist({
      when: 'ENTER',
      action: () => {
        const { complaint } = this.opened
        // Taken out of the opened state at once, so that entering the form again does not repeat
        // an old complaint.
        delete this.opened.complaint
        if (complaint) this.complain(complaint)
      },
    })
  }

  get permission() {
    return this.offer.data ?? {}
  }
  get tip() {
    return (
      this.permission.TOP_TIP || textsOf('inpatient_payment_query')('tip', '需要您输入住院号查询住院费用详情')
    )
  }

  private complain(content: string) {
    this.message.broadcast({ content, field: 'hospitalCode' })
  }
  submit() {
    const hospitalCode = this.userInfo.hospitalCode.trim()
    if (!hospitalCode)
      return this.complain(textsOf('inpatient_payment_query')('checkHospitalCode', '请输入住院号'))
    const show = () => {
      this.router.makeBehindCurrent()
      const permissionData = this.offer.data ?? undefined
      this.router.returnTo('inpatient_payment_record', { permissionData, hospitalCode })
    }
    this.sending.start(() =>
      this.service.loadRecordData(
        hospitalCode,
        ({ success, message, data }) => {
          // A number still being looked up counts as good: TOTAL 0 with "QUERYING" goes on to the
          // fees, which can show the waiting. TOTAL 0 with "DONE" stays here and shows RESULT_TIP;
          // a refusal shows its message, and the fixed text stands in when either is empty.
          if (success && data && (isFound(data) || data.QUERY_PROGRESS === 'QUERYING')) show()
          else this.complain((success ? data?.RESULT_TIP : message) || '没有找到该住院号')
        },
        () => {},
      ),
    )
  }
  goPaidRecord() {
    this.router.go('inpatient_paid_record', { permissionData: this.offer.data ?? undefined })
  }
  goPerpaidRecord() {
    this.router.go('perpaid_record')
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPaymentQueryController.controller')
  .type('controller')
  .name('InpatientPaymentQueryController')
  .params(['Router', 'InpatientPaymentService', 'VumoMessageService', 'VumoListenerRegister'])
  .action((...services) => new InpatientPaymentQueryController(...services))
  .build()
