import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isSilent } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Countdown } from '@/common/Countdown'
import { isCode, isOn } from '@/common/flags'
import { withoutCountryCode } from '@/common/identity'
import type { Code } from '@/common/records'
import { plugins } from '@/screen_framework/plugins'
import type { Router } from '@/screen_framework/router'
import { VumoUmengChannelService } from '@/vumo_framework/device/VumoUmengChannelService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ACCOUNT, CODE_REQUESTER_PARAMS, CodeRequester, leadToLogin, rememberAccount } from './CodeRequester'
import { LoginChanges } from './LoginChanges'
import { LoginService } from './LoginService'

const { CURRENT_USER_SOURCE, CURRENT_USER_OPEN_ID } = CACHE_CONSTANTS.MEMORY_CACHE
const VOICE_LOCK_SECONDS = 60

/** What the registration form of a hospital asks for. */
export interface RegistSwitches {
  isCheckMsg?: boolean
  isGuideShow?: boolean
  isRemarkShow?: boolean
}

export interface RegistForm extends RegistSwitches {
  phoneNum: string
  password: string
  /** The code of the SMS or the call. */
  loginNum: string
  isAgree: boolean
  guideNum: string
  /** "1" the guide number was typed, "2" it came with the address that opened the app. */
  isAutoInput?: string
  remark: string
}

/** Whether a phone belongs to an account already; the flags stand in `data` or beside it. */
interface PhoneState {
  isRegist?: Code | boolean
  /** The account may be given up: its owner is asked to reclaim it. */
  isGreaterThanNinety?: Code | boolean
}

/** Registration requests, and what the screens around a registration hand each other. */
export class RegistService extends CodeRequester {
  /** The phone whose account is to be reclaimed. */
  IS_PHONE_NUMBER?: string
  /** The phone of a registration that the server has not refused. */
  private sentFor?: string
  /** A phone that had an account before: that it has one now says nothing of the registration. */
  private takenPhone?: string
  /** 1: the next code is asked for without looking whether the phone is registered. */
  NORMAL_PROCESS = 0
  /** Runs after a call until another one may be asked for. */
  readonly voiceLock = new Countdown()
  private readonly changes = new LoginChanges(this.message, () =>
    this.i18n.get('new_password.mayBeChanged', '密码可能已经修改，请用新密码登录确认'),
  )

  constructor(
    private readonly login: LoginService,
    private readonly channel: VumoUmengChannelService,
    private readonly router: Router,
    ...requester: ConstructorParameters<typeof CodeRequester>
  ) {
    super(...requester)
  }

  /** Asks which fields the current hospital's form has; a code is required until the server says otherwise. */
  isShow(record: RegistSwitches) {
    const hospitalId = this.current.hospital.id
    const query = <R extends object>(url: string, params: object, onReply: (reply: R) => void) =>
      this.http.connect<R | null, R>({
        url,
        params: { ...params, hospitalId },
        showLoading: false,
        onSuccess: (reply) => reply.success && onReply({ ...reply, ...reply.data }),
      })
    record.isCheckMsg = true
    query<{ REG_ENABLED_SECURITYCODE?: unknown }>(
      '/config/action/ParamsystemActionC.jspx',
      { op: 'querySysParams', PARA_CODE: 'REG_ENABLED_SECURITYCODE' },
      ({ REG_ENABLED_SECURITYCODE }) => (record.isCheckMsg = String(REG_ENABLED_SECURITYCODE) === 'true'),
    )
    query<{ IS_SHOW?: Code }>(ACCOUNT, { op: 'ifShowGuid' }, ({ IS_SHOW }) => {
      if (isOn(IS_SHOW)) record.isGuideShow = true
    })
    query<{ REMARK_USER?: Code }>(
      '/hospitalInform/action/HospitalinforActionC.jspx',
      { op: 'queryHospitalParam', paramName: 'REMARK_USER' },
      ({ REMARK_USER }) => {
        if (isOn(REMARK_USER)) record.isRemarkShow = true
      },
    )
  }

  private hasAgreed(isAgree: unknown) {
    if (!isAgree) this.toast(this.i18n.get('regist.needAgrement', '您需要同意我们的协议！'))
    return !!isAgree
  }

  /** Checks the terms and the phone, then asks the server whether the phone is registered. */
  mobilePhoneNumberIsInvalid(
    phone: string,
    { userInfo }: { userInfo: { isAgree?: unknown } },
    onReply: (reply: ServerResult<PhoneState | null> & PhoneState) => void,
  ) {
    if (!this.hasAgreed(userInfo.isAgree) || !this.checks.validateMobil(phone)) return
    this.countdown.lock()
    this.ask<PhoneState | null, PhoneState>({
      url: ACCOUNT,
      params: { op: 'checkPhoneNumDiff', PHONE_NUMBER: withoutCountryCode(phone), isRead: 1 },
      onSuccess: onReply,
      onSettled: () => this.countdown.release(),
    })
  }

