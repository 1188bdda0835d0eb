import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { isAmount } from '@/common/money'
import { openedQuestion } from '@/common/owner'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { PayOrder } from '../../payment/pay_order'
import type { DepositPermission } from './deposits'
import { type DepositStay, PerpaidPayInfoService } from './PerpaidPayInfoService'

declare module '@/screen_framework/states' {
  interface Opened {
    perpaid_pay_info: {
      permissionData?: DepositPermission
      /** Typed by the patient, or asked for by the hospital. */
      INPATIENT_NO?: string
      /** Of the stay whose fees were shown. */
      HOME_INP_NO?: string
      /** Typed on the page of the QR code. */
      inNoQRCode?: string
    }
  }
}

/** Its number is to be typed. */
const noStay = (): DepositStay => ({ TOTAL: 0, QUERY_PROGRESS: 'DONE', QUERY_TYPE: 1 })

/** How much is paid in, and for which stay. */
export class PerpaidPayInfoController extends Scope {
  readonly opened
  readonly found: LoadedRecord<DepositStay>
  readonly sending = new Sending()
  prePayedMoney = ''
  inHospitalNo = ''
  /** What is wrong with that number. */
  problem = ''
  /** The hospital knows of none, by the patient's name alone. */
  hasNoStay = false

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly service: PerpaidPayInfoService,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.opened = router.opened('perpaid_pay_info')
    const numbers = openedQuestion(this.opened, ['INPATIENT_NO', 'HOME_INP_NO', 'inNoQRCode'])
    this.found = new LoadedRecord(
      'person',
      (onReply, onError) => {
        // The stay of the one before is nobody's to pay for. The form stays while another number is looked up.
        numbers.forgetOthers()
        const { INPATIENT_NO, HOME_INP_NO, inNoQRCode } = this.opened
        const number = INPATIENT_NO ?? inNoQRCode
        service.loadData(
          { INPATIENT_NO: number, HOME_INP_NO },
          (reply) => {
            const isAgain = !!this.found.data
            // A number that the hospital refuses can be mended.
            if (!onReply(number && !reply.data ? { success: true, data: noStay() } : reply)) return
            this.hasNoStay = !number
            if (number) this.inHospitalNo = number
            const isMissed = number && !this.stay && !this.isAsking
            // Who has typed a number, or asked again, reads what came of it.
            if (isMissed || (isAgain && !reply.success))
              this.complain((!reply.success && reply.message) || '没有找到该住院号')
          },
          onError,
        )
      },
      { onClear: () => (this.prePayedMoney = this.inHospitalNo = this.problem = '') },
    )
  }

  private forgetNumbers() {
    Object.assign(this.opened, { INPATIENT_NO: undefined, HOME_INP_NO: undefined, inNoQRCode: undefined })
  }

  get stay() {
    return Number(this.found.data?.TOTAL) > 0 ? this.found.data?.stay : undefined
  }
  /** A typed number may belong to somebody else. */
  get isOwnStay() {
    const name = this.stay?.PATIENT_NAME
    return !name || name === this.current.patient.OFTEN_NAME
  }
  get isAsking() {
    return this.found.data?.QUERY_PROGRESS === 'QUERYING'
  }

  private complain(content: string) {
    // The form may only come with it.
    this.problem = content
    this.message.broadcast({ content, field: 'inHospitalNo' })
  }
  /** Looks another number up. */
  goRecharge() {
    const number = this.inHospitalNo.trim()
    if (isCode(this.found.data?.QUERY_TYPE, 1) && !number)
      return this.complain(textsOf('perpaid_pay_info')('warnInHospitalMsg', '请输入住院号'))
    this.forgetNumbers()
    this.opened.INPATIENT_NO = number
    this.found.load()
  }
  cancel() {
    const again = () => {
      this.forgetNumbers()
      this.found.data = noStay()
      this.hasNoStay = false
      this.inHospitalNo = ''
    }
    this.sending.start(() => this.service.cancelCheck(again))
  }

  paySubmit() {
    const amount = this.prePayedMoney.trim()
    if (!isAmount(amount))
      return this.message.broadcast({
        content: textsOf('perpaid_pay_info')('checkAmount', '请输入正确的金额！'),
        field: 'prePayedMoney',
      })
    const open = (payData: PayOrder) => this.router.go('payOrder', { payData })
    this.sending.start(() => this.service.paySubmit(open, amount, this.stay))
  }
  goPerpaidRecord() {
    this.router.go('perpaid_record')
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaidPayInfo.controller')
  .type('controller')
  .name('PerpaidPayInfoController')
  .params(['Router', 'Current', 'PerpaidPayInfoService', 'VumoMessageService'])
  .action((...services) => new PerpaidPayInfoController(...services))
  .build()
