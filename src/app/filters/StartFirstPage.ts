/*
 * Holds up a launch that names a hospital without a business type and opens the home tab instead.
 * No callback goes along with that tab, unlike in the filters that open a screen for a choice.
 */
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CacheServiceBus } from '../CacheServiceBus'
import { Filter } from './Filter'

/** The launch does not ask for a hospital's own start page. */
export class StartFirstPage extends Filter {
  constructor(caches: CacheServiceBus, router: Router) {
    super(caches, router)
  }

  getShortname() {
    return '首页面'
  }

  test() {
    const { hospitalID, businessType } = this.launch
    // A launch with hospitalID "2101" alone fails; adding a businessType, or leaving out the
    // hospitalID, makes it pass.
    return !hospitalID || !!businessType
  }

  doFilter() {
    this.router.go('home->MAIN_TAB')
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    StartFirstPage: StartFirstPage
  }
}

VumoModule()
  .group('vumo.helvaran.filters.impl.firstpage')
  .type('service')
  .name('StartFirstPage')
  .params(['CacheServiceBus', 'Router'])
  .action((...services) => new StartFirstPage(...services))
  .build()
