/*
 * Leads from one page to the online guide or to the self-check. Each time the page is entered it
 * has `HomeService` ask for the net parameters, so that they are under way before the user
 * chooses.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeService } from '../home/HomeService'

/** Two ways to find the right department. */
export class IntelligentGuideController extends Scope {
  /**
   * `home` and `listeners` are needed just for the registration; 'both' covers coming back to the
   * page as well as opening it.
   */
  constructor(
    private readonly router: Router,
    listeners: VumoListenerRegister,
    home: HomeService,
  ) {
    super()
    // The page of the online guide has its address from the server.
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'both', action: () => home.getNetParams() })
  }

  /**
   * Passes no address along, just the parameter for 'homeWeb'.
   */
  askOnline() {
    this.router.go('homeWeb', { withTheDiagnosis: 4 })
  }
  checkSelf() {
    this.router.go('triageMain')
  }
}

VumoModule()
  .group('vumo.helvaran.intelligentGuide.controller')
  .type('controller')
  .name('IntelligentGuideController')
  .params(['Router', 'VumoListenerRegister', 'HomeService'])
  .action((...services) => new IntelligentGuideController(...services))
  .build()
