import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import { followPerson } from '@/common/follow_person'
import { AppConfig } from '@/app/AppConfig'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { UserFilterDef } from '@/app/filters/UserFilterDef'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { isDataBlank } from '@/common/identity'
import type { CurrentUserRecord, CustomPatient } from '@/common/records'
import { ScrollArea } from '@/common/ScrollArea'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type Timer, VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { LoginService } from '../login/LoginService'
import { ClinicPaymentReviseService } from '../my_wallet/clinic_payment/ClinicPaymentReviseService'
import { PerpaidService } from '../my_wallet/perpaid/PerpaidService'
import { PatientCardRechargeService } from '../patient_card_recharge/PatientCardRechargeService'
import {
  type MarketingPicture,
  PrecisionMarketingService,
} from '../precisionMarketing/PrecisionMarketingService'
import { AddCustomPatientService } from './AddCustomPatientService'
import { type CenterParams, CenterService } from './CenterService'
import { CommPatientDetailService } from './CommPatientDetailService'
import { CustomPatientService } from './CustomPatientService'
import { QrCodeService } from './QrCodeService'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const STATE = 'center->MAIN_TAB'
/** The centre's number among the pages with a marketing picture, and the kind of picture there. */
const MARKETING = 8

/** The user, the patient they act for, and the way to all that is theirs. */
export class CenterController extends Scope {
  user: CurrentUserRecord | null = null
  currentCustomPatient: CustomPatient = {}
  /** There is a current patient. */
  havePeople = false
  /** 2: nobody is logged in; false: it is not known yet whether there is a patient. */
  isTimeNotPatient: boolean | 2 = false
  /** Which entries there are beside those that everybody has. */
  withMyInsurance = false
  riskPromotionShow = false
  cashBackIsShow = false
  healthArchive = false
  electronicHealthCardRhcmIsopen = false
  pictureData: MarketingPicture | null = null
  private readonly page = new ScrollArea(this)

