/*
 * Lists the department groups of one hospital, keeps which group is open, and leads on to the
 * doctors of a chosen department. The hospital comes from the values the screen was opened with,
 * and its id is the only part the request needs.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  type ChatDept,
  type ChatDeptGroup,
  type ChatHospital,
  MyDoctorListService,
} from './MyDoctorListService'

const STATE = 'hospital_dept_list'

declare module '@/screen_framework/states' {
  interface Opened {
    hospital_dept_list: { hospitalInfo: ChatHospital }
  }
}

/** The departments of a hospital whose doctors can be written to. */
export class HospitalDeptListController extends Scope {
  readonly hospital: Partial<ChatHospital>
  readonly groups: LoadedList<ChatDeptGroup>
  /** The group that is open. */
  dksIndex = 0

  constructor(
    private readonly router: Router,
    service: MyDoctorListService,
  ) {
    super()
    const { hospitalInfo = {} } = router.opened(STATE)
    this.hospital = hospitalInfo
    // The hospital may be an empty object, while queryDeptInfo requires a string, hence the
    // default.
    const { hospitalId = '' } = this.hospital
    this.groups = new LoadedList<ChatDeptGroup>(
      'opened',
      (...answer) => service.queryDeptInfo(hospitalId, ...answer),
      { empty: textsOf(STATE)('empty', '该医院暂无可以选择的科室') },
    )
  }

  /**
   * The department is passed on whole, because the next screen takes both hospitalId and deptCode
   * from it for its own request.
   */
  open(deptInfo: ChatDept) {
    this.router.go('dept_doctor_list', { deptInfo })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.hospital_dept_list.controller')
  .type('controller')
  .name('HospitalDeptListController')
  .params(['Router', 'MyDoctorListService'])
  .action((...services) => new HospitalDeptListController(...services))
  .build()
