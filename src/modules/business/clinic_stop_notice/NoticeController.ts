import { LoadedRecord } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type ClinicStop, NoticeService } from './NoticeService'

/** The clinics that do not take place. */
export class NoticeController extends Scope {
  readonly allNotices: LoadedRecord<ClinicStop[]>
  isPulled = false

  constructor(service: NoticeService, message: VumoMessageService) {
    super()
    this.allNotices = new LoadedRecord(
      (onReply, onError) =>
        service.getAllNotices((reply) => {
          // The list of last time stays in sight: a refusal would go unnoticed.
          if (!reply.success && this.allNotices?.data) message.refused(reply)
          onReply(reply)
        }, onError),
      textsOf('clinicStopNotice')('empty', '暂无停诊信息'),
    )
  }

  onRefresh() {
    this.isPulled = false
    this.allNotices.load()
  }

  /** The date and the time of day apart, as hospitals write them. */
  handleData(text = '') {
    return text.replace(',', '\\')
  }
}

VumoModule()
  .group('vumo.helvaran.notice.controller')
  .type('controller')
  .name('NoticeController')
  .params(['NoticeService', 'VumoMessageService'])
  .action((...services) => new NoticeController(...services))
  .build()
