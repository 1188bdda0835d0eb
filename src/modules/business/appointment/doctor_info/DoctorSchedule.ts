/*
 * Lays a doctor's schedules out in weeks of mornings and afternoons, and leads a tap on one of
 * them to the booking. `show` fills the cells, from which `findNext` and `choosePage` pick the
 * next free time and the page. `appiontMent` then asks for the numbers; the patient chooses one in
 * the picker or it goes straight on, and both ways meet in `agree` and `confirm`. The choice is
 * handed from step to step as a new object with more fields. A reply that all numbers are gone
 * marks the schedule and renews `next`.
 */
import { watch } from 'vue'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { UserFilterDef } from '@/app/filters/UserFilterDef'
import { Current } from '@/common/Current'
import { dayText } from '@/common/dates'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { type Week, weeksUntil } from '@/common/weeks'
import { LoginService } from '@/modules/business/login/LoginService'
import { RegistConfirmService } from '@/modules/business/regist/RegistConfirmService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { AppointmentDoctorInfoController } from '../AppointmentDoctorInfoController'
import { AppointmentDoctorService, type OnSlots } from '../AppointmentDoctorService'
import {
  type ClinicDetail,
  type ClinicSourceRow,
  isNetworkDept,
  isSameDay,
  referralFlag,
  type ScheduleRecord,
  scheduleState,
  type SlotChoice,
} from '../booking'
import { agreeTo } from './terms'

/**
 * Whole-day durations such as '全天' are shown in the morning row. A duration in neither list gets
 * no cell, so it can't become `next` either.
 */
const MORNING = ['上午', '白天', '全天', '昼夜']
const AFTERNOON = ['下午']

/** Of a refusal: all numbers are gone. */
const FULL = { appointment: ['0020701', '0020702'], registration: ['0020702'] }

/** When a doctor sees patients, and the number that the patient takes. */
export class DoctorSchedule extends Scope {
  /**
   * The two arrays of cells below run in step with the days of all weeks put in a row: the day at
   * position 2 of the week at position 1 has index 1 * 7 + 2 = 9.
   */
  weeks: Week[] = []
  schedulepage = 0
  /** For each day of the weeks what there is: one part of the day as a rule. */
  morningScheduleArray: ScheduleRecord[][] = []
  afternoonScheduleArray: ScheduleRecord[][] = []
  /** The first that can be booked, of the days that the patient asked for if there is one. */
  next: ScheduleRecord | null = null
  /** Times to choose from, while the patient does so. */
  pickerItems: ClinicSourceRow[] | null = null
  title = ''
  /**
   * The choice that the open picker belongs to, still without the row that the patient will
   * select.
   */
  private picked: SlotChoice | null = null
  private tap = 0
  private wanted: string[] = []

  constructor(
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly doctors: AppointmentDoctorService,
    private readonly registrations: RegistConfirmService,
    private readonly loginGate: UserFilterDef,
    private readonly login: LoginService,
  ) {
    super()
  }

  private get screen() {
    return this.$parent as AppointmentDoctorInfoController
  }

  /** Lays the schedules out in weeks; the one in sight stays unless they are new. */
  show(schedules: ScheduleRecord[], selectDate: string[] = [], isNew = true) {
    // A copy is sorted, because `sort` works in place and would reorder the caller's array. Dates
    // are compared as text, and records without one go to the front, so the last element carries
    // the latest date.
    const sorted = [...schedules].sort((a, b) => ((a.CLINIC_DATE ?? '') < (b.CLINIC_DATE ?? '') ? -1 : 1))
    this.weeks = weeksUntil(sorted[sorted.length - 1]?.CLINIC_DATE)
    const days = this.weeks.flatMap((week) => week.days)
    // The cells hold the records themselves, not copies, so the mark that `refused` sets later is
    // seen here too.
    const cells = (durations: string[]) =>
      days.map(({ date }) =>
        sorted.filter(
          ({ CLINIC_DATE, CLINIC_DURATION = '' }) =>
            CLINIC_DATE === date && durations.includes(CLINIC_DURATION),
        ),
      )
    this.morningScheduleArray = cells(MORNING)
    this.afternoonScheduleArray = cells(AFTERNOON)
    this.wanted = selectDate
    this.findNext()
    // Otherwise the page is only kept within the weeks there are: page 3 of what are now two weeks
    // becomes 1, and with no weeks it is 0.
    if (isNew) this.choosePage(selectDate)
    else this.schedulepage = Math.min(this.schedulepage, Math.max(this.weeks.length - 1, 0))
  }

