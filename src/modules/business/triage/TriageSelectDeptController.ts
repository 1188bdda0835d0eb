/*
 * Binds the shared same-city screen to one disease. The controller adds no behaviour of its own:
 * it reads what the route triageSelectDept was opened with and passes that, with the services, to
 * SameCityScreen. The names given to params must keep the order of the constructor's arguments,
 * because the action spreads them by position.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { NearbyHospitalService } from '../surrounding_hospital/NearbyHospitalService'
import type { TriageDisease } from './DiseaseGuideService'
import { SameCityScreen } from './SameCityScreen'
import { type SearchedCity, TriageSelectDeptService } from './TriageSelectDeptService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** Without a city: that of the current hospital. */
    triageSelectDept: { disease: TriageDisease; city?: SearchedCity }
  }
}

/** Where a disease is treated nearby. */
export class TriageSelectDeptController extends SameCityScreen {
  constructor(
    router: Router,
    current: Current,
    hospitals: HospitalSwitchService,
    nearby: NearbyHospitalService,
    message: VumoMessageService,
    service: TriageSelectDeptService,
  ) {
    // The router argument is used here, since `this` does not exist until super has returned. What
    // was opened is read once, at construction.
    super(router.opened('triageSelectDept'), router, current, hospitals, nearby, message, service)
  }
}

VumoModule()
  .group('vumo.helvaran.triageSelectDept.controller')
  .type('controller')
  .name('TriageSelectDeptController')
  .params([
    'Router',
    'Current',
    'HospitalSwitchService',
    'NearbyHospitalService',
    'VumoMessageService',
    'TriageSelectDeptService',
  ])
  .action((...services) => new TriageSelectDeptController(...services))
  .build()
