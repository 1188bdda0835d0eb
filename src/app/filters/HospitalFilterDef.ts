/*
 * Lets a request pass once a hospital is known, and otherwise sends the user to the hospital
 * selector. The run method announces this with a message and hands over to Filter.run, which
 * stores the request and calls doFilter. The selector receives goOn as its callback, and goOn
 * tests again before the request continues. The choice is read from the storage cache, unlike the
 * patient and card filters, which read the memory cache.
 */
import type { HospitalInfo } from '@/common/records'
import { injector, isRegistered } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import type { FilterRequest } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CACHE_CONSTANTS } from '../CACHE_CONSTANTS'
import { CacheServiceBus } from '../CacheServiceBus'
import { Filter } from './Filter'

/** A hospital is chosen. */
export class HospitalFilterDef extends Filter {
  constructor(
    caches: CacheServiceBus,
    router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {
    super(caches, router)
  }

  getShortname() {
    return this.i18n.get('commonText.selectHospitalTips', '选择医院')
  }

  test() {
    const { hospitalID, wx_forward } = this.launch
    // Both values are needed: a launch with a hospitalID but another wx_forward falls through to
    // the checks below.
    if (hospitalID && wx_forward === 'appointment') return true
    // The message link that opens the app leads through a login, which makes the link's hospital current.
    if (
      !this.router.shown &&
      isRegistered('LoginService') &&
      injector.get('LoginService').isWeiXinReqFlag === 1
    )
      return true
    const { HOSPITAL_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    // A stored value without an id does not count, so an empty array gives false although it is
    // truthy itself.
    return !!this.caches.getStorageCache().get<HospitalInfo>(HOSPITAL_INFO)?.id
  }

  run(request: FilterRequest) {
    this.message.broadcast({
      content: this.i18n.get('commonText.selectHospitalMsg', '请选择前往的医院'),
    })
    super.run(request)
  }

  doFilter() {
    this.router.go('hospital_selector', { onChosen: () => this.goOn() })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalFilterDef: HospitalFilterDef
  }
}

VumoModule()
  .group('vumo.helvaran.filters.impl.hospital')
  .type('service')
  .name('HospitalFilterDef')
  .params(['CacheServiceBus', 'Router', 'VumoMessageService', 'VumoI18nService'])
  .action((...services) => new HospitalFilterDef(...services))
  .build()
