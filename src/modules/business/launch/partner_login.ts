import type { CurrentUserRecord } from '@/common/records'
import type { LoginService } from '@/modules/business/login/LoginService'

/** Logs in whom a partner named; `isProved`: the partner app itself says who uses it. */
export function enterFromPartner(
  login: LoginService,
  record: CurrentUserRecord,
  user: string,
  onIn: () => void,
  isProved?: boolean,
) {
  const goOn = () => {
    // Of a newcomer the app remembers the name, no password.
    if (!login.getLocalUserInfo().user)
      login.saveUserInfo({ user, pwd: '', rememberPwd: false, autoLogin: false })
    login.login(user, record)
    login.savaPushUserId(record)
    login.checkUserIsWhite(record.USER_ID)
    onIn()
  }
  login.takeOverLogin(record, goOn, isProved)
}
