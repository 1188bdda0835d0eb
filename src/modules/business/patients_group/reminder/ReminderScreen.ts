import dayjs from 'dayjs'
import { dayText } from '@/common/dates'
import type { LoadedRecord } from '@/common/LoadedRecord'
import { ScrollArea } from '@/common/ScrollArea'
import { shorten } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import type { NoticeRecordService } from '../../messagecenter/NoticeRecordService'

/** What a hospital reminds a patient of. */
export interface ReminderRecord {
  REMIND_MESSAGE?: string
  HOSPITAL_NAME?: string
  /** "YYYY-MM-DD HH:mm" */
  PUSH_DATE?: string
  /** "YYYY-MM-DD HH:mm:ss" */
  ADMISSION_TIME?: string
}

/** Of longer texts the beginning shows first. */
const LONGEST = 70

/** A page that a hospital's reminder opens. */
export abstract class ReminderScreen<T extends ReminderRecord> extends Scope {
  readonly record: LoadedRecord<T>
  private isOpen = false
  private readonly area = new ScrollArea(this)

  constructor(notices: NoticeRecordService, given: unknown, messageId?: string) {
    super()
    this.record = notices.recordOf<T>(given, messageId)
  }

  /** The texts of the page that may be long. */
  protected get texts(): (string | null | undefined)[] {
    return []
  }
  get isFoldable() {
    return this.texts.join('').length > LONGEST
  }
  get isFolded() {
    return this.isFoldable && !this.isOpen
  }
  /** As much of each text as shows now. */
  get shownTexts() {
    let left = this.isFolded ? LONGEST : Infinity
    return this.texts.map((text) => {
      const shown = left > 0 ? shorten(text, left) : ''
      left -= text?.length ?? 0
      return shown
    })
  }
  protected turn() {
    this.isOpen = !this.isOpen
    this.area.toTop()
  }

  /** The day and its half. */
  formatAdmissionTime(text?: string) {
    const time = dayjs(text ?? null)
    return dayText(text, time.isValid() ? (time.hour() > 12 ? '下午' : '上午') : '')
  }
}
