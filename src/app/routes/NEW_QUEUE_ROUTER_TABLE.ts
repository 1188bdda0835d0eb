import { routes } from './entry'

export const NEW_QUEUE_ROUTER_TABLE = routes('newqueue', {
  new_queue: { controller: 'NewQueueSelectDeptController', file: 'index' },
  new_queue_dept_info: { controller: 'NewQueueDeptInfoController', file: 'views/queue_dept_info' },
  new_queue_clinic: { controller: 'NewQueueClinicController', file: 'views/queue_clinic' },
})
