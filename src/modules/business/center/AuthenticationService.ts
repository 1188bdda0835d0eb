import type { CustomPatient } from '@/common/records'
import { Live, type Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoViewService } from '@/vumo_framework/VumoViewService'

type Person = Pick<CustomPatient, 'OFTEN_NAME' | 'ID_NO' | 'PHONE' | 'USER_VS_ID' | 'FLAG'>

/** Who is to prove an identity by a photo, and what for; set just before the authentication modal opens. */
export class AuthenticationService extends Live {
  /** Without it the modal takes the current patient. */
  HOSPITAL_SM?: Person
  /** 0 authentication, 1 change of name or ID number. */
  AUTH_TYPE = 0
  /** 0 a patient of the account, 1 the account holder. */
  AUTH_SOURCE = 0
  /** The opener's mark: it decides what is refreshed when the modal closes. */
  lastClass: string | null = null

  constructor(private readonly views: VumoViewService) {
    super()
  }

  /** Opens the modal for a patient over the opener's screen. */
  openFor(
    scope: Scope,
    { OFTEN_NAME, ID_NO, PHONE, USER_VS_ID, FLAG }: CustomPatient,
    lastClass: string | null,
    AUTH_TYPE: 0 | 1 = 0,
  ) {
    const HOSPITAL_SM = { OFTEN_NAME, ID_NO, PHONE, USER_VS_ID, FLAG }
    Object.assign(this, { HOSPITAL_SM, AUTH_TYPE, AUTH_SOURCE: 0, lastClass })
    this.views.openModalFromUrl({
      url: 'modules/business/center/views/authentication/authentication',
      scope,
    })
  }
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
  .params(['VumoViewService'])
  .action((views) => new AuthenticationService(views))
  .build()
