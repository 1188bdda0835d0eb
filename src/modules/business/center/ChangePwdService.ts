/*
 * Sends the two requests behind a password change: the check of the old password and the change
 * itself. The change is followed by a `LoginChanges` under the user's ID, and `explain` asks that
 * same object for the text to show when a later check fails. Both must therefore use the same ID;
 * a missing one becomes an empty string in either place.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { LoginChanges } from '@/modules/business/login/LoginChanges'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const ACCOUNT = 'user/action/LoginAction.jspx'

/** Passwords as only the server can read them. */
export interface PasswordChange {
  /**
   * Left undefined, this and the login name drop out of the JSON text, while `ConfirmPASSWORD` is
   * sent as null.
   */
  USER_ID?: string
  USER_CODE?: string
  PASSWORD: string
  OLDPASSWORD: string
  ConfirmPASSWORD: null
}

/** Changes the account's password. */
export class ChangePwdService extends Live {
  private readonly changes: LoginChanges

  constructor(
    private readonly http: HttpServiceBus,
    message: VumoMessageService,
    i18n: VumoI18nService,
  ) {
    super()
    // The hint is given as a function, so it is looked up when needed, in the language of that
    // moment.
    this.changes = new LoginChanges(message, () =>
      i18n.get('change_pwd.mayBeChanged', '密码可能已经修改，请退出后用新密码登录确认'),
    )
  }

  /** The old password may be wrong because the new one is in force. */
  explain({ USER_ID = '' }: PasswordChange, why: string) {
    return this.changes.explain(USER_ID, why)
  }

  /**
   * No refusal text is given: the caller gets the reply and judges `success` itself.
   */
  checkOldPwd(onReply: (reply: ServerResult) => void, USER_CODE: string | undefined, OLD_PSWD: string) {
    this.http.connect({
      url: ACCOUNT,
      params: { loc: 'c', op: 'checkOldPassword', USER_CODE, OLD_PSWD },
      onSuccess: onReply,
    })
  }

  changePwdService(onChanged: () => void, change: PasswordChange, refusalText: string) {
    // What is sent must be the request that `follow` returns, or the outcome could not be used by
    // `explain`.
    const request = this.changes.follow(change.USER_ID ?? '', {
      url: ACCOUNT,
      params: { loc: 'c', op: 'changepwd', postdata: JSON.stringify(change) },
      refusalText,
      onSuccess: onChanged,
    })
    this.http.connect(request)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ChangePwdService: ChangePwdService
  }
}

VumoModule()
  .group('vumo.helvaran.center.changePwd.service')
  .type('service')
  .name('ChangePwdService')
  .params(['HttpServiceBus', 'VumoMessageService', 'VumoI18nService'])
  .action((...services) => new ChangePwdService(...services))
  .build()
