/*
 * Loads one refund by its trade numbers, puts its times in order and can lead back to the refund
 * list of its hospital. The reply of MyRefundService.loadDetail carries the record as JSON text,
 * which is parsed here before the LoadedRecord gets it.
 */
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { parsed } from '@/common/text'
import { openedFor } from '@/common/owner'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MyRefundService } from './MyRefundService'
import { type RefundProgressRecord, withTimesInOrder } from './refund_times'

/** How far one refund has come. */
export class MyRefundDetailNewController extends Scope {
  readonly refund: LoadedRecord<RefundProgressRecord>
  readonly isOwn: () => boolean
  tips = ''

  /**
   * Kept for toList, which needs a hospital even when no record was loaded.
   */
  private readonly hospitalId?: Code

  constructor(
    private readonly router: Router,
    service: MyRefundService,
  ) {
    super()
    const locator = router.opened('refund_detail_new')
    this.hospitalId = locator.HOSPITAL_ID
    this.isOwn = openedFor('account', locator)
    this.refund = new LoadedRecord('opened', (onReply, onError) => {
      // For another account no request goes out, and the reply is an empty success.
      if (!this.isOwn()) return onReply({ success: true, data: null })
      service.loadDetail(
        locator,
        ({ success, message, data }) => {
          // Only the first row is used; text without rows leaves record undefined.
          const [record] = parsed<{ rows?: RefundProgressRecord[] }>(data?.REFUND_DATA)?.rows ?? []
          this.tips = data?.TIPS ?? ''
          // Without a record the reply is a failure, and the && keeps withTimesInOrder from taking
          // fields out of undefined.
          onReply({ success: success && !!record, message, data: record && withTimesInOrder(record) })
        },
        onError,
      )
    })
  }

  /** The row there holds all that a new account is sent with. */
  toList() {
    this.router.returnTo('my_refund', {
      messageHospital: this.refund.data?.HOSPITAL_ID ?? this.hospitalId,
    })
  }
}

VumoModule()
  .group('vumo.helvaran.myRefundDetailNew.controller')
  .type('controller')
  .name('MyRefundDetailNewController')
  .params(['Router', 'MyRefundService'])
  .action((...services) => new MyRefundDetailNewController(...services))
  .build()
