/*
 * Joins the current patient's queues to the loading, timing and calling that `QueueScreen` does,
 * and decides where the screen leads. Requests go through `QueueClinicService` with the screen
 * name taken from the family, which also supplies the targets for going back and for the
 * departments. The two caches only influence navigation: one hides the departments, the other
 * remembers a department to open directly.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { isCode } from '@/common/flags'
import { leaveScreen, onBack } from '@/common/navigation'
import type { DeptRecord } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { QueueClinicService } from './QueueClinicService'
import { QueueScreen } from './QueueScreen'
import { QUEUES } from './queue_rows'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS

/** Where the current patient waits. */
export class QueueClinicController extends QueueScreen {
  /** Some hospitals show patients their own queues only. */
  readonly showsDepartments: boolean

  constructor(
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    service: QueueClinicService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    private readonly family = QUEUES,
  ) {
    // The callback reads the constructor's parameters, since `this` cannot be touched before
    // `super` returns. The third handler it forwards is how the reason for an empty list reaches
    // the screen.
    super('person', message, listeners, (...handlers) => service.myQueueInfo(family.own, ...handlers))
    // Read once, so a later change in the cache does not reach a controller that already exists.
    this.showsDepartments = !isCode(caches.getMemoryCache().get(MEMORY_CACHE.QUEUE_JUMP_VIEW), 1)
    onBack(() => {
      // Going to the list would open what this hospital hides, so a patient who came from the main
      // tab leaves instead.
      if (!this.showsDepartments && router.behind === 'home->MAIN_TAB') leaveScreen()
      else router.go(family.all)
    }, leaveScreen)
  }

  /** Those of the department that the patient booked in last, where the hospital has it so. */
  openDepartments() {
    const { all, department } = this.family
    // With the default family `all` is 'queue', so this is false, the stored department is not
    // read and the list opens.
    const dept = all === 'new_queue' && this.caches.getStorageCache().get<DeptRecord>(STORAGE_CACHE.DEPT_INFO)
    if (dept) this.router.go(department, { dept })
    else this.router.go(all)
  }
}

VumoModule()
  .group('vumo.helvaran.queue.clinic.controller')
  .type('controller')
  .name('QueueClinicController')
  .params(['Router', 'CacheServiceBus', 'QueueClinicService', 'VumoMessageService', 'VumoListenerRegister'])
  .action((...services) => new QueueClinicController(...services))
  .build()
