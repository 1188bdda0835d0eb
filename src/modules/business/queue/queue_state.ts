import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'

/** How the current hospital shows its queues. */
export interface QueueSortParams {
  QUEUE_METHOD_CHOOSE?: Code
  /** "true" or "false" */
  HAS_USER_QUEUELIST?: string
  ONLY_USERQUEUE_INFO?: Code
}

/** By method: the screen of the patient's own queues, and that of the departments. */
const screens: Record<string, [own: string, all: string]> = {
  '0': ['queue_clinic', 'queue'],
  '1': ['new_queue_clinic', 'new_queue'],
}

/** Only the hospital's grid knows the waiting-queue screens. */
export function queueState(params: QueueSortParams, from: 'home' | 'hosp') {
  const {
    QUEUE_METHOD_CHOOSE: method = '',
    HAS_USER_QUEUELIST: hasOwn,
    ONLY_USERQUEUE_INFO: onlyOwn,
  } = params
  const showsOwn = hasOwn === 'true' || isCode(onlyOwn, 1)
  if (isCode(method, 2) && from === 'hosp' && showsOwn) return 'waiting_queue_clinic'
  const [own, all] = screens[String(method)] ?? []
  const state = showsOwn ? own : hasOwn === 'false' ? all : undefined
  return state ?? (from === 'hosp' ? 'waiting_queue_dept' : 'queue')
}
