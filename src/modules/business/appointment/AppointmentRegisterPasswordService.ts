import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { withoutCountryCode } from '@/common/identity'
import type { CurrentUserRecord } from '@/common/records'
import { rememberAccount } from '@/modules/business/login/CodeRequester'
import { LoginService } from '@/modules/business/login/LoginService'
import { RegistService } from '@/modules/business/login/RegistService'
import { RsaUtilService } from '@/modules/business/login/RsaUtilService'
import { checkLogin } from '@/screen_framework/answers'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { RegisterInfo } from './AppointmentRegisterService'

const { CURRENT_USER_OPEN_ID } = CACHE_CONSTANTS.MEMORY_CACHE

interface NewAccount {
  USER_MODEL?: CurrentUserRecord & { USER_CODE?: string }
}

/** Makes the account of somebody who is booking, with its first patient, and logs it in. */
export class AppointmentRegisterPasswordService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
    private readonly rsa: RsaUtilService,
    private readonly login: LoginService,
    private readonly regist: RegistService,
  ) {
    super()
  }

  /** `onLost`: nobody knows whether there is an account now. */
  register(info: RegisterInfo, password: string, onLoggedIn: () => void, onLost: () => void) {
    const memory = this.caches.getMemoryCache()
    const { isChildReg = '', BIRTH_DATE = '', sex = '', isAutoInput } = info
    const phone = withoutCountryCode(info.phoneNum)
    const child = { isChildReg, BIRTH_DATE, sex }
    this.http.connect<NewAccount | null>({
      url: '/user/action/LoginAction.jspx',
      params: {
        op: 'quickRigsterForAppoint',
        ...this.login.REGISTER_INFO,
        HOSPITAL_ID: this.current.hospital.id,
        ...child,
        postdata: {
          USER_CODE: phone,
          PASSWORD: this.rsa.getRsaResult(password),
          PHONE_NUMBER: phone,
          USER_SOURCE: this.current.userSource,
          SECURITY_CODE: info.validateCode,
          NAME: info.userName,
          ID_NO: info.idCardNum,
          REMARK: info.remark,
          MEDICAL_GUIDE: info.guideNum,
          ...child,
          isAutoInput,
        },
        OPEN_ID: memory.get(CURRENT_USER_OPEN_ID),
        IS_AUTO_INPUT: isAutoInput,
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) => {
        checkLogin()
        rememberAccount(this.login, phone, password)
        this.regist.getUMengInfo({ USER_CODE: data?.USER_MODEL?.USER_CODE })
        this.login.doLogin({ user: phone, pwd: password }, onLoggedIn)
      },
      onError: onLost,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentRegisterPasswordService: AppointmentRegisterPasswordService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.register.password.service')
  .type('service')
  .name('AppointmentRegisterPasswordService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'Current', 'RsaUtilService', 'LoginService', 'RegistService'])
  .action((...services) => new AppointmentRegisterPasswordService(...services))
  .build()
