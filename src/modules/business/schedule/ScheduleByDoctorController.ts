/*
 * Shows the doctors of one department in pages, and for the chosen doctor what there is on each
 * morning and afternoon. The department comes with the opening of the screen and the service
 * fetches its doctors. The first of them is chosen as soon as they arrive, and `chooseDoctor` then
 * rebuilds the weeks and both rows of cells together, so that they keep the same days.
 */
import type { DeptRecord } from '@/common/records'
import { LoadedList } from '@/common/LoadedRecord'
import { type Week, weeksUntil } from '@/common/weeks'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ScheduleByDoctorService, type ScheduleDoctor } from './ScheduleByDoctorService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The department whose doctors are shown. */
    schedule_bydoctor: { deptData: DeptRecord }
  }
}

/**
 * The durations that fill a morning cell. '昼夜' stands in both lists and so fills the afternoon as
 * well, while '全天' counts for the morning alone.
 */
const MORNING = ['上午', '白天', '全天', '昼夜']
const AFTERNOON = ['下午', '昼夜']

/** The doctors of a department, and the weeks of the one that is chosen. */
export class ScheduleByDoctorController extends Scope {
  readonly deptData: DeptRecord
  /** The doctors in pages. */
  readonly doctorSchedule: LoadedList<ScheduleDoctor[]>
  doctorpage = 0
  doctor: ScheduleDoctor | null = null
  weeks: Week[] = []
  schedulepage = 0
  /** What there is on each day of the weeks. */
  amScheduleArr: string[] = []
  pmScheduleArr: string[] = []

  constructor(router: Router, service: ScheduleByDoctorService, i18n: VumoI18nService) {
    super()
    // Opened without a department, the screen asks with an undefined code instead of breaking.
    this.deptData = router.opened('schedule_bydoctor').deptData ?? {}
    this.doctorSchedule = new LoadedList(
      'opened',
      (onReply, onError) =>
        service.querySchedule(
          this.deptData.DEPT_CODE,
          (reply) => {
            onReply(reply)
            // Data is either null or holds at least one page with at least one doctor, so the
            // first of the first page exists.
            if (reply.data) this.chooseDoctor(reply.data[0][0])
          },
          onError,
        ),
      { empty: i18n.get('schedule_bydoctor.noDoctors', '该科室暂无医生排班') },
    )
  }

  /**
   * A single page needs no name and gets an empty one; three pages give "1 / 3", "2 / 3" and "3 /
   * 3".
   */
  get pageNames() {
    const pages = this.doctorSchedule.data ?? []
    return pages.map((_, index) => (pages.length > 1 ? `${index + 1} / ${pages.length}` : ''))
  }

  chooseDoctor(doctor: ScheduleDoctor) {
    const schedules = doctor.DOCTOR_SCHEDULE_LIST ?? []
    // The latest date, found by sorting as text, which needs dates written with the year first and
    // in fixed width. Without schedules it is undefined and there are no weeks.
    const last = schedules.map(({ CLINIC_DATE }) => CLINIC_DATE).sort()[schedules.length - 1]
    this.doctor = doctor
    this.weeks = weeksUntil(last)
    // The doctor chosen before may have had more weeks than this one.
    this.schedulepage = 0
    const days = this.weeks.flatMap((week) => week.days)
    const cells = (durations: string[]) =>
      days.map(({ date }) => {
        const isHere = (schedule: (typeof schedules)[number]) =>
          schedule.CLINIC_DATE === date && durations.includes(schedule.CLINIC_DURATION)
        // One cell for each day of the weeks, in their order. The first match wins, and a day
        // without one gets a space, so that the index still tells the day.
        return schedules.find(isHere)?.CLINIC_DURATION ?? ' '
      })
    this.amScheduleArr = cells(MORNING)
    this.pmScheduleArr = cells(AFTERNOON)
  }
}

VumoModule()
  .group('vumo.helvaran.schedule.bydoctor.controller')
  .type('controller')
  .name('ScheduleByDoctorController')
  .params(['Router', 'ScheduleByDoctorService', 'VumoI18nService'])
  .action((...services) => new ScheduleByDoctorController(...services))
  .build()
