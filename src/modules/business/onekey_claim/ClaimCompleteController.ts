/*
 * Ends the claim steps by leading to the main tab of the home screen.
 */
import { onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** All papers of a claim have been gathered. */
export class ClaimCompleteController extends Scope {
  constructor(private readonly router: Router) {
    super()
    // Going back is bound to finish() too, so both ways out lead to the same place and not into
    // the steps already done.
    onBack(() => this.finish())
  }

  finish() {
    this.router.go('home->MAIN_TAB')
  }
}

VumoModule()
  .group('vumo.helvaran.claim_complete.controller')
  .type('controller')
  .name('ClaimCompleteController')
  .params(['Router'])
  .action((...services) => new ClaimCompleteController(...services))
  .build()
