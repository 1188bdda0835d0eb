/*
 * Gives a picker of banks its input: the list and the `onChosen` callback both come with the
 * opening of `bank_list`. Nothing is loaded or kept here, so what a choice does, going back
 * included, is up to the opener.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { BankTypeRecord } from './EditBankCardMsgService'

declare module '@/screen_framework/states' {
  interface Opened {
    bank_list: { banks: BankTypeRecord[]; onChosen: (bank: BankTypeRecord) => void }
  }
}

/** Whose card it is. */
export class BankListController extends Scope {
  readonly opened

  constructor(router: Router) {
    super()
    this.opened = router.opened('bank_list')
  }
}

VumoModule()
  .group('vumo.helvaran.rebate.bankList.controller')
  .type('controller')
  .name('BankListController')
  .params(['Router'])
  .action((...services) => new BankListController(...services))
  .build()
