import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { isOn } from '@/common/flags'
import { isDataBlank } from '@/common/identity'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CenterService } from '../center/CenterService'
import { type AdvertSlide, HomeService, type NetParams } from '../home/HomeService'
import { MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'
import {
  type MarketingPicture,
  PrecisionMarketingService,
} from '../precisionMarketing/PrecisionMarketingService'
import { NurseService } from './NurseService'

interface HealthSlide extends AdvertSlide {
  marketing?: MarketingPicture
}

const { MEMORY_CACHE } = CACHE_CONSTANTS
const STATE = 'health->MAIN_TAB'
/** The tab's number among the pages with a marketing picture, and the kind of picture there. */
const MARKETING_PAGE = 3
const MARKETING_PICTURE = 6

/** Health services around the user, beyond a single hospital. */
export class HealthController extends Scope {
  userSource = ''
  withDiagnosis = false
  cusService = false
  withMyInsurance = false
  /** There is an emergency call where the device is. */
  showHelpAtOnce = false
  /** null until it is known whether there are any. */
  private adverts: AdvertSlide[] | null = null
  private pictureData: MarketingPicture | null = null

  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly monitor: OperationMonitor,
    listeners: VumoListenerRegister,
    private readonly nurses: NurseService,
    private readonly home: HomeService,
    private readonly center: CenterService,
    private readonly cities: MultipleQueryCityService,
    private readonly marketing: PrecisionMarketingService,
  ) {
    super()
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
  }

  private enter() {
    this.userSource = String(this.memory.get(MEMORY_CACHE.CURRENT_USER_SOURCE) ?? '')
    this.home.getNetParams((...values) => this.showEntries(values))
    this.home.getUserLocationInfo((city) => {
      if (!city) return
      this.cities.queryShowHelp(city.CITY_CODE, city.PLACE_CODE ?? '', ({ ShowHelp }) => {
        this.showHelpAtOnce = isOn(ShowHelp)
      })
    })
    const show = (slides: AdvertSlide[]) => (this.adverts = slides)
    const known = this.memory.get<AdvertSlide[]>(MEMORY_CACHE.HOME_ADV)
    if (known) show(known)
    else this.home.loadHomeAdv(show, () => show([]))
    this.marketing.queryPMPicture(MARKETING_PAGE, 1, MARKETING_PICTURE, (reply) => {
      this.pictureData = this.marketing.pictureOf(reply)
    })
  }

  private showEntries(values: NetParams) {
    const [, diagnosisSwitch, diagnosisUrl, diagnosisUrlWeixin] = values
    const [cusServiceUrl, secureKey, cusServiceSwitch] = values.slice(4)
    const hasAccompany = isOn(diagnosisSwitch) && !!diagnosisUrl && !!diagnosisUrlWeixin
    const isElsewhere = this.userSource === '4001' || DeploymentConfig.BRANCH_VER_CODE === '03'
    this.withDiagnosis = hasAccompany && !isElsewhere
    this.cusService = isOn(cusServiceSwitch) && !isDataBlank(cusServiceUrl) && !isDataBlank(secureKey)
    this.withMyInsurance = this.center.offerInsurance(values[8], values[9], values[10])
  }

  get openUrl() {
    const { HEALTH_URL } = this.home
    return HEALTH_URL && `${HEALTH_URL}appInsetHealthInfo/`
  }
  get nurseEntries() {
    return this.nurses.entries(this)
  }

  // Pictures

  get slideboxData(): HealthSlide[] {
    const { pictureData: marketing } = this
    const adverts = this.adverts ?? []
    if (!marketing) return adverts
    const { ADV_ID, PICTURE, TITLE } = marketing
    return [{ id: ADV_ID, url: PICTURE, adv_name: TITLE, marketing }, ...adverts]
  }
  get hasPictures() {
    return !this.adverts || !!this.slideboxData.length
  }

  viewHospitalDetail({ id, url, web_url, adv_name, marketing, ...slide }: HealthSlide) {
    if (DeploymentConfig.BRANCH_VER_CODE !== '00') return
    const [, file] = /([^/?#]+)\.\w+$/.exec(url) ?? []
    if (file) this.monitor.record(file)
    this.monitor.record('viewHospitalDetail')
    if (Number(slide.adv_class) === 2) return this.home.openInsurancePage()
    if (marketing) return this.marketing.openPicture(MARKETING_PAGE, marketing)

    const [screen] = DeploymentConfig.ADVERT_SCREENS.find(([, address]) => address === web_url) ?? []
    if (screen === 'consult_doctor_main') return this.consultDoctor()
    if (screen === 'spring' || screen === 'crowdFunding') this.monitor.record(screen)
    if (screen) return void this.router.goTo(screen)
    if (!web_url) return void this.router.go('homeHtml', { ADV_DATA: { ADV_NAME: adv_name, ADV_ID: id } })
    const ADV_DATA = {
      ADV_LOCAL: web_url,
      ADV_NAME: adv_name,
      ADV_SHARE: isOn(slide.adv_share),
      ADV_SHARE_TITLE: slide.adv_share_title,
      ADV_SHARE_DESC: slide.adv_share_desc,
    }
    this.router.go('homeWeb', { ADV_DATA })
  }

  // Entries

  goNurseService() {
    this.monitor.record('nurseService')
    const { userSource, withDiagnosis, cusService } = this
    if (!this.nurseEntries.length) {
      const content = this.i18n.get('health->MAIN_TAB.notAvailable', '该功能暂不可用')
      return this.message.broadcast({ content })
    }
    this.router.go('health_nurse_service', { userSource, withDiagnosis, cusService })
  }
  goToConsultDoctor() {
    this.monitor.record('consultDoctor')
    this.consultDoctor()
  }
  private consultDoctor() {
    this.router.go('consult_doctor_main')
  }
  HealthInsurance() {
    this.monitor.record('myInsurance')
    if (this.current.isLoggedIn) this.center.openInsurance('health')
    else this.router.go('login')
  }
  goToNetWorkClinic() {
    this.monitor.record('netWorkClinic')
    this.router.go('network_clinic_dl')
  }
  goTriageMain() {
    this.monitor.record('triageMain')
    this.router.go('triageMain')
  }
  goToSurroundingHospital() {
    this.monitor.record('surroundingHospital')
    this.router.go('surrounding_hospital')
  }
  goToHealthManage() {
    this.router.go('health_manage')
  }
  goForHelp() {
    this.router.go('callAmbulance')
  }
  healthMore() {
    this.monitor.record('healthMore')
    this.router.go('health_consultation_list')
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }
}

VumoModule()
  .group('vumo.helvaran.health.serve.controller')
  .type('controller')
  .name('HealthController')
  .params([
    'Current',
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'OperationMonitor',
    'VumoListenerRegister',
    'NurseService',
    'HomeService',
    'CenterService',
    'MultipleQueryCityService',
    'PrecisionMarketingService',
  ])
  .action((...services) => new HealthController(...services))
  .build()
