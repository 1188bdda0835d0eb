import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const NOTICES = '/medicalGuideWindow/action/MedicalGuideWindowActionC.jspx'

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
  /** A record, mostly as JSON text. */
  URL_PARAMETER?: unknown
}

/** The server side of the home tab's pop-up notices. */
export class NoticeCenterService extends Live {
  /** Filled by the home tab. */
  loadNoticeSucess?: (data: { rows: GuideWindowNotice[] }, show: boolean) => void

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  /** `show`: the list is to open. */
  loadNotice(show: boolean, onSettled?: () => void) {
    const { patient } = this.current
    this.http.connect<{ rows: GuideWindowNotice[] }>({
      url: NOTICES,
      params: { op: 'queryActiveMedicalGuideWindowList', USER_VS_ID: patient.USER_VS_ID ?? '' },
      onSuccess: ({ success, data, message }) => {
        // Another patient's notices by now.
        if (!isSameId(patient.USER_VS_ID, this.current.patient.USER_VS_ID)) return
        if (success) this.loadNoticeSucess?.(data, show)
        else this.message.refused({ message }, undefined, 3000)
      },
      onSettled,
    })
  }

  delNotice({ msgId }: { msgId: string }, onDone: () => void) {
    this.http.connect({
      url: NOTICES,
      params: { op: 'deleteMedicalGuideWindowById', MESSAGE_ID: msgId },
      showLoading: false,
      onSuccess: ({ success, message }) => {
        if (success) onDone()
        else this.message.refused({ message }, undefined, 3000)
      },
    })
  }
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
  .params(['Current', 'HttpServiceBus', 'VumoMessageService'])
  .action((...services) => new NoticeCenterService(...services))
  .build()
