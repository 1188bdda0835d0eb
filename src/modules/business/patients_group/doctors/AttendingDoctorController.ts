/*
 * Shows the doctors of one department, keeps the id of the chosen one, and on submit records that
 * the patient follows this doctor and moves on to the doctor's page. The hospital and department
 * come from the values the screen was opened with, which the list request and consult both read. A
 * new reply clears the choice, so submit works on the list that is loaded now.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { LoadedRecord } from '@/common/LoadedRecord'
import { onBack } from '@/common/navigation'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { HospitalSwitchService } from '@/modules/business/hospital/HospitalSwitchService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  type AttendingDoctor,
  AttendingDoctorService,
  type AttendingDoctors,
} from '../AttendingDoctorService'
import { revisited } from '../revisited'

const STATE = 'attending_doctor'
const CONSULTATION = 1

declare module '@/screen_framework/states' {
  interface Opened {
    attending_doctor: { hospitalId?: string; deptCode?: string }
  }
}

/** The doctors of a department, of whom the patient follows the one who treats them. */
export class AttendingDoctorController extends Scope {
  readonly department: LoadedRecord<AttendingDoctors>
  chosen: AttendingDoctor['scDoctorId'] | undefined
  readonly sending = new Sending()
  private readonly opened

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly service: AttendingDoctorService,
    private readonly hospitals: HospitalSwitchService,
  ) {
    super()
    this.opened = router.opened(STATE)
    this.department = revisited<AttendingDoctors>(
      (onReply, onError) =>
        service.getDoctorList(
          this.opened,
          (reply) => {
            // Cleared before the new list is handed on, so a choice made in an earlier list
            // doesn't carry over.
            this.chosen = undefined
            // An object with an empty doctorList would still be truthy. Turning it into null makes
            // a department without doctors the same as no data.
            return onReply({ ...reply, data: reply.data?.doctorList?.length ? reply.data : null })
          },
          onError,
        ),
      textsOf(STATE)('empty', '该科室暂无可以选择的医生'),
    )
    onBack(() => router.go('home->MAIN_TAB'))
  }

  /**
   * Looked up afresh on each read instead of stored. When no listed doctor has the chosen id it is
   * undefined, and submit then does nothing.
   */
  private get doctor() {
    return this.department.data?.doctorList?.find(({ scDoctorId }) => scDoctorId === this.chosen)
  }

  submit() {
    const { doctor } = this
    if (doctor) this.sending.start(() => this.follow(doctor))
  }
  /**
   * The save gets no callback here, so the way to the doctor's page doesn't wait for its outcome.
   */
  private follow(doctor: AttendingDoctor) {
    this.service.SaveDoctorPatient(this.current.user.USER_ID, doctor.scDoctorId)
    const { hospitalId, deptCode, dept, isOnline, doctorCode, name, title, hospital, feature, photo, sex } =
      doctor
    const department = { DEPT_CODE: deptCode, DEPT_NAME: dept, IS_ONLINE: isOnline }
    // The page is opened from the callback, so the service for switching hospitals has its turn
    // first, with the doctor's own hospital and not the one the screen was opened with.
    this.hospitals.openIn(hospitalId, () =>
      this.router.go('doctor_info', {
        SELECT_DEPTGROUPDATA: department,
        doctorInfo: {
          ...department,
          HOSPITAL_ID: hospitalId,
          HOSPITAL_NAME: hospital,
          DOCTOR_CODE: doctorCode,
          DOCTOR_NAME: name,
          DOCTOR_TITLE: title,
          DOCTOR_DESC: feature,
          DOCTOR_PIC_PATH: photo,
          // The two servers count the sexes in different ways.
          DOCTOR_SEX: isCode(sex, 1) ? 0 : 1,
        },
        activeTab: CONSULTATION,
      }),
    )
  }

  consult() {
    this.router.go('consult_doctor_list', { hospitalId: this.opened.hospitalId })
  }
}

// The names stand in the order of the constructor's parameters, as the services are spread into it
// by position. A new dependency goes to the same place in both.
VumoModule()
  .group('vumo.helvaran.patients_group.attending_doctor.controller')
  .type('controller')
  .name('AttendingDoctorController')
  .params(['Router', 'Current', 'AttendingDoctorService', 'HospitalSwitchService'])
  .action((...services) => new AttendingDoctorController(...services))
  .build()
