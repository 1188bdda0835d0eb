/*
 * Shows what one day in hospital was spent on, grouped by class. The day comes with the opened
 * state, and its items are loaded by it through the service. isOwn stands before that request, so
 * a missing day, or one that fails the check against the patient, leads to an empty list.
 */
import { underHeadings } from '@/common/headings'
import { LoadedList } from '@/common/LoadedRecord'
import { openedFor } from '@/common/owner'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { InpatientPaymentService } from './InpatientPaymentService'
import type { FeeDay, FeeItem } from './stays'

declare module '@/screen_framework/states' {
  interface Opened {
    inpatient_payment_detail: { detailItem: FeeDay }
  }
}

/** What one day in hospital was spent on. */
export class InpatientPaymentDetailController extends Scope {
  readonly day: FeeDay
  readonly isOwn: () => boolean
  readonly items: LoadedList<FeeItem>

  constructor(router: Router, service: InpatientPaymentService) {
    super()
    const opened = router.opened('inpatient_payment_detail')
    const isSame = openedFor('patient', opened)
    this.day = opened.detailItem ?? {}
    // A function and not a value, so that each load checks the patient anew.
    this.isOwn = () => !!opened.detailItem && isSame()
    this.items = new LoadedList('opened', (onReply, onError) => {
      // Answered at once as a success without items, so the list ends its loading and no error
      // arises.
      if (this.isOwn()) service.queryInHospitalDetail(this.day, onReply, onError)
      else onReply({ success: true, data: [] })
    })
  }

  /** By class; without any class there is one group without a heading. */
  get groups() {
    const items = this.items.data ?? []
    // One item with a class is enough for the extra heading: classes '药品' and none give '药品' and
    // '另外', while two items without a class both fall under ''.
    const other = items.some(({ ITEM_CLASS }) => ITEM_CLASS)
      ? textsOf('inpatient_payment_detail')('other', '另外')
      : ''
    return underHeadings(items, ({ ITEM_CLASS }) => ITEM_CLASS || other)
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPaymentDetail.controller')
  .type('controller')
  .name('InpatientPaymentDetailController')
  .params(['Router', 'InpatientPaymentService'])
  .action((...services) => new InpatientPaymentDetailController(...services))
  .build()
