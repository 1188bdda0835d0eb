/*
 * Gathers the app's settings and the parameters that go with requests. Many parameters are
 * functions that read the caches or the device when called, so a login or another hospital counts
 * from the next request without any change here. The version and the server's address are taken
 * once, as the module loads.
 */
import { VumoCacheService } from '@/vumo_framework/VumoCacheService'
import { plugins } from '@/screen_framework/plugins'
import type { CurrentUserRecord, HospitalInfo } from '@/common/records'
import { CACHE_CONSTANTS } from './CACHE_CONSTANTS'
import { DeploymentConfig } from './DeploymentConfig'

const caches = new VumoCacheService()
const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const memory = <T = string>(key: string) => caches.getMemoryCache().get<T>(key)
const storage = <T = string>(key: string) => caches.getStorageCache().get<T>(key)

/**
 * Gives null while no user record is cached.
 */
const userId = () => memory<CurrentUserRecord>(MEMORY_CACHE.CURRENT_USER_RECORD)?.USER_ID ?? null
const userSource = () => memory(MEMORY_CACHE.CURRENT_USER_SOURCE) ?? '0'
const systems: Record<string, string> = { Android: '1', iOS: '2' }

/** Parameters that every request carries; functions are asked when it is sent. */
const default_params: Record<string, unknown> = {
  loc: 'c',
  opVersion: DeploymentConfig.VERSION,
  APPOINT_SOURCE: userSource,
  isLogin: () => memory(MEMORY_CACHE.IS_LOGIN),
  operateCurrent_UserId: userId,
  operateUserSource: userSource,
  hospitalID: () => storage<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)?.id ?? null,
  USER_ID: userId,
  USER_VS_ID: () => memory<{ USER_VS_ID?: string }>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)?.USER_VS_ID ?? null,
  APP_UUID: () => storage(STORAGE_CACHE.APP_UUID),
  CHANNEL_ID: () => memory(MEMORY_CACHE.CHANNEL_ID) ?? '',
  PHONETYPE: () => plugins().device?.model ?? '',
  PHONEVERSIONNUM: () => plugins().device?.version ?? '',
  // "Android" gives "1" and "iOS" gives "2"; another platform, or no device at all as in a plain
  // browser, gives "0".
  PHONEOPERATINGSYS: () => systems[plugins().device?.platform ?? ''] ?? '0',
  PUBLIC_SERVICE_TYPE: () => memory(MEMORY_CACHE.CURRENT_USER_PUBLIC_SERVER_TYPE),
  IMEI_ID: () => plugins().device?.uuid ?? '',
  // Reads the raw text, past the storage cache. `||` also turns an empty text into null, which
  // `??` would keep.
  LANG_TYPE: () => localStorage.getItem(STORAGE_CACHE.LANG_TYPE) || null,
  CHECK_USER: () => memory(MEMORY_CACHE.CHECK_USER) || null,
}

/**
 * `SERVER_URL` keeps the text it had at load time, while `SERVER_URL_REGISTRY` is the deployment's
 * own object and shows later changes to its entries.
 */
export const AppConfig = {
  VERSION: DeploymentConfig.VERSION,
  /** The edition of load time; a switch at run time changes `DeploymentConfig` only. */
  BRANCH_VERSION: DeploymentConfig.BRANCH_VER_CODE,
  SERVER_URL_REGISTRY: DeploymentConfig.SERVER_URL_REGISTRY,
  SERVER_URL: DeploymentConfig.SERVER_URL_REGISTRY.default,
  SERVICE_BUS: { http: { default_params } },
  MODE: (import.meta.env.HV_MODE === 'DEV' ? 'DEV' : 'DEPLOYMENT') as 'DEV' | 'DEPLOYMENT',
  LOG_LEVEL: 'ERROR',
}
