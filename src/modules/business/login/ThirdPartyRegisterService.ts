/*
 * Leads a WeChat or QQ user from a typed phone number to a bound account. The number is checked
 * and a code sent, `getAPPuserOrRegister` trades the code for an account, and `bindThirdPartyUser`
 * ties the authorisation in `LoginService.thirdUserInfo` to it. That shared object has to hold the
 * account's data before the binding is sent, because the request is filled from it and not from
 * arguments. `sentFor` remembers the authorisation whose outcome is open.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isOn } from '@/common/flags'
import { withoutCountryCode } from '@/common/identity'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ACCOUNT, CODE_REQUESTER_PARAMS, CodeRequester } from './CodeRequester'
import { LoginService, type ThirdUserInfo } from './LoginService'

const { CURRENT_USER_SOURCE, TOKEN_4_FULL_CHECK } = CACHE_CONSTANTS.MEMORY_CACHE

/** Binds a WeChat or QQ account to the account of a phone number, which comes into being if need be. */
export class ThirdPartyRegisterService extends CodeRequester {
  /** The WeChat or QQ account whose binding was sent and not refused. */
  private sentFor?: string

  constructor(
    private readonly login: LoginService,
    ...requester: ConstructorParameters<typeof CodeRequester>
  ) {
    super(...requester)
  }

  /**
   * A password is demanded when the server reports both flags as on; with one of them off the code
   * goes out at once. The number is validated as typed and sent without its country code.
   */
  getCodeByPhoneWinXin(typed: string, onPasswordNeeded: () => void) {
    if (!this.checks.validateMobil(typed)) return
    const phone = withoutCountryCode(typed)
    this.askBinding(phone, ({ IS_PHONE_BIND, NEED_CHECK }) => {
      if (isOn(IS_PHONE_BIND) && isOn(NEED_CHECK)) this.demandPassword(onPasswordNeeded)
      else this.getMsgData(phone)
    })
  }

  getMsgData(phone: string) {
    this.sendSms(phone, { onOffline: () => this.toast(this.netFailed) })
  }

  /** Finds or creates the phone's account. */
  getAPPuserOrRegister(phone: string, code: string, onAccount: (account: ThirdUserInfo | null) => void) {
    // The empty code is caught first, so its notice wins over that of a wrong phone number.
    if (!code) return this.toast('您需要输入验证码')
    if (!this.checks.validateMobil(phone)) return
    // A successful reply may still carry null, which is passed on: `onAccount` has to deal with
    // it.
    this.submit<ThirdUserInfo | null>({
      url: ACCOUNT,
      params: {
        op: 'registerThirdPartyUser',
        PHONE_NUMBER: withoutCountryCode(phone),
        SECURITY_CODE: code,
        TOKEN: this.memory.get(TOKEN_4_FULL_CHECK),
        IS_ONLY_REGISTER: '1',
        userSource: this.memory.get(CURRENT_USER_SOURCE),
      },
      onSuccess: this.whileHere((reply) => (reply.success ? onAccount(reply.data) : this.refused(reply))),
    })
  }

  /** An answer was lost: only a login tells whether the accounts are bound. */
  get mayBeBound() {
    // The first test matters: without it an unset `sentFor` would equal a missing `AUTHS_CODE`,
    // and two undefined values would count as a binding.
    return !!this.sentFor && this.sentFor === this.login.thirdUserInfo.AUTHS_CODE
  }

  /** `onReply` gets 1 when the accounts are bound. */
  bindThirdPartyUser(onReply: (result: Code) => void) {
    const { thirdUserInfo } = this.login
    // The default turns a missing code into an empty string for the encryption, while a missing
    // `U_ID` is not encrypted at all and goes out as undefined.
    const { THIRD_LOGIN_TYPE, ENCRY_AUTHS_CODE = '', USER_ID, PHONE_NUMBER, U_ID } = thirdUserInfo
    // Set before the request leaves: if no reply comes, neither branch of `onSuccess` runs and the
    // mark stays, which is what `mayBeBound` relies on.
    this.sentFor = thirdUserInfo.AUTHS_CODE
    this.submit<Code>({
      url: ACCOUNT,
      params: {
        op: 'bindThirdPartyUser',
        LOGIN_TYPE: THIRD_LOGIN_TYPE,
        AUTHS_CODE: this.rsa.getRsaResult(ENCRY_AUTHS_CODE),
        USERID: USER_ID,
        AUTHS_NAME: thirdUserInfo.AUTHS_NAME,
        AUTHS_SEX: thirdUserInfo.AUTHS_SEX,
        HEAD_IMG_URL: thirdUserInfo.HEAD_IMG_URL,
        PHONE_NUMBER,
        userSource: this.memory.get(CURRENT_USER_SOURCE),
        IS_ONLY_REGISTER: '1',
        U_ID: U_ID ? this.rsa.getRsaResult(U_ID) : undefined,
      },
      onSuccess: this.whileHere((reply) => {
        if (reply.success) return onReply(reply.data)
        // A refusal is a definite answer, so the outcome is no longer open. After a success the
        // mark stays as well, since the accounts are bound then.
        this.sentFor = undefined
        this.refused(reply)
      }),
    })
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ThirdPartyRegisterService: ThirdPartyRegisterService
  }
}

// `LoginService` stands first because the constructor takes it for itself and hands the rest, in
// the order of `CODE_REQUESTER_PARAMS`, to `CodeRequester`.
VumoModule()
  .group('vumo.helvaran.login.third_party.service')
  .type('service')
  .name('ThirdPartyRegisterService')
  .params(['LoginService', ...CODE_REQUESTER_PARAMS])
  .action((...services) => new ThirdPartyRegisterService(...services))
  .build()
