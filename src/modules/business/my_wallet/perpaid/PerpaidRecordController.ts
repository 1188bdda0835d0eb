import { leaveScreen, onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DepositList } from './DepositList'
import { PerpaidRecordService } from './PerpaidRecordService'

/** The way of a deposit, and where that begins at the fees of a stay. */
const DEPOSIT = ['perpaid', 'perpaid_pay_info', 'payOrder', 'webPay']
const FEES = ['inpatient_payment_record', 'home->MAIN_TAB']

/** The deposits that were paid in for the patient. */
export class PerpaidRecordController extends Scope {
  readonly deposits: DepositList

  constructor(router: Router, service: PerpaidRecordService, message: VumoMessageService) {
    super()
    const opened = router.opened('perpaid_record')
    this.deposits = new DepositList(service, router, message, opened)
    // After a payment nothing leads back to its form.
    const { fromPayOrder } = opened
    onBack(() => {
      if (!fromPayOrder) return leaveScreen()
      const states = router.entries.slice(0, router.index).map(({ state }) => state.name)
      const start = states.filter((name) => !DEPOSIT.includes(name)).at(-1) ?? ''
      if (FEES.includes(start)) return void router.go('home->MAIN_TAB')
      // Whoever came without that page gets there now, and from there back to where they began.
      router.makeBehindCurrent(states.length - states.lastIndexOf(start))
      router.go('perpaid')
    })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaidRecord.controller')
  .type('controller')
  .name('PerpaidRecordController')
  .params(['Router', 'PerpaidRecordService', 'VumoMessageService'])
  .action((...services) => new PerpaidRecordController(...services))
  .build()
