/*
 * Fetches the queues of the current patient and turns each row into what the screen shows.
 * getQueueClinicData maps the rows with showWaiting and passes them to onReply, whose result then
 * decides whether the accompanying information is handed on. QUEUING is exported because the
 * queues of the departments come from the same address.
 */
import { inChina } from '@/common/dates'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type QueueRow, rowsIn, showQueue, type ShownQueue } from '../queue/queue_rows'

export const QUEUING = '/sortquery/action/QueuingActionC.jspx'

/** A number that was called before. */
interface CalledNumber {
  PATIENT_NUMBER?: Code
  /** Milliseconds or a text. */
  CALLED_TIME?: Code | null
}
interface WaitingQueueRow extends QueueRow {
  T_QUEUE_CALLED_NUMBER_LIST?: CalledNumber[] | null
}
export interface WaitingQueueInfo {
  USER_LIST?: WaitingQueueRow[] | null
  TITLE?: string
  TEXT?: string
}

/**
 * Builds on showQueue and overrides its count when the number of people ahead is unknown: a
 * missing REMAINING_NUMBER reads '- -', while 0 reads 剩余0人 and -2 reads 已过号.
 */
export function showWaiting(row: WaitingQueueRow): ShownQueue {
  const shown = showQueue(row, 'queue_clinic')
  return {
    ...shown,
    count: shown.ahead === null ? '- -' : shown.count,
    called: rowsIn(row.T_QUEUE_CALLED_NUMBER_LIST).map(({ PATIENT_NUMBER, CALLED_TIME }) => {
      // A time that cannot be read becomes an empty text, so the number still shows; five past
      // nine in China reads 09点05分.
      const time = inChina(CALLED_TIME)
      return { number: String(PATIENT_NUMBER ?? ''), time: time.isValid() ? time.format('HH点mm分') : '' }
    }),
  }
}

/** The queues in which the current patient waits, with the numbers that were called before. */
export class WaitingQueueClinicService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** `onInfo` gets what the hospital says beside the queues, if the reply still counts. */
  getQueueClinicData(
    onReply: OnReply<ShownQueue[]>,
    onError: () => void,
    onInfo: (info: WaitingQueueInfo) => void,
  ) {
    this.http.connect<WaitingQueueInfo | null>({
      url: QUEUING,
      params: { op: 'getQueuingOfUserActionC' },
      showLoading: false,
      onError,
      onSuccess: (reply) => {
        // The rows must be answered first, since only onReply can tell whether the reply still
        // counts. An outdated or refused reply leaves the information as it was; a successful one
        // without data empties it.
        const isTaken = onReply({ ...reply, data: rowsIn(reply.data?.USER_LIST).map(showWaiting) })
        if (isTaken && reply.success) onInfo(reply.data ?? {})
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WaitingQueueClinicService: WaitingQueueClinicService
  }
}

VumoModule()
  .group('vumo.helvaran.waitingqueue.clinic.service')
  .type('service')
  .name('WaitingQueueClinicService')
  .params(['HttpServiceBus'])
  .action((http) => new WaitingQueueClinicService(http))
  .build()
