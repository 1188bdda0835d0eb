import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { withoutCountryCode } from '@/common/identity'
import type { CurrentUserRecord } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ACCOUNT, CODE_REQUESTER_PARAMS, CodeRequester, rememberAccount } from './CodeRequester'
import { LoginService } from './LoginService'

/** Moves the account to a new phone number, which a code proves. */
export class ChangePhoneService extends CodeRequester {
  constructor(
    private readonly login: LoginService,
    ...requester: ConstructorParameters<typeof CodeRequester>
  ) {
    super(...requester)
  }

  getCodeByPhone(phone: string) {
    if (this.checks.validateMobil(phone)) this.sendSms(withoutCountryCode(phone))
  }

  requestChangePhone(typed: string, code: string, onChanged: () => void) {
    const noPhone = this.i18n.get('regist.emptyPhone', '手机号不能为空！')
    if (!this.checks.isDataBlankAndHint(typed, noPhone) || !this.checks.validateCheckCode(code)) return
    const { CURRENT_USER_RECORD } = CACHE_CONSTANTS.MEMORY_CACHE
    const phone = withoutCountryCode(typed)
    const leave = this.whileHere(onChanged)
    this.submit({
      url: ACCOUNT,
      params: {
        op: 'updateUserAccountPhone',
        PHONE_NUMBER: phone,
        SECURITY_CODE: code,
        USER_ID: this.caches.getMemoryCache().get<CurrentUserRecord>(CURRENT_USER_RECORD)?.USER_ID,
        OLD_PHONE: false,
      },
      onSuccess: ({ success, message }) => {
        this.message.outcome({ success, message })
        if (!success) return
        rememberAccount(this.login, phone)
        leave()
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ChangePhoneService: ChangePhoneService
  }
}

VumoModule()
  .group('vumo.helvaran.login.change_phone.service')
  .type('service')
  .name('ChangePhoneService')
  .params(['LoginService', ...CODE_REQUESTER_PARAMS])
  .action((...services) => new ChangePhoneService(...services))
  .build()
