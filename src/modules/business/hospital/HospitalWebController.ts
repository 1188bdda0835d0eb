/*
 * Takes the address that the hospital_web state was opened with and keeps it for the screen as
 * openUrl.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { isSecureAddress } from './HospitalText'

declare module '@/screen_framework/states' {
  interface Opened {
    hospital_web: { hospitalWebUrl: string }
  }
}

/** The hospital's website inside the app. */
export class HospitalWebController extends Scope {
  readonly openUrl: string

  constructor(router: Router) {
    super()
    const { hospitalWebUrl } = router.opened('hospital_web')
    // The check is made here again, so it holds for whoever opens the state, not just for
    // goBrowser; other addresses leave openUrl empty.
    this.openUrl = isSecureAddress(hospitalWebUrl) ? hospitalWebUrl : ''
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospitalWeb.controller')
  .type('controller')
  .name('HospitalWebController')
  .params(['Router'])
  .action((router) => new HospitalWebController(router))
  .build()
