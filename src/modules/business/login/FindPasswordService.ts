import { isOn } from '@/common/flags'
import { withoutCountryCode } from '@/common/identity'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ACCOUNT, CODE_REQUESTER_PARAMS, CodeRequester, leadToLogin, rememberAccount } from './CodeRequester'
import { LoginChanges } from './LoginChanges'
import { LoginService } from './LoginService'

export interface NewPassword {
  phoneNum: string
  loginNum: string
  newPassword: string
  /** Any patient of the account, asked for when the account was not used for long. */
  userName?: string
}

/** Sets a new password by a code. */
export class FindPasswordService extends CodeRequester {
  private readonly changes = new LoginChanges(this.message, () =>
    this.i18n.get('new_password.mayBeChanged', '密码可能已经修改，请用新密码登录确认'),
  )

  constructor(
    private readonly login: LoginService,
    private readonly router: Router,
    ...requester: ConstructorParameters<typeof CodeRequester>
  ) {
    super(...requester)
  }

  getValiteCode(phone: string, onNameNeeded: () => void) {
    if (!this.checks.validateMobil(phone)) return
    this.askBinding(withoutCountryCode(phone), ({ IS_PHONE_BIND, NEED_CHECK }) => {
      if (!isOn(IS_PHONE_BIND)) {
        const message = this.i18n.get('find_password.canNotChangePass', '该手机号未注册，不能修改密码！')
        return this.refused({ message })
      }
      if (isOn(NEED_CHECK)) {
        onNameNeeded()
        const content = '该帐号长时间未登录，为确保账户安全请您输入账户下任意就诊者姓名验证。'
        this.toast(this.i18n.get('find_password.needNameCheck', content), 3000)
      }
      this.sendSms(phone)
    })
  }

  resetPassword({ phoneNum, loginNum, newPassword, userName }: NewPassword) {
    const { onChanged = () => leadToLogin(this.router, 1) } = this.router.opened('find_password')
    const request = this.changes.follow(phoneNum, {
      url: ACCOUNT,
      params: {
        op: 'changepwdByphone',
        PHONE_NUMBER: phoneNum,
        PASSWORD: this.rsa.getRsaResult(newPassword),
        SECURITY_CODE: loginNum,
        USER_NAME: userName,
        NEED_NAME_CHECK: userName && 'true',
      },
      showLoading: false,
      refusalText: this.i18n.get('new_password.changPassFail', '用户密码重置失败！'),
      onSuccess: () => {
        this.toast(this.i18n.get('new_password.changPassSuccess', '密码修改成功！'))
        rememberAccount(this.login, phoneNum)
        onChanged()
      },
    })
    this.submit(request)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    FindPasswordService: FindPasswordService
  }
}

VumoModule()
  .group('vumo.helvaran.login.find_password.service')
  .type('service')
  .name('FindPasswordService')
  .params(['LoginService', 'Router', ...CODE_REQUESTER_PARAMS])
  .action((...services) => new FindPasswordService(...services))
  .build()
