import { DeploymentConfig } from '@/app/DeploymentConfig'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { RushRecordScreen } from './RushRecordScreen'

/** A number was booked for the patient. */
export class RushClinicResultSuccessController extends RushRecordScreen {
  hasShareMenu = false
  readonly shareData = DeploymentConfig.APPOINT_SHARE_PAGE
    ? [DeploymentConfig.APPOINT_SHARE_PAGE, '岚禾诊—移动互联时代的就医方式', '就医全流程，岚禾全搞定。']
    : null

  constructor() {
    super('rush_clinic_success')
  }

  back() {
    if (this.hasShareMenu) this.hasShareMenu = false
    else super.back()
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.rush_clinic_success.controller')
  .type('controller')
  .name('RushClinicResultSuccessController')
  .action(() => new RushClinicResultSuccessController())
  .build()
