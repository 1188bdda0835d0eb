import { TransitScreen } from '@/common/TransitScreen'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Who has to complete the account's data gets to its form, and back from there to where they were. */
export class UpdateUserController extends TransitScreen {
  constructor(listeners: VumoListenerRegister, router: Router) {
    super('update_user', listeners, router)
  }

  protected lead() {
    this.router.makeBehindCurrent()
    this.router.go('account_authentication')
  }
}

VumoModule()
  .group('vumo.helvaran.center.update_user.controller')
  .type('controller')
  .name('UpdateUserController')
  .params(['VumoListenerRegister', 'Router'])
  .action((...services) => new UpdateUserController(...services))
  .build()
