/** How the current hospital shows its queues; all values are texts. */
export interface QueueSortParams {
  QUEUE_METHOD_CHOOSE?: string
  HAS_USER_QUEUELIST?: string
  ONLY_USERQUEUE_INFO?: string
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
  const showsOwn = hasOwn === 'true' || onlyOwn === '1'
  if (method === '2' && from === 'hosp' && showsOwn) return 'waiting_queue_clinic'
  const [own, all] = screens[method] ?? []
  const state = showsOwn ? own : hasOwn === 'false' ? all : undefined
  return state ?? (from === 'hosp' ? 'waiting_queue_dept' : 'queue')
}
