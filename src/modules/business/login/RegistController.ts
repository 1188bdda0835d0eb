import { Current } from '@/common/Current'
import { AppConfig } from '@/app/AppConfig'
import { CenterUtilService } from '@/modules/business/center/CenterUtilService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoDeviceMsgService } from '@/vumo_framework/device/VumoDeviceMsgService'
import { VumoScanService } from '@/vumo_framework/device/VumoScanService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AccountAuthenticationService } from './AccountAuthenticationService'
import { type RegistForm, RegistService } from './RegistService'

/** Creates an account and logs it in. */
export class RegistController extends Scope {
  userInfo: RegistForm = {
    phoneNum: '',
    loginNum: '',
    password: '',
    isAgree: true,
    guideNum: '',
    remark: '',
    isCheckMsg: true,
  }
  /** Only the maker's own edition has terms of its own. */
  readonly isAgreementShow = AppConfig.BRANCH_VERSION === '00'
  guideNumReadonly = false
  /** Offers a call to those whom the message does not reach. */
  isVoiceVerificationCode = false

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly messageReader: VumoDeviceMsgService,
    private readonly scanner: VumoScanService,
    private readonly checks: CenterUtilService,
    private readonly authentication: AccountAuthenticationService,
    readonly regist: RegistService,
  ) {
    super()
    const guideNo = this.current.launch.guideNo
    if (guideNo) {
      Object.assign(this.userInfo, { guideNum: guideNo, isAutoInput: '2' })
      this.guideNumReadonly = true
    } else if (router.behind === 'login') {
      this.userInfo.isAutoInput = '1'
    }
    regist.isShow(this.userInfo)

    listeners.regist({ focus: 'regist_user', when: 'BEFORE_LEAVE', action: ({ to }) => this.leave(to) })
  }

  private leave(to: string) {
    this.regist.NORMAL_PROCESS = 0
    // Who reads the terms comes back to the form as it was.
    if (to !== 'q_agreement') this.regist.clearTask()
    if (to.includes('MAIN_TAB')) this.regist.giveUp()
  }

  // The code

  sendRegCheckCode() {
    const { phoneNum } = this.userInfo
    setTimeout(() => (this.isVoiceVerificationCode = true), 1000)
    if (this.regist.NORMAL_PROCESS === 1) {
      this.regist.NORMAL_PROCESS = 0
      this.getValiteCode(phoneNum)
    } else {
      this.regist.mobilePhoneNumberIsInvalid(phoneNum, this, (reply) => {
        this.regist.checkOwner(phoneNum, reply, () => this.getValiteCode(phoneNum))
      })
    }
  }

  private getValiteCode(phone: string) {
    this.regist.getMsgData(phone)
    this.messageReader.getMessage((code) => (this.userInfo.loginNum = code))
  }

  voiceVerificationCode() {
    this.regist.NORMAL_PROCESS = 0
    this.regist.getVoiceCode(this.userInfo.phoneNum)
  }

  // The account

  registAndLogin() {
    const { userInfo } = this
    if (this.checks.validateGuideNum(userInfo.guideNum)) return this.submit()
    this.message.confirm({
      title: this.i18n.get('login.hint', '提示'),
      content: '您录入的导医编号无效，是否重新录入？',
      okText: this.i18n.get('regist.enterAgain', '重新录入'),
      cancelText: this.i18n.get('regist.withoutGuide', '不录入'),
      onSelect: (isOk) => {
        if (isOk) {
          Object.assign(userInfo, { guideNum: '', isAutoInput: '1' })
          this.guideNumReadonly = false
        } else if (isOk === false) this.submit()
      },
    })
  }
  private submit() {
    this.regist.registAndLogin(this.userInfo, () => this.authentication.openForNewAccount())
  }

  scan() {
    this.scanner.scan(
      (text) => (this.userInfo.guideNum = text),
      () => this.message.broadcast({ content: this.i18n.get('regist.failScaner', '扫描二维码失败!') }),
    )
  }
  readContract() {
    this.router.go('q_agreement')
  }
  doLogin() {
    this.router.go('login')
  }
}

VumoModule()
  .group('vumo.helvaran.login.regist.controller')
  .type('controller')
  .name('RegistController')
  .params([
    'Current',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'VumoDeviceMsgService',
    'VumoScanService',
    'CenterUtilService',
    'AccountAuthenticationService',
    'RegistService',
  ])
  .action((...services) => new RegistController(...services))
  .build()
