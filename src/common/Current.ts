import { markRaw } from 'vue'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  noHospital,
  type CardInfo,
  type CityRecord,
  type Code,
  type CurrentUserRecord,
  type CustomPatient,
  type HospitalInfo,
  type UrlInfoParams,
} from './records'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS

export type Aspect = 'user' | 'hospital' | 'patient' | 'card'
/** Their card may come later, and changes with each order. */
const PERSON: readonly Aspect[] = ['user', 'hospital', 'patient']

/**
 * Who uses the app now, for whom and where. Read it where it is needed, in templates too: they follow every change. What
 * nobody has chosen is an empty record.
 */
export class Current {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly appScope: AppScope,
  ) {
    // Whoever asks gets the records themselves.
    markRaw(this)
  }

  get isLoggedIn() {
    return !!this.memory(MEMORY_CACHE.IS_LOGIN)
  }
  /** The account. */
  get user(): Readonly<CurrentUserRecord> {
    return this.memory<CurrentUserRecord>(MEMORY_CACHE.CURRENT_USER_RECORD) ?? {}
  }
  /** Its `id` is empty when there is none. */
  get hospital(): Readonly<HospitalInfo> {
    return this.caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO) ?? noHospital()
  }
  /** Where the user looks for hospitals; an empty record before a city is chosen. */
  get city(): Readonly<Partial<CityRecord>> {
    return this.caches.getStorageCache().get<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO) ?? {}
  }
  /** The address that opened the app allows no other hospital. */
  get isHospitalFixed() {
    return this.appScope.isHospitalFixed
  }
  get patient(): Readonly<CustomPatient> {
    return this.memory<CustomPatient>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT) ?? {}
  }
  /** The visit card. */
  get card(): Readonly<CardInfo> {
    return this.memory<CardInfo>(MEMORY_CACHE.CURRENT_CARD_INFO) ?? {}
  }
  /** Parameters of the address that opened the app. */
  get launch(): Readonly<UrlInfoParams> {
    return this.memory<UrlInfoParams>(MEMORY_CACHE.URL_INFO_HOSPITAL) ?? {}
  }
  /** Which partner the user comes from; "0": none. */
  get userSource() {
    return String(this.memory<Code>(MEMORY_CACHE.CURRENT_USER_SOURCE) ?? '0')
  }
  /** Through which public service the user has come, such as "020000". */
  get serviceType() {
    return this.memory<string>(MEMORY_CACHE.CURRENT_USER_PUBLIC_SERVER_TYPE) ?? ''
  }

  /** Remembers account, hospital and patient, or what is named: the answer tells whether they are still the same. */
  mark(...aspects: Aspect[]): () => boolean {
    const then = this.idsOf(aspects)
    return () => this.idsOf(aspects) === then
  }
  /** Changes with them. Some servers send a number now and the same as text later. */
  idsOf(aspects: readonly Aspect[]) {
    const { USER_VS_ID, PATIENT_ID, CARD_NO } = this.card
    const all: Record<Aspect, unknown[]> = {
      user: [this.user.USER_ID],
      hospital: [this.hospital.id],
      patient: [this.patient.USER_VS_ID],
      card: [USER_VS_ID, PATIENT_ID, CARD_NO],
    }
    const ids = (aspects.length ? aspects : PERSON).map((aspect) => all[aspect])
    return JSON.stringify(ids.flat().map((id) => String(id ?? '')))
  }

  /** For replies about a person: `action` runs only if account, hospital and patient, or what is named, are still the same. */
  whileSame<A extends unknown[]>(action: (...values: A) => void, ...aspects: Aspect[]) {
    const isSame = this.mark(...aspects)
    return (...values: A) => {
      if (isSame()) action(...values)
    }
  }

  private memory<T>(key: string) {
    return this.caches.getMemoryCache().get<T>(key)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    Current: Current
  }
}

VumoModule()
  .group('vumo.helvaran.common.current')
  .type('service')
  .name('Current')
  .params(['CacheServiceBus', 'AppScope'])
  .action((...services) => new Current(...services))
  .build()
