import type { CurrentUserRecord, CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The account's own name and ID number, and what the screens that ask for them hand each other. */
export class AccountAuthenticationService extends Live {
  /** The real-name page while it stands. */
  scope: { enterFun(): void } | null = null
  /** "1": the account has its name and ID number, the page shows them; "0": the page asks for them. */
  isAuthSuccess = '0'
  /** "1": saving, skipping or going back leads on to the home page or a waiting insurance page. */
  ifFromRegist = '0'
  /** 1: the account was registered from a report SMS link, for this patient and hospital. */
  smRegFlag = 0
  smRegName = ''
  smRegHospitalId = '0'
  /** A gate opened the page and waits for the account's data. */
  isFromFiler = false

  queryUserInfo(userId: string | undefined, onData: (data: CurrentUserRecord) => void) {}
  /** Saves the name and the ID number. */
  goAuthUser(phone: string, name: string, idNo: string, onSaved: () => void) {}
  /** The account's first patient becomes the current one. */
  saveSelectedPatient(patients?: CustomPatient[]) {}
  /** Loads the real-name page's data anew. */
  updateView() {
    this.scope?.enterFun()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AccountAuthenticationService: AccountAuthenticationService
  }
}

VumoModule()
  .group('vumo.helvaran.login.account_authentication.service')
  .type('service')
  .name('AccountAuthenticationService')
  .action(() => new AccountAuthenticationService())
  .build()
