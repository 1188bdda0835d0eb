import { LoadedRecord } from '@/common/LoadedRecord'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalNoticeDetailService } from './HospitalNoticeDetailService'
import type { News } from './HospitalNoticeService'

/** One piece of news: its head at once, then its text. */
export class HospitalNoticeDetailController extends Scope {
  readonly news?: News
  readonly body: LoadedRecord<{ BODY?: string }>

  constructor(service: HospitalNoticeDetailService) {
    super()
    const [news] = service.hospitalNoticeDetail
    this.news = news
    this.body = new LoadedRecord((onReply, onError) =>
      news
        ? service.queryHospitalNoticeInfroDetail(onReply, news.ID, onError)
        : onReply({ success: true, data: null }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.hospitalNoticeDetail.controller')
  .type('controller')
  .name('HospitalNoticeDetailController')
  .params(['HospitalNoticeDetailService'])
  .action((service) => new HospitalNoticeDetailController(service))
  .build()
