import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { KeepsPerson } from '@/common/person'
import type { CurrentUserRecord, UrlInfoParams } from '@/common/records'
import { CenterUtilService } from '@/modules/business/center/CenterUtilService'
import { LoginService } from '@/modules/business/login/LoginService'
import { RsaUtilService } from '@/modules/business/login/RsaUtilService'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { enterFromPartner } from './partner_login'

const MEMORY = CACHE_CONSTANTS.MEMORY_CACHE
const URL = '/user/action/LoginAction.jspx'

/** Login of the user whom a partner client names in the launch address. */
export class UnionLoginService extends Live implements KeepsPerson {
  client = ''
  credentials = ''
  phoneNumber = ''
  name = ''
  idCard = ''

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly rsa: RsaUtilService,
    private readonly checks: CenterUtilService,
    private readonly login: LoginService,
  ) {
    super()
  }

  /** Which client it was still counts for the next login. */
  forgetPerson() {
    Object.assign(this, { credentials: '', phoneNumber: '', name: '', idCard: '' })
  }

  unionLogin({ client = '', credentials = '', phoneNumber = '', name = '', idCard = '' }: UrlInfoParams) {
    Object.assign(this, { client, credentials, phoneNumber, name, idCard })
    this.unionLoginForClient(client, credentials, phoneNumber)
  }

  unionLoginForClient(client: string, credentials: string, phone: string) {
    const HOSPITAL_ID = DeploymentConfig.UNION_LOGIN_HOSPITAL_ID
    if (!HOSPITAL_ID) return
    const { login } = this
    const memory = this.caches.getMemoryCache()
    const postdata = {
      USER_CODE: phone,
      USER_SOURCE: memory.get(MEMORY.CURRENT_USER_SOURCE) ?? undefined,
      PHONE_NUMBER: phone,
      HOSPITAL_ID,
      P_USER_CODE: client,
      P_PASSWORD: this.rsa.getRsaResult(`${credentials}$$@@${Date.now()}`),
      TOKEN: memory.get(MEMORY.TOKEN_4_FULL_CHECK),
    }
    login.connectSilently<CurrentUserRecord | null>({
      url: URL,
      params: { op: 'loginPersonalization', postdata },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        if (!success || !data) return
        // The login forgets whoever was here before.
        const { name, idCard } = this
        enterFromPartner(login, data, phone, () => {
          login.IS_MDT_PATIENT = data.IS_MDT_PATIENT ?? 0
          login.MDT_AND_RPP = data.MDT_AND_RPP ?? 'NONE'
          if (name && idCard) this.goAuthUser(phone, name, idCard)
          else login.getSelectCustomInfo()
        })
      },
    })
  }

  /** Completes the account with what the partner knows of the person. */
  goAuthUser(PHONE_NUMBER: string, NAME: string, ID_NO: string) {
    if (!this.checks.isDataBlankAndHint(NAME, '姓名不能为空！') || !this.checks.validateIdNo(ID_NO)) return
    this.http.connect<unknown>({
      url: URL,
      params: { op: 'updateUserAccountInfo', PHONE_NUMBER, NAME, ID_NO },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        if (!success || !data) return
        const memory = this.caches.getMemoryCache()
        memory.apply(MEMORY.CURRENT_USER_RECORD, 'ID_NO', ID_NO)
        memory.apply(MEMORY.CURRENT_USER_RECORD, 'NAME', NAME)
        this.login.getSelectCustomInfo()
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    UnionLoginService: UnionLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.unionlogin.service')
  .type('service')
  .name('UnionLoginService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'RsaUtilService', 'CenterUtilService', 'LoginService'])
  .action((...services) => new UnionLoginService(...services))
  .build()