  /** `onFree`: no account has the phone, or its owner is somebody else. */
  checkOwner(
    phone: string,
    reply: ServerResult<PhoneState | null> & PhoneState,
    onFree: () => void,
    {
      question = this.i18n.get(
        'regist.MessagePhoneExist',
        '该手机号已被注册，若您是账号持有者，请找回账户后登录，非本人账号请重新注册。',
      ),
      find = this.i18n.get('regist.fingdUserMessage', '找回账号'),
      /** Once the account's owner has a new password. */
      onChanged = () => leadToLogin(this.router, 2),
    } = {},
  ) {
    if (!reply.success) return this.refused(reply)
    const { isRegist, isGreaterThanNinety } = { ...reply, ...reply.data }
    if (!isOn(isRegist)) return onFree()
    if (!isOn(isGreaterThanNinety)) {
      const forgotten = this.i18n.get('regist.hintFindPass', '您的账号已经注册过，是否去找回密码？')
      return this.offerPassword(phone, forgotten, onChanged)
    }
    this.IS_PHONE_NUMBER = withoutCountryCode(phone)
    this.message.confirm({
      title: this.i18n.get('regist.registHint', '注册提醒'),
      content: question,
      okText: find,
      cancelText: this.i18n.get('regist.reRegist', '重新注册'),
      onSelect: (isOk) => {
        if (isOk) this.router.go('verify_name')
        else if (isOk === false) {
          this.takenPhone = withoutCountryCode(phone)
          onFree()
        }
      },
    })
  }

  /** Has a code sent for a registration or for reclaiming an account. */
  getMsgData(phone: string) {
    if (!this.checks.validateMobil(phone)) return
    this.sendSms(withoutCountryCode(phone), { messageType: '3', onSent: (message) => this.toast(message) })
  }

  /** Has the code read out by a call. */
  getVoiceCode(phone: string) {
    if (this.voiceLock.isLocked) {
      return this.toast(this.i18n.get('regist.bigOperation', '操作频繁，请于60秒后重试'), 1000)
    }
    if (!this.checks.validateMobil(phone)) return
    this.callWithCode(withoutCountryCode(phone), this.voiceLock, () => {
      this.toast(this.i18n.get('regist.voiceCall', '请您稍等，[语音验证码]电话马上就来'), 5000)
      this.voiceLock.start(VOICE_LOCK_SECONDS)
    })
  }

  /** The code that is on its way is for the phone as it stands. */
  get isPhoneFixed() {
    return this.countdown.isLocked || this.voiceLock.isLocked
  }

  clearTask() {
    super.clearTask()
    this.sentFor = undefined
    this.voiceLock.stop()
  }

  /** Left without an account: what a link wanted one for is nothing for the next user. */
  giveUp() {
    this.login.forgetLink()
  }

  /** `onRegistered` runs once the new account is logged in. */
  registAndLogin(form: RegistForm, onRegistered: () => void) {
    const { checks } = this
    if (!this.hasAgreed(form.isAgree)) return
    if (!checks.validateMobil(form.phoneNum) || !checks.validatePassWord(form.password)) return
    if (!form.isCheckMsg) this.notHaveMeassageCode(form, onRegistered)
    else if (checks.validateCheckCode(form.loginNum)) this.submitRegistInfo(form, onRegistered)
  }

  /** Without a code nobody has proved that the phone is theirs: taking it from another account is asked first. */
  private notHaveMeassageCode(form: RegistForm, onRegistered: () => void) {
    const phone = withoutCountryCode(form.phoneNum)
    this.submit<Code>({
      url: ACCOUNT,
      params: { op: 'PhoneNumExist', PHONE_NUMBER: phone, userSource: this.memory.get(CURRENT_USER_SOURCE) },
      onSuccess: this.whileHere((reply) => {
        if (reply.success) {
          if (isCode(reply.data, 0)) this.submitRegistInfo(form, onRegistered)
        } else if (!isCode(reply.data, 1)) this.refused(reply)
        else {
          const content = '该手机号已注册，是否继续注册并清除原帐号中的手机号码？'
          const goOn = this.i18n.get('regist.goOn', '继续注册')
          this.confirm(this.i18n.get('login.phoneUsedTip', content), goOn, (isOk) => {
            if (isOk) {
              this.takenPhone = phone
              this.submitRegistInfo(form, onRegistered)
            } else if (isOk === false) this.offerPassword(phone, '是否去找回密码？')
          })
        }
      }),
    })
  }

