/*
 * Lets a doctor replace a known password. Submitting checks trial mode, the old password and the
 * new one in that order and stops at the first complaint; then it sends the change through the
 * service shared with the first-password page. An accepted change leads back to the doctor's
 * account page. What was typed lives in pwdInfo and is emptied on leaving.
 */
import type { FieldName } from '@/common/field_names'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DoctorLoginService } from '../login/DoctorLoginService'
import { complaintAbout, DoctorPwdInitService } from '../login/DoctorPwdInitService'
import { noVirtualPassword } from './DoctorCenterController'

/** A new password for a doctor who knows the old one. */
export class DoctorChangePwdController extends Scope {
  /**
   * Typed passwords are held here in plain text, which is why leaving the page empties them.
   */
  pwdInfo = { old_pwd: '', new_pwd: '' }
  readonly sending = new Sending()
  private readonly text = textsOf('change_doctor_pwd')

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly doctors: DoctorLoginService,
    private readonly service: DoctorPwdInitService,
    listeners: VumoListenerRegister,
  ) {
    super()
    // Covers every way off the page, so the success branch in submit need not empty the fields
    // itself.
    listeners.regist({ when: 'LEAVE', action: () => this.empty() })
  }

  submit() {
    // Taken out before sending, so emptying the fields later does not change the values that go
    // out.
    const { old_pwd, new_pwd } = this.pwdInfo
    const { text } = this
    // The address of the page leads here, too.
    if (this.doctors.doctor.isVirtual) return this.tell(noVirtualPassword())
    // The second argument names the field that the complaint is about.
    if (!old_pwd) return this.tell(text('oldPasswordNotNull', '旧密码不能为空！'), 'oldPassword')
    // The texts allow 6 to 16 characters; 5 or 17 bring a complaint, and a falsy result lets the
    // password through.
    const complaint = complaintAbout(
      new_pwd,
      text('newPasswordNotNull', '新密码不能为空！'),
      text('maxNewPasswordLength', '新密码必须小于17位！'),
      text('minNewPasswordLength', '新密码必须大于5位！'),
    )
    if (complaint) return this.tell(complaint, 'newPassword')
    // The hospital is the doctor's own, not the one the app shows: a doctor of 2101 changes the
    // password there even while 2201 is chosen.
    const { code: doctorUser, hospitalId } = this.doctors.doctor
    this.sending.start(() =>
      this.service.updateDoctorPwd(
        { doctorUser, doctorPwdOld: old_pwd, hospitalId, password: new_pwd },
        (reply) => {
          if (this.service.isAccepted(reply)) {
            this.tell(text('modifyPasswordSuccess', '修改医生密码成功！'))
            return void this.router.go('doctorCenter->MAIN_TAB')
          }
          // A reply that succeeded but was not accepted empties both fields for a new start. When
          // success is false they keep what was typed, so it can be sent again.
          if (reply.success) this.empty()
          this.tell(reply.message)
        },
      ),
    )
  }

  private empty() {
    this.pwdInfo = { old_pwd: '', new_pwd: '' }
  }
  private tell(message?: string, field?: FieldName) {
    // A missing or empty message falls back to the network text, so the doctor is not shown a
    // blank notice.
    this.message.broadcast({ content: message || this.text('networkAnomaly', '网络异常！'), field })
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.change_pwd.controller')
  .type('controller')
  .name('DoctorChangePwdController')
  .params([
    'Router',
    'VumoMessageService',
    'DoctorLoginService',
    'DoctorPwdInitService',
    'VumoListenerRegister',
  ])
  .action((...services) => new DoctorChangePwdController(...services))
  .build()
