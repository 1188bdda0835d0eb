import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { injector } from '@/screen_framework/injector'
import '@/app/CacheServiceBus'
import '@/modules/business/login/LoginService'
import '@/modules/business/login/MessagingLoginService'

/**
 * For screens that act in the patient groups: fetches the user's account and profile there unless a login has, and the
 * account back from another tab.
 */
export function needAccount() {
  const { YX_LOGIN_INFO, USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
  const storage = injector.get('CacheServiceBus').getStorageCache()
  if (!storage.get(YX_LOGIN_INFO) || !storage.get(USER_ACT_INFO))
    injector.get('LoginService').getIMLoginInfo()
  else injector.get('MessagingLoginService').takeBack()
}
