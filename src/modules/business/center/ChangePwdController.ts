/*
 * Checks a typed pair of old and new passwords and changes the password in two requests. The old
 * password is verified first, and only a success sends the change. Both requests use one `change`
 * object, built before the first of them, so the form can be emptied in between. After the change
 * the login service is told to change the user, the login name is remembered and a message asks
 * for a new login.
 */
import type { FieldName } from '@/common/field_names'
import { Sending } from '@/common/Sending'
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { rememberAccount } from '../login/CodeRequester'
import { LoginService } from '../login/LoginService'
import { RsaUtilService } from '../login/RsaUtilService'
import { ChangePwdService, type PasswordChange } from './ChangePwdService'

const { MEMORY_CACHE } = CACHE_CONSTANTS

/** A new password for who knows the old one. */
export class ChangePwdController extends Scope {
  pwdInfo = { old_pwd: '', new_pwd: '' }
  /** Requests under way. */
  readonly sending = new Sending()

  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly rsa: RsaUtilService,
    private readonly login: LoginService,
    private readonly service: ChangePwdService,
  ) {
    super()
    const action = () => this.empty()
    // Typed passwords do not outlive a visit: the form is emptied on the way in, whether the user
    // goes forward or comes back.
    listeners.regist({ focus: 'change_pwd', when: 'BEFORE_ENTER', direction: 'both', action })
  }

  private empty() {
    this.pwdInfo = { old_pwd: '', new_pwd: '' }
  }
  /**
   * `field` names the input that the warning is about. It is left out where the warning belongs to
   * no single input or none is named.
   */
  private warnMessage(key: string, text: string, field?: FieldName) {
    this.message.broadcast({ content: this.i18n.get(`change_pwd.${key}`, text), field })
  }
  private refused(key: string, text: string, message?: string) {
    this.message.refused({ message }, this.i18n.get(`change_pwd.${key}`, text))
  }

  submentClick() {
    const { old_pwd, new_pwd } = this.pwdInfo
    const memory = this.caches.getMemoryCache()
    // The password that an administrator knows is their own.
    if (memory.get(MEMORY_CACHE.CHECK_USER))
      return this.warnMessage('notAsAdministrator', '您正在代其他账号操作，不能修改密码！')
    // The checks run in order and the first that fails ends the submit before a request is made.
    if (!old_pwd) return this.warnMessage('oldPwdNoNull', '旧密码不能为空！', 'oldPassword')
    if (!new_pwd) return this.warnMessage('newPwdNoNull', '新密码不能为空！')
    // The pattern spans the whole text, so a single space is enough to refuse it. It comes before
    // the lengths: "a b" is refused for its characters, not for being short.
    if (!/^[A-Za-z\d!@#$*_]+$/.test(new_pwd))
      return this.warnMessage('specialCharacters', '密码必须字母、数字或者特殊字符(!@#$*_ )！', 'newPassword')
    // Lengths from 6 to 16 pass: 17 characters stop here, 5 on the next line.
    if (new_pwd.length > 16) return this.warnMessage('newLess17', '新密码必须小于17位！')
    if (new_pwd.length < 6) return this.warnMessage('newMore5', '新密码必须大于5位！')

    const user = this.current.user
    // Holds the results of the RSA service, not the typed texts. Typing on while the check is
    // under way does not alter what is sent.
    const change: PasswordChange = {
      USER_ID: user.USER_ID,
      // Who was logged in without typing anything has no login name.
      USER_CODE: memory.get<string>(MEMORY_CACHE.CURRENT_USER) || user.PHONE_NUMBER,
      PASSWORD: this.rsa.getRsaResult(new_pwd),
      OLDPASSWORD: this.rsa.getRsaResult(old_pwd),
      ConfirmPASSWORD: null,
    }
    this.sending.start(() =>
      this.service.checkOldPwd(
        ({ success, message }) => {
          // The reason goes through `explain`, since an earlier change whose outcome stayed
          // unknown may be why the old password fails.
          if (!success) {
            const why = this.i18n.get('change_pwd.oldValidationFailure', '旧密码验证失败！')
            return this.message.broadcast({
              content: this.service.explain(change, why),
              field: 'oldPassword',
            })
          }
          // The check needs only the login name, but the change is followed by user ID. Without
          // one it ends here, with the form still filled.
          if (!change.USER_ID) return this.refused('validationFailure', '验证失败！', message)
          this.empty()
          this.changeService(change)
        },
        change.USER_CODE,
        change.OLDPASSWORD,
      ),
    )
  }

  private changeService(change: PasswordChange) {
    // The login name comes from `change`, so it does not depend on what `changeUser` does to the
    // user or the cache before it.
    const onChanged = () => {
      const { login } = this
      login.changeUser()
      rememberAccount(login, change.USER_CODE ?? '')
      this.warnMessage('changeSuccess', '用户密码修改成功，请重新登录！')
    }
    this.service.changePwdService(
      onChanged,
      change,
      this.i18n.get('change_pwd.changeFalse', '修改密码失败！'),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.center.changePwd.controller')
  .type('controller')
  .name('ChangePwdController')
  .params([
    'Current',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'RsaUtilService',
    'LoginService',
    'ChangePwdService',
  ])
  .action((...services) => new ChangePwdController(...services))
  .build()
