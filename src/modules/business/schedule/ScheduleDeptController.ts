/*
 * Lists departments for looking at schedules and opens the doctors of the one that is selected.
 * `DepartmentScreen` does the listing, and this class hands it the query to use.
 */
import { Current } from '@/common/Current'
import { DepartmentScreen } from '@/common/DepartmentScreen'
import type { DeptRecord } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ScheduleDeptService } from './ScheduleDeptService'

/** The departments of the current hospital, each with the schedules of its doctors. */
export class ScheduleDeptController extends DepartmentScreen {
  constructor(
    router: Router,
    current: Current,
    listeners: VumoListenerRegister,
    service: ScheduleDeptService,
  ) {
    // The query is passed as a function, so the base class decides when to ask and with what.
    super(router, current, listeners, (...question) => service.queryDept(...question))
  }

  /**
   * Hands over the whole record: the next screen takes the department's code from it for its own
   * query.
   */
  selectDept(department: DeptRecord) {
    this.router.go('schedule_bydoctor', { deptData: department })
  }
}

VumoModule()
  .group('vumo.helvaran.schedule.controller')
  .type('controller')
  .name('ScheduleDeptController')
  .params(['Router', 'Current', 'VumoListenerRegister', 'ScheduleDeptService'])
  .action((...services) => new ScheduleDeptController(...services))
  .build()
