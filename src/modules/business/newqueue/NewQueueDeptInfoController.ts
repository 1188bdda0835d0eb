/*
 * Registers the queue module's department info controller under a second name, with NEW_QUEUES
 * appended as the last argument behind the four injected services.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { QueueDeptInfoController } from '../queue/QueueDeptInfoController'
import { NEW_QUEUES } from '../queue/queue_rows'

VumoModule()
  .group('vumo.helvaran.newqueue.dept.info.controller')
  .type('controller')
  .name('NewQueueDeptInfoController')
  .params(['Router', 'QueueDeptInfoService', 'VumoMessageService', 'VumoListenerRegister'])
  .action((...services) => new QueueDeptInfoController(...services, NEW_QUEUES))
  .build()
