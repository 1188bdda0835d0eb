/*
 * Provides a screen with the record behind a notice, from one of two sources: the data handed over
 * when the screen was opened, or the notice's parameters fetched by id. Both end in the same
 * `take`, so the screen need not know which it was.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { parsed } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What a notice is about, for the screen that it opens. */
export class NoticeRecordService {
  constructor(private readonly http: HttpServiceBus) {}

  /** The record that a notice has handed over; a push or a link knows only the notice's id. */
  recordOf<T>(given: unknown, messageId?: string, onRecord?: (record: T) => void) {
    return new LoadedRecord<T>('opened', (onReply, onError) => {
      const take: OnReply<T> = (reply) => {
        onReply(reply)
        // Runs after the record has its reply, and only on success with data; a refusal or an
        // empty record does not reach `onRecord`.
        if (reply.success && reply.data) onRecord?.(reply.data)
      }
      // An id goes before `given`, which is then not looked at.
      if (messageId) this.loadData(messageId, take, onError)
      else take({ success: true, data: parsed<T>(given) })
    })
  }

  loadData<T>(messageId: string, onReply: OnReply<T>, onError: () => void) {
    this.http.connect<{ MESSAGE_PARAMETER?: unknown } | null>({
      url: 'messageCenter/action/MessageCenterActionC.jspx',
      params: { op: 'loadMessageById', messageId },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        // Parsed in two steps: the parameters first, then `URL_DATA` within them. `{}` stands in
        // where the first step gives nothing.
        const { URL_DATA } = parsed<{ URL_DATA?: unknown }>(data?.MESSAGE_PARAMETER) ?? {}
        onReply({ success, message, data: parsed<T>(URL_DATA) })
      },
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NoticeRecordService: NoticeRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.notice_record.service')
  .type('service')
  .name('NoticeRecordService')
  .params(['HttpServiceBus'])
  .action((http) => new NoticeRecordService(http))
  .build()
