import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { onBack } from '@/common/navigation'
import { isWebAddress } from '@/common/outside'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The server of the patient groups is being worked on; its picture says until when. */
export class UpgradeController extends Scope {
  readonly picture: string | null

  constructor(
    private readonly router: Router,
    caches: CacheServiceBus,
  ) {
    super()
    const { PATIENTS_GROUP_UPGRADE_URL } = CACHE_CONSTANTS.STORAGE_CACHE
    const address = caches.getStorageCache().get(PATIENTS_GROUP_UPGRADE_URL)
    this.picture = isWebAddress(address) ? address : null
    onBack(() => this.goHome())
  }

  goHome() {
    this.router.go('home->MAIN_TAB')
  }
}

VumoModule()
  .group('Vumo.helvaran.patients_group.upgrade.controller')
  .type('controller')
  .name('upgradeController')
  .params(['Router', 'CacheServiceBus'])
  .action((...services) => new UpgradeController(...services))
  .build()
