import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { VumoCacheService } from '@/vumo_framework/VumoCacheService'
import type { HospitalInfo } from '@/common/records'
import type { HomeData } from './HospitalService'

const { HOSPITAL_TYPE, OLD_HOSPITAL_INFO, OLD_HOME_DATA, HOSPITAL_INFO, HOME_DATA } =
  CACHE_CONSTANTS.STORAGE_CACHE

/** A clinic is the current hospital only while it is visited: true when the user's own one has taken its place. */
export function leaveClinic(caches: VumoCacheService) {
  const storage = caches.getStorageCache()
  if (storage.get<{ type?: string }>(HOSPITAL_TYPE)?.type !== '0') return false
  storage.set(HOSPITAL_TYPE, { type: '1' })
  const hospital = storage.get<HospitalInfo>(OLD_HOSPITAL_INFO)
  if (!hospital?.id) return false
  storage.set(HOSPITAL_INFO, hospital)
  storage.set(HOME_DATA, storage.get<HomeData>(OLD_HOME_DATA))
  return true
}
