import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { CacheServiceBus } from '@/app/CacheServiceBus'
import type { HospitalInfo } from '@/common/records'

/**
 * Before a question about a hospital that need not be the current one: if that one is closed, its answer empties
 * the record of the current one, which the returned step brings back.
 */
export function keepHospital(caches: CacheServiceBus, asked: string) {
  const { HOSPITAL_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
  const storage = caches.getStorageCache()
  const current = storage.get<HospitalInfo>(HOSPITAL_INFO)
  return () => {
    const isEmptied = !storage.get<HospitalInfo>(HOSPITAL_INFO)?.id
    if (current && current.id !== asked && isEmptied) storage.set(HOSPITAL_INFO, current)
  }
}
