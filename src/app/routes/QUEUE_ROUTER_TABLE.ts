import { routes } from './entry'

export const QUEUE_ROUTER_TABLE = routes('queue', {
  queue: { controller: 'QueueSelectDeptController', file: 'index' },
  queue_dept_info: 'QueueDeptInfoController',
  queue_clinic: 'QueueClinicController',
})
