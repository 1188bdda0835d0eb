import { markRaw } from 'vue'
import '@/app/services/OperationMonitor'
import '@/common/Current'
import { isCode, isOn } from '@/common/flags'
import type { DeptRecord } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'
import '@/vumo_framework/FilterChainInvoker'
import '@/vumo_framework/VumoMessageService'
import './AppointmentDeptGroupService'
import type { DoctorListDigest, DoctorsReply } from './AppointmentDoctorService'
import type { DoctorRecord } from './booking'
import { daysToChoose, type DoctorFilter, findDoctors, type FoundDoctor } from './found_doctors'

/** The doctors of a department as the server has sent them, and what they are looked through by. */
export class DepartmentDoctors extends Live {
  /** What the server said beside the doctors. */
  settings: Omit<DoctorsReply, 'rows'> = {}
  /** Those whom the filter lets through. */
  found: FoundDoctor[] = []
  daysToChoose: ReturnType<typeof daysToChoose> = []
  isReminded = false
  readonly sending = new Sending()
  private all: DoctorRecord[] = []
  private states: Record<string, string> = {}

  constructor(
    /** The screen that shows them. */
    private readonly state: string,
    readonly filter: DoctorFilter = { days: [], clinicTypes: [] },
  ) {
    super()
  }

  get hasDoctors() {
    return !!this.all.length
  }
  get clinicTypes() {
    const { IS_SHOW_FILTER_CONDITIONS, FILTER_CONDITIONS } = this.settings
    return isOn(IS_SHOW_FILTER_CONDITIONS) ? (FILTER_CONDITIONS ?? []) : []
  }

  take({ rows: _, ...settings }: DoctorsReply, { doctorListArr, arrisschudleTime }: DoctorListDigest) {
    this.settings = settings
    this.isReminded = isCode(settings.HID_REMIND_CARE?.CARE, 1)
    this.all = markRaw(doctorListArr)
    this.states = markRaw(arrisschudleTime)
    this.daysToChoose = daysToChoose()
    this.filterBy({})
  }
  filterBy(filter: Partial<DoctorFilter>) {
    Object.assign(this.filter, filter)
    this.found = markRaw(findDoctors(this.all, this.states, this.filter))
  }
  /** What the page of a doctor is opened with: the part of the schedule that was looked for. */
  chosen({ doctor, schedules }: FoundDoctor, DEPT_NAME?: string) {
    const { days, clinicTypes } = this.filter
    return {
      doctorInfo: {
        ...doctor,
        DEPT_NAME,
        DOCTOR_SCHEDULE_LIST_SHOW: clinicTypes.length ? schedules : undefined,
      },
      selectDate: days.length ? [...days] : undefined,
      onCare: (change: number) => void (doctor.CARE_COUNT = Number(doctor.CARE_COUNT ?? 0) + change),
    }
  }
  countFilter() {
    injector.get('OperationMonitor').record('countAppointmentDoctorScreen', this.state)
  }

  /** Whether the user is told when the department gives out numbers; it needs a login. */
  hidRemind(department: DeptRecord) {
    const { state } = this
    injector.get('OperationMonitor').record('countAppointmentDoctorHidRemind', state)
    const isWanted = !this.isReminded
    const text = textsOf('appointment')
    const follow = (isReminded: boolean) => {
      this.isReminded = isReminded
      const content = isReminded
        ? text('reminded', '该科室放号时会通知您')
        : text('notReminded', '已取消放号提醒')
      injector.get('VumoMessageService').broadcast({ content })
    }
    const { id } = injector.get('Current').hospital
    const departments = injector.get('AppointmentDeptGroupService')
    const onFinash = () => {
      this.sending.start(() => departments.hidRemindCare(id, department, isWanted, follow))
      // After a login this leads back here; the screen may be built anew.
      injector.get('Router').goTo(state)
    }
    injector.get('FilterChainInvoker').invokeChain({ id: 'USER_LOGIN_FILTER', token: state, onFinash })
  }
}
