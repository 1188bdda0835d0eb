import { DeploymentConfig } from '@/app/DeploymentConfig'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/VumoEnv'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { RushRecordScreen } from './RushRecordScreen'

/** A number was booked for the patient. */
export class RushClinicResultSuccessController extends RushRecordScreen {
  hasShareMenu = false

  constructor() {
    super('rush_clinic_success')
  }

  /** Only the shell's plugins can share. */
  get shareData() {
    const { APPOINT_SHARE_PAGE: page } = DeploymentConfig
    const canShare = page && injector.get('VumoEnv').IS_IN_DEVICE
    return canShare ? [page, '岚禾诊—移动互联时代的就医方式', '就医全流程，岚禾全搞定。'] : null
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
