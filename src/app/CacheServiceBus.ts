/*
 * Hands the injected VumoCacheService on unchanged under the name CacheServiceBus, so no second
 * cache is built, and gives the injector's entry for that name the matching type.
 */
import { VumoCacheService } from '@/vumo_framework/VumoCacheService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The framework's caches under the name that features know. */
export { VumoCacheService as CacheServiceBus }

declare module '@/screen_framework/injector' {
  interface Injectables {
    CacheServiceBus: VumoCacheService
  }
}

VumoModule()
  .group('vumo.helvaran.service_bus.cache')
  .require(['vumo.framework.service.utils.cache.base'])
  .type('service')
  .name('CacheServiceBus')
  .params(['VumoCacheService'])
  .action((caches) => caches)
  .build()
