import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import '@/app/CacheServiceBus'
import { injector } from '@/screen_framework/injector'
import { isCode } from './flags'
import type { Code, HospitalRow } from './records'

/** A hospital by its id, once the list has come. */
export const knownHospital = (id?: Code) =>
  injector
    .get('CacheServiceBus')
    .getMemoryCache()
    .get<HospitalRow[]>(CACHE_CONSTANTS.MEMORY_CACHE.HOSPITAL_LIST)
    ?.find(({ HOSPITAL_ID }) => isCode(HOSPITAL_ID, id ?? ''))
