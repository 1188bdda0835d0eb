import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import type { LetterGroup } from '@/common/letters'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  AppointmentDeptGroupService,
  type DeptGroupRecord,
  type DeptListItem,
} from '../appointment/AppointmentDeptGroupService'

/** By letter or, at some hospitals, in groups of their own. */
export interface Departments {
  data: LetterGroup<DeptListItem>[]
  groupDept: DeptGroupRecord[]
}

export const SCHEDULES = '/register/action/DoctorScheduleAcionC.jspx'

/** The departments whose schedules can be looked at. */
export class ScheduleDeptService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly departments: AppointmentDeptGroupService,
  ) {
    super()
  }

  queryDept(hospitalId: string, onReply: OnReply<Departments>, onError?: () => void) {
    this.http.connect<{ rows?: DeptGroupRecord[]; isGroupDept?: Code } | undefined>({
      url: SCHEDULES,
      params: { op: 'getScheduleDeptDictActionC', hospitalId },
      showLoading: false,
      cache: { by: 'TIME', value: 300 },
      onSuccess: ({ success, message, data }) => {
        const rows = data?.rows ?? []
        const isFlat = isCode(data?.isGroupDept, 0)
        const departments = {
          data: isFlat ? this.departments.dealDeptData(rows) : [],
          groupDept: isFlat ? [] : this.departments.dealGroupDeptData(rows),
        }
        onReply({ success, message, data: rows.length ? departments : null })
      },
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ScheduleDeptService: ScheduleDeptService
  }
}

VumoModule()
  .group('vumo.helvaran.schedule.service')
  .type('service')
  .name('ScheduleDeptService')
  .params(['HttpServiceBus', 'AppointmentDeptGroupService'])
  .action((...services) => new ScheduleDeptService(...services))
  .build()
