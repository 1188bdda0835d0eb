/*
 * Takes rebates out to a bank card: it settles on the card, checks the amount and sends the
 * request. The card comes with the opening of the screen or else from `RebateBankService`, which
 * picks one from the account's list. A choice in the list of cards returns here with `card` in the
 * opening data, and the constructor then remembers it for the next time.
 */
import type { Amount } from '@/common/money'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { cashingOut, cashOutAnswer, offerMending } from '../apply_cash/cash_out'
import type { BoundBankCardRecord } from './RebateBankAddService'
import { RebateBankService } from './RebateBankService'

declare module '@/screen_framework/states' {
  interface Opened {
    rebateBank: {
      /** What can be taken out. */
      AMOUNT?: Amount
      /** Chosen from the list. */
      card?: BoundBankCardRecord
    }
  }
}

/** Something is wrong with the card, and the list of cards is where to mend it. */
const CARD_REFUSED = '0150103'

/** Rebates to a bank card. */
export class RebateBankController extends Scope {
  readonly AMOUNT: Amount
  readonly sending = cashingOut()
  card?: BoundBankCardRecord
  isLoading = false
  amount = ''

  constructor(
    private readonly router: Router,
    private readonly service: RebateBankService,
    private readonly message: VumoMessageService,
  ) {
    super()
    const opened = router.opened('rebateBank')
    this.AMOUNT = opened.AMOUNT
    this.card = opened.card
    // It may be deleted by the next time that somebody comes here.
    opened.card = undefined
    // A card that was handed over is used without loading the list.
    if (this.card) service.remember(this.card)
    else this.initView()
  }

  private initView() {
    this.isLoading = true
    // The card may be undefined, and `onSubmitBtn` then asks for one. A message comes only with a
    // refused list; after an error there is none.
    this.service.loadStore((card, message) => {
      this.isLoading = false
      this.card = card
      if (message) this.message.refused({ message })
    })
  }

  doShowRebateBankAdd() {
    this.router.go('rebateBankAdd', { onChosen: (card) => this.router.returnTo('rebateBank', { card }) })
  }
  onShowEditBankCardMsgTap() {
    this.router.go('editBankCardMsg')
  }

  /** More than two decimals can't be typed. */
  onInputAmount(text: string) {
    // `12.345` becomes `12.34`, while `12.3` and `abc` stay as they are. Leading minus signs are
    // kept, so `-5` reaches the check on submit and is refused there.
    return text.replace(/^(-*\d+\.\d{2}).*$/, '$1')
  }
  onSubmitBtn() {
    const text = textsOf('rebateBank')
    const cardId = this.card?.BANK_CARD_ID
    // Trimmed first, because the pattern begins at the first character and would leave a text with
    // a leading blank uncut.
    const amount = this.onInputAmount(this.amount.trim())
    // Holds the text of the first check that fails, or false when all pass: `0.99` is below the
    // minimum, `1` and `1.00` are enough.
    const wrong = !cardId
      ? text('selectBankCard', '请您先选择银行卡！')
      : !/^\d+(\.\d+)?$/.test(amount)
        ? text('errorAmount', '输入金额有误')
        : Number(amount) < 1 && text('leastMoney', '最少申请一元')
    // A missing card already sets `wrong`; testing `cardId` as well narrows it to a string for
    // `saveStore`.
    if (!cardId || wrong)
      return this.message.message({
        title: textsOf('commonText')('msgTitle', '消息'),
        content: wrong || undefined,
      })
    const answer = cashOutAnswer(this)
    this.sending.start(() =>
      this.service.saveStore(cardId, amount, {
        ...answer,
        // Must follow the spread, which would otherwise put the general handler back. Only the
        // refusal of the card leads to the list of cards; other refusals go to that general
        // handler.
        onRefused: (reply) =>
          reply.resultCode === CARD_REFUSED
            ? offerMending(reply.message, () => this.doShowRebateBankAdd())
            : answer.onRefused(reply),
      }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.rebate.rebateBank.controller')
  .type('controller')
  .name('RebateBankController')
  .params(['Router', 'RebateBankService', 'VumoMessageService'])
  .action((...services) => new RebateBankController(...services))
  .build()
