import { AppConfig } from '@/app/AppConfig'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { launchQuery } from '@/app/launch_address'
import type { UrlInfoParams } from '@/common/records'
import { decodeAddress } from '@/modules/business/login/launch_text'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeForQuillonService } from './HomeForQuillonService'
import { UnionLoginService } from './UnionLoginService'
import { VarnelLoginService } from './VarnelLoginService'
import { WXByHalstedService } from './WXByHalstedService'
import { WXPublicCodeService } from './WXPublicCodeService'

const { MEMORY_CACHE: MEMORY, STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS

interface EditionPreset {
  userSource?: string
  publicServiceType: string
  hasFixedHospital?: boolean
}

/** What a partner or regional edition starts with. */
const EDITIONS: Record<string, EditionPreset | undefined> = {
  '01': { userSource: '1', publicServiceType: '1' },
  '02': { userSource: '2', publicServiceType: '040000' },
  '03': { userSource: '3', publicServiceType: '070000' },
  '04': { userSource: '4', publicServiceType: '040003' },
  '05': { userSource: '5', publicServiceType: '010002' },
  '09': { userSource: '9', publicServiceType: '010003' },
  '10': { userSource: '10', publicServiceType: '040004' },
  '11': { userSource: '11', publicServiceType: '010006' },
  '12': { userSource: '12', publicServiceType: '040005' },
  '22': { userSource: '22', publicServiceType: '040006', hasFixedHospital: true },
  '50': { publicServiceType: '040002', hasFixedHospital: true },
  '51': { publicServiceType: '010004', hasFixedHospital: true },
  '52': { publicServiceType: '010005', hasFixedHospital: true },
  '53': { publicServiceType: '040007', hasFixedHospital: true },
  '54': { userSource: '4001', publicServiceType: '040009' },
}

/** The bank whose launches carry the phone number encoded. */
const BANK_SERVICE = '070041'
/** Asks for an open id that belongs to no hospital. */
const SERVICE_WITHOUT_HOSPITAL = '020478'

/** What the address that opened the page says of the channel the user comes from. */
export class WebUrlParamsService {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly appScope: AppScope,
    private readonly unionLogin: UnionLoginService,
    private readonly quillon: HomeForQuillonService,
    private readonly varnel: VarnelLoginService,
    private readonly hospitals: WXByHalstedService,
    private readonly openIds: WXPublicCodeService,
  ) {}

  dealWithUrlParams(launch: UrlInfoParams) {
    if (launch.phoneNumber && launch.publicServiceType === BANK_SERVICE) {
      const phone = decodeAddress(launch.phoneNumber)
      launch.phoneNumber = this.decodeUrlParam(phone, DeploymentConfig.PARTNER_BANK_CHANNEL)
    }
    if (this.isNullObj(launch)) return
    if (launch.theme === 'purple') this.appScope.privateTheme = 'ozMainTheme'
    this.setChannel(launch.userSource, launch.publicServiceType)
    const { client, credentials, phoneNumber } = launch
    if (client && credentials && phoneNumber) this.unionLogin.unionLogin(launch)
  }

  /** For the page that hosts the app: the channel of the edition, then that of the launch. */
  setCacheValue(launch: UrlInfoParams) {
    const memory = this.caches.getMemoryCache()
    memory.set(MEMORY.IS_CLOSE_HOSPITAL, false)
    this.applyEdition(launch)
    if (this.isNullObj(launch)) return

    memory.set(MEMORY.URL_INFO_HOSPITAL, launch)
    memory.set(MEMORY.CURRENT_USER_OPEN_ID, launch.openid)
    this.setChannel(launch.userSource, launch.PublicServiceType)
    const { PARTNER_CLIENT_ID, PARTNER_CREDENTIAL } = DeploymentConfig
    if (launch.hospitalID) this.hospitals.getWXHospitalInfro(launch)
    else if (launch.userSource === '1') {
      const { mobile, userid, email, quillonhome, quillonhomepwd, PublicServiceType, openid } = launch
      this.quillon.FormQuillonToRegisterOrLogin(
        mobile,
        userid,
        email,
        quillonhome,
        quillonhomepwd,
        PublicServiceType,
        openid,
      )
    } else if (
      PARTNER_CLIENT_ID &&
      PARTNER_CREDENTIAL &&
      launch.client === PARTNER_CLIENT_ID &&
      launch.credentials === PARTNER_CREDENTIAL
    ) {
      DeploymentConfig.BRANCH_VER_CODE = '03'
      this.setChannel('3', '070000')
      this.varnel.receiveVarnelParams(launch)
    }
  }

  private applyEdition({ hospitalID }: UrlInfoParams) {
    const { EDITION_HOSPITAL_ID, EDITION_54_CITY } = DeploymentConfig
    const preset = EDITIONS[AppConfig.BRANCH_VERSION]
    if (!preset) return
    const { userSource, publicServiceType, hasFixedHospital } = preset
    const known = this.caches.getMemoryCache().get<string>(MEMORY.CURRENT_USER_SOURCE) ?? undefined
    this.setChannel(userSource ?? known, publicServiceType)
    // A hospital of the launch address takes the edition's place.
    if (hasFixedHospital && EDITION_HOSPITAL_ID && !hospitalID)
      this.hospitals.getWXHospitalInfro({ hospitalFilterEnable: '0', hospitalID: EDITION_HOSPITAL_ID })
    if (AppConfig.BRANCH_VERSION === '54' && EDITION_54_CITY)
      this.caches.getStorageCache().set(STORAGE.LAST_PROVINCE_CITY_INFO, EDITION_54_CITY)
  }

  private setChannel(userSource?: string, publicServiceType?: string) {
    const memory = this.caches.getMemoryCache()
    memory.set(MEMORY.CURRENT_USER_SOURCE, userSource)
    memory.set(MEMORY.CURRENT_USER_PUBLIC_SERVER_TYPE, publicServiceType)
  }

  /** Exchanges the authorisation code in the app's address for the open id that payments need. */
  getWxCode() {
    const address = location.href
    const { code } = launchQuery(address)
    const { PublicServiceType, hospitalID } = launchQuery(`?${address.split('?').pop()}#`)
    if (!code) return
    if (PublicServiceType === SERVICE_WITHOUT_HOSPITAL) this.openIds.getWxOpenId({ code })
    else if (hospitalID) this.openIds.getWxOpenId({ hospitalId: hospitalID, code })
  }

  isNullObj(record: object) {
    return !Object.keys(record).length
  }

  /** Open: how the partner bank encodes phone numbers is not known yet, so they are taken as they come. */
  decodeUrlParam(text: string, _channel: string) {
    return text
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WebUrlParamsService: WebUrlParamsService
  }
}

VumoModule()
  .group('vumo.helvaran.weburlparams.service')
  .type('service')
  .name('WebUrlParamsService')
  .params([
    'CacheServiceBus',
    'AppScope',
    'UnionLoginService',
    'HomeForQuillonService',
    'VarnelLoginService',
    'WXByHalstedService',
    'WXPublicCodeService',
  ])
  .action((...services) => new WebUrlParamsService(...services))
  .build()
