import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalService } from './HospitalService'
import { isSecureAddress } from './HospitalText'

/** The hospital's website inside the app. */
export class HospitalWebController extends Scope {
  readonly openUrl: string

  constructor({ hospitalWebUrl }: HospitalService) {
    super()
    this.openUrl = isSecureAddress(hospitalWebUrl) ? hospitalWebUrl : ''
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospitalWeb.controller')
  .type('controller')
  .name('HospitalWebController')
  .params(['HospitalService'])
  .action((hospitals) => new HospitalWebController(hospitals))
  .build()
