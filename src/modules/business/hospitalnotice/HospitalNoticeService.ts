/*
 * Fetches the types of a hospital's news and the news themselves, page by page. Both requests go
 * to one address and differ in `op` and parameters; replies reach the callbacks unchanged, and the
 * controller builds its list from them.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface NewsType {
  /**
   * What comes back as `TYPE` in the request for a list; the controller adds one of its own, -1,
   * which is sent the same way.
   */
  TYPEID: Code
  C_TYPE: string
}

export interface News {
  ID: Code
  /**
   * The name of the type, not its `TYPEID`.
   */
  C_TYPE: string
  TITLE: string
  /** Milliseconds or a text. */
  ADDTIME?: number | string
}

/**
 * Shared with the service for the text of the news, so a change here moves that request as well.
 */
export const NEWS = 'announcement/AnnouncementAction.jspx'

/** What a hospital publishes. */
export class HospitalNoticeService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /**
   * Takes no error callback: a caller hears of a reply, but is not told through this method that
   * the request failed.
   */
  queryHospitalNoticeType(
    onReply: (reply: ServerResult<{ ANNOUNCEMENT_TYPE?: NewsType[] } | undefined>) => void,
    hospitalId: string,
  ) {
    this.http.connect<{ ANNOUNCEMENT_TYPE?: NewsType[] } | undefined>({
      url: NEWS,
      params: { op: 'onFirstClickAnnouncementBtn', loc: 'c', HOSPITAL_ID: hospitalId },
      showLoading: false,
      onSuccess: onReply,
    })
  }

  queryHospitalNoticeInfro(
    onReply: (reply: ServerResult<News[] | undefined>) => void,
    hospitalId: string,
    type: Code,
    page: number,
    pageCount: number,
    onError?: () => void,
  ) {
    // `start` is 0 whatever the page; `PAGE` and `PAGECOUNT` alone say which rows are wanted.
    this.http.connect<News[] | undefined>({
      url: NEWS,
      params: {
        op: 'queryAnnouncementList',
        loc: 'c',
        HOSPITAL_ID: hospitalId,
        TYPE: type,
        start: 0,
        PAGE: page,
        PAGECOUNT: pageCount,
      },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalNoticeService: HospitalNoticeService
  }
}

VumoModule()
  .group('vumo.helvaran.hospitalnotice.service')
  .type('service')
  .name('HospitalNoticeService')
  .params(['HttpServiceBus'])
  .action((...services) => new HospitalNoticeService(...services))
  .build()
