/*
 * Answers which clinic is being visited. A row held in memory comes first; without one, the row is
 * put together from the current hospital and its type in the storage cache, so the answer outlives
 * a reload. Nothing is written here: the cache entries and the row in memory are set from
 * elsewhere.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { HospitalInfo, HospitalRow } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { NearbyHospitalRow } from './NearbyHospitalService'

const { STORAGE_CACHE } = CACHE_CONSTANTS

export type NearbyClinic = HospitalRow & Pick<NearbyHospitalRow, 'HOSPITAL_TYPE'>

/** The clinic that is visited. */
export class HomeClinicService extends Live {
  clinicInfo: NearbyClinic | null = null

  constructor(private readonly caches: CacheServiceBus) {
    super()
  }

  /** Also after the page was loaded anew, as long as the clinic is the current hospital. */
  get clinic(): NearbyClinic | null {
    // This row wins without a look at the cache, so whoever sets it decides the answer until it is
    // null again.
    if (this.clinicInfo) return this.clinicInfo
    const storage = this.caches.getStorageCache()
    const current = storage.get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
    const type = storage.get<{ type?: string }>(STORAGE_CACHE.HOSPITAL_TYPE)?.type
    // The comparison is strict: a stored { type: '1' }, or no stored type, gives null even where
    // the hospital has an id.
    if (!current?.id || type !== '0') return null
    return {
      HOSPITAL_TYPE: type,
      HOSPITAL_ID: current.id,
      HOSPITAL_NAME: current.name,
      MAILING_ADDRESS: current.address,
      PROVINCE_CODE: current.provinceCode,
      PROVINCE_NAME: current.provinceName,
      CITY_CODE: current.cityCode,
      CITY_NAME: current.cityName,
    }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HomeClinicService: HomeClinicService
  }
}

VumoModule()
  .group('vumo.helvaran.homeClinic.service')
  .type('service')
  .name('HomeClinicService')
  .params(['CacheServiceBus'])
  .action((...services) => new HomeClinicService(...services))
  .build()
