import type { CurrentUserRecord } from '@/common/records'
import type { LoginService } from '@/modules/business/login/LoginService'

/** Logs in whom a partner named: the app remembers the name, no password. */
export function enterFromPartner(login: LoginService, record: CurrentUserRecord, user: string) {
  login.saveUserInfoToCacheHelvApp(record, { user, pwd: '' }, '0')
  login.saveUserInfo({ user, pwd: '', rememberPwd: false, autoLogin: false })
  login.login(user, record)
  login.savaPushUserId(record)
  login.checkUserIsWhite(record.USER_ID)
}
