/*
 * Lists the doctors of the department handed over by the screen before, and opens the details of
 * the one picked. The department is read once in the constructor, where it becomes both the public
 * dept and the parameter of the list request.
 */
import type { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { revisitedList } from '../revisited'
import { type ChatDept, type ChatDoctor, MyDoctorListService } from './MyDoctorListService'

const STATE = 'dept_doctor_list'

declare module '@/screen_framework/states' {
  interface Opened {
    dept_doctor_list: { deptInfo: ChatDept }
  }
}

/** The doctors of a department who can be written to. */
export class DeptDoctorListController extends Scope {
  readonly dept: ChatDept
  readonly doctors: LoadedList<ChatDoctor>

  constructor(
    private readonly router: Router,
    service: MyDoctorListService,
  ) {
    super()
    // Without a department the empty object is used, so the service can still destructure it;
    // hospitalId and deptCode are then undefined.
    const { deptInfo = {} } = router.opened(STATE)
    this.dept = deptInfo
    // The rest parameter holds the handlers for reply and error, which the service takes in this
    // order after the department.
    this.doctors = revisitedList<ChatDoctor>(
      (...answer) => service.getDeptDoctorList(deptInfo, ...answer),
      textsOf(STATE)('empty', '该科室暂无可以联系的医生'),
    )
  }

  open(doctorInfo: ChatDoctor) {
    this.router.go('my_doctor_details', { doctorInfo })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.dept_doctor_list.controller')
  .type('controller')
  .name('DeptDoctorListController')
  .params(['Router', 'MyDoctorListService'])
  .action((...services) => new DeptDoctorListController(...services))
  .build()
