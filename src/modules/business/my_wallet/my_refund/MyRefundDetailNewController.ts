import { LoadedRecord } from '@/common/LoadedRecord'
import { parsed } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MyRefundService } from './MyRefundService'
import { type RefundProgressRecord, withTimesInOrder } from './refund_times'

/** How far one refund has come. */
export class MyRefundDetailNewController extends Scope {
  readonly refund: LoadedRecord<RefundProgressRecord>
  tips = ''

  constructor(router: Router, service: MyRefundService) {
    super()
    const locator = router.opened('refund_detail_new')
    this.refund = new LoadedRecord('todo', (onReply, onError) =>
      service.loadDetail(
        locator,
        ({ success, message, data }) => {
          const [record] = parsed<{ rows?: RefundProgressRecord[] }>(data?.REFUND_DATA)?.rows ?? []
          this.tips = data?.TIPS ?? ''
          onReply({ success: success && !!record, message, data: record && withTimesInOrder(record) })
        },
        onError,
      ),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.myRefundDetailNew.controller')
  .type('controller')
  .name('MyRefundDetailNewController')
  .params(['Router', 'MyRefundService'])
  .action((...services) => new MyRefundDetailNewController(...services))
  .build()
