/*
 * Takes the numbers by which a hospital finds stays and returns with them to the screen of stays.
 * The codes given at the opening decide through byNumber and byInvoice which numbers are wanted,
 * and nextStep checks the input by the same two.
 */
import { isCode } from '@/common/flags'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { StayForm } from './InpatientPaidService'

/** The numbers that another hospital wants before it shows stays. */
export class InpatientGeneralQueryController extends Scope {
  readonly queryData: StayForm
  readonly queryObj = { hospitalCode: '', invoiceNo: '' }

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.queryData = router.opened('inpatient_general_query').form ?? {}
  }

  get byNumber() {
    // The fallback as well: when the invoice is not asked for, this one is, so at least one of the
    // two is true.
    return isCode(this.queryData.SHOW_INP, 1) || !this.byInvoice
  }
  get byInvoice() {
    return isCode(this.queryData.SHOW_INVOICE, 1)
  }

  nextStep() {
    const { byNumber, byInvoice, router } = this
    const [hospitalCode, invoiceNo] = [this.queryObj.hospitalCode.trim(), this.queryObj.invoiceNo.trim()]
    // Where both are asked for, one is enough: with hospitalCode '' and invoiceNo '123' the second
    // half turns false and nothing is missing.
    const isMissing = !(byNumber && hospitalCode) && !(byInvoice && invoiceNo)
    if (isMissing && (byNumber || byInvoice)) {
      const text = textsOf('inpatient_general_query')
      const content = !byInvoice
        ? text('warnEmpty2', '请输入住院号')
        : byNumber
          ? text('warnEmpty1', '请输入住院号或发票号')
          : text('warnEmpty3', '请输入发票号')
      return this.message.broadcast({ content, field: byNumber ? 'hospitalCode' : 'invoiceNo' })
    }
    const { hospital } = router.opened('inpatient_general_query')
    // Both numbers go back trimmed, one that was not filled in as ''.
    router.returnTo('inpatient_general', { hospital, queryObj: { hospitalCode, invoiceNo } })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientGeneralQuery.controller')
  .type('controller')
  .name('InpatientGeneralQueryController')
  .params(['Router', 'VumoMessageService'])
  .action((...services) => new InpatientGeneralQueryController(...services))
  .build()
