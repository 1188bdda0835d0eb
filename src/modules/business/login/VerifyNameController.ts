/*
 * Lets somebody prove with name, code and a new login attempt that a phone number is theirs. The
 * number is not typed here: it is read from `RegistService.IS_PHONE_NUMBER`, which has to be set
 * before the screen is used. A code is requested by message or call, `verifyAndLogin` has it
 * checked together with name and password, and only its callback logs in.
 */
import { CenterUtilService } from '@/modules/business/center/CenterUtilService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoDeviceMsgService } from '@/vumo_framework/device/VumoDeviceMsgService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { LoginService } from './LoginService'
import { RegistService } from './RegistService'

/** Gives the owner of a phone that seems taken the account back. */
export class VerifyNameController extends Scope {
  userInfo = { name: '', PASSWORD: '', loginNum: '' }
  /** Offers a call to those whom the message does not reach. */
  isVoiceVerificationCode = false

  constructor(
    private readonly router: Router,
    listeners: VumoListenerRegister,
    private readonly messageReader: VumoDeviceMsgService,
    private readonly checks: CenterUtilService,
    private readonly login: LoginService,
    readonly regist: RegistService,
  ) {
    super()
    // Bound to leaving the `verify_name` screen, because `regist` is an injected service and its
    // task would otherwise outlive the form.
    listeners.regist({ focus: 'verify_name', when: 'BEFORE_LEAVE', action: () => regist.clearTask() })
  }

  getValiteCode() {
    this.regist.getMsgData(this.regist.IS_PHONE_NUMBER ?? '')
    // The reader fills the field by itself when it delivers a code; typing it by hand writes to
    // the same field.
    this.messageReader.getMessage((code) => (this.userInfo.loginNum = code))
    // The call is offered one second after the request, whether or not the message was sent by
    // then.
    setTimeout(() => (this.isVoiceVerificationCode = true), 1000)
  }
  voiceVerificationCode() {
    this.regist.getVoiceCode(this.regist.IS_PHONE_NUMBER ?? '')
  }

  /**
   * The checks run in the order phone, password, code and stop at the first that fails, so nothing
   * is sent with a bad field. The name has no check here; it is only trimmed, so " Li " goes out
   * as "Li".
   */
  verifyAndLogin() {
    const { checks, regist, userInfo } = this
    const { IS_PHONE_NUMBER: phone } = regist
    if (!checks.validateMobil(phone) || !checks.validatePassWord(userInfo.PASSWORD)) return
    if (!checks.validateCheckCode(userInfo.loginNum)) return
    regist.verifyName(userInfo.name.trim(), userInfo.loginNum, userInfo.PASSWORD, () => this.doLogin())
  }
  private doLogin() {
    const credentials = { user: this.regist.IS_PHONE_NUMBER, pwd: this.userInfo.PASSWORD }
    // Logs in with the password that was just submitted; the home tab opens from the callback of
    // the login.
    this.login.doLogin(credentials, () => void this.router.go('home->MAIN_TAB'))
  }
}

VumoModule()
  .group('vumo.helvaran.login.verify_name.controller')
  .type('controller')
  .name('VerifyNameController')
  .params([
    'Router',
    'VumoListenerRegister',
    'VumoDeviceMsgService',
    'CenterUtilService',
    'LoginService',
    'RegistService',
  ])
  .action((...services) => new VerifyNameController(...services))
  .build()
