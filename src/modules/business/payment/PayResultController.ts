import { leaveScreen } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The partner bank has paid; `onLeft` runs when the screen is left. */
    payResult: { AMOUNT: string; onLeft: () => void }
  }
}

export class PayResultController extends Scope {
  readonly AMOUNT: string | undefined

  constructor(router: Router, listeners: VumoListenerRegister) {
    super()
    const { AMOUNT, onLeft } = router.opened('payResult')
    this.AMOUNT = AMOUNT
    listeners.regist({ when: 'LEAVE', action: () => onLeft?.() })
  }

  readonly back = leaveScreen
}

VumoModule()
  .group('vumo.helvaran.payResult.controller')
  .type('controller')
  .name('PayResultController')
  .params(['Router', 'VumoListenerRegister'])
  .action((...services) => new PayResultController(...services))
  .build()
