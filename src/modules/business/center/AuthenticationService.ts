import type { CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Who is to prove an identity by a photo, and what for; set just before the authentication modal opens. */
export class AuthenticationService extends Live {
  /** Without it the modal takes the current patient. */
  HOSPITAL_SM?: Pick<CustomPatient, 'OFTEN_NAME' | 'ID_NO' | 'PHONE' | 'USER_VS_ID' | 'FLAG'>
  /** 0 authentication, 1 change of name or ID number. */
  AUTH_TYPE = 0
  /** 0 a patient of the account, 1 the account holder. */
  AUTH_SOURCE = 0
  /** The opener's mark: it decides what is refreshed when the modal closes. */
  lastClass: string | null = null
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AuthenticationService: AuthenticationService
  }
}

VumoModule()
  .group('vumo.helvaran.center.authentication.service')
  .type('service')
  .name('AuthenticationService')
  .action(() => new AuthenticationService())
  .build()