  private submitRegistInfo(form: RegistForm, onRegistered: () => void) {
    const phone = withoutCountryCode(form.phoneNum)
    if (this.sentFor === phone)
      return this.findAccount(phone, () => this.submitRegistInfo(form, onRegistered))
    const guideNum = this.checks.validateGuideNum(form.guideNum) ? form.guideNum.trim() : ''
    const account = {
      USER_CODE: phone,
      PASSWORD: this.rsa.getRsaResult(form.password),
      PHONE_NUMBER: phone,
      USER_SOURCE: this.memory.get(CURRENT_USER_SOURCE),
      SECURITY_CODE: form.isCheckMsg ? form.loginNum : '',
      MEDICAL_GUIDE: guideNum ? `${guideNum}$${this.current.hospital.id}` : undefined,
      REMARK: form.remark.trim() || undefined,
    }
    this.sentFor = phone
    this.submit({
      url: ACCOUNT,
      params: {
        op: 'register',
        postdata: account,
        ...this.login.REGISTER_INFO,
        OPEN_ID: this.memory.get(CURRENT_USER_OPEN_ID),
        IS_AUTO_INPUT: form.isAutoInput,
      },
      onSuccess: this.whileHere((reply: ServerResult) => {
        if (!reply.success) {
          if (!isSilent(reply)) this.sentFor = undefined
          return this.refused(reply)
        }
        rememberAccount(this.login, phone, form.password)
        this.getUMengInfo(account)
        if (this.login.isShortMesReqFlag === 1) this.login.isShortMesReqFlag = 0
        this.login.doLogin({ user: phone, pwd: form.password }, onRegistered)
      }),
    })
  }

  /** The registration was sent, and no login came of it: its code is used up if there is an account now. */
  findAccount(phone: string, onNone: () => void) {
    this.submit<Code>({
      url: ACCOUNT,
      params: { op: 'PhoneNumExist', PHONE_NUMBER: phone, userSource: this.memory.get(CURRENT_USER_SOURCE) },
      onSuccess: this.whileHere((reply) => {
        if (reply.success && isCode(reply.data, 0)) {
          this.sentFor = undefined
          return onNone()
        }
        if (!isCode(reply.data, 1)) return this.refused(reply)
        this.login.rememberUser(phone)
        this.router.go('login', this.login.purpose)
        this.toast(
          phone === this.takenPhone
            ? this.i18n.get('regist.mayBeRegistered', '注册可能已经完成，请用新密码登录确认')
            : this.i18n.get('regist.accountExists', '账号已注册成功，请直接登录'),
        )
      }),
    })
  }

  /** Gives the account of `IS_PHONE_NUMBER` a new password when its owner knows a name of it. */
  verifyName(name: string, code: string, password: string, onVerified: () => void) {
    const request = this.changes.follow<Code | null>(this.IS_PHONE_NUMBER ?? '', {
      url: ACCOUNT,
      params: {
        op: 'checkNameAndScd',
        NAME: name || undefined,
        PHONE_NUMBER: this.IS_PHONE_NUMBER,
        PASSWORD: this.rsa.getRsaResult(password),
        securityCode: code,
      },
      refusalText: this.netFailed,
      onSuccess: this.whileHere(onVerified),
      onRefused: this.whileHere((reply) => {
        // Nobody can reclaim the account: the phone may be registered anew.
        if (!isCode(reply.data, 0) || !reply.message) return
        this.NORMAL_PROCESS = 1
        this.takenPhone = this.IS_PHONE_NUMBER
      }),
    })
    this.submit(request)
  }

  /** Leads to the password recovery when the user wants it. */
  offerPassword(phone: string, question: string, onChanged = () => leadToLogin(this.router, 2)) {
    this.confirm(question, this.i18n.get('regist.findPassword', '找回密码'), (isOk) => {
      if (!isOk) return
      // Past the registration, to the login.
      this.router.go('find_password', { phone, onChanged })
    })
  }
  private confirm(content: string, okText: string, onSelect: (isOk?: boolean) => void) {
    this.message.confirm({ title: this.i18n.get('login.hint', '提示'), content, okText, onSelect })
  }

  /** Tells where the new account's app came from. */
  getUMengInfo({ USER_CODE }: { USER_CODE?: string }) {
    if (plugins().device?.platform !== 'Android') return
    const report = (channel: string) =>
      this.http.connect({
        url: '/umeng/action/ChannelUserRegActionC.jspx',
        params: { op: 'addChannelUser', user_code: USER_CODE, channel },
        showLoading: false,
      })
    try {
      this.channel.getChannel(report, () => {})
    } catch {
      console.error(this.i18n.get('regist.failGetFriend', '友盟渠道信息获取失败'))
    }
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RegistService: RegistService
  }
}

VumoModule()
  .group('vumo.helvaran.login.regist.service')
  .type('service')
  .name('RegistService')
  .params(['LoginService', 'VumoUmengChannelService', 'Router', ...CODE_REQUESTER_PARAMS])
  .action((...services) => new RegistService(...services))
  .build()
