import type { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { forgetLaunchAddress } from '@/app/launch_link'
import { withoutParams } from '@/app/launch_params'
import type { UrlInfoParams } from '@/common/records'
import { NOTICES, withoutTexts } from '@/modules/business/messagecenter/bare_notices'
import type { NoticeStore } from '@/modules/business/messagecenter/notices'
import { attempt } from '@/screen_framework/exception'

const { MEMORY_CACHE: MEMORY, STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS

/** Ends the key under which the time of an identifier's last login is kept. */
export const SALT_TIME = '_KY'
/** Begins the key under which, for each messaging account, is kept until when others have read its messages. */
export const RECEIPTS = 'receipts-'

/** Everything on the device that belongs to a person rather than to the phone. */
const PERSONAL_MEMORY = [
  MEMORY.CURRENT_USER,
  MEMORY.CURRENT_PWD,
  MEMORY.CURRENT_USER_RECORD,
  MEMORY.CURRENT_RAZ_USER_TYPE,
  MEMORY.CURRENT_CUSTOM_PATIENT,
  MEMORY.CURRENT_CARD_INFO,
  MEMORY.MEDICAL_CARDNO,
  MEMORY.DOCTOR_MENUS_DATA,
  MEMORY.USER_TEMP_HOSPITAL,
  MEMORY.CURRENT_USER_ID_FROM_QUILLON,
  MEMORY.RISK_USER_OPERTER,
  MEMORY.BBC_PAY_PARAMS,
]
const PERSONAL_STORAGE = [
  STORAGE.VISITED_CLINICS,
  STORAGE.AUTHS_CODE,
  STORAGE.U_ID,
  STORAGE.USER_VS_ID_BEFORE_1001,
  STORAGE.SESSION_LIST,
  STORAGE.GROUP_ANNOUNCEMENT,
  STORAGE.UNSENT_MESSAGES,
  STORAGE.QUESTIONNAIRE_ANSWERS,
  STORAGE.CHAT_DRAFTS,
  STORAGE.HEARD_ENDS,
  STORAGE.YX_LOGIN_INFO,
  STORAGE.USER_ACT_INFO,
  STORAGE.TEL_USER_INFO,
  STORAGE.INSURANCE_USER_INFO,
  STORAGE.INPUT_CARD_INFO,
  STORAGE.CLINIC_PAYMENT_INFO,
  STORAGE.DISEASEINFO_OWNER,
  STORAGE.DISEASEINFO_NAME,
  STORAGE.DISEASEINFO_DESCRIPTION,
  STORAGE.DISEASEINFO_HISTORY,
  STORAGE.DISEASEINFO_CHOOSESHARE,
  STORAGE.DISEASEINFO_IMGLIST,
  STORAGE.BANK_CARD_ID,
  STORAGE.BANK_NAME,
  STORAGE.BANK_CARD_TYPE_F,
  STORAGE.SEARCH_HISTORIES,
  STORAGE.MEDICAL_SEARCH_HISTORIES,
  STORAGE.PROJECT_SEARCH_HISTORIES,
  // The empty patient of an account without patients is kept on the device too.
  MEMORY.CURRENT_CUSTOM_PATIENT,
]

/** A service that hands something of a person from screen to screen. */
export interface KeepsPerson {
  /** The account has logged off or changed: nobody else may see it. */
  forgetPerson(): void
}

export function forgetPerson(services: unknown[]) {
  for (const service of services) attempt(() => (service as Partial<KeepsPerson>).forgetPerson?.())
}

function forgetMemory(caches: CacheServiceBus) {
  for (const key of PERSONAL_MEMORY) caches.getMemoryCache().remove(key)
}

/** Empties what the app keeps of a person in memory and on the device, remembered credentials included. */
export function forgetStored(caches: CacheServiceBus) {
  forgetMemory(caches)
  const storage = caches.getStorageCache()
  const named = Object.keys(localStorage).filter((key) => key.endsWith(SALT_TIME) || key.startsWith(RECEIPTS))
  for (const key of [...PERSONAL_STORAGE, ...named]) storage.remove(key)
  for (const key of [STORAGE.USER, STORAGE.PWD, STORAGE.SECURITY_CODE]) storage.set(key, '')
  const notices = storage.get<NoticeStore>(NOTICES)
  if (notices) storage.set(NOTICES, withoutTexts(notices))
  // By this other tabs notice the log-off: whatever they read then has to be gone.
  storage.remove(STORAGE.USER_ID)
}

let logins = 0
/** Changes whenever somebody logs in or out; logging the same person in once more is neither. */
export const loginsSoFar = () => logins
export const noteLogin = () => void logins++

export interface LogoffOptions {
  /**
   * An entry from outside may let somebody else in. Until it has, only this page has nobody; its screen still needs what
   * it was opened with, and a reload the link.
   */
  isOfEntry?: boolean
  /** It happened in another tab: what the device holds by now may be the next person's. */
  isElsewhere?: boolean
}

/** Nobody is logged in any more, nor will be by a reload, unless the link has only made room for its own user. */
export function endLogin(caches: CacheServiceBus, { isOfEntry, isElsewhere }: LogoffOptions = {}) {
  const memory = caches.getMemoryCache()
  noteLogin()
  if (isElsewhere || isOfEntry) forgetMemory(caches)
  else forgetStored(caches)
  if (!isOfEntry) {
    const launch = memory.get<UrlInfoParams>(MEMORY.URL_INFO_HOSPITAL)
    if (launch) memory.set(MEMORY.URL_INFO_HOSPITAL, withoutParams('person', launch))
    // A browser that stores nothing must not keep anybody logged in.
    attempt(forgetLaunchAddress)
  }
  memory.set(MEMORY.IS_LOGIN, false)
  memory.remove(MEMORY.CHECK_USER)
}
