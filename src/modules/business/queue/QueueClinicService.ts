/*
 * Fetches the queues in which the patient waits and turns the rows into what the screens show. A
 * reply passes through the result code, then `rowsIn` and `showQueue`, before the caller gets it.
 * The caller's answer, whether it took the reply, decides if the reason for an empty list is told
 * as well.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  type QueueFamily,
  type QueueRow,
  rowsIn,
  type RowsReply,
  showQueue,
  type ShownQueue,
} from './queue_rows'

/**
 * Shared by the department services too; the `op` parameter tells the requests apart.
 */
export const SORT_QUERY = '/sortquery/action/SortQueryActionC.jspx'

/** Why there is no queue yet: the patient may still have to do something. */
const NOTICES: Partial<Record<string, [key: string, chinese: string]>> = {
  '00011': ['emptydetail_1', '您的预约挂号已经成功，排队系统正在进行排队处理，请稍候'],
  '00012': ['emptydetail_2', '您今天没有待就诊的记录，请就诊当天查看'],
  '00013': ['emptydetail_3', '您的预约挂号已经成功，该科室需要在医院分诊台查看排队信息'],
}

/** The queues in which the current patient waits. */
export class QueueClinicService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** `onEmpty` is told why there is none, if the reply still counts. */
  myQueueInfo(
    state: QueueFamily['own'],
    onReply: OnReply<ShownQueue[]>,
    onError: () => void,
    onEmpty: (why: string) => void,
  ) {
    this.http.connect<RowsReply<QueueRow>>({
      url: SORT_QUERY,
      params: { op: 'getUserQueueList' },
      showLoading: false,
      onError,
      onSuccess: (reply) => {
        // A refusal hands on null instead of an empty list and gives no reason through `onEmpty`.
        if (!reply.success) return onReply({ ...reply, data: null })
        const { resultCode = '' } = reply
        // Rows count only if the code is absent, empty or '0000000'. With '00012' the list is
        // empty even if rows came along, and the notice is `emptydetail_2`; a code not in the
        // table gets `emptydetail_0`.
        const rows = ['', '0000000'].includes(String(resultCode ?? '')) ? rowsIn(reply.data) : []
        const notice = NOTICES[resultCode] ?? ['emptydetail_0', '您暂无未就诊的预约挂号业务']
        const isTaken = onReply({ ...reply, data: rows.map((row) => showQueue(row, state)) })
        // Comes after `onReply`, because a reply that was not taken must not change the text on
        // the screen.
        if (isTaken && !rows.length) onEmpty(textsOf(state)(...notice))
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QueueClinicService: QueueClinicService
  }
}

VumoModule()
  .group('vumo.helvaran.queue.clinic.service')
  .type('service')
  .name('QueueClinicService')
  .params(['HttpServiceBus'])
  .action((http) => new QueueClinicService(http))
  .build()
