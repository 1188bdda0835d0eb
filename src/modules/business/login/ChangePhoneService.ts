import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { withoutCountryCode } from '@/common/identity'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ACCOUNT, CODE_REQUESTER_PARAMS, CodeRequester, rememberAccount } from './CodeRequester'
import { LoginChanges } from './LoginChanges'
import { LoginService } from './LoginService'

/** Moves the account to a new phone number, which a code proves. */
export class ChangePhoneService extends CodeRequester {
  private readonly changes = new LoginChanges(this.message, () =>
    this.i18n.get('change_phone.mayBeChanged', '手机号可能已经更换，请用新手机号登录确认'),
  )

  constructor(
    private readonly login: LoginService,
    ...requester: ConstructorParameters<typeof CodeRequester>
  ) {
    super(...requester)
  }

  getCodeByPhone(phone: string) {
    if (this.checks.validateMobil(phone)) this.sendSms(withoutCountryCode(phone))
  }

  /** The account logs in anew, wherever the user is by then; `onKept` when an administrator acts for it. */
  requestChangePhone(typed: string, code: string, onKept: () => void) {
    const noPhone = this.i18n.get('regist.emptyPhone', '手机号不能为空！')
    if (!this.checks.isDataBlankAndHint(typed, noPhone) || !this.checks.validateCheckCode(code)) return
    const { CURRENT_USER_RECORD, CHECK_USER } = CACHE_CONSTANTS.MEMORY_CACHE
    const memory = this.caches.getMemoryCache()
    const { USER_ID } = this.current.user
    const phone = withoutCountryCode(typed)
    const request = this.changes.follow(`${USER_ID} ${phone}`, {
      url: ACCOUNT,
      params: {
        op: 'updateUserAccountPhone',
        PHONE_NUMBER: phone,
        SECURITY_CODE: code,
        USER_ID,
        OLD_PHONE: false,
      },
      onSuccess: ({ message }) => {
        this.toast(message)
        // What the device remembers is the administrator's own login.
        if (memory.get(CHECK_USER)) {
          memory.apply(CURRENT_USER_RECORD, 'PHONE_NUMBER', phone)
          onKept()
        } else {
          this.login.changeUser()
          rememberAccount(this.login, phone)
        }
      },
    })
    this.submit(request)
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
