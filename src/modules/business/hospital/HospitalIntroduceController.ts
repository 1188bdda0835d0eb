/*
 * Joins the shared text screen to the question for a hospital's introduction; loading and state
 * are left to `HospitalText`, and the answer is passed on unchanged.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalDetailService, type HospitalIntroduction } from './HospitalDetailService'
import { HospitalText } from './HospitalText'

/** The current hospital, or the clinic that is visited, introduces itself. */
export class HospitalIntroduceController extends HospitalText<HospitalIntroduction> {
  constructor(current: Current, router: Router, service: HospitalDetailService) {
    // The loader's arguments are forwarded in their order, so its signature must stay that of
    // `loadHospitalIntroduce`. The arrow function keeps the service as `this`.
    super(current, router, (...query) => service.loadHospitalIntroduce(...query))
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospital_introduce.controller')
  .type('controller')
  .name('HospitalIntroduceController')
  .params(['Current', 'Router', 'HospitalDetailService'])
  .action((...services) => new HospitalIntroduceController(...services))
  .build()
