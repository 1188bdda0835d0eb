/*
 * Fetches the departments of a hospital that have schedules to look at. The reply has the form of
 * the appointment departments, so the service for those arranges it, and both kinds of screen can
 * show the same structure.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Departments } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  AppointmentDeptGroupService,
  type DepartmentsReply,
} from '../appointment/AppointmentDeptGroupService'

/**
 * Shared with the service for the doctors' schedules; the `op` parameter tells the two queries
 * apart.
 */
export const SCHEDULES = '/register/action/DoctorScheduleAcionC.jspx'

/** The departments whose schedules can be looked at. */
export class ScheduleDeptService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly departments: AppointmentDeptGroupService,
  ) {
    super()
  }

  /**
   * Answers may come from a cache kept by time, so a change at the hospital can show with a delay.
   */
  queryDept(hospitalId: string, onReply: OnReply<Departments>, onError?: () => void) {
    this.http.connect<DepartmentsReply | undefined>({
      url: SCHEDULES,
      params: { op: 'getScheduleDeptDictActionC', hospitalId },
      showLoading: false,
      cache: { by: 'TIME', value: 300 },
      // The reply's data goes through `arrange` also when the request was refused, so that has to
      // cope with undefined.
      onSuccess: ({ success, message, data }) =>
        onReply({ success, message, data: this.departments.arrange(data) }),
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
