import { Countdown } from '@/common/Countdown'
import { Sending } from '@/common/Sending'
import { Scope } from '@/screen_framework/scope'
import { VumoDeviceMsgService } from '@/vumo_framework/device/VumoDeviceMsgService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { LoginService } from '../login/LoginService'
import { AddCustomPatientService } from './AddCustomPatientService'
import { AdministratorLoginService, type AuthorizedPerson } from './AdministratorLoginService'

/** An administrator logs in as another account, with a code that an authorised person gets. */
export class AdministratorLogin extends Scope {
  isAdministrator = false
  administrators: Required<AuthorizedPerson>[] = []
  private isListed = false
  currentAccountPhone = ''
  currentAccountName = ''
  info = { userAccount: '', identifyingCode: '' }
  readonly countdown = new Countdown()
  readonly sending = new Sending()

  constructor(
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly messageReader: VumoDeviceMsgService,
    private readonly login: LoginService,
    private readonly phones: AddCustomPatientService,
    private readonly service: AdministratorLoginService,
  ) {
    super()
    const focus = 'administrator_login'
    listeners.regist({ focus, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    this.$onDestroy(() => this.countdown.stop())
  }

  private enter() {
    this.administrators = []
    this.isAdministrator = this.service.isAdministrator
    this.isListed = false
    if (this.isAdministrator) this.list()
  }
  private list(onListed?: () => void) {
    this.service.queryAuthorizedPerson(({ data }) => {
      this.administrators = (data ?? []).map(({ PHONE_NUMBER, NAME }) => ({
        PHONE_NUMBER: PHONE_NUMBER.trim(),
        NAME: NAME?.trim() ?? '',
      }))
      this.isListed = true
      onListed?.()
    })
  }

  get currentAccount() {
    return this.currentAccountPhone && `${this.currentAccountPhone} ${this.currentAccountName}`
  }

  customPhone() {
    if (this.countdown.isLocked) return
    if (!this.isListed) return this.list(() => this.customPhone())
    if (!this.administrators.length) {
      const content = this.i18n.get('administrator_login.noLicencTip', '当前不存在授权人。')
      return this.message.broadcast({ content })
    }
    this.message.actionsheet({
      buttons: this.administrators.map(({ PHONE_NUMBER, NAME }) => ({ text: `${PHONE_NUMBER} ${NAME}` })),
      cancelButton: true,
      onClick: (index) => index >= 0 && this.currentAuthorizedAccount(this.administrators[index]),
    })
  }
  currentAuthorizedAccount({ PHONE_NUMBER, NAME }: Required<AuthorizedPerson>) {
    this.currentAccountPhone = PHONE_NUMBER
    this.currentAccountName = NAME
  }

  getValiteCode() {
    const { countdown, currentAccountPhone } = this
    if (!this.phones.getValiteCode(currentAccountPhone)) return
    countdown.lock()
    this.service.sendRegCheckCodeActionC(
      currentAccountPhone,
      ({ data }) => countdown.startForCode(data),
      () => countdown.release(),
    )
    this.messageReader.getMessage((code) => (this.info.identifyingCode = code))
  }

  directLogin() {
    // The login has succeeded already, only the patient could not be read.
    if (!this.service.isAdministrator) return this.sending.start(() => this.login.getSelectCustomInfo())
    const { userAccount: userCode, identifyingCode: securityCode } = this.info
    const data = { phoneNumber: this.currentAccountPhone, securityCode, userCode }
    this.sending.start(() => this.service.doLogin(data, () => this.login.afterLogin()))
  }
}

VumoModule()
  .group('vumo.helvaran.center.administrator_login.controller')
  .type('controller')
  .name('AdministratorLogin')
  .params([
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'VumoDeviceMsgService',
    'LoginService',
    'AddCustomPatientService',
    'AdministratorLoginService',
  ])
  .action((...services) => new AdministratorLogin(...services))
  .build()
