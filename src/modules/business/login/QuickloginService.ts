import { isOn } from '@/common/flags'
import { withoutCountryCode } from '@/common/identity'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CODE_REQUESTER_PARAMS, CodeRequester } from './CodeRequester'
import { LoginService } from './LoginService'

/** Decides whether a phone may log in by a code, and has the code sent. */
export class QuickloginService extends CodeRequester {
  constructor(
    private readonly login: LoginService,
    private readonly router: Router,
    ...requester: ConstructorParameters<typeof CodeRequester>
  ) {
    super(...requester)
  }

  getCodeByPhone(phone: string, onPasswordNeeded: () => void) {
    if (!this.checks.validateMobil(phone)) return
    this.askBinding(phone, ({ IS_PHONE_BIND, NEED_CHECK }) => {
      if (!isOn(IS_PHONE_BIND)) {
        this.refused({ message: this.i18n.get('quick.canNotlogin', '该手机号未注册，请先注册！') }, 2000)
        this.soon(() => this.router.go('regist_user', this.login.purpose))
      } else if (isOn(NEED_CHECK)) this.demandPassword(onPasswordNeeded)
      else this.getMsgData(phone)
    })
  }

  getMsgData(phone: string) {
    this.sendSms(withoutCountryCode(phone), { onOffline: () => this.toast(this.netFailed) })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QuickloginService: QuickloginService
  }
}

VumoModule()
  .group('vumo.helvaran.login.quick.service')
  .type('service')
  .name('QuickloginService')
  .params(['LoginService', 'Router', ...CODE_REQUESTER_PARAMS])
  .action((...services) => new QuickloginService(...services))
  .build()
