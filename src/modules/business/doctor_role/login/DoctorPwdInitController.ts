/*
 * Has a doctor replace the first password before the role can be used. The login screen leaves the
 * person's data in DoctorPwdInitService.first; on entering, this screen has a code sent to the
 * phone, then submits the change and returns to the login, where the new password is typed.
 * Entering without that data leads straight to the login, and leaving wipes it.
 */
import { Countdown } from '@/common/Countdown'
import type { FieldName } from '@/common/field_names'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { complaintAbout, DoctorPwdInitService } from './DoctorPwdInitService'

/** A doctor's first own password. */
export class DoctorPwdInitController extends Scope {
  code = ''
  password = ''
  readonly phoneNum: string
  readonly countdown = new Countdown()
  readonly sending = new Sending()
  private readonly text = textsOf('doctor_pwd_init')

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly service: DoctorPwdInitService,
    listeners: VumoListenerRegister,
  ) {
    super()
    // A copy for the screen, which outlasts the moment when leaving empties service.first.
    this.phoneNum = service.first.phoneNum
    this.$onDestroy(() => this.countdown.stop())
    listeners.regist({ when: 'LEAVE', action: () => service.forgetPerson() })
    listeners.regist({
      when: 'AFTER_ENTER',
      direction: 'both',
      action: () => {
        // A doctor without a phone number gets no code, and submit asks for none either.
        if (service.first.doctorUser) return void (this.phoneNum && this.getValiteCode())
        // Whoever goes back from there must not be sent there again.
        if (router.behind !== 'doctor_login') router.makeBehindCurrent()
        router.go('doctor_login')
      },
    })
  }

  getValiteCode() {
    const { countdown } = this
    // Locked before the request goes out; the time starts to run only if the code was sent, and
    // onSettled releases the lock.
    countdown.lock()
    this.service.getValiteCode(
      (reply) => {
        // The server's message goes first. A success without one says that the code was sent, and
        // a failure without one passes false, for which tell puts the network text.
        this.tell(reply.message || (reply.success && this.text('codeSent', '验证码已发送')))
        if (reply.success) countdown.startForCode()
      },
      () => countdown.release(),
    )
  }

  submit() {
    const { code, password, phoneNum, text } = this
    if (phoneNum && !code) return this.tell(text('validateCodeNotNull', '验证码不能为空！'), 'code')
    const complaint = complaintAbout(
      password,
      text('passwordNotNull', '密码不能为空！'),
      text('maxPasswordLength', '密码必须小于17位！'),
      text('minPasswordLength', '密码必须大于5位！'),
    )
    if (complaint) return this.tell(complaint, 'password')
    // Copied before sending, so the change stays whole even if the screen is left and
    // service.first is emptied.
    const change = { ...this.service.first, password, code }
    this.sending.start(() =>
      this.service.updateDoctorPwd(change, (reply) => {
        // A successful reply may still refuse the password, as with a FLAG of -1. The field is
        // then emptied for another try, while after a failed request the typed password stays.
        const isAccepted = this.service.isAccepted(reply)
        this.tell(reply.message || (isAccepted && this.text('isSet', '新密码已设置，请重新登录')))
        if (isAccepted) this.router.go('doctor_login')
        else if (reply.success) this.password = ''
      }),
    )
  }

  private tell(message?: string | false, field?: FieldName) {
    this.message.broadcast({ content: message || this.text('networkAnomly', '网络异常！'), field })
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.pwd_init.controller')
  .type('controller')
  .name('DoctorPwdInitController')
  .params(['Router', 'VumoMessageService', 'DoctorPwdInitService', 'VumoListenerRegister'])
  .action((...services) => new DoctorPwdInitController(...services))
  .build()
