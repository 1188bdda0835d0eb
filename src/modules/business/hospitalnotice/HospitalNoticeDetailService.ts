/*
 * Asks the server for the text of one piece of news by its ID. The address is the one that the
 * list's requests use, and `op` tells the operations apart.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NEWS } from './HospitalNoticeService'

/** The text of one piece of news. */
export class HospitalNoticeDetailService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /**
   * The reply is passed on untouched, so `onReply` has to look at `success` and must expect
   * missing data or a missing `BODY`.
   */
  queryHospitalNoticeInfroDetail(
    onReply: (reply: ServerResult<{ BODY?: string } | undefined>) => void,
    ancId: Code,
    onError?: () => void,
  ) {
    this.http.connect<{ BODY?: string } | undefined>({
      url: NEWS,
      params: { op: 'queryAnnouncementById', loc: 'c', ANCID: ancId },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  // The same name is given to `.name` below and stands in the detail controller's `.params`; the
  // three must change together.
  interface Injectables {
    HospitalNoticeDetailService: HospitalNoticeDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.hospitalNoticeDetail.service')
  .type('service')
  .name('HospitalNoticeDetailService')
  .params(['HttpServiceBus'])
  .action((...services) => new HospitalNoticeDetailService(...services))
  .build()
