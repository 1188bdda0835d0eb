import { Current } from '@/common/Current'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { launchQuery } from '@/app/launch_address'
import { isSameId } from '@/common/flags'
import { isDataBlank } from '@/common/identity'
import type { KeepsPerson } from '@/common/person'
import type { CurrentUserRecord, UrlInfoParams } from '@/common/records'
import { parsed } from '@/common/text'
import { LoginService } from '@/modules/business/login/LoginService'
import { RsaUtilService } from '@/modules/business/login/RsaUtilService'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { enterFromPartner } from './partner_login'

const MEMORY = CACHE_CONSTANTS.MEMORY_CACHE

/** What the partner app says of its user. */
interface HandOver {
  isLogin: boolean
  userName?: string
  iDCardNumber?: string
  phoneNumber?: string
  objectid?: string
  objectId?: string
}

/** Login of the card-bank partner app's user. */
export class VarnelLoginService extends Live implements KeepsPerson {
  phoneNumber?: string = ''
  idCard?: string = ''
  name?: string = ''
  objectid?: string = ''

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly router: Router,
    private readonly rsa: RsaUtilService,
    private readonly login: LoginService,
  ) {
    super()
  }

  /** Their health archive is nobody else's. */
  forgetPerson() {
    Object.assign(this, { phoneNumber: '', idCard: '', name: '', objectid: '' })
  }

  /** The partner app hands its user over in a message that only the server can read. */
  setUserData(text: string) {
    const KEY = DeploymentConfig.HAND_OVER_KEY
    if (!KEY) return
    this.http.connect<string>({
      url: '/healthAR/action/HealthARAction.jspx',
      params: { op: 'DesCryptActionC', DESC_RESULT: text, KEY },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        if (!success)
          return void this.message.message({ title: '提示', content: '解密失败!', okText: '确定' })
        const user = parsed<HandOver>(data)
        if (user) this.takeOver(user)
      },
    })
  }

  private takeOver(user: HandOver) {
    const memory = this.caches.getMemoryCache()
    const isTriage = launchQuery(location.href).varnelAppQuickEvaluated === 'triageMain'
    const present = this.current.user
    if (!user.isLogin) {
      if (present.USER_ID) {
        this.login.loginOff()
        this.router.go('home->MAIN_TAB')
      }
      if (!isTriage) window.myObject?.login()
      return
    }
    // Whoever was here before must not be shown to this user.
    if (present.USER_ID && !isSameId(present.PHONE_NUMBER, user.phoneNumber)) this.login.loginOff()
    const known = {
      ...this.current.launch,
      phoneNumber: user.phoneNumber,
      idCard: user.iDCardNumber,
      name: user.userName,
      objectid: isDataBlank(user.objectid) ? user.objectId : user.objectid,
    }
    memory.set(MEMORY.URL_INFO_HOSPITAL, known)
    this.receiveVarnelParams(known, true)
    if (!isTriage) this.router.go('my_health_archive', {}, { reload: true })
    // A change of state closes an open dialog.
    if (user.userName === '' || user.iDCardNumber === '')
      this.message.message({ title: '提示', content: '请返回完善姓名和身份证号!' })
  }

  /** `isHandedOver`: by the partner app, not by an address. */
  receiveVarnelParams({ phoneNumber, idCard, name, objectid }: UrlInfoParams, isHandedOver?: boolean) {
    Object.assign(this, { phoneNumber, idCard, name, objectid })
    if (!phoneNumber) return
    if (name) this.loginForVarnelWeb(phoneNumber, idCard, name, objectid, isHandedOver)
    else window.myObject?.completeKBGH('请完善姓名和身份证号')
  }

  loginForVarnelWeb(
    phone: string,
    idNo: string | undefined,
    name: string,
    objectId?: string,
    isHandedOver?: boolean,
  ) {
    const { PARTNER_ACCOUNT_NAME, PARTNER_ACCOUNT_PASSWORD, PARTNER_HOSPITAL_ID } = DeploymentConfig
    if (!PARTNER_ACCOUNT_NAME || !PARTNER_ACCOUNT_PASSWORD) return
    const { login } = this
    const postdata = {
      USER_CODE: phone,
      USER_SOURCE: '3',
      CO_USERCODE: objectId,
      NAME: name,
      ID_NO: idNo,
      PHONE_NUMBER: phone,
      HOSPITAL_ID: PARTNER_HOSPITAL_ID,
      P_USER_CODE: PARTNER_ACCOUNT_NAME,
      P_PASSWORD: this.rsa.getRsaResult(PARTNER_ACCOUNT_PASSWORD),
      TOKEN: this.caches.getMemoryCache().get(MEMORY.TOKEN_4_FULL_CHECK),
    }
    login.connectSilently<CurrentUserRecord | null>({
      url: '/user/action/LoginAction.jspx',
      params: { op: 'loginPersonalization', postdata },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        if (!success || !data) return
        const goOn = () => {
          // The login forgets whoever was here before.
          Object.assign(this, { phoneNumber: phone, idCard: idNo, name, objectid: objectId })
          login.getSelectCustomInfo()
        }
        enterFromPartner(login, data, phone, goOn, isHandedOver)
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VarnelLoginService: VarnelLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.varnelLogin.service')
  .type('service')
  .name('VarnelLoginService')
  .params([
    'Current',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'Router',
    'RsaUtilService',
    'LoginService',
  ])
  .action((...services) => new VarnelLoginService(...services))
  .build()
