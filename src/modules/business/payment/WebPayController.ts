import { isCode } from '@/common/flags'
import { leaveScreen, onBack } from '@/common/navigation'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Outcome } from './PaymentChannels'

declare module '@/screen_framework/states' {
  interface Opened {
    /** A page that takes money. */
    webPay: {
      url: string
      payType?: Code
      /** The page's server needs so long to know of a payment. */
      delayTime?: number
      /** Told whenever the screen is left, wherever to. */
      onLeft?: (outcome: Outcome) => void
    }
  }
}

/** Their pages say by themselves whether they were paid on. */
const REPORTING = [21, 31, 50, 51, 52, 54]

export class WebPayController extends Scope {
  readonly page: Partial<Opened['webPay']>
  isLeaving = false

  constructor(router: Router, listeners: VumoListenerRegister) {
    super()
    this.page = router.opened('webPay')
    const { payType, onLeft } = this.page
    // The framed page writes it.
    const said = globalThis as { result?: unknown }
    said.result = ''
    const tell = () => {
      const isPaid = isCode(payType, ...REPORTING) && said.result === '00'
      onLeft?.(isPaid ? 'paid' : 'asked')
    }
    listeners.regist({ when: 'LEAVE', action: tell })
    onBack(() => this.back())
  }

  back() {
    if (this.isLeaving) return
    this.isLeaving = true
    setTimeout(
      this.whileShown(() => leaveScreen()),
      this.page.delayTime ?? 0,
    )
  }
}

VumoModule()
  .group('vumo.helvaran.webPay.controller')
  .type('controller')
  .name('WebPayController')
  .params(['Router', 'VumoListenerRegister'])
  .action((...services) => new WebPayController(...services))
  .build()
