import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The way to a hospital. */
export class OutNavigationService extends Live {
  /** The current hospital unless set. */
  hospitalId?: string

  constructor(private readonly router: Router) {
    super()
  }

  openNavigationOut() {
    this.router.go('navigation_out')
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    OutNavigationService: OutNavigationService
  }
}

VumoModule()
  .group('vumo.helvaran.outNavigation.service')
  .type('service')
  .name('OutNavigationService')
  .params(['Router'])
  .action((...services) => new OutNavigationService(...services))
  .build()
