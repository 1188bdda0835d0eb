import { leaveScreen } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The partner bank has paid; `onLeft` runs when the screen is gone. */
    payResult: { AMOUNT: string; onLeft: () => void }
  }
}

export class PayResultController extends Scope {
  readonly AMOUNT: string | undefined

  constructor(router: Router) {
    super()
    const { AMOUNT, onLeft } = router.opened('payResult')
    this.AMOUNT = AMOUNT
    this.$onDestroy(() => onLeft?.())
  }

  readonly back = leaveScreen
}

VumoModule()
  .group('vumo.helvaran.payResult.controller')
  .type('controller')
  .name('PayResultController')
  .params(['Router'])
  .action((router) => new PayResultController(router))
  .build()
