import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { CurrentUserRecord, HospitalInfo } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS

/** Which doctor an account acts as. */
export class DoctorLoginService {
  constructor(private readonly caches: CacheServiceBus) {}

  /** 0 a doctor of the current hospital, 1 a doctor of another one, 2 no doctor. */
  checkIsBindingDoctor(): 0 | 1 | 2 {
    const user = this.caches.getMemoryCache().get<CurrentUserRecord>(MEMORY_CACHE.CURRENT_USER_RECORD)
    const hospital = this.caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
    if (!user?.DOCTOR_CODE) return 2
    return user.DOCTOR_HOSPITAL_ID === hospital?.id ? 0 : 1
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorLoginService: DoctorLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.login.service')
  .type('service')
  .name('DoctorLoginService')
  .params(['CacheServiceBus'])
  .action((...services) => new DoctorLoginService(...services))
  .build()
