/*
 * Lets the user pick a department of the current hospital and then either hands it to whoever
 * opened the screen or goes on to the doctors. The base class gets the department query from here,
 * and the overrides narrow what it offers according to the opened state. That state holds a
 * referral, a preselected day and onChosen, and it is shared with the doctors' screen through a
 * callback.
 */
import type { Choosing } from '@/common/choosing'
import { Current } from '@/common/Current'
import { DepartmentScreen } from '@/common/DepartmentScreen'
import { leaveScreen, onBack } from '@/common/navigation'
import type { DeptRecord } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalService } from '../hospital/HospitalService'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { AppointmentDeptGroupService } from './AppointmentDeptGroupService'
import type { DeptChoice } from './booking'
import { bookElsewhere } from './hospital_choice'
import { tellBefore } from './notice'

declare module '@/screen_framework/states' {
  interface Opened {
    /** With `onChosen` a department is chosen for something else than a booking. */
    appointment: Omit<DeptChoice, 'SELECT_DEPTGROUPDATA'> & Choosing<DeptRecord>
  }
}

const STATE = 'appointment'

/** Where a booking begins: the departments of the current hospital. */
export class AppointmentDeptGroupController extends DepartmentScreen {
  private readonly opened
  private readonly leaving = new Sending()

  constructor(
    router: Router,
    current: Current,
    listeners: VumoListenerRegister,
    service: AppointmentDeptGroupService,
    private readonly hospitals: HospitalSwitchService,
    private readonly settings: HospitalService,
  ) {
    // The base class decides when to ask; its arguments go unchanged to queryDept.
    super(router, current, listeners, (...question) => service.queryDept(...question))
    this.opened = router.opened(STATE)
    onBack(() => this.back())
  }

  /** A patient who is sent to a hospital stays with it, as does one whom a link has brought. */
  override get canBeSelect() {
    // Each condition can only take the choice away: the base class must allow it, the settings
    // must not disable it, and there may be neither a referral nor an onChosen.
    const { referral, onChosen } = this.opened
    return super.canBeSelect && !this.settings.isHospitalSelecterBtnDisabled && !referral && !onChosen
  }
  /** It leads on to a booking. */
  override get hasTriage() {
    return !this.opened.onChosen
  }
  override changeHospital() {
    super.changeHospital(bookElsewhere(this.router, this.hospitals))
  }

  selectDept(department: DeptRecord) {
    const { onChosen } = this.opened
    // The caller gets the department at once, without the tip and without moving to another
    // screen.
    if (onChosen) return onChosen(department)
    // The tips came with the department list and are matched by DEPT_CODE. With no list or no
    // match the message is undefined, and tellBefore still gets showDoctors as the step to go on
    // with.
    const tip = this.departments?.data?.DEPT_REASON_TIPS?.find(
      ({ DEPT_CODE }) => DEPT_CODE === department.DEPT_CODE,
    )
    const title = textsOf(STATE)('messageTitle', '提示')
    tellBefore(() => this.showDoctors(department), tip?.RELEASE_MSG, title)
  }

  private showDoctors(SELECT_DEPTGROUPDATA: DeptRecord) {
    const { opened } = this
    this.router.go('appointment_doctor', {
      SELECT_DEPTGROUPDATA,
      referral: opened.referral,
      selDateStr: opened.selDateStr,
      // The day is dropped here as well once the user has chosen other days there; otherwise the
      // next department picked on this screen would open with the old day again.
      onDaysChosen: () => (opened.selDateStr = undefined),
    })
  }

  /** Who was sent here and books nothing gets the hospital back that they came from. */
  private back() {
    // Undefined without a referral. The screen is left through either callback, so a hospital that
    // cannot be opened does not hold the user here.
    const from = this.opened.referral?.HOSPITAL_ID_HISTORY
    this.leaving.start(() => this.hospitals.openIn(from, leaveScreen, leaveScreen))
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.controller')
  .type('controller')
  .name('AppointmentDeptGroupController')
  .params([
    'Router',
    'Current',
    'VumoListenerRegister',
    'AppointmentDeptGroupService',
    'HospitalSwitchService',
    'HospitalService',
  ])
  .action((...services) => new AppointmentDeptGroupController(...services))
  .build()
