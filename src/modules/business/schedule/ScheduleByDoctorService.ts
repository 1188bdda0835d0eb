/*
 * Fetches the schedules of a department's doctors and cuts the doctors into pages for the screen.
 * A reply without doctors is passed on as null instead of an empty list, so a caller that gets
 * data can rely on a first doctor.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { SCHEDULES } from './ScheduleDeptService'

export interface ScheduleDoctor {
  DOCTOR_CODE: string
  DOCTOR_NAME: string
  DOCTOR_TITLE?: string
  DOCTOR_PIC_PATH?: string
  /** An introduction. */
  DOCTOR_DIC?: string | null
  /**
   * A date may occur more than once, for instance with a morning and an afternoon.
   */
  DOCTOR_SCHEDULE_LIST?: { CLINIC_DATE: string; CLINIC_DURATION: string }[] | null
}

/**
 * Lies inside the `data` of the bus's own reply, so the rows are two levels down and there can be
 * two messages.
 */
interface Reply {
  message?: string
  data?: { rows?: ScheduleDoctor[] }
}

/**
 * Doctors on one page.
 */
const PAGE_SIZE = 8

/** When the doctors of a department see patients. */
export class ScheduleByDoctorService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  querySchedule(deptCode: string | undefined, onReply: OnReply<ScheduleDoctor[][]>, onError?: () => void) {
    this.http.connect<Reply | undefined>({
      url: SCHEDULES,
      params: { op: 'getScheduleLabelDictActionC', DEPT_CODE: deptCode },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        const pages = this.dealScheduleData(data?.data?.rows ?? [])
        // The inner message is preferred, and the outer one steps in when it is missing.
        onReply({ success, message: data?.message ?? message, data: pages.length ? pages : null })
      },
      onError,
    })
  }

  /** The doctors in pages. */
  dealScheduleData(rows: ScheduleDoctor[]): ScheduleDoctor[][] {
    // Rounds up so that the rest gets a page of its own: 18 doctors make pages of 8, 8 and 2. No
    // doctors make no pages.
    return Array.from({ length: Math.ceil(rows.length / PAGE_SIZE) }, (_, page) =>
      rows.slice(page * PAGE_SIZE, (page + 1) * PAGE_SIZE),
    )
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ScheduleByDoctorService: ScheduleByDoctorService
  }
}

VumoModule()
  .group('vumo.helvaran.schedule.bydoctor.service')
  .type('service')
  .name('ScheduleByDoctorService')
  .params(['HttpServiceBus'])
  .action((...services) => new ScheduleByDoctorService(...services))
  .build()
