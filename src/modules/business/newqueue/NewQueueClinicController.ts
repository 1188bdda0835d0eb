/*
 * Registers the queue module's clinic controller under a second name, with NEW_QUEUES as the
 * argument that follows the five injected services.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { QueueClinicController } from '../queue/QueueClinicController'
import { NEW_QUEUES } from '../queue/queue_rows'

VumoModule()
  .group('vumo.helvaran.newqueue.clinic.controller')
  .type('controller')
  .name('NewQueueClinicController')
  .params(['Router', 'CacheServiceBus', 'QueueClinicService', 'VumoMessageService', 'VumoListenerRegister'])
  .action((...services) => new QueueClinicController(...services, NEW_QUEUES))
  .build()
