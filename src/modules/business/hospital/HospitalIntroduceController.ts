import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalDetailService, type HospitalIntroduction } from './HospitalDetailService'
import { HospitalService } from './HospitalService'
import { HospitalText } from './HospitalText'

/** The current hospital, or the clinic that is visited, introduces itself. */
export class HospitalIntroduceController extends HospitalText<HospitalIntroduction> {
  constructor(
    caches: CacheServiceBus,
    router: Router,
    hospitals: HospitalService,
    service: HospitalDetailService,
  ) {
    super(caches, router, hospitals, (...query) => service.loadHospitalIntroduce(...query))
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospital_introduce.controller')
  .type('controller')
  .name('HospitalIntroduceController')
  .params(['CacheServiceBus', 'Router', 'HospitalService', 'HospitalDetailService'])
  .action((...services) => new HospitalIntroduceController(...services))
  .build()
