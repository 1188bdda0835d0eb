/*
 * Fetches the queues of one department and converts them with `showQueue` for the screen named by
 * `state`.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { SORT_QUERY } from './QueueClinicService'
import {
  type QueueFamily,
  type QueueRow,
  rowsIn,
  type RowsReply,
  showQueue,
  type ShownQueue,
} from './queue_rows'

/** The queues of one department. */
export class QueueDeptInfoService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getDeptInfoData(
    state: QueueFamily['department'],
    deptCode: string | undefined,
    onReply: OnReply<ShownQueue[]>,
    onError: () => void,
  ) {
    this.http.connect<RowsReply<QueueRow>>({
      url: SORT_QUERY,
      params: { op: 'getQueueDeptList', deptCode },
      showLoading: false,
      onError,
      // Refusals take this path too: `rowsIn` makes an empty list of missing data, while the
      // spread keeps `success` for the caller to judge. In a department's rows `own` is '', `wait`
      // is 0 and `standing` is 'unknown', so no patient is called from here.
      onSuccess: (reply) =>
        onReply({ ...reply, data: rowsIn(reply.data).map((row) => showQueue(row, state)) }),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QueueDeptInfoService: QueueDeptInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.queue.dept.info.service')
  .type('service')
  .name('QueueDeptInfoService')
  .params(['HttpServiceBus'])
  .action((http) => new QueueDeptInfoService(http))
  .build()
