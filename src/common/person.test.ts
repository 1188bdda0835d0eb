import { expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { VumoCacheService } from '@/vumo_framework/VumoCacheService'
import { endLogin } from './person'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS

/** Gives every key a value, ends the login and names the keys that still have theirs. */
function outliving(part: 'getMemoryCache' | 'getStorageCache', keys: Record<string, string>) {
  const caches = new VumoCacheService()
  for (const key of Object.values(keys)) caches[part]().set(key, 'somebody')
  endLogin(caches)
  return Object.values(keys).filter((key) => caches[part]().get(key) === 'somebody')
}

// Whoever adds a key decides here whether the next user may find it.
it('only what belongs to the phone, the hospital or the link outlives a log-off', () => {
  const M = MEMORY_CACHE
  expect(outliving('getMemoryCache', MEMORY_CACHE)).toEqual([
    ...[M.PHONE_TYPE, M.VERSION_NUM, M.OPERATING_SYS],
    ...[
      M.CURRENT_USER_SOURCE,
      M.CURRENT_USER_OPEN_ID,
      M.CURRENT_USER_PUBLIC_SERVER_TYPE,
      M.TOKEN_4_FULL_CHECK,
    ],
    ...[M.QUEUE_JUMP_VIEW, M.CHANNEL_ID, M.HOME_ADV, M.PROVINCE_LIST, M.CITY_LIST, M.HOSPITAL_LIST],
    ...[M.WX_OPEN_ID, M.IS_CLOSE_HOSPITAL, M.CURRENT_VIEW_ROUTER],
    ...[M.NO_LOGIN_AND_PATIENT, M.WX_OPEN_PATIENT, M.GROUP_HOSPITAL_FLAG, M.TOLK_WX_FLAG],
    M.HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN,
  ])
  const S = STORAGE_CACHE
  expect(outliving('getStorageCache', STORAGE_CACHE)).toEqual([
    ...[S.REMEMBER_PWD, S.AUTO_LOGIN, S.LOGIN_TYPE, S.THIRD_LOGIN_TYPE, S.CURRENT_UNIQUE_HOSPITAL_ID],
    ...[S.HOSPITAL_INFO, S.OLD_HOSPITAL_INFO, S.OLD_HOME_DATA, S.HOSPITAL_TYPE, S.CURR_HOSPITAL_VAH],
    ...[S.HOME_DATA, S.LAST_PROVINCE_CITY_INFO, S.LOAD_CURRENT_CITY_INFO, S.APP_UUID, S.DEPT_INFO],
    ...[S.BELL_POSITION, S.BELL_POSITION1, S.LANG_TYPE],
    // What was sent or paid and not answered: nobody may do it twice.
    ...[S.PAY_TRADE_NO, S.PAYMENTS_BEGUN, S.UNANSWERED],
    ...[S.HAS_SELECT_UYG, S.USER_OPERATION_RECORDS, S.RECOMMEND_GROUP, S.STICK],
    ...[S.PATIENTS_GROUP_UPGRADE_URL, S.PATIENTS_GROUP_SWITCH, S.SERVER_TIME],
    ...[S.RISK_PROMOTION_FIRST_SHOW, S.RISK_PROMOTION_START_TIME_LIST, S.LOGIN_TIME, S.USERFLAG, S.PWDFLAG],
  ])
})

it('other tabs hear of a log-off only once nothing is left for them to show', () => {
  const caches = new VumoCacheService()
  const storage = caches.getStorageCache()
  const { USER_ID, PWD, SESSION_LIST } = STORAGE_CACHE
  for (const key of [USER_ID, PWD, SESSION_LIST]) storage.set(key, 'somebody')
  const left: unknown[] = []
  const remove = storage.remove.bind(storage)
  vi.spyOn(storage, 'remove').mockImplementation((key) => {
    if (key === USER_ID) left.push(storage.get(PWD), storage.get(SESSION_LIST))
    remove(key)
  })
  vi.spyOn(caches, 'getStorageCache').mockReturnValue(storage)
  endLogin(caches)
  expect(left).toEqual(['', null])
})
