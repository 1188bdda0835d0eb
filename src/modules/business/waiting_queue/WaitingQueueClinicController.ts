/*
 * Shows the queues of the current patient and leads on to those of the departments. QueueScreen
 * does the loading through the function passed to super, with PERIOD as its period. Each reply
 * takes two paths: the queues go to onReply, and the title and text beside them go into `info`.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { isCode } from '@/common/flags'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { QueueScreen } from '../queue/QueueScreen'
import { WaitingQueueClinicService, type WaitingQueueInfo } from './WaitingQueueClinicService'

const { QUEUE_JUMP_VIEW } = CACHE_CONSTANTS.MEMORY_CACHE
/** Seconds. */
const PERIOD = 60

/** Where the current patient waits, and who was called before. */
export class WaitingQueueClinicController extends QueueScreen {
  info: WaitingQueueInfo = {}
  readonly showsDepartments: boolean

  constructor(
    private readonly router: Router,
    caches: CacheServiceBus,
    service: WaitingQueueClinicService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
  ) {
    // The inner arrow function may mention `this` before super has returned only because it runs
    // later, when a reply arrives. Run during super it would throw.
    super(
      'person',
      message,
      listeners,
      (onReply, onError) => service.getQueueClinicData(onReply, onError, (info) => (this.info = info)),
      { period: PERIOD },
    )
    this.emptyText = textsOf('waiting_queue_clinic')('empty', '您现在没有排队')
    // A cached code of 1 turns the departments off. The cache is read once, so a later change does
    // not reach an open screen.
    this.showsDepartments = !isCode(caches.getMemoryCache().get(QUEUE_JUMP_VIEW), 1)
  }

  openDepartments() {
    this.router.go('waiting_queue_dept')
  }
}

VumoModule()
  .group('vumo.helvaran.waitingqueue.clinic.controller')
  .type('controller')
  .name('WaitingQueueClinicController')
  .params([
    'Router',
    'CacheServiceBus',
    'WaitingQueueClinicService',
    'VumoMessageService',
    'VumoListenerRegister',
  ])
  .action((...services) => new WaitingQueueClinicController(...services))
  .build()
