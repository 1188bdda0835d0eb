import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A doctor who sees no patients at a time when they usually do. */
export interface ClinicStop {
  DEPT_NAME?: string
  DOCTOR_NAME?: string
  DOCTOR_TITLE?: string
  /** "2026-12-24,上午" */
  STOP_TIME?: string
  STOP_REASON?: string
}
type Reply = ServerResult<ClinicStop[] | undefined>

/** Which clinics of the current hospital do not take place. */
export class NoticeService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getAllNotices(onReply: (reply: Reply) => void, onError?: () => void) {
    this.http.connect<ClinicStop[] | undefined>({
      url: '/appoint/action/AppointActionC.jspx',
      params: { op: 'queryStoppingNoticeActionC' },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NoticeService: NoticeService
  }
}

VumoModule()
  .group('vumo.helvaran.notice.service')
  .type('service')
  .name('NoticeService')
  .params(['HttpServiceBus'])
  .action((...services) => new NoticeService(...services))
  .build()
