import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode, isOn } from '@/common/flags'
import { groupByLetter, type LetterGroup } from '@/common/letters'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code, DeptListItem, DeptRecord } from '@/common/records'
import type { Tone } from '@/common/status'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { SORT_QUERY } from './QueueClinicService'
import { numberOf, rowsIn, type RowsReply } from './queue_rows'

export interface QueueDeptRow extends DeptRecord {
  /** "0": nobody waits here; any other value says nothing about how many do. */
  HAS_QUEUE?: Code
  /** Minutes. */
  AVERAGE_TIME?: Code | null
  /** What the server says about the crowd: 1, -2 or -1. */
  TYPE?: Code | null
}

/** How full a department is: red many, green few, plain nobody or not known; null when nothing is to be said. */
export function crowdOf({ TYPE, HAS_QUEUE, AVERAGE_TIME }: QueueDeptRow): Tone | null {
  if (isOn(TYPE)) {
    if (isCode(TYPE, 1)) return 'danger'
    if (isCode(TYPE, -2)) return 'success'
    return isCode(TYPE, -1) ? 'plain' : null
  }
  const hasQueue = !isCode(HAS_QUEUE, 0)
  if (!isOn(AVERAGE_TIME)) return hasQueue ? 'plain' : null
  if (!hasQueue) return 'plain'
  const minutes = numberOf(AVERAGE_TIME)
  if (Number.isNaN(minutes)) return null
  return minutes > 60 ? 'danger' : 'success'
}

/** The departments of a hospital that have queues. */
export class QueueSelectDeptService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getDeptName(hospitalId: string, onReply: OnReply<LetterGroup<DeptListItem>[]>, onError: () => void) {
    this.http.connect<RowsReply<QueueDeptRow>>({
      url: SORT_QUERY,
      params: { op: 'getSortDeptList', hospitalId },
      showLoading: false,
      onError,
      onSuccess(reply) {
        const items = rowsIn(reply.data).map((deptData) => ({
          text: deptData.DEPT_NAME ?? '',
          value: deptData.DEPT_CODE ?? '',
          pinyin: deptData.FULL_UPPER_SPELL ?? '',
          deptData,
        }))
        onReply({ ...reply, data: groupByLetter(items, ({ pinyin }) => pinyin) })
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QueueSelectDeptService: QueueSelectDeptService
  }
}

VumoModule()
  .group('vumo.helvaran.queue.select.dept.service')
  .type('service')
  .name('QueueSelectDeptService')
  .params(['HttpServiceBus'])
  .action((http) => new QueueSelectDeptService(http))
  .build()
