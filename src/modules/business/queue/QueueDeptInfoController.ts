/*
 * Shows the queues of the department that was handed over when the screen was opened. The
 * department is kept in a `Question`, which the list, the request and the title share.
 * `QueueScreen` decides when to load; the callback given to it asks `QueueDeptInfoService`, or
 * answers by itself when there is no department.
 */
import type { DeptRecord } from '@/common/records'
import { Question } from '@/common/owner'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { QueueDeptInfoService } from './QueueDeptInfoService'
import { QueueScreen } from './QueueScreen'
import { QUEUES } from './queue_rows'

/**
 * Gives `router.opened` and the `dept` argument their type under both screen names.
 */
declare module '@/screen_framework/states' {
  interface Opened {
    queue_dept_info: { dept: DeptRecord }
    new_queue_dept_info: { dept: DeptRecord }
  }
}

/** Where the queues of one department stand. */
export class QueueDeptInfoController extends QueueScreen {
  /**
   * The same object that `super` receives, so the title and the requests cannot disagree about the
   * department.
   */
  private readonly question: Question<{ dept: DeptRecord }>

  constructor(
    router: Router,
    service: QueueDeptInfoService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    { department } = QUEUES,
  ) {
    // Another hospital has other departments.
    const question = new Question<{ dept: DeptRecord }>({ dept: router.opened(department).dept }, 'hospital')
    super(
      'hospital',
      message,
      listeners,
      (onReply, onError) => {
        // Read anew for each request, since the department may be gone by then. In that case an
        // empty list counts as a success and nothing is sent.
        const { dept } = question.fields
        if (dept) service.getDeptInfoData(department, dept.DEPT_CODE, onReply, onError)
        else onReply({ success: true, data: [] })
      },
      { question },
    )
    this.question = question
    // Has to follow `super`, whose field initialiser sets the text to ''. The service gives no
    // reasons for an empty list, so this one text covers each case.
    this.emptyText =
      department === 'queue_dept_info'
        ? textsOf(department)('dataDetail', '目前还没有相关叫号信息')
        : textsOf('new_queue_clinic')('deptNoData', '该科室目前还没有排队信息')
  }

  get deptName() {
    return this.question.fields.dept?.DEPT_NAME ?? ''
  }
}

VumoModule()
  .group('vumo.helvaran.queue.dept.info.controller')
  .type('controller')
  .name('QueueDeptInfoController')
  .params(['Router', 'QueueDeptInfoService', 'VumoMessageService', 'VumoListenerRegister'])
  .action((...services) => new QueueDeptInfoController(...services))
  .build()
