/*
 * Registers the queue module's department selection controller under a second name; the injected
 * services come in the order of params, and NEW_QUEUES follows them.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { QueueSelectDeptController } from '../queue/QueueSelectDeptController'
import { NEW_QUEUES } from '../queue/queue_rows'

VumoModule()
  .group('vumo.helvaran.newqueue.select.dept.controller')
  .type('controller')
  .name('NewQueueSelectDeptController')
  .params(['Router', 'Current', 'QueueSelectDeptService', 'VumoMessageService'])
  .action((...services) => new QueueSelectDeptController(...services, NEW_QUEUES))
  .build()
