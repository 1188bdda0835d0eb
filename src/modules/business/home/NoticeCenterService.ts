import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A pop-up notice with a link into the matching screen. */
export interface GuideWindowNotice {
  MESSAGE_ID: string
  /** "1", "5" booking record, "2" queue, "3" outpatient payment, "4" report, "7" paid record. */
  MESSAGE_TYPE: Code
  /** Markup; its first span holds the countdown. */
  MESSAGE_DESCRIPTION: string
  CREATE_DATE: string
  /** "1": counts down. */
  COUNTDOWN_FLAG?: Code
  /** Seconds left. */
  COUNT_DOWN?: number
  URL?: string
  /** JSON text. */
  URL_PARAMETER?: string
}

/** The server side of the home tab's pop-up notices. */
export class NoticeCenterService extends Live {
  /** Filled by the home tab. */
  loadNoticeSucess?: (data: { rows: GuideWindowNotice[] }, show: boolean) => void

  loadNotice(_show: boolean) {}
  delNotice(_notice: { msgId: string }, _onDone: () => void) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NoticeCenterService: NoticeCenterService
  }
}

VumoModule()
  .group('vumo.helvaran.home.noticeCenter.service')
  .type('service')
  .name('NoticeCenterService')
  .action(() => new NoticeCenterService())
  .build()
