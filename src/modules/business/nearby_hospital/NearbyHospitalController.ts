/*
 * Opens a hospital picked from the nearby or the recommended ones. Both ways hand the row to the
 * hospital service and change the route only in the callback; a nearby one leads to booking, a
 * recommended one to the home tab.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HospitalSwitchService } from '@/modules/business/hospital/HospitalSwitchService'
import {
  NearbyHospitalService,
  type NearbyHospitalRow,
} from '@/modules/business/surrounding_hospital/NearbyHospitalService'
import { NearbyScreen } from '@/modules/business/surrounding_hospital/NearbyScreen'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The hospitals around the user, to book at, and recommended ones. */
export class NearbyHospitalController extends NearbyScreen {
  constructor(
    router: Router,
    listeners: VumoListenerRegister,
    nearby: NearbyHospitalService,
    private readonly caches: CacheServiceBus,
    private readonly hospitals: HospitalSwitchService,
  ) {
    // The screen's name and three of the services go to NearbyScreen; the other two are used only
    // here.
    super('nearby_hospital', router, listeners, nearby)
  }

  selectNearHospital(row: NearbyHospitalRow) {
    this.hospitals.openIn(row, () => this.router.go('appointment'))
  }

  /**
   * The type is set to 1 on a copy, so the row in the list keeps its own.
   */
  selectRemHospital(row: NearbyHospitalRow) {
    // The home tab leaves a clinic that is only visited; this one was chosen.
    this.hospitals.openIn({ ...row, HOSPITAL_TYPE: 1 }, () => {
      // Removes the stored department before the home tab is opened, so that it does not start
      // with the earlier one.
      this.caches.getStorageCache().remove(CACHE_CONSTANTS.STORAGE_CACHE.DEPT_INFO)
      this.router.go('home->MAIN_TAB')
    })
  }
}

VumoModule()
  .group('vumo.helvaran.nearbyHospital.controller')
  .type('controller')
  .name('NearbyHospitalController')
  .params([
    'Router',
    'VumoListenerRegister',
    'NearbyHospitalService',
    'CacheServiceBus',
    'HospitalSwitchService',
  ])
  .action((...services) => new NearbyHospitalController(...services))
  .build()
