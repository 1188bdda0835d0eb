import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { CacheServiceBus } from '@/app/CacheServiceBus'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'

/** What the notice that the user has just followed is about, if it is one of these; it is handed over once. */
export function takeRushNotice<T>(caches: CacheServiceBus, ...statuses: Code[]): T | undefined {
  const memory = caches.getMemoryCache()
  const { RUSH_MESSAGE_DATA } = CACHE_CONSTANTS.MEMORY_CACHE
  const { status, pageData } = memory.get<{ status?: Code; pageData?: T }>(RUSH_MESSAGE_DATA) ?? {}
  if (!isCode(status, ...statuses) || !pageData) return undefined
  memory.remove(RUSH_MESSAGE_DATA)
  return pageData
}
