/*
 * Loads the departments of the current hospital, grouped by letter, and leads on from there. A
 * chosen department travels with the navigation to the screen of its queues. The way to the
 * patient's own queues first checks that a patient is chosen. The family supplies the screen
 * names, so the same code serves either set of queue screens.
 */
import { Current } from '@/common/Current'
import type { LetterGroup } from '@/common/letters'
import { LoadedList } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import type { DeptListItem, DeptRecord } from '@/common/records'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { QueueSelectDeptService } from './QueueSelectDeptService'
import { QUEUES } from './queue_rows'

/** The departments of the current hospital whose queues can be seen. */
export class QueueSelectDeptController extends Scope {
  readonly departments: LoadedList<LetterGroup<DeptListItem>>
  isPulled = false
  private readonly text = textsOf('queue')

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    service: QueueSelectDeptService,
    private readonly message: VumoMessageService,
    private readonly family = QUEUES,
  ) {
    super()
    // The hospital's id is read inside the callback, at each load, so a reload after a change asks
    // for the new hospital.
    this.departments = new LoadedList(
      'hospital',
      (onReply, onError) => service.getDeptName(current.hospital.id, onReply, onError),
      { empty: this.text('dataDetail', '目前还没有可叫号的门诊') },
    )
    onBack(() => void router.go('home->MAIN_TAB'), leaveScreen)
  }

  refresh() {
    this.isPulled = false
    this.departments.load()
  }

  /**
   * The target screen reads `dept` back through `router.opened`, so it has to be passed along.
   */
  selectDept(dept: DeptRecord) {
    this.router.go(this.family.department, { dept })
  }

  /** Who waits has to be known first. */
  goMyQueues() {
    // Without `USER_VS_ID` there is nobody whose queues could be shown, so the patient is asked to
    // choose first.
    if (this.current.patient.USER_VS_ID) return void this.router.go(this.family.own)
    this.message.confirm({
      title: this.text('msgTitle', '消息'),
      content: this.text('confirmCont', '您还没有选择就诊者，是否选择？'),
      // Declining leaves the list as it is; only agreeing opens the choice of patients.
      onSelect: (isOk) => isOk && this.router.go('custom_patient'),
    })
  }
}

// Names four services for five parameters, so `family` falls back to `QUEUES`. The names must keep
// the constructor's order, as they are spread into it.
VumoModule()
  .group('vumo.helvaran.queue.select.dept.controller')
  .type('controller')
  .name('QueueSelectDeptController')
  .params(['Router', 'Current', 'QueueSelectDeptService', 'VumoMessageService'])
  .action((...services) => new QueueSelectDeptController(...services))
  .build()
