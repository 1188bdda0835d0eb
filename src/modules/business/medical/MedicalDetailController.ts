/*
 * Shows one examination handed over by the router, one section unfolded at a time, and leads on to
 * the recommended departments. Everything shown passes through the exam getter, which yields
 * nothing once the patient has changed.
 */
import { isCode } from '@/common/flags'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import type { PhysicalExam, RecommendedDept } from './physical_exams'

declare module '@/screen_framework/states' {
  interface Opened {
    /** `isOwn`: the patient is still the one of now. */
    medical_detail: { medicalDetailData: PhysicalExam; isOwn: () => boolean }
  }
}

/** What a physical examination has found, and the departments to go to. */
export class MedicalDetailController extends Scope {
  /** The section that can be read. */
  shown = 0
  /**
   * Holds the router's parameters themselves, so that isOwn can be asked again later.
   */
  private readonly opened

  constructor(
    private readonly router: Router,
    private readonly hospitals: HospitalSwitchService,
  ) {
    super()
    this.opened = router.opened('medical_detail')
  }

  /**
   * Asked anew at each read; it is also null when the screen was opened without parameters.
   */
  get exam(): PhysicalExam | null {
    return (this.opened.isOwn?.() && this.opened.medicalDetailData) || null
  }
  /**
   * Turning the open section again sets -1, which matches no index, so all are closed.
   */
  turn(index: number) {
    this.shown = this.shown === index ? -1 : index
  }

  /**
   * An empty text means that the department has no action, and depts leaves it out.
   */
  actionOf({ SKIP_TYPE }: RecommendedDept) {
    const text = textsOf('medical_detail')
    if (isCode(SKIP_TYPE, 1)) return text('appointBtn', '预约')
    return isCode(SKIP_TYPE, 2) ? text('registBtn', '挂号') : ''
  }
  get depts() {
    return (this.exam?.DEPTS ?? []).filter((dept) => this.actionOf(dept))
  }
  openDept({ SKIP_DEPT_CODE = '', SKIP_DEPT_NAME = '', HOSPITAL_ID }: RecommendedDept) {
    const SELECT_DEPTGROUPDATA = { DEPT_CODE: SKIP_DEPT_CODE, DEPT_NAME: SKIP_DEPT_NAME }
    // Going on is left to the callback, so that the booking screen opens in the department's
    // hospital. Without a HOSPITAL_ID, undefined is passed on.
    this.hospitals.openIn(HOSPITAL_ID ? String(HOSPITAL_ID) : undefined, () =>
      this.router.go('appointment_doctor', { SELECT_DEPTGROUPDATA }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.medical.detail.controller')
  .type('controller')
  .name('MedicalDetailController')
  .params(['Router', 'HospitalSwitchService'])
  .action((...services) => new MedicalDetailController(...services))
  .build()
