import { isCode, isSameId } from '@/common/flags'
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { reloadAtHome } from '@/app/after_reload'
import { declineLink, ENTRIES } from '@/app/launch_address'
import { isLinkUsedUp } from '@/app/launch_link'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { isDataBlank, isMobile, withoutCountryCode } from '@/common/identity'
import { mask } from '@/common/mask'
import type { Code, CurrentUserRecord, UrlInfoParams } from '@/common/records'
import { CenterUtilService } from '@/modules/business/center/CenterUtilService'
import { HospitalSelectorService } from '@/modules/business/hospital/HospitalSelectorService'
import { QRCodeSkipService } from '@/modules/business/qr_code_bussiness/QRCodeSkipService'
import { checkLogin, wherever } from '@/screen_framework/answers'
import type { Params, Router } from '@/screen_framework/router'
import { decodeLeniently } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { CredentialService } from './CredentialService'
import {
  isAccount,
  LINK_FORMS,
  type LinkReply,
  LOGIN_SCREENS,
  type NewPatient,
  type OpenIdReply,
} from './login_records'
import { LoginService } from './LoginService'
import { Md5UtilService } from './Md5UtilService'
import { preLoginSignature } from './pre_login_signature'

const { MEMORY_CACHE: MEMORY, STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS
const HOME = 'home->MAIN_TAB'
const LINK_SCREENS = [...ENTRIES, 'tel_appointment', 'insurance_back_app', ...LINK_FORMS]

const nameOf = (phone: string | undefined, unknown: string) =>
  phone && isMobile(phone) ? mask(withoutCountryCode(phone)) : unknown

/** Logins without a screen: from what the device remembers, by an open id, by a link, by a registration. */
export class SilentLoginService {
  constructor(
    private readonly current: Current,
    private readonly login: LoginService,
    private readonly credentials: CredentialService,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly utils: VumoUtilsService,
    private readonly digests: Md5UtilService,
    private readonly checks: CenterUtilService,
    private readonly monitor: OperationMonitor,
    private readonly qrCodes: QRCodeSkipService,
    private readonly hospitals: HospitalSelectorService,
  ) {
    router.onChangeDone(() => this.resume())
  }

  /** The login at the start waits until a link has led on, or has logged nobody in. */
  private isPutOff = false
  /** True when it has begun. */
  resume() {
    if (!this.isPutOff || this.isWithLink || this.login.isLoggingInSilently) return false
    this.isPutOff = false
    this.autoLoad()
    return this.login.isLoggingInSilently
  }
  /** A link is finding out who has come, or asks them: who logs in by themselves meanwhile would count as its answer. */
  private get isWithLink() {
    const { name, shown, startPath, startRecord, states } = this.router
    const state = name || (states.atAddress(startPath)?.name ?? '')
    const { insuranceUrl } = shown?.record ?? startRecord
    const isFor = insuranceUrl || this.login.isShortMesReqFlag === 2
    return LINK_SCREENS.includes(state) || (!!isFor && LOGIN_SCREENS.includes(state))
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }
  private get token() {
    return this.memory.get(MEMORY.TOKEN_4_FULL_CHECK)
  }

  autoLoad() {
    const { login } = this
    this.isPutOff = this.isWithLink || login.isLoggingInSilently
    if (this.isPutOff || login.isEntering || this.current.isLoggedIn) return
    this.wxReqUserCheck()
    const remembered = this.credentials.read()
    if (!remembered) {
      this.autoLoginByOpenId()
      if (!login.isLoggingInSilently) login.silentLoginEnded()
      return
    }
    const { credentials, kind } = remembered
    if (kind === '2') login.thirdUserInfo.ENCRY_AUTHS_CODE = credentials.ENCRY_AUTHS_CODE
    login.onTestBtnBtnTap()
    login.requestLogin(credentials, kind, true)
  }

  /** A message link is for its own user, who logs in by hand where nobody is remembered. */
  wxReqUserCheck() {
    const { login } = this
    if (login.isWeiXinReqFlag !== 1 || login.isAfterConsultInfo === 1) return
    const userId = this.caches.getStorageCache().get(STORAGE.USER_ID)
    if (userId && String(userId) === login.wxParamObj.wxUserId) return
    const { wxForward, wxDeptCode, wxPushType } = login.wxParamObj
    login.changeUser(undefined, { isOfEntry: true })
    // A list of doctors is for whoever logs in.
    Object.assign(login, { isWeiXinReqFlag: 2, wxParamObj: { wxForward, wxDeptCode, wxPushType } })
  }

  autoLoginByOpenId() {
    const { login } = this
    const launch = this.current.launch
    if (isLinkUsedUp()) return
    if (!launch.openid || launch.isNeedAutoRegister !== '1' || this.credentials.read()) return
    this.queryUserInfoByOpenId(true, launch.openid, this.token, (data) => {
      const user = data?.loginUser
      if (isAccount(user)) return this.goToAutoLogin(user)
      login.silentLogin = 'failed'
      if (login.hasMovedOn) return
      this.router.go('doctor_patient_relation')
      this.addRecord(launch)
    })
  }

  queryUserInfoByOpenId(
    showLoading: boolean,
    openId: string,
    token: unknown,
    onData: (data?: OpenIdReply) => void,
  ) {
    this.login.connectSilently<OpenIdReply>({
      url: '/user/action/QRCodeBusinessActionC.jspx',
      params: {
        op: 'checkUserExist',
        openId,
        token,
        key: preLoginSignature(this.digests, 'openId', openId),
      },
      showLoading,
      onSuccess: ({ success, message, data }) => {
        if (success) return onData(data)
        this.login.silentLogin = 'failed'
        if (!this.login.hasMovedOn) this.router.go(HOME)
        this.message.refused({ message })
      },
    })
  }

  goToAutoLogin(record: CurrentUserRecord) {
    this.takeOverLogin(record, () => this.login.getSelectCustomInfo())
  }

  private question = 0
  /** The patient is being asked which account they want: no other login begins. */
  isAsking = false
  /** Whom the patient has let in already, before their login. */
  private agreedTo?: Code

  /**
   * The one door for logins that nobody has typed anything for. Another account, whether it is logged in or only remembered,
   * gives way once the patient has said so; then `onIn` follows. `isProved`: a code of their own or their partner app has
   * just said who they are.
   */
  takeOverLogin(record: CurrentUserRecord, onIn: () => void, isProved = false) {
    checkLogin()
    const enter = () => {
      this.isAsking = false
      this.agreedTo = undefined
      this.login.saveUserInfoToCache(record)
      onIn()
    }
    if (isProved) enter()
    else this.whenAgreed(record, enter)
  }

  /** Also for what somebody has typed that a link's account gets even before its login. */
  whenAgreed(record: CurrentUserRecord, goOn: () => void) {
    const isAgreed = !!this.agreedTo && isSameId(this.agreedTo, record.USER_ID)
    if (isAgreed || !this.credentials.isOfOther(record)) return goOn()
    this.askForChange(record, () => {
      this.isAsking = false
      this.agreedTo = record.USER_ID
      goOn()
    })
  }

  private askForChange(record: CurrentUserRecord, onYes: () => void) {
    const question = ++this.question
    this.isAsking = true
    const { shown } = this.router
    const present = this.current.user.PHONE_NUMBER ?? this.credentials.user
    const link = nameOf(record.PHONE_NUMBER, '其他账号')
    /** A change of screen or a notice has closed the question unseen. */
    const wasCovered = () => this.router.shown !== shown || this.message.isPopupShown()
    const goOn = () => {
      if (question !== this.question) return
      if (wasCovered()) this.askForChange(record, onYes)
      else this.keepAccount()
    }
    wherever(() =>
      this.message.confirm({
        content: `此链接属于${link}，您正在使用${nameOf(present, '当前账号')}`,
        okText: '切换账号',
        onSelect: (isOk) => {
          if (isOk) onYes()
          else if (isOk === false) this.keepAccount()
          else setTimeout(goOn)
        },
      }),
    )
  }

  /** The page starts anew at the home tab and without the link: it has changed more than the account. */
  private keepAccount() {
    declineLink()
    // Until then nothing more is to be tapped here.
    this.message.loading()
    reloadAtHome()
  }

  addRecord(launch: UrlInfoParams) {
    const OPERATE_TIME = this.utils.DateUtils.getNow('YYYY-MM-DD HH:mm:ss')
    const visit = { PAGE_CODE: 'MenuMessageSkip', ELEMENT_CODE: launch.wx_forward ?? '', OPERATE_TIME }
    this.monitor.upload([visit], 5000)
  }

  messageAutoLogin({ userData }: LinkReply, route = '', hospitalId?: string, userVsId?: string) {
    const { login } = this
    if (!userData) return
    // What the link's answer has said of them.
    const { MDT_AND_RPP } = login
    this.takeOverLogin(userData, () => {
      login.begin({ isSilent: true })
      login.MDT_AND_RPP = MDT_AND_RPP
      this.openFromMessage(userData, route, hospitalId, userVsId)
    })
  }
  private openFromMessage(
    userData: CurrentUserRecord,
    route: string,
    hospitalId?: string,
    userVsId?: string,
  ) {
    const { login } = this
    const state = decodeLeniently(route)
    const onBack = () => void this.router.go('center->MAIN_TAB')
    login.target = {
      state,
      record: state === 'patient_card_recharge' ? { onBack } : undefined,
      userVsId: isDataBlank(userVsId) ? undefined : userVsId,
    }
    if (!hospitalId) return login.getSelectCustomInfo()
    const current = this.current.hospital.id
    if (current === String(hospitalId)) {
      // Else the login would switch to the user's own hospital.
      userData.HOSPITAL_ID = hospitalId
      return login.handleSelectHos(userData)
    }
    this.hospitals.whenListed(() => {
      // In a hospital that nobody knows the link still has its user and what it opens.
      if (!login.selectHospitalFromMessage(hospitalId, { userData })) login.getSelectCustomInfo()
    })
  }

  logInAndOpen(
    record: CurrentUserRecord,
    route = '',
    hospitalId?: string,
    opened?: Params,
    isProved?: boolean,
  ) {
    const { login } = this
    const open = () => {
      login.begin({ isSilent: true })
      login.target = { state: decodeLeniently(route), record: opened }
      if (hospitalId) login.handleSelectHos(record)
      else login.getSelectCustomInfo()
    }
    this.takeOverLogin(record, open, isProved)
  }

  autoRegisterAndLogin(patient: NewPatient, route = '', hospitalId?: string, opened?: Params) {
    const { login } = this
    const { PHONE_NUMBER, ID_NO, NAME, REGISTER_SOURCE } = patient
    const isKnown = ID_NO || isCode(patient.IS_CHILD, 1)
    if (!PHONE_NUMBER || !isKnown || !NAME || !REGISTER_SOURCE) return
    if (!this.checks.validateMobil(PHONE_NUMBER)) return
    this.submitUserAndPatient(patient, hospitalId, (record) => {
      login.loginOff({ isOfEntry: true })
      this.logInAndOpen(record, route, hospitalId, opened, true)
      const known = this.current.launch
      const launch = { ...known, USER_ID: record.USER_ID, isLogin: '1' }
      this.memory.set(MEMORY.URL_INFO_HOSPITAL, launch)
      login.getIMLoginInfo()
      this.qrCodes.addRecord(launch)
    })
  }

  submitUserAndPatient(
    patient: NewPatient,
    HOSPITAL_ID: string | undefined,
    onUser: (record: CurrentUserRecord) => void,
  ) {
    const PHONE_NUMBER = withoutCountryCode(patient.PHONE_NUMBER)
    if (!PHONE_NUMBER) return
    const { DEPT_CODE, DOCTOR_CODE } = this.login.REGISTER_INFO
    this.http.connect<{ USER_INFO?: CurrentUserRecord } | null>({
      url: '/user/action/LoginAction.jspx',
      params: {
        op: 'registUserAndPatient',
        HOSPITAL_ID,
        PHONE_NUMBER,
        ID_NO: patient.ID_NO,
        NAME: patient.NAME,
        REGISTER_SOURCE: patient.REGISTER_SOURCE,
        OPEN_ID: patient.OPEN_ID,
        CHECK_CODE: patient.CHECK_CODE,
        isCheckSecurityCode: patient.isCheckSecurityCode,
        DATE_OF_BIRTH: patient.DATE_OF_BIRTH,
        SEX: patient.SEX,
        IS_CHILD: patient.IS_CHILD,
        guideNum: patient.guideNum,
        isAutoInput: patient.isAutoInput,
        DEPT_CODE,
        DOCTOR_CODE,
        token: this.token,
        key: preLoginSignature(this.digests, 'phoneNumber', PHONE_NUMBER),
      },
      onSuccess: ({ success, message, data }) => {
        const record = data?.USER_INFO
        if (success && record?.USER_ID) onUser(record)
        else if (success) this.router.go(HOME)
        else {
          const noReason = this.i18n.get('commonText.networkErrorMsg', '网络异常，请稍后重试！')
          this.message.broadcast({ content: message || noReason, duration: 2000 })
        }
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SilentLoginService: SilentLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.login.silent.service')
  .type('service')
  .name('SilentLoginService')
  .params([
    'Current',
    'LoginService',
    'CredentialService',
    'HttpServiceBus',
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoUtilsService',
    'Md5UtilService',
    'CenterUtilService',
    'OperationMonitor',
    'QRCodeSkipService',
    'HospitalSelectorService',
  ])
  .action((...services) => new SilentLoginService(...services))
  .build()
