import type { DeptGroupRecord, DeptRecord } from '@/common/records'
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDeptGroupService } from './AppointmentDeptGroupService'
import type { DeptChoice } from './booking'

declare module '@/screen_framework/states' {
  interface Opened {
    find_doctor_dept_info: Pick<DeptChoice, 'selDateStr'>
  }
}

/** The kinds of departments in the user's city, for who looks for a doctor in any of its hospitals. */
export class FindDoctorDeptInfoController extends Scope {
  readonly groupDept: LoadedList<DeptGroupRecord>
  /** The group that is open. */
  dksIndex = 0
  private readonly opened

  constructor(
    private readonly router: Router,
    service: AppointmentDeptGroupService,
  ) {
    super()
    this.opened = router.opened('find_doctor_dept_info')
    this.groupDept = new LoadedList('everybody', (...answer) => service.queryGroupDeptByCity(...answer), {
      empty: textsOf('appointment')('noKinds', '该地区暂无可预约的科室'),
    })
  }

  selectSmallSecondDept(JUNIORDEPT_DEPT: DeptRecord) {
    const { opened } = this
    this.router.go('find_doctor_list', {
      JUNIORDEPT_DEPT,
      selDateStr: opened.selDateStr,
      onDaysChosen: () => (opened.selDateStr = undefined),
    })
  }
  goTriage() {
    this.router.go('triageMain')
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.find_doctor_dept_info.controller')
  .type('controller')
  .name('FindDoctorDeptInfoController')
  .params(['Router', 'AppointmentDeptGroupService'])
  .action((...services) => new FindDoctorDeptInfoController(...services))
  .build()
