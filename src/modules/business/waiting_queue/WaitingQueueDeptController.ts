/*
 * Lists the departments of the current hospital with the numbers being called, and lets the user
 * search them and open a doctor. The loaded list stays whole in `departments`; `shown` filters it
 * anew by `keyword` at each reading. Searching also decides which department is open, and clearing
 * the list resets the search.
 */
import { isCode } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { serverNow } from '@/common/server_clock'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  searchQueues,
  type WaitingDeptRow,
  type WaitingDoctorRow,
  WaitingQueueDeptService,
} from './WaitingQueueDeptService'

/** Nobody goes back to these: they have done their part. */
const PASSED = ['doctor_patient_relation', 'login', 'set_up']

/** Which number each doctor of the current hospital calls now. */
export class WaitingQueueDeptController extends Scope {
  readonly departments: LoadedList<WaitingDeptRow>
  updatedAt = 0
  keyword = ''
  /** The department whose doctors show. */
  open = ''
  isPulled = false

  constructor(
    private readonly router: Router,
    service: WaitingQueueDeptService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.departments = new LoadedList(
      'hospital',
      (onReply, onError) =>
        service.getDeptInfoData((reply) => {
          // The time moves on only with a successful reply that was accepted, so it always belongs
          // to the rows on display.
          if (onReply(reply) && reply.success) this.updatedAt = serverNow()
        }, onError),
      { onClear: () => this.search('') },
    )
    // Coming back to this screen loads the numbers again, as they may have changed in the
    // meantime.
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.refresh() })
    onBack(() => {
      // From the login, for example, going back leads to the home tab instead of the login again.
      if (PASSED.includes(router.behind ?? '')) router.go('home->MAIN_TAB')
      else leaveScreen()
    })
  }

  get shown() {
    return searchQueues(this.departments.data ?? [], this.keyword)
  }

  search(typed: string) {
    this.keyword = typed
    // The keyword must be set before this line, because `shown` filters by it. The first
    // department found opens; blank input or no match closes them all.
    this.open = (typed.trim() && this.shown[0]?.DEPT_NAME) || ''
  }

  refresh() {
    this.isPulled = false
    this.departments.load()
  }

  canOpen = ({ DOCTOR_STATUS }: WaitingDoctorRow) => !isCode(DOCTOR_STATUS, -1)
  selectDoctor(doctorInfo: WaitingDoctorRow) {
    const { DEPT_CODE, DEPT_NAME } = doctorInfo
    // A doctor with status -1 is ignored without a message.
    if (this.canOpen(doctorInfo))
      this.router.go('doctor_info', { SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME }, doctorInfo })
  }
  goMyQueues() {
    this.router.go('waiting_queue_clinic')
  }
}

VumoModule()
  .group('vumo.helvaran.waitingqueue.dept.controller')
  .type('controller')
  .name('WaitingQueueDeptController')
  .params(['Router', 'WaitingQueueDeptService', 'VumoListenerRegister'])
  .action((...services) => new WaitingQueueDeptController(...services))
  .build()
