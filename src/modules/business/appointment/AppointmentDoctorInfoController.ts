import { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { HospitalSwitchService } from '@/modules/business/hospital/HospitalSwitchService'
import type { Injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorService } from './AppointmentDoctorService'
import { type DoctorChoice, type DoctorRecord, referralFlag } from './booking'
import { DoctorSchedule } from './doctor_info/DoctorSchedule'
import { termsOf } from './doctor_info/terms'
import { launchedDoctor } from './launched_booking'

const STATE = 'doctor_info'

/** One doctor: when they see patients, what they offer online, and what people say of them. */
export class AppointmentDoctorInfoController extends Scope {
  private readonly opened: Partial<Opened[typeof STATE]>
  /** Absent until the doctor's hospital is the current one. */
  doctor: LoadedRecord<DoctorRecord> | null = null
  /** It is not to be had: the user has read why. */
  isElsewhere = false
  readonly schedule: DoctorSchedule

  constructor(
    injector: Injector,
    router: Router,
    listeners: VumoListenerRegister,
    private readonly current: Current,
    private readonly switches: HospitalSwitchService,
    private readonly doctors: AppointmentDoctorService,
  ) {
    super()
    this.opened = router.opened(STATE)
    // The entry keeps it: the address that opened the app counts once.
    if (!this.opened.doctorInfo) Object.assign(this.opened, launchedDoctor(current.launch))
    const part = <Part extends Scope>(name: string) => injector.createController(name, this) as Part
    this.schedule = part<DoctorSchedule>('DoctorSchedule')

    onBack(() =>
      this.pageData.ROOT_NAME === 'doctor_patient_relation' ? router.go('home->MAIN_TAB') : leaveScreen(),
    )
    listeners.regist({ focus: STATE, when: 'AFTER_ENTER', direction: 'both', action: () => this.enter() })
  }

  get pageData(): DoctorRecord {
    return this.doctor?.data ?? this.opened.doctorInfo ?? {}
  }
  get booking(): DoctorChoice {
    const { SELECT_DEPTGROUPDATA = this.pageData, referral } = this.opened
    return { SELECT_DEPTGROUPDATA, referral, doctorInfo: this.pageData }
  }
  get terms() {
    return termsOf(this.pageData, this.booking.SELECT_DEPTGROUPDATA)
  }
  get key() {
    const { HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE } = this.pageData
    return { hospitalId: HOSPITAL_ID, deptCode: DEPT_CODE, doctorCode: DOCTOR_CODE }
  }

  enter() {
    const { doctorInfo } = this.opened
    if (!doctorInfo) return
    this.isElsewhere = false
    this.switches.openIn(
      doctorInfo.HOSPITAL_ID,
      () => this.initDoctorInfo(),
      () => (this.isElsewhere = true),
    )
  }

  private initDoctorInfo() {
    if (this.doctor) this.doctor.load()
    else this.doctor = new LoadedRecord((...answer) => this.loadDoctor(...answer))
  }

  /** Whoever opens the page may bring the schedule along; coming back, it may be another one. */
  private loadDoctor(onReply: (reply: { success: true; data: DoctorRecord }) => void, onError: () => void) {
    const { SELECT_DEPTGROUPDATA: dept = {}, doctorInfo = {}, selectDate } = this.opened
    const { id, name } = this.current.hospital
    const isNew = !this.doctor
    const show = (found: DoctorRecord) => {
      const { DEPT_NAME = found.DEPT_NAME, ROOT_NAME } = doctorInfo
      onReply({
        success: true,
        data: { ...found, HOSPITAL_ID: id, HOSPITAL_NAME: name, DEPT_NAME, ROOT_NAME },
      })
      const kinds = doctorInfo.DOCTOR_SCHEDULE_LIST_SHOW?.map(({ CLINIC_TYPE }) => CLINIC_TYPE)
      const schedules = found.DOCTOR_SCHEDULE_LIST ?? []
      this.schedule.show(
        kinds ? schedules.filter(({ CLINIC_TYPE }) => kinds.includes(CLINIC_TYPE)) : schedules,
        selectDate,
        isNew,
      )
    }
    if (isNew && doctorInfo.DOCTOR_SCHEDULE_LIST) return show(doctorInfo)
    this.doctors.queryDoctorData(
      {
        hospitalId: id,
        deptCode: doctorInfo.DEPT_CODE,
        DOCTOR_CODE: doctorInfo.DOCTOR_CODE,
        bussinessType: 2,
        USER_VS_ID: this.current.patient.USER_VS_ID,
        IS_ONLINE: dept.IS_ONLINE,
        IS_INVENTED_DEPT: dept.IS_INVENTED_DEPT,
        IS_REFERRAL: referralFlag(this.opened),
      },
      (_, { doctorListArr: [found = doctorInfo] }) => show(found),
      onError,
    )
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_info.controller')
  .type('controller')
  .name('AppointmentDoctorInfoController')
  .params([
    'Injector',
    'Router',
    'VumoListenerRegister',
    'Current',
    'HospitalSwitchService',
    'AppointmentDoctorService',
  ])
  .action((...services) => new AppointmentDoctorInfoController(...services))
  .build()
