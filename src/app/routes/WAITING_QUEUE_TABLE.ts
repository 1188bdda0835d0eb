import { routes } from './entry'

export const WAITING_QUEUE_TABLE = routes('waiting_queue', {
  waiting_queue_dept: { controller: 'WaitingQueueDeptController', file: 'views/queue_dept' },
  waiting_queue_clinic: { controller: 'WaitingQueueClinicController', file: 'views/queue_clinic' },
})
