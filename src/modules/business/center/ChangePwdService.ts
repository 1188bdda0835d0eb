import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

const ACCOUNT = 'user/action/LoginAction.jspx'

/** Passwords as only the server can read them. */
export interface PasswordChange {
  USER_ID?: string
  USER_CODE?: string
  PASSWORD: string
  OLDPASSWORD: string
  ConfirmPASSWORD: null
}

type OnReply = (reply: ServerResult) => void

/** Changes the account's password; every reply is handed on. */
export class ChangePwdService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  checkOldPwd(onReply: OnReply, USER_CODE: string | undefined, OLD_PSWD: string) {
    this.http.connect({
      url: ACCOUNT,
      params: { loc: 'c', op: 'checkOldPassword', USER_CODE, OLD_PSWD },
      onSuccess: onReply,
    })
  }

  changePwdService(onReply: OnReply, change: PasswordChange) {
    this.http.connect({
      url: ACCOUNT,
      params: { loc: 'c', op: 'changepwd', postdata: JSON.stringify(change) },
      onSuccess: onReply,
    })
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
  .params(['HttpServiceBus'])
  .action((http) => new ChangePwdService(http))
  .build()
