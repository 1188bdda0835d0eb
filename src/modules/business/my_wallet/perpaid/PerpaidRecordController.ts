import { leaveScreen, onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DepositList } from './DepositList'
import { PerpaidRecordService } from './PerpaidRecordService'

/** The way of a deposit. */
const DEPOSIT = ['perpaid', 'perpaid_pay_info', 'payOrder', 'webPay']

/** The deposits that were paid in for the patient. */
export class PerpaidRecordController extends Scope {
  readonly deposits: DepositList

  constructor(router: Router, service: PerpaidRecordService, message: VumoMessageService) {
    super()
    this.deposits = new DepositList(service, router, message)
    // After a payment nothing leads back to its form.
    const { fromPayOrder } = router.opened('perpaid_record')
    onBack(() => {
      if (!fromPayOrder) return leaveScreen()
      const states = router.entries.slice(0, router.index).map(({ state }) => state.name)
      const isOfFees = states.filter((name) => !DEPOSIT.includes(name)).at(-1) === 'inpatient_payment_record'
      if (isOfFees) router.go('home->MAIN_TAB')
      else router.returnTo('perpaid')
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
