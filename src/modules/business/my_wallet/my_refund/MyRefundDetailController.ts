/*
 * Loads the refunds that a locator finds and leads from one of them to the list of its hospital.
 * The loader built in the constructor calls MyRefundService.loadDetail, sets page from the reply
 * and then hands the rows to the LoadedList.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { openedFor } from '@/common/owner'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MyRefundService } from './MyRefundService'
import type { RefundDetailRow, RefundLocator } from './refunds'

/** The refunds of one payment and how far each has come. */
export class MyRefundDetailController extends Scope {
  readonly params: RefundLocator
  readonly refunds: LoadedList<RefundDetailRow>
  readonly isOwn: () => boolean
  page = 0

  constructor(
    private readonly router: Router,
    service: MyRefundService,
  ) {
    super()
    const opened = router.opened('refund_detail')
    this.params = opened.params ?? {}
    this.isOwn = openedFor('account', opened)
    this.refunds = new LoadedList('opened', (onReply, onError) => {
      // Once the account has changed, nothing is asked: the numbers in params belong to the
      // earlier one, and the reply is an empty success.
      if (!this.isOwn()) return onReply({ success: true, data: null })
      service.loadDetail(
        this.params,
        ({ success, message, data }) => {
          const rows = data?.rows ?? []
          // Index of the last row: three rows give 2, and no rows give 0 instead of -1.
          this.page = Math.max(0, rows.length - 1)
          // A successful reply without rows counts as a failure.
          onReply({ success: success && rows.length > 0, message, data: rows })
        },
        onError,
      )
    })
  }

  /** The row there holds all that a new account is sent with. */
  toList({ HOSPITAL_ID = this.params.HOSPITAL_ID }: RefundDetailRow) {
    // A row without a hospital takes that of the locator; if both lack it, RefundListScreen uses
    // the current one.
    this.router.returnTo('my_refund', { messageHospital: HOSPITAL_ID })
  }
}

VumoModule()
  .group('vumo.helvaran.myRefundDetail.controller')
  .type('controller')
  .name('MyRefundDetailController')
  .params(['Router', 'MyRefundService'])
  .action((...services) => new MyRefundDetailController(...services))
  .build()
