/*
 * Lists the stopped clinics and loads them again when the user refreshes. `allNotices` gets its
 * rows through `NoticeService` and has its own text for an empty answer, while `timeOf` makes a
 * stop's time readable.
 */
import { dayText } from '@/common/dates'
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type ClinicStop, NoticeService } from './NoticeService'

/** The clinics that do not take place. */
export class NoticeController extends Scope {
  readonly allNotices: LoadedList<ClinicStop>
  isPulled = false

  constructor(service: NoticeService) {
    super()
    this.allNotices = new LoadedList(
      'hospital',
      (onReply, onError) => service.getAllNotices(onReply, onError),
      { empty: textsOf('clinicStopNotice')('empty', '暂无停诊信息') },
    )
  }

  onRefresh() {
    // Ends the pull at once, without waiting for the reply.
    this.isPulled = false
    this.allNotices.load()
  }

  /** The date and the time of day apart, as hospitals write them. */
  handleData(text?: string | null) {
    // Replaces the first comma: "2026-12-24,上午" becomes "2026-12-24\上午", and a missing text
    // becomes ''.
    return (text ?? '').replace(',', '\\')
  }
  /**
   * Splits at the backslash, whether it was sent or put in by `handleData`. Without one, `half` is
   * undefined.
   */
  timeOf({ STOP_TIME }: ClinicStop) {
    const [day, half] = this.handleData(STOP_TIME).split('\\')
    return dayText(day, half)
  }
}

VumoModule()
  .group('vumo.helvaran.notice.controller')
  .type('controller')
  .name('NoticeController')
  .params(['NoticeService'])
  .action((...services) => new NoticeController(...services))
  .build()
