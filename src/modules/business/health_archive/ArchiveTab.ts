import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { Scope } from '@/screen_framework/scope'

/** A part of the archive; each can also be a screen by itself. */
export abstract class ArchiveTab<T> extends Scope {
  readonly record: LoadedRecord<T>

  constructor(ask: (onReply: OnReply<T>, onError: () => void) => void) {
    super()
    this.record = new LoadedRecord<T>('patient', ask)
  }

  /** It stands in the archive, which has a header of its own. */
  get isInArchive() {
    return !!this.$parent && 'tab' in this.$parent
  }
}
