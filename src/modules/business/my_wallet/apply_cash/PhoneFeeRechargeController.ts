/*
 * Lets the user choose one of six fixed amounts and sends it as phone credit. The server's page
 * data decides which amounts are enabled and which is selected at first; `choices` joins the two,
 * and `canSubmit` and `submit` rely on it. The answer to the sending is handled by
 * `cashOutAnswer`.
 */
import { money } from '@/common/money'
import { rowsIn } from '@/common/text'
import { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { cashingOut, cashOutAnswer } from './cash_out'
import { type PhoneFeePage, PhoneFeeRechargeService } from './PhoneFeeRechargeService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** What can be taken out. */
    phone_fee_charging: { AMOUNT?: Amount }
  }
}

/**
 * Strings, because they are compared with `amount` and with the server's values after those are
 * turned into strings.
 */
const AMOUNTS = ['5', '10', '20', '30', '50', '100']

/** Rebates as credit of the account's own phone. */
export class PhoneFeeRechargeController extends Scope {
  readonly AMOUNT: Amount
  readonly page: LoadedRecord<PhoneFeePage>
  readonly sending = cashingOut()
  amount = ''

  constructor(
    router: Router,
    private readonly current: Current,
    private readonly service: PhoneFeeRechargeService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.AMOUNT = router.opened('phone_fee_charging').AMOUNT
    this.page = new LoadedRecord('account', (onReply, onError) =>
      service.getPageInitData((reply) => {
        // The selection changes only if the reply was accepted and has data. Each reload therefore
        // puts the server's choice over the user's, or an empty string if there is none.
        if (onReply(reply) && reply.data) this.amount = String(reply.data.DEFAULT_SELECTED ?? '')
      }, onError),
    )
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.page.load() })
  }

  /** 138-0013-8000 */
  get phone() {
    const { PHONE_NUMBER = '' } = this.current.user
    // Digits beyond the eleventh are cut off, and a missing number gives "--".
    return [PHONE_NUMBER.slice(0, 3), PHONE_NUMBER.slice(3, 7), PHONE_NUMBER.slice(7, 11)].join('-')
  }
  get choices() {
    const offered =
      this.page.data?.CAN_RECHARGE_ARRAY && rowsIn(this.page.data.CAN_RECHARGE_ARRAY).map(String)
    // If the server offers 10 and 20, those two are enabled and the other four disabled. Until the
    // data is there, `offered` is undefined and all six are disabled.
    return AMOUNTS.map((value) => ({ value, text: money(value), disabled: !offered?.includes(value) }))
  }
  get canSubmit() {
    // An empty selection matches no choice, and a preselected amount that is not on offer cannot
    // be sent either.
    return this.choices.some(({ value, disabled }) => value === this.amount && !disabled)
  }

  submit() {
    if (this.canSubmit)
      this.sending.start(() => this.service.phoneFeeRecharge(this.amount, cashOutAnswer(this)))
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.phoneFeeRecharge.controller')
  .type('controller')
  .name('PhoneFeeRechargeController')
  .params(['Router', 'Current', 'PhoneFeeRechargeService', 'VumoListenerRegister'])
  .action((...services) => new PhoneFeeRechargeController(...services))
  .build()
