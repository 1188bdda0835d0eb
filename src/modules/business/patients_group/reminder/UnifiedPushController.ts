/*
 * Holds the content of a page that a hospital has pushed. The record comes from the message given
 * on opening or by the id of its notice, and nothing here changes it afterwards.
 */
import type { LoadedRecord } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NoticeRecordService } from '../../messagecenter/NoticeRecordService'

declare module '@/screen_framework/states' {
  interface Opened {
    unified_push: { msgData?: object; messageId?: string }
  }
}

/** The web page that a hospital has sent. */
export class UnifiedPushController extends Scope {
  /**
   * `msgContent` is optional, and `data` may be missing until the record has loaded, so a reader
   * has to allow for both.
   */
  readonly record: LoadedRecord<{ msgContent?: string }>

  constructor(notices: NoticeRecordService, router: Router) {
    super()
    const { msgData, messageId } = router.opened('unified_push')
    this.record = notices.recordOf(msgData, messageId)
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.unified_push.controller')
  .type('controller')
  .name('UnifiedPushController')
  .params(['NoticeRecordService', 'Router'])
  .action((...services) => new UnifiedPushController(...services))
  .build()
