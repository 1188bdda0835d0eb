/*
 * Turns a password, a check code or a third-party account into a login request and passes the
 * reply on to LoginService. A login with a screen enters at doLogin, which salts the credentials;
 * requestLogin then looks up the channel, send builds the request, and loggedIn or refused deals
 * with the reply. Silent logins enter at requestLogin or connectSilently. A turn counter ties them
 * together: each new login or logout raises it, and a reply that belongs to an older turn is
 * dropped. A refusal can also start a countdown that locks the login button.
 */
import { Current } from '@/common/Current'
import dayjs from 'dayjs'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { type ConnectOptions, HttpServiceBus } from '@/app/HttpServiceBus'
import { useUpLink } from '@/app/launch_address'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { noHospital, type Code, type CurrentUserRecord } from '@/common/records'
import { CenterUtilService } from '@/modules/business/center/CenterUtilService'
import { isDataBlank } from '@/common/identity'
import { plugins } from '@/screen_framework/plugins'
import type { Router } from '@/screen_framework/router'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { salted, CredentialService } from './CredentialService'
import type { LoginCredentials, LoginKind } from './login_records'
import { LoginService } from './LoginService'
import { RsaUtilService } from './RsaUtilService'

const { MEMORY_CACHE: MEMORY, STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS
const URL = '/user/action/LoginAction.jspx'
/** The WeChat or QQ account belongs to no user yet. */
const NOT_BOUND = '0013501'

/** Beside a refusal: how often the login failed and for how long it is locked. */
interface LockFields {
  limit_count?: Code
  login_fail_count?: Code
  limit_second?: Code
  last_fail_time?: string
  now_time?: string
}
type LoginReply = ServerResult<CurrentUserRecord> & LockFields

/** The login request and what its reply sets going. */
export class LoginRequestService {
  /** Goes up whenever somebody logs in or out: a login without a screen that began before counts no more. */
  private turn = 0

  constructor(
    private readonly current: Current,
    private readonly login: LoginService,
    private readonly credentials: CredentialService,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly utils: VumoUtilsService,
    private readonly rsa: RsaUtilService,
    private readonly checks: CenterUtilService,
    private readonly appScope: AppScope,
    private readonly router: Router,
  ) {}

  /**
   * When the phone or the check code fails its test, this returns before anything has changed: no
   * request, no new turn, and the previous callback stays. The turn must go up before the request
   * is sent, because send remembers the current turn to recognise its own reply.
   */
  doLogin(
    given: LoginCredentials | null | undefined,
    afterLogin?: (kind?: string) => void,
    kind?: LoginKind,
  ) {
    const credentials = this.withSalt(given ?? {}, kind)
    if (!credentials) return
    this.caches.getStorageCache().remove(STORAGE.SESSION_LIST)
    this.login.toLoginAfter = afterLogin
    this.login.onTestBtnBtnTap()
    this.outdateSilentLogin()
    this.login.begin({ isSilent: false })
    this.requestLogin(credentials, kind, false)
  }

  outdateSilentLogin() {
    this.turn++
    this.login.silentLogin = 'none'
  }

  /** Gives what tells later whether the login still counts. */
  private beginSilentLogin() {
    // Has to come first: it resets silentLogin to 'none', which would undo 'running', and it
    // raises the turn that is remembered below. If the turn becomes 5 here, the returned function
    // gives true until the next login or logout makes it 6.
    this.outdateSilentLogin()
    this.login.begin({ isSilent: true })
    this.login.silentLogin = 'running'
    // The callback of a login that the user gave up belongs to no other.
    this.login.toLoginAfter = undefined
    const { turn } = this
    return () => turn === this.turn
  }

  /**
   * The default for counts begins a new silent login at the moment of the call. requestLogin has
   * already begun one and passes its own function; beginning again would raise the turn and
   * outdate it.
   */
  connectSilently<T, R extends object = object>(
    options: ConnectOptions<T, R>,
    counts = this.beginSilentLogin(),
  ) {
    this.http.connect<T, R>({
      ...options,
      // An outdated reply never reaches the caller's onSuccess.
      onSuccess: (reply) => counts() && options.onSuccess?.(reply),
      // Replaces an onSettled given in the options. It ends the silent login only if the reply's
      // handling has not already done so.
      onSettled: () => counts() && this.login.isLoggingInSilently && this.login.silentLoginEnded(),
    })
  }

  /**
   * Gives null only for a check code login whose input fails a test. A kind other than '1' and
   * '2', also undefined, counts as a password login. The salt time is requested under the phone,
   * the code or the user name, depending on the kind.
   */
  private withSalt(given: LoginCredentials, kind?: LoginKind): LoginCredentials | null {
    if (kind === '1') {
      const { phone = '', checkCode } = given
      const noPhone = this.i18n.get('add_patient_info.phoneNotNull', '手机号不能为空！')
      if (!this.checks.isDataBlankAndHint(phone, noPhone)) return null
      if (!this.checks.validateCheckCode(checkCode)) return null
      return { ...given, checkCodeAndSalt: salted(checkCode, this.credentials.newSaltTime(phone, kind)) }
    }
    if (kind === '2') {
      // The given credentials are ignored here. The salted code is also written into the shared
      // thirdUserInfo, while the request works on a copy.
      const third = this.login.thirdUserInfo
      const code = third.AUTHS_CODE ?? ''
      third.ENCRY_AUTHS_CODE = salted(code, this.credentials.newSaltTime(code, kind))
      return { ...third }
    }
    return { ...given, pwdAndSalt: salted(given.pwd, this.credentials.newSaltTime(given.user ?? '', kind)) }
  }

  /**
   * Expects credentials that are already salted, since only doLogin salts them.
   */
  requestLogin(credentials: LoginCredentials, kind: LoginKind | undefined, isSilent: boolean) {
    this.login.isAutoLogin = isSilent
    // Begun before the channel is looked up, so a logout during that lookup already outdates the
    // login.
    const counts = isSilent ? this.beginSilentLogin() : undefined
    if (kind !== '2') {
      this.appScope.OperationMonitor?.record(
        kind === '1' ? 'loginBySecurityCode' : 'loginByPassword',
        'login',
      )
    }
    const { device, umengChannel } = plugins()
    // An empty channel name is sent as undefined.
    const send = (channel?: string) => this.send(credentials, kind, channel || undefined, counts)
    if (device?.platform !== 'Android' || !umengChannel) return send()
    try {
      // The second callback drops its argument, so that whatever it receives is not sent as the
      // channel.
      umengChannel.getUMengChannel(send, () => send(), undefined)
    } catch {
      // A plugin that throws costs only the channel; the login itself still goes out.
      console.error(this.i18n.get('regist.failGetFriend', '登录时获取渠道来源失败'))
      send()
    }
  }

  private send(
    credentials: LoginCredentials,
    kind: LoginKind | undefined,
    CHANNEL: string | undefined,
    stillCounts: (() => boolean) | undefined,
  ) {
    const memory = this.caches.getMemoryCache()
    const { device } = plugins()
    const isSilent = !!stillCounts
    // PHONE_PLATFORM has digits of its own: '1' for Android, '2' for iOS, '3' for others. The
    // OPERATING_SYS entry in the memory cache uses '0' for Android and '1' for iOS, so the two
    // must not be mixed.
    const options: ConnectOptions<CurrentUserRecord, LockFields> = {
      url: URL,
      params: {
        op: 'login',
        isAutoPwdLogin: isSilent,
        LOGIN_FLAG: kind,
        userSource: memory.get(MEMORY.CURRENT_USER_SOURCE),
        TOKEN: memory.get(MEMORY.TOKEN_4_FULL_CHECK),
        OPEN_ID: memory.get(MEMORY.CURRENT_USER_OPEN_ID),
        ...this.identity(credentials, kind),
        PHONE_TYPE: device?.model,
        PHONE_VERSION: device?.version,
        PHONE_PLATFORM: device && ({ Android: '1', iOS: '2' }[device.platform] ?? '3'),
        CHANNEL,
      },
      // Who logs in speaks for themselves.
      paramsWiper: ['CHECK_USER'],
      // A success without a record takes neither path. With a screen, isIn then stays false and
      // onSettled calls endEntering.
      onSuccess: (reply) => {
        if (!reply.success) this.refused(reply, kind, isSilent)
        else if (reply.data) this.loggedIn(reply.data, credentials, kind, isSilent)
      },
    }
    if (isSilent) this.connectSilently(options, stillCounts)
    else {
      // Who leaves the screen gives the attempt up.
      const { turn } = this
      // Both are remembered before the request leaves. A reply is ignored once another login has
      // begun or another screen is shown.
      const { shown } = this.router
      const counts = () => turn === this.turn && this.router.shown === shown
      // Becomes true only for a good reply that still counts. In every other case, a dropped reply
      // included, onSettled ends the entering state so that the button does not stay blocked.
      let isIn = false
      // A double tap must not count as two wrong passwords.
      this.login.isEntering = this.login.loginButton.isLocked = true
      this.http.connect({
        ...options,
        onSuccess: (reply) => {
          if (!counts()) return
          isIn = reply.success && !!reply.data
          options.onSuccess?.(reply)
        },
        onSettled: () => isIn || this.login.endEntering(),
      })
    }
  }

  private identity(given: LoginCredentials, kind?: LoginKind) {
    // Empty or absent text gives undefined and is not encrypted.
    const secret = (text?: string) => (text ? this.rsa.getRsaResult(text) : undefined)
    if (kind === '1') return { USER_CODE: given.phone, SECURITY_CODE: secret(given.checkCodeAndSalt) }
    if (kind !== '2') return { USER_CODE: given.user, PASSWORD: secret(given.pwdAndSalt) }
    return {
      AUTHS_CODE: secret(given.ENCRY_AUTHS_CODE),
      AUTHS_NAME: given.AUTHS_NAME,
      LOGIN_TYPE: given.THIRD_LOGIN_TYPE,
      AUTHS_SEX: given.AUTHS_SEX,
      HEAD_IMG_URL: given.HEAD_IMG_URL,
      U_ID: secret(given.U_ID),
    }
  }

  private loggedIn(
    record: CurrentUserRecord,
    credentials: LoginCredentials,
    kind: LoginKind | undefined,
    isSilent: boolean,
  ) {
    const { login } = this
    if (!isSilent) useUpLink(this.caches.getMemoryCache().get(MEMORY.CURRENT_USER_OPEN_ID))
    login.saveUserInfoToCacheHelvApp(record, credentials, kind)
    login.savaPushUserId(record)
    login.isAutoPwdLogin = isSilent
    const launch = this.current.launch
    // A link for health cards clears the hospital and goes straight to the patient. If the user
    // has meanwhile begun something else, the usual choice of hospital runs, so that the hospital
    // of what they began is not wiped.
    if (Number(launch.isOnlyQueryHealthCardHos) === 1 && !login.hasMovedOn) {
      this.caches.getStorageCache().set(STORAGE.HOSPITAL_INFO, noHospital())
      login.getSelectCustomInfo()
    } else {
      login.handleSelectHos(record)
    }
    login.checkUserIsWhite(record.USER_ID)
    // Fields absent from the record get defaults, so that values of a previous user do not remain.
    login.hasNetRecord = record.HAS_VIS_RECORD ?? false
    login.IS_MDT_PATIENT = record.IS_MDT_PATIENT ?? 0
    login.MDT_AND_RPP = record.MDT_AND_RPP ?? 'NONE'
    const hasGroups = this.caches.getStorageCache().get(STORAGE.PATIENTS_GROUP_SWITCH)
    if (this.appScope.IS_SHELL_LOAD && hasGroups) login.getIMLoginInfo()
    login.loginTY(record)
    // An absent or empty list of hospitals is not filtered at all.
    if (record.USER_ID && record.USER_HOSPITAL_LIST?.length) {
      login.filterUserHospitalId([], record.USER_TYPE ?? '0', record.USER_HOSPITAL_LIST)
    }
  }

  private refused(reply: LoginReply, kind: LoginKind | undefined, isSilent: boolean) {
    const { login } = this
    // For an unbound account the waiting callback gets '2' and no refusal is shown. It is cleared
    // before the call so that it cannot run again. A silent login has no callback, because
    // beginSilentLogin removed it, and goes on to the redirect below.
    if (kind === '2' && reply.resultCode === NOT_BOUND) {
      const bind = login.toLoginAfter
      login.toLoginAfter = undefined
      if (bind) return bind('2')
    } else {
      const left = secondsLocked(reply)
      if (left > 0) this.lock(left)
      const noReason = this.i18n.get('login.noInternet', '网络不给力，请稍后重试！')
      if (left > 0) this.message.refused({ message: '登录过于频繁，请稍后再试' })
      else this.message.refused(reply, noReason)
    }
    if (!isSilent) return
    // Sent again with every start, a wrong secret would lock the account.
    if (!isDataBlank(reply.login_fail_count)) this.credentials.forgetSecret()
    // Who has already gone to another screen is not pulled away to the login.
    if (!login.hasMovedOn) login.redirectToLoginPage()
  }

  private lock(seconds: number) {
    const { login } = this
    // A countdown still running would lower the same number too, and the time would pass twice as
    // fast.
    this.utils.cancelInterval(login.task)
    login.second = seconds
    login.loginButton.isLocked = true
    login.task = this.utils.interval({ action: () => this.setBtnState(), time: 1000 })
  }

  setBtnState() {
    const { login } = this
    // With 3 seconds left, four ticks show 3, 2, 1 and 0, and the fifth finds -1 and unlocks the
    // button.
    if (login.second === undefined || login.second < 0) return this.stopLock()
    login.loginButton.text = `请 ${login.second}秒后再登录`
    login.second--
  }
  /**
   * Also ends the entering state and puts the normal label back, so the button is usable again in
   * one step.
   */
  stopLock() {
    this.utils.cancelInterval(this.login.task)
    this.login.task = undefined
    this.login.isEntering = false
    this.login.loginButton = { isLocked: false, text: '登  录' }
  }
}

/** How long a refusal locks the login: only when it says so completely. */
function secondsLocked({
  limit_count,
  login_fail_count,
  limit_second,
  last_fail_time,
  now_time,
}: LockFields) {
  const [limit, failed] = [limit_count, login_fail_count].map((count) => parseInt(String(count)))
  // The negated comparison also catches NaN: an absent count parses to NaN, which is never smaller
  // or equal, and so gives no lock.
  if (!(limit <= failed)) return 0
  // With a limit of 300 seconds, a last failure at 10:00:00 and a server time of 10:01:40, 300 -
  // 100 leaves 200. Both times come from the reply, so a wrong clock on the phone does not matter.
  // They are tested below because dayjs takes undefined as the present moment.
  const left = Number(limit_second) - dayjs(now_time).diff(last_fail_time, 'second')
  return left > 0 && last_fail_time && now_time ? left : 0
}

/**
 * Adds the name to the injector's types; it has no effect at run time.
 */
declare module '@/screen_framework/injector' {
  interface Injectables {
    LoginRequestService: LoginRequestService
  }
}

// Twelve names in the order of the constructor's parameters; a swapped pair would hand a service
// to the wrong field.
VumoModule()
  .group('vumo.helvaran.login.request.service')
  .type('service')
  .name('LoginRequestService')
  .params([
    'Current',
    'LoginService',
    'CredentialService',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'VumoUtilsService',
    'RsaUtilService',
    'CenterUtilService',
    'AppScope',
    'Router',
  ])
  .action((...services) => new LoginRequestService(...services))
  .build()