  private findNext() {
    // Joins the two rows day by day, so that flattening gives the order of time: an afternoon
    // comes before the next day's morning.
    const days = this.morningScheduleArray.map((cell, index) => [
      ...cell,
      ...this.afternoonScheduleArray[index],
    ])
    const free = days.flat().filter((schedule) => scheduleState(schedule) === 'bookable')
    const isWanted = ({ CLINIC_DATE = '' }: ScheduleRecord) => this.wanted.includes(CLINIC_DATE)
    // A day that was asked for wins even over an earlier free one; null means that nothing can be
    // booked.
    this.next = free.find(isWanted) ?? free[0] ?? null
  }

  /** The first week with one of the days that the patient asked for, else the first with anything. */
  private choosePage(selectDate: string[]) {
    const weekWith = (isWanted: (date: string, index: number) => boolean) =>
      this.weeks.findIndex(({ days }, week) => days.some(({ date }, day) => isWanted(date, week * 7 + day)))
    const isFilled = (index: number) =>
      !!this.morningScheduleArray[index].length || !!this.afternoonScheduleArray[index].length
    const first = weekWith((_, index) => isFilled(index))
    const asked = weekWith((date, index) => selectDate.includes(date) && isFilled(index))
    // `findIndex` gives -1 for no match. If no asked day has anything and the first filled week is
    // 1, page 1 is shown; if both are -1, the page is 0.
    this.schedulepage = Math.max(asked < 0 ? first : asked, 0)
    // Depends on `first` alone: it is counted when the first week is empty, whichever page was
    // chosen.
    if (first > 0) this.record('countNextWeekSchedule')
  }

  turnTo(page: number) {
    // The direction is read from the old page, so this has to come before the assignment.
    this.record(page > this.schedulepage ? 'countNextWeekSchedule' : 'countLastWeekSchedule')
    this.schedulepage = page
  }

  private record(operation: string) {
    this.appScope.OperationMonitor?.record(operation, 'doctor_info')
  }

  textOf(schedule: ScheduleRecord) {
    const text = textsOf('doctor_info')
    switch (scheduleState(schedule)) {
      case 'bookable':
        return schedule.CLINIC_DURATION ?? ''
      case 'over':
        return text('offDuty', '下班')
      case 'early':
        return text('notYet', '暂不可约')
      case 'stopped':
        return text('stopped', '停诊')
      case 'full':
        return text('full', '约满')
    }
  }

  /** How many numbers are left, where the hospital says so. */
  countText(count?: Code) {
    // A count may be missing or text: `Number(undefined)` is NaN, which is not above 0, so nothing
    // is shown, as for 0, while '3' gives '余3'.
    return Number(count) > 0 ? textsOf('doctor_info')('left', '余{{count}}', { count }) : ''
  }

  /** A tap on a part of a day. */
  appiontMent(schedule: ScheduleRecord) {
    const state = scheduleState(schedule)
    // A tip that came with the schedule goes before the general word. Stopped and full ones fall
    // through to the next line, where the tap ends without a message.
    if (state === 'over' || state === 'early')
      return this.message.broadcast({ content: schedule.TIPS_MSG || this.textOf(schedule), duration: 3000 })
    if (state !== 'bookable') return
    const { booking, key } = this.screen
    const request = { ...key, schedule, IS_REFERRAL: referralFlag(booking) }
    // Each request keeps the number of its own tap. If a second tap raises the counter to 2, the
    // reply to tap 1 is dropped, even when it is a refusal.
    const tap = ++this.tap
    const take = (onSlots: (data: ClinicDetail) => void, full: string[]): OnSlots =>
      this.whileShown((reply) => {
        // Of several taps the last one counts.
        if (tap !== this.tap) return
        if (reply.success) onSlots(reply.data ?? {})
        else this.refused(schedule, reply, full)
      })
    const choice = { ...booking, selSchedule: schedule }
    // Today's numbers come from the registration service, later ones from the appointment service,
    // each with its own codes for being full. A later schedule whose `BUSSINESS_TYPE` isn't 0 asks
    // for nothing.
    if (isSameDay(schedule)) {
      const onSlots = (detail: ClinicDetail) => this.takeToday({ ...choice, CLINIC_DETAIL: detail })
      this.registrations.queryClinicData(request, take(onSlots, FULL.registration))
    } else if (isCode(schedule.BUSSINESS_TYPE, 0)) {
      const onSlots = (CLINIC_DETAIL: ClinicDetail) => {
        // Only several rows need a choice. Otherwise the booking goes on without `CLINIC_SOURCE`,
        // unlike in `takeToday`, which fills in the first row.
        if ((CLINIC_DETAIL.rows?.length ?? 0) > 1) this.offer({ ...choice, CLINIC_DETAIL })
        else this.agree({ ...choice, CLINIC_DETAIL })
      }
      this.doctors.queryAppointSource(request, take(onSlots, FULL.appointment))
    }
  }

