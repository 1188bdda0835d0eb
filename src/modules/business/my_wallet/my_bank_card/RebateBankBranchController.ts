/*
 * Lists the branches of one bank in one city, by the codes with which it was opened. The opener's
 * `onChosen` puts the chosen name into the form and goes back. When nothing is found, the text
 * sends the user back to type the branch, which the form accepts as well.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type BankBranchRecord, EditBankCardMsgService } from './EditBankCardMsgService'

declare module '@/screen_framework/states' {
  interface Opened {
    rebateBankBranch: {
      /**
       * The form opens this screen only with both codes at hand; `BANK_CODE` comes from the bank's
       * record, not from the form's field of that name.
       */
      codes: { BANK_CODE: string; BANK_CITY_CODE: string }
      onChosen: (branch: BankBranchRecord) => void
    }
  }
}

/** The branches of a bank in a city. */
export class RebateBankBranchController extends Scope {
  readonly opened
  readonly branches: LoadedList<BankBranchRecord>

  constructor(router: Router, service: EditBankCardMsgService) {
    super()
    this.opened = router.opened('rebateBankBranch')
    this.branches = new LoadedList(
      'everybody',
      (...answer) => service.loadBranches(this.opened.codes ?? {}, ...answer),
      { empty: textsOf('rebateBankBranch')('empty', '没有找到支行，请返回后直接输入') },
    )
  }
}

VumoModule()
  .group('vumo.helvaran.rebate.rebateBankBranch.controller')
  .type('controller')
  .name('RebateBankBranchController')
  .params(['Router', 'EditBankCardMsgService'])
  .action((...services) => new RebateBankBranchController(...services))
  .build()
