import { Current } from '@/common/Current'
import { AppConfig } from '@/app/AppConfig'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode, isOn, isSameId } from '@/common/flags'
import type { KeepsPerson } from '@/common/person'
import type { HospitalInfo, UrlInfoParams } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from '../center/CustomPatientService'
import { ConsultDoctorMainService, type NewStatus } from '../consultation/ConsultDoctorMainService'
import { HomeService } from '../home/HomeService'
import { MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'
import { PatientsGroupMessageService } from '../patients_group/PatientsGroupMessageService'
import {
  type MarketingPicture,
  PrecisionMarketingService,
} from '../precisionMarketing/PrecisionMarketingService'
import { HospitalSelectorService, type KnownHospital } from './HospitalSelectorService'
import { HospitalService } from './HospitalService'
import { PopUpNotices } from './PopUpNotices'

const { STORAGE_CACHE } = CACHE_CONSTANTS
/** The home tab's number among the pages with a marketing picture. */
const MARKETING_PAGE = 2

/** What the home tab learns from the server; its code comes once the stored hospital is to be seen. */
export class HomeNewsService extends Live implements KeepsPerson {
  pictureData: MarketingPicture | null = null
  /** There is an emergency call where the device is. */
  showHelpAtOnce = false
  userPhoto = ''
  newActions: NewStatus = {}

  constructor(
    private readonly current: Current,
    readonly notices: PopUpNotices,
    private readonly caches: CacheServiceBus,
    private readonly http: HttpServiceBus,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly hospitals: HospitalService,
    private readonly selector: HospitalSelectorService,
    private readonly patients: CustomPatientService,
    private readonly home: HomeService,
    private readonly cities: MultipleQueryCityService,
    private readonly marketing: PrecisionMarketingService,
    private readonly doctors: ConsultDoctorMainService,
    private readonly groupMessages: PatientsGroupMessageService,
  ) {
    super()
  }

  get newPosts() {
    return Number(this.newActions.momentsSum) || 0
  }

  forgetPerson() {
    this.userPhoto = ''
    this.newActions = {}
  }

  /** A clinic that was visited has left its settings and another card behind. */
  returnFromClinic() {
    this.patients.loseCards()
    this.syncHospital(undefined, false)
  }

  /** With every visit. */
  load() {
    const isFirst = !this.home.isSyncHospitalData
    this.home.isSyncHospitalData = true
    const wanted = this.launchHospital
    // The start itself has asked for the hospital that the address names.
    if (wanted && !isFirst) this.switchToLaunchHospital(wanted)
    else if (!wanted && isFirst) this.http.inBackground(() => this.syncHospital())
    this.loadProfile()
    this.loadCounts()
    this.offerHelp()
  }

  refresh(onSettled: () => void) {
    this.loadCounts()
    this.syncHospital(onSettled)
  }

  toPMdetial() {
    if (this.pictureData) this.marketing.openPicture(MARKETING_PAGE, this.pictureData)
  }
  /** From now on the doctors' new posts count as seen. */
  viewComment() {
    const actions = this.newActions
    this.newActions = {}
    this.doctors.markSeen()
    this.router.go('new_actions', { actions })
  }

  /** The hospital to show, named by the address that opened the app, as long as it could not be shown. */
  private get launchHospital(): UrlInfoParams | null {
    const launch = this.current.launch
    const isNamed = launch.hospitalID && isCode(launch.businessType, 0)
    if (!isNamed || isSameId(launch.hospitalID, this.current.hospital.id)) return null
    return this.selector.closed.has(String(launch.hospitalID)) ? null : launch
  }
  private switchToLaunchHospital(launch: UrlInfoParams) {
    this.hospitals.queryCurrentHospital(launch, ({ data }) => {
      const row = data?.rows?.[0]
      if (row) this.selector.selectHospital(row)
    })
  }

  /** Brings the stored hospital up to date without a sign of it. */
  private syncHospital(onSettled?: () => void, keepsPatient = true) {
    const { hospital } = this.current
    if (!hospital.id) return onSettled?.()
    const update = (record: HospitalInfo & KnownHospital) => {
      // Another one may have been chosen while more was asked about this one.
      if (this.current.hospital.id !== hospital.id) return onSettled?.()
      this.selector.refresh(record, { isRefresh: keepsPatient, onSettled })
    }
    if (hospital.level && isKnown(hospital.mainPageFlag)) update(hospital)
    else this.home.getHospitalLevel(hospital.id, (row) => update({ ...hospital, ...row }))
  }

  loadMarketing() {
    const hospitalId = this.current.hospital.id
    this.pictureData = null
    this.http.inBackground(() =>
      this.marketing.queryPMPicture(MARKETING_PAGE, 0, 2, (reply) => {
        if (this.current.hospital.id === hospitalId) this.pictureData = this.marketing.pictureOf(reply)
      }),
    )
  }

  /** The photo of the logged-in user, and how many new posts the doctors have written. */
  loadProfile() {
    const profile = this.storage.get<{ userPhoto?: string }>(STORAGE_CACHE.USER_ACT_INFO)
    this.userPhoto = profile?.userPhoto ?? ''
    if (this.hospitals.hasLogin) this.doctors.getNewStatus((status) => (this.newActions = status))
  }

  /** Unread messages, and the switch that says who counts them. */
  private loadCounts() {
    const { appScope, home } = this
    appScope.noticeNum = 0
    appScope.unreadMessageCount = 0
    const hasPatient = !!this.current.patient.USER_VS_ID
    const waits = AppConfig.BRANCH_VERSION === '00' && appScope.IS_SHELL_LOAD
    if (hasPatient && !waits) home.loadMessageNum()
    this.http.inBackground(() =>
      home.getNetParams((...values) => {
        const hasGroups = isOn(values[7])
        this.storage.set(STORAGE_CACHE.PATIENTS_GROUP_SWITCH, hasGroups)
        if (!hasPatient || !waits) return
        if (hasGroups) this.groupMessages.loadUnreadMessageNum(undefined, 1800)
        else home.loadMessageNum()
      }),
    )
  }

  private offerHelp() {
    this.home.getUserLocationInfo((city) => {
      if (!city) return
      this.cities.queryShowHelp(city.CITY_CODE, city.PLACE_CODE ?? '', ({ ShowHelp }) => {
        this.showHelpAtOnce = isOn(ShowHelp)
      })
    })
  }

  private get storage() {
    return this.caches.getStorageCache()
  }
}

const isKnown = (value: unknown) => !['undefined', 'null', ''].includes(String(value))

declare module '@/screen_framework/injector' {
  interface Injectables {
    HomeNewsService: HomeNewsService
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.home_news.service')
  .type('service')
  .name('HomeNewsService')
  .params([
    'Current',
    'PopUpNotices',
    'CacheServiceBus',
    'HttpServiceBus',
    'Router',
    'AppScope',
    'HospitalService',
    'HospitalSelectorService',
    'CustomPatientService',
    'HomeService',
    'MultipleQueryCityService',
    'PrecisionMarketingService',
    'ConsultDoctorMainService',
    'PatientsGroupMessageService',
  ])
  .action((...services) => new HomeNewsService(...services))
  .build()
