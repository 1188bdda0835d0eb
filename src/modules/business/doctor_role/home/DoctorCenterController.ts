/*
 * Runs the doctor's account page, from which a doctor can change the password, switch roles or log
 * out. Logging out goes through a confirmation, then the service, which ends the binding and
 * clears the role, and last the router. A doctor in trial mode is stopped at the password but can
 * log out like the others.
 */
import { isCode } from '@/common/flags'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DoctorLoginService } from '../login/DoctorLoginService'
import { DoctorCenterService } from './DoctorCenterService'

/**
 * A function, so the text is looked up when it is needed; the password page shows the same words.
 */
export const noVirtualPassword = () =>
  textsOf('doctorCenter->MAIN_TAB')('experienceNotModifyPassword', '体验模式下不能进行修改密码操作！')

/** The doctor's account: its password, and the ways out of it. */
export class DoctorCenterController extends Scope {
  readonly sending = new Sending()
  private readonly text = textsOf('doctorCenter->MAIN_TAB')

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly doctors: DoctorLoginService,
    private readonly service: DoctorCenterService,
  ) {
    super()
  }

  get doctor() {
    return this.doctors.doctor
  }

  changePwd() {
    // The void drops the router's result, so both branches return nothing.
    if (!this.doctor.isVirtual) return void this.router.go('change_doctor_pwd')
    this.tell(noVirtualPassword())
  }

  logOut() {
    this.message.confirm({
      title: this.text('logOutTitle', '退出医生账号？'),
      content: this.text('logOutTips', '退出后回到患者端，再次使用需要重新登录医生账号。'),
      okText: this.text('logOut', '退出'),
      // A cancelled popup gives a false isOk and sends nothing.
      onSelect: (isOk) => isOk && this.sending.start(() => this.leave()),
    })
  }
  private leave() {
    // With FLAG 1 the service has cleared the role before this runs. With another FLAG, role and
    // page stay as they are and the doctor is told.
    this.service.unDoctorBinding(({ FLAG }) => {
      if (!isCode(FLAG, 1)) return this.tell(this.text('exitFailed', '退出医生账号失败！'))
      // What this doctor has seen is nothing for the next one.
      this.router.forgetHistory()
      this.router.go('home->MAIN_TAB')
    })
  }

  /**
   * Unlike logOut, this asks for no confirmation and does not call the service to end the binding.
   */
  switchRole() {
    this.router.go('role_view', { skipRoute: 'doctorCenter' })
  }

  private tell(content: string) {
    this.message.message({ content, okText: textsOf('commonText')('iknowMsg', '我知道了') })
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.center.controller')
  .type('controller')
  .name('DoctorCenterController')
  .params(['Router', 'VumoMessageService', 'DoctorLoginService', 'DoctorCenterService'])
  .action((...services) => new DoctorCenterController(...services))
  .build()
