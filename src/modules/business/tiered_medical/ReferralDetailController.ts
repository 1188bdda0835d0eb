/*
 * Turns the record of a referral into what its screen shows: named steps with their state, the
 * step it stands at, and ways to the hospital, the department and the phone. The constructor reads
 * the record once from the opened screen and counts the steps done; isRefused, steps and now are
 * derived from that count. The record is not changed afterwards, so they stay in agreement.
 */
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoPhoneService } from '@/vumo_framework/device/VumoPhoneService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { OutNavigationService } from '../hospital_navigation/OutNavigationService'

/** How far a patient's way to another hospital has come. */
interface ReferralRecord {
  inHospitalId?: string
  inDeptName?: string
  /** Answers questions. */
  inHospitalPhone?: string
  /** At most six. */
  referralPlanProcess?: ReferralStep[]
}
export interface ReferralStep {
  operateName?: string
  operateTime?: string
  /** "0": still to come. */
  operateStatus?: Code
  /** "agree", else it was refused. */
  operateResult?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    referral_detail: { referralData: ReferralRecord }
  }
}

/** How far a referral has come, and the way to where it leads. */
export class ReferralDetailController extends Scope {
  readonly referralData: ReferralRecord
  /** How many steps are behind the patient. */
  readonly currentState: number
  readonly hospitalName?: string

  constructor(
    private readonly router: Router,
    private readonly way: OutNavigationService,
    private readonly phone: VumoPhoneService,
  ) {
    super()
    // An opened screen without a record gets an empty one, so the getters below find no steps
    // instead of failing.
    this.referralData = router.opened('referral_detail').referralData ?? {}
    const { inHospitalId } = this.referralData
    const steps = this.referralData.referralPlanProcess ?? []
    const pending = steps.findIndex(({ operateStatus }) => isCode(operateStatus, 0))
    // Statuses "1", "1", "0" put the first open step at index 2, so two are done. With none open
    // findIndex gives -1 and the full length counts; without steps it is 0.
    this.currentState = pending < 0 ? steps.length : pending
    // Without an id no destination is looked up and the name stays empty.
    this.hospitalName = inHospitalId && way.destination(inHospitalId).hospitalName
  }

  /** Only the last answer can be a no that stands: after an earlier one it went on. */
  get isRefused() {
    // With no step done the index is -1, which finds nothing and so gives false. A done step
    // without a result counts as refused, as it is not "agree".
    const last = this.referralData.referralPlanProcess?.[this.currentState - 1]
    return !!last && last.operateResult !== 'agree'
  }
  get steps() {
    const text = textsOf('referral_detail')
    const { currentState, isRefused } = this
    return (this.referralData.referralPlanProcess ?? []).map((step, index) => {
      // At most one step can be the failed one: the last of those done.
      const isFailed = isRefused && index === currentState - 1
      // After a refusal the steps behind it will not come, so they are not called pending.
      const pending = isRefused ? '' : text('pending', '待处理')
      const taken = isFailed ? text('refused', '未通过') : text('agreed', '已通过')
      const state = index < currentState ? taken : pending
      return {
        name: step.operateName || text('step', '第{{number}}步', { number: index + 1 }),
        note: [state, step.operateTime].filter(Boolean).join(' '),
        isFailed,
      }
    })
  }
  /**
   * Counted from 1. With two of three steps done it is 3, or 2 if the second was refused; with all
   * three agreed it is 4, one past the last.
   */
  get now() {
    return this.isRefused ? this.currentState : this.currentState + 1
  }

  goToHospitalLocat() {
    this.way.openNavigationOut(this.referralData.inHospitalId)
  }
  goToDeptLocat() {
    const { inHospitalId: HOSPITAL_ID, inDeptName: DEPT_NAME } = this.referralData
    this.router.go('hospital_navigation', { fixedPositionInfro: { HOSPITAL_ID, DEPT_NAME } })
  }
  goTel(number: string) {
    this.phone.callOnly(number)
  }
}

VumoModule()
  .group('vumo.helvaran.referral_detail.controller')
  .type('controller')
  .name('ReferralDetailController')
  .params(['Router', 'OutNavigationService', 'VumoPhoneService'])
  .action((...services) => new ReferralDetailController(...services))
  .build()