  private timer?: Timer

  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly utils: VumoUtilsService,
    private readonly filters: FilterChainInvoker,
    private readonly monitor: OperationMonitor,
    listeners: VumoListenerRegister,
    private readonly service: CenterService,
    private readonly patients: CustomPatientService,
    private readonly login: LoginService,
    private readonly loginGate: UserFilterDef,
    private readonly detail: CommPatientDetailService,
    private readonly adding: AddCustomPatientService,
    private readonly qrCodes: QrCodeService,
    private readonly marketing: PrecisionMarketingService,
    private readonly topUp: PatientCardRechargeService,
    private readonly bills: ClinicPaymentReviseService,
    private readonly deposits: PerpaidService,
  ) {
    super()
    marketing.queryPMPicture(MARKETING, 1, MARKETING, (reply) => {
      this.pictureData = marketing.pictureOf(reply)
    })
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({ focus: STATE, when: 'LEAVE', action: () => this.stopLooking() })
    this.$onDestroy(() => this.stopLooking())
    // A tap would open the record of the one before.
    followPerson({ forget: () => this.showPatient(false), load: () => this.look(true) })
  }

  private enter() {
    this.page.toTop()
    this.service.getNetParams((params) => this.showEntries(params))
    this.stopLooking()
    this.timer = this.utils.interval({ action: () => this.look(), time: 1000 })
    this.look(true)
  }
  private stopLooking() {
    this.utils.cancelInterval(this.timer)
  }

  // The user and the patient

  /**
   * A login or a choice of patient may come to its end while the page is shown. It shows copies: the records
   * themselves are given new contents, which no template notices.
   */
  private look(isEntering = false) {
    const user = this.current.user
    const patient = this.current.patient
    const isNew = isEntering || !isSameId(user.USER_ID, this.user?.USER_ID)
    this.user = user.USER_ID ? { ...user } : null
    if (!this.user) this.showPatient(2)
    else if (patient.USER_VS_ID) this.showPatient(true, patient)
    else if (isNew || this.havePeople) this.queryCustomPatient()
  }

  /** Also called when a patient was added from here. */
  queryCustomPatient() {
    if (!this.user) return
    this.showPatient(false)
    this.patients.renew({
      onDone: () => {
        const { patient } = this.current
        this.showPatient(true, patient.USER_VS_ID ? patient : undefined)
      },
    })
  }

  private showPatient(isKnown: boolean | 2, patient?: CustomPatient) {
    this.isTimeNotPatient = isKnown
    this.havePeople = !!patient
    this.currentCustomPatient = { ...patient }
  }

  /** Stands for a missing picture. */
  get nameShow() {
    return this.currentCustomPatient.OFTEN_NAME?.slice(-1) ?? ''
  }

  toLogin() {
    const host = this.loginGate.partnerHost
    if (host) return host.login()
    this.router.go('login')
  }
  editCurrentPatient() {
    this.detail.editPatient(this.currentCustomPatient)
  }
  addPatient() {
    this.monitor.record('addPatient', STATE)
    this.adding.openFor(this, { phone: this.user?.PHONE_NUMBER, onAdded: () => this.queryCustomPatient() })
  }

  // The entries

  private showEntries(params: CenterParams) {
    const { RISK_SWITCH, RISK_URL, RISK_URL_WEIXIN, ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN } = params
    this.withMyInsurance = this.service.offerInsurance(RISK_SWITCH, RISK_URL, RISK_URL_WEIXIN)

    const rebates = [
      params.IS_HOSPITAL_CLINIC_REBATE,
      params.IS_PATIENT_CARD_REBATE,
      params.IS_HOSPITAL_PREFEE_REBATE,
    ]
    this.cashBackIsShow = rebates.some((value) => String(value) === 'true')
    // The regional edition has a switch of its own.
    const isRegional = AppConfig.BRANCH_VERSION === '03'
    this.healthArchive = isOne(isRegional ? params.HEARTH_ARCHIVE_VARNEL : params.HEARTH_ARCHIVE_APP)

    this.notePromotion(params.RISK_PROMOTION_START_TIME)
    const isNews = isOne(this.storage.get(STORAGE_CACHE.RISK_PROMOTION_FIRST_SHOW))
    this.riskPromotionShow = isOne(params.RISK_PROMOTION_SWITCH) && isNews

    const isOfHospital = this.memory.get(MEMORY_CACHE.HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN)
    const serviceType = this.memory.get<string>(MEMORY_CACHE.CURRENT_USER_PUBLIC_SERVER_TYPE) ?? ''
    this.electronicHealthCardRhcmIsopen =
      isOne(ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN) &&
      (isOne(isOfHospital) || String(isOfHospital) === 'true') &&
      DeploymentConfig.HEALTH_CARD_SERVICE_TYPES.includes(serviceType)
  }

  /** Each promotion of the insurance is announced once. */
  private notePromotion(startTime?: unknown) {
    const start = isDataBlank(startTime) ? '' : String(startTime).replace(/\s/g, '')
    const { RISK_PROMOTION_START_TIME_LIST: LIST, RISK_PROMOTION_FIRST_SHOW } = STORAGE_CACHE
    const stored = String(this.storage.get(LIST) ?? '')
    const announced = stored === LIST ? '' : stored
    if (!start || announced.includes(start)) return
    this.storage.set(LIST, announced ? `${announced},${start}` : start)
    this.storage.set(RISK_PROMOTION_FIRST_SHOW, '1')
  }

  /** For entries that need nothing handed over. */
  go(state: string) {
    this.router.goTo(state)
  }
  goToAddresses() {
    this.router.go('address_manage', { ROUTER: 'center' })
  }

  myQRCode() {
    this.qrCodes.openQrCode()
  }
  goToPatientRecharge() {
    this.topUp.open()
  }
  goToClinicPayment() {
    this.bills.isMedicalInsurance(undefined, (state) => this.router.go(state))
  }
  goToPerpaid() {
    this.filters.invokeChain({
      id: 'USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_FILTER',
      token: STATE,
      onFinash: () => this.deposits.loadPermission(),
    })
  }
  goMyHid() {
    this.router.go('rush_clinic_record_list_new', { rush_type: 1 })
  }
  goMyHealth() {
    this.router.go('my_health_archive', { BACK_ID: 'my_personal_information' })
  }
  goToMyHealth() {
    this.router.go('my_healthy')
  }

  /** The user takes part in consultations between doctors. */
  get hasMDTorRPP() {
    const kinds = this.login.MDT_AND_RPP
    return !!kinds && kinds !== 'NONE'
  }
  goConsulationNode() {
    this.router.go('consulationnote', this.login.MDT_AND_RPP === 'BOTH' ? { consType: 'MDT' } : {})
  }

  goMessageCenter() {
    const hasGroups = this.appScope.IS_SHELL_LOAD && this.storage.get(STORAGE_CACHE.PATIENTS_GROUP_SWITCH)
    this.router.go(hasGroups ? 'message->MAIN_TAB' : 'messagecenter')
  }
  toPMdetial() {
    if (this.pictureData) this.marketing.openPicture(MARKETING, this.pictureData)
  }

  myInsurance() {
    if (!this.current.isLoggedIn) return void this.router.go('login')
    this.storage.set(STORAGE_CACHE.RISK_PROMOTION_FIRST_SHOW, '0')
    this.riskPromotionShow = false
    this.service.openInsurance('center')
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }
  private get storage() {
    return this.caches.getStorageCache()
  }
}

const isOne = (value: unknown) => Number(value) === 1

VumoModule()
  .group('vumo.helvaran.center.controller')
  .type('controller')
  .name('CenterController')
  .params([
    'Current',
    'CacheServiceBus',
    'Router',
    'AppScope',
    'VumoUtilsService',
    'FilterChainInvoker',
    'OperationMonitor',
    'VumoListenerRegister',
    'CenterService',
    'CustomPatientService',
    'LoginService',
    'UserFilterDef',
    'CommPatientDetailService',
    'AddCustomPatientService',
    'QrCodeService',
    'PrecisionMarketingService',
    'PatientCardRechargeService',
    'ClinicPaymentReviseService',
    'PerpaidService',
  ])
  .action((...services) => new CenterController(...services))
  .build()
