/*
 * Checks the password typed twice and registers the account with the details brought from the
 * screen before. On success `afterLogin` takes over. If the outcome of a registration stays
 * unknown, `isUnclear` remembers it, and the next attempt looks for the account before anything is
 * sent again.
 */
import type { FieldName } from '@/common/field_names'
import { withoutCountryCode } from '@/common/identity'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { LoginService } from '@/modules/business/login/LoginService'
import { RegistService } from '@/modules/business/login/RegistService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentRegisterPasswordService } from './AppointmentRegisterPasswordService'

const STATE = 'appointmentRegisterPassword'

/** The new account's password; then the booking goes on. */
export class AppointmentRegisterPasswordController extends Scope {
  readonly opened: Partial<Opened['appointmentRegisterPassword']>
  readonly sending = new Sending()
  password = ''
  rePassword = ''
  /** The account may have been made already. */
  private isUnclear = false

  constructor(
    router: Router,
    private readonly message: VumoMessageService,
    private readonly service: AppointmentRegisterPasswordService,
    private readonly regist: RegistService,
    private readonly login: LoginService,
  ) {
    super()
    this.opened = router.opened(STATE)
  }

  private get problem(): [field: FieldName, key: string, text: string] | null {
    const { password, rePassword } = this
    if (!password) return ['password', 'empty', '密码必须输入！']
    // Both limits are included: 6 and 16 characters pass, 5 and 17 do not.
    if (password.length < 6 || password.length > 16)
      return ['password', 'length', '密码必须大于5位，小于17位！']
    // `\w` stands for ASCII letters, digits and the underscore, so a space or a hyphen is refused.
    if (!/^[\w!@#$*]+$/.test(password))
      return ['password', 'characters', '密码必须字母、数字或者特殊字符(!@#$*_ )！']
    if (password !== rePassword) return ['rePassword', 'differs', '两次输入密码不一致']
    return null
  }

  register() {
    const { problem } = this
    const { registerInfo } = this.opened
    if (problem) {
      const [field, key, text] = problem
      return this.message.broadcast({ content: textsOf(STATE)(key, text), field })
    }
    // The screen can be opened without parameters; then there is nobody to register.
    if (!registerInfo) return
    const send = () =>
      this.service.register(
        registerInfo,
        this.password,
        () => this.login.afterLogin(),
        () => (this.isUnclear = true),
      )
    // A plain retry could register the same phone twice, so after an unclear outcome sending waits
    // for the callback of `findAccount`.
    this.sending.start(() => {
      if (!this.isUnclear) return send()
      this.regist.findAccount(withoutCountryCode(registerInfo.phoneNum), () => {
        // Cleared before sending, so that another lost answer can set it again.
        this.isUnclear = false
        send()
      })
    })
  }
}

// `params` and the constructor must list the services in the same order.
VumoModule()
  .group('vumo.helvaran.appointment.register.password.controller')
  .type('controller')
  .name('AppointmentRegisterPasswordController')
  .params([
    'Router',
    'VumoMessageService',
    'AppointmentRegisterPasswordService',
    'RegistService',
    'LoginService',
  ])
  .action((...services) => new AppointmentRegisterPasswordController(...services))
  .build()