  private refused(
    schedule: ScheduleRecord,
    reply: ServerResult<ClinicDetail | null | undefined>,
    full: string[],
  ) {
    // Both signs are needed, the code and `ISTIME` 0 in the reply. '0020701' counts for an
    // appointment but not for a registration; any other refusal is just shown and leaves the
    // schedule as it was.
    const isFull = isCode(reply.resultCode, ...full) && isCode(reply.data?.ISTIME, 0)
    if (!isFull) return this.message.refused(reply)
    // The button of the next free time now names another one: that must not pass unnoticed.
    if (schedule === this.next) this.message.refused(reply)
    // Marked before the search, because `findNext` judges the state of each record afresh.
    schedule.ISTIME = '0'
    this.findNext()
  }

  private takeToday(choice: SlotChoice) {
    const { timePeriodShow } = choice.CLINIC_DETAIL
    const rows = choice.CLINIC_DETAIL.rows ?? []
    if (!rows.length) {
      this.message.broadcast({
        content: textsOf('doctor_info')('fileclinic', '获取号源失败！'),
        duration: 3000,
      })
      // Reached by a reply that succeeded but has no rows; a refused one goes to `refused`
      // instead.
      this.registrations.registerGetHisFailure()
    } else if (timePeriodShow) this.offer(choice)
    else this.agree({ ...choice, CLINIC_SOURCE: rows[0] })
  }

  private offer(choice: SlotChoice) {
    const { CLINIC_DATE, CLINIC_DURATION } = choice.selSchedule
    this.picked = choice
    this.title = dayText(CLINIC_DATE, CLINIC_DURATION)
    // The rows are there: `takeToday` has turned away an empty list, and `appiontMent` comes here
    // only with more than one.
    this.pickerItems = choice.CLINIC_DETAIL.rows!
  }
  cancelPick() {
    this.pickerItems = null
  }
  selectItem(CLINIC_SOURCE: ClinicSourceRow) {
    this.pickerItems = null
    // `picked` is set wherever the picker opens, so it is there when a row can be selected.
    this.agree({ ...this.picked!, CLINIC_SOURCE })
  }

  private agree(choice: SlotChoice) {
    const { doctorInfo, selSchedule, SELECT_DEPTGROUPDATA } = choice
    // Worked out for any schedule but used only for one of today; a later day gets the appointment
    // terms.
    const today = isNetworkDept(SELECT_DEPTGROUPDATA)
      ? doctorInfo.NETWORK_REGIST_NOTIFICATION
      : doctorInfo.REGISTER_NOTIFICATION
    agreeTo(isSameDay(selSchedule) ? today : doctorInfo.APPOINT_NOTIFICATION, () => this.confirm(choice))
  }

  private confirm(choice: SlotChoice) {
    const { login } = this
    if (login.isLoggingInSilently) {
      // The form that follows is for people without an account.
      this.message.loading()
      // Starts over from the top, so the outcome of the silent login picks the branch below.
      // `once` ends the watch after the first change, from true to false.
      const goOn = this.whileShown(() => {
        this.message.hideLoading()
        this.confirm(choice)
      })
      return void watch(() => login.isLoggingInSilently, goOn, { once: true })
    }
    // The order decides: a login that exists comes first, then the partner's own login, which gets
    // no booking from here. The last two ways carry the choice along.
    const host = this.loginGate.partnerHost
    if (this.current.isLoggedIn)
      this.router.go(isSameDay(choice.selSchedule) ? 'regist_confirm' : 'appoint_confirm', choice)
    else if (host) host.login()
    // Their remembered login has failed.
    else if (login.getLocalUserInfo().user) this.router.go('login', { booking: choice })
    else this.router.go('appointment_register', choice)
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_info.schedule')
  .type('controller')
  .name('DoctorSchedule')
  .params([
    'Router',
    'AppScope',
    'Current',
    'VumoMessageService',
    'AppointmentDoctorService',
    'RegistConfirmService',
    'UserFilterDef',
    'LoginService',
  ])
  .action((...services) => new DoctorSchedule(...services))
  .build()
