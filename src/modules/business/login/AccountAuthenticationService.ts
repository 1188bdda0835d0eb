import { Sending } from '@/common/Sending'
import { Current } from '@/common/Current'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { CurrentUserRecord, CustomPatient } from '@/common/records'
import { CenterUtilService } from '@/modules/business/center/CenterUtilService'
import { CustomPatientService } from '@/modules/business/center/CustomPatientService'
import { Live } from '@/screen_framework/scope'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { LoginService } from './LoginService'

const ACCOUNT = '/user/action/LoginAction.jspx'

/** The account's own name and ID number, and what the screens that ask for them hand each other. */
export class AccountAuthenticationService extends Live {
  /** 1: the account was registered from a report SMS link, for this patient and hospital. */
  smRegFlag = 0
  smRegName = ''
  smRegHospitalId = '0'
  readonly sending = new Sending()

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly checks: CenterUtilService,
    private readonly patients: CustomPatientService,
    private readonly login: LoginService,
    private readonly router: Router,
  ) {
    super()
  }

  /** Asks the owner of a new account for name and ID number. */
  openForNewAccount() {
    const { purpose } = this.login
    if (purpose.insuranceUrl)
      this.login.recordRiskOperation('registFromInsurance', 'regist', purpose.insuranceUrl)
    // Back from there leads to what was before the login.
    this.router.makeBehindCurrent(this.router.behind === 'login' ? 2 : 1)
    this.router.go('account_authentication', { isNew: true, purpose })
  }

  /** `onDone` gets null when there is no answer. */
  queryUserInfo(userId: string | undefined, onDone: (data: CurrentUserRecord | null) => void) {
    this.http.connect<CurrentUserRecord | null>({
      url: ACCOUNT,
      params: { op: 'queryUserInfo', userId },
      onSuccess: ({ success, message, data }) => {
        if (!success) this.message.refused({ message })
        if (success && data?.NAME && data.ID_NO) Object.assign(this.current.user, data)
        onDone(success ? data : null)
      },
      onError: () => onDone(null),
    })
  }

  /** Saves the name and the ID number. */
  goAuthUser(phone: string | undefined, name: string, idNo: string, onSaved: () => void) {
    const noName = this.i18n.get('account_authentication.nameNotImpty', '姓名不能为空！')
    if (!this.checks.isDataBlankAndHint(name, noName) || !this.checks.validateIdNo(idNo)) return
    this.sending.start(() =>
      this.http.connect<CustomPatient[] | null>({
        url: ACCOUNT,
        params: { op: 'updateUserAccountInfo', PHONE_NUMBER: phone, NAME: name, ID_NO: idNo },
        showLoading: false,
        onSuccess: ({ success, message, data }) => {
          this.message.outcome({ success, message })
          if (!success || !data) return
          Object.assign(this.current.user, { NAME: name, ID_NO: idNo })
          this.saveSelectedPatient(data)
          onSaved()
        },
        onError: (reason) => {
          const content = this.i18n.get('login.netFailed', '网络连接异常！')
          if (reason === 'RESPONSE_SYNTAX_ERROR') this.message.broadcast({ content })
        },
      }),
    )
  }

  /** The account's first patient becomes the current one. */
  saveSelectedPatient(patients: CustomPatient[]) {
    if (patients.length) this.patients.makeCurrent(patients[0], 'login')
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AccountAuthenticationService: AccountAuthenticationService
  }
}

VumoModule()
  .group('vumo.helvaran.login.account_authentication.service')
  .type('service')
  .name('AccountAuthenticationService')
  .params([
    'Current',
    'HttpServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'CenterUtilService',
    'CustomPatientService',
    'LoginService',
    'Router',
  ])
  .action((...services) => new AccountAuthenticationService(...services))
  .build()
