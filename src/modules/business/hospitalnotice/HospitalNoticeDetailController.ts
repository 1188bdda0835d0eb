/*
 * Shows one piece of news that was opened from the list. The head comes with the router's opened
 * state and needs no request; the ID in it is then used to load the text into `body`, which keeps
 * its own loading state.
 */
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalNoticeDetailService } from './HospitalNoticeDetailService'
import type { News } from './HospitalNoticeService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** As the list knows it; its date as the list shows it. */
    hospitalNoticeDetail: News
  }
}

/** One piece of news: its head at once, then its text. */
export class HospitalNoticeDetailController extends Scope {
  /**
   * Partial, because the page may be opened without a row; the ID is then undefined.
   */
  readonly news: Partial<News>
  readonly body: LoadedRecord<{ BODY?: string }>

  constructor(router: Router, service: HospitalNoticeDetailService) {
    super()
    // The loader below closes over this ID, so it stays with the news this page was built for.
    // Without an ID it replies to itself with a success and no data, and no request is sent.
    const { ID } = (this.news = router.opened('hospitalNoticeDetail'))
    this.body = new LoadedRecord('opened', (onReply, onError) =>
      ID
        ? service.queryHospitalNoticeInfroDetail(onReply, ID, onError)
        : onReply({ success: true, data: null }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.hospitalNoticeDetail.controller')
  .type('controller')
  .name('HospitalNoticeDetailController')
  .params(['Router', 'HospitalNoticeDetailService'])
  .action((...services) => new HospitalNoticeDetailController(...services))
  .build()
