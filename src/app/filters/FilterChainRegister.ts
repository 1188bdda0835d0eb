import type { FilterChains } from '@/vumo_framework/FilterChainInvoker'
import { VumoModule } from '@/vumo_framework/VumoModule'

class FilterChainRegister {
  chains: FilterChains = {}
  getChains() {
    return this.chains
  }
}

VumoModule()
  .group('vumo.helvaran.filters')
  .type('service')
  .name('FilterChainRegister')
  .action(() => new FilterChainRegister())
  .build()
