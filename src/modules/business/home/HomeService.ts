import type { CityRecord, Code, CurrentUserRecord, HospitalRow } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** An advert page for `homeWeb`. */
export interface AdvData {
  /** Page address. */
  ADV_LOCAL?: string
  ADV_NAME?: string
  ADV_SHARE?: boolean
  ADV_SHARE_TITLE?: string
  ADV_SHARE_DESC?: string
  ADV_ID?: string
}

export interface AdvertSlide {
  id?: string
  url: string
  web_url?: string
  adv_name?: string
  /** 2: the insurance advert. */
  adv_class?: Code
  adv_share?: Code | boolean
  adv_share_title?: string
  adv_share_desc?: string
}

export interface AdvertRecord {
  ADV_ID: string
  ADV_URL: string
  ADV_LOCAL?: string
  ADV_NAME?: string
  ADV_CLASS?: Code
  ADV_IS_SHARE?: Code | boolean
  ADV_SHARE_TITLE?: string
  ADV_SHARE_DESCRIBE?: string
}

/** System-wide switches ("1" on) and page addresses. */
export type NetParams = [
  networkSwitch: Code,
  diagnosisSwitch: Code,
  diagnosisUrl: string,
  diagnosisUrlWeixin: string,
  cusServiceUrl: string,
  secureKey: string,
  cusServiceSwitch: Code,
  patientsGroupSwitch: Code,
  riskSwitch: string,
  riskUrl: string,
  riskUrlWeixin: string,
  healthUrl: string,
]

export interface InsuranceQuery {
  source: string
  way: string
  insurancePage: string
  riskCode?: string
}

/** What the home and health tabs share, and what they hand to the pages they open. */
export class HomeService extends Live {
  /** Page mode of `homeWeb`: 1 to 6 a service, anything else the advert in `ADV_DATA`. */
  withTheDiagnosis: number | false = false
  cusServiceUrl = ''
  secureKey = ''
  intelligentGuideUrl = ''
  ADV_DATA: AdvData = {}
  queryWebConfig = { advName: '', openUrl: '' }
  insuranceWeb: { url: string; page?: string } = { url: '', page: '' }
  /** The visit date chosen first, "YYYY/MM/DD". */
  selDateStr?: string | null
  /** The state that began a booking with the date. */
  goState?: string
  /** The hospital chooser leads on into booking. */
  isFromAppoint = false
  /** The stored hospital has been brought up to date in this run. */
  isSyncHospitalData = false

  /** Stores the empty hospital when none is stored. */
  init() {}
  /** null when the device could not be located. */
  getUserLocationInfo(_onCity: (city: CityRecord | null) => void) {}
  queryCityByName(_city: string, _district: string, _onCity: (city: CityRecord | null) => void) {}
  getNetParams(_onValues?: (...values: NetParams) => void) {}
  loadMessageNum() {}
  loadHomeAdv(_onSlides: (slides: AdvertSlide[]) => void) {}
  setHomeAdv(_adverts?: AdvertRecord[]): AdvertSlide[] {
    return []
  }
  /** null when the server does not know it. */
  getHospitalLevel(
    _hospitalId: string,
    _onLevel: (hospital: Pick<HospitalRow, 'HOSPITAL_LEVEL' | 'C_MAINPAGEFLAG'> | null) => void,
  ) {}
  isWeiXin() {
    return navigator.userAgent.toLowerCase().includes('micromessenger')
  }
  getInsurancePageUrl(
    _query: InsuranceQuery,
    _user: CurrentUserRecord | null,
    _onAddress: (address: string) => void,
  ) {}
  openInsurancePage() {}
  getRiskUrl(_address: string, _user?: CurrentUserRecord | null): string | undefined {
    return undefined
  }
  goQueueView() {}
  /** Leads through the choice of a hospital into its booking. */
  goToAppointment() {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HomeService: HomeService
  }
}

VumoModule()
  .group('vumo.helvaran.home.service')
  .type('service')
  .name('HomeService')
  .action(() => new HomeService())
  .build()
