/*
 * Shows the bank cards of the account, hands a tapped one to the opener and deletes one after a
 * question. The list is loaded again when the screen is entered by going back and after a
 * deletion, since the cards may have changed. Deleting also clears the card that the shared
 * `RebateBankService` remembers, so that a cash-out does not look for one that is gone.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type BoundBankCardRecord, convertBankCardF, RebateBankAddService } from './RebateBankAddService'
import { RebateBankService } from './RebateBankService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** Without it the cards are there to be looked after only. */
    rebateBankAdd: { onChosen?: (card: BoundBankCardRecord) => void }
  }
}

/** The bank cards of the account. */
export class RebateBankAddController extends Scope {
  readonly opened
  readonly cards: LoadedList<BoundBankCardRecord>
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly service: RebateBankAddService,
    private readonly cashOut: RebateBankService,
    private readonly message: VumoMessageService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened('rebateBankAdd')
    this.cards = new LoadedList('account', (onReply, onError) => service.loadStore(onReply, onError), {
      empty: textsOf('rebateBankAdd')('empty', '还没有绑定银行卡'),
    })
    // The way back may come from the form that adds a card; without this load the new card would
    // be missing from the list.
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.cards.load() })
  }

  onBankCardListTap(card: BoundBankCardRecord) {
    // When the screen was opened without `onChosen`, a tap does nothing.
    this.opened.onChosen?.(card)
  }
  add() {
    this.router.go('editBankCardMsg')
  }

  doDeleteCard({ BANK_CARD_ID, BANK_CARD_TYPE, BANK_CARD_NO }: BoundBankCardRecord) {
    const text = textsOf('rebateBankAdd')
    const title = textsOf('commonText')('msgTitle', '消息')
    // The id is all that the request names the card by, so without one there is nothing to ask or
    // send.
    if (!BANK_CARD_ID)
      return void this.message.message({
        title,
        content: text('selectWillDeleteBank', '请先选择要删除的银行卡'),
      })
    // Despite its name, the placeholder `bank_card_type_f` takes the masked number, such as
    // 卡号：6228********0007; the bank's name goes into `about`.
    this.message.confirm({
      title,
      about: BANK_CARD_TYPE,
      content: text('sureDeleteTheCard', '确定删除{{bank_card_type_f}}的银行卡吗？', {
        bank_card_type_f: convertBankCardF(BANK_CARD_NO),
      }),
      okText: textsOf('commonText')('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) => {
        if (!isOk) return
        // Done before the request is sent, so the remembered card is given up even if the deletion
        // then fails.
        if (this.cashOut.rememberedId === BANK_CARD_ID) this.cashOut.doClearLocalStorageCardInfo()
        this.sending.start(() =>
          this.service.deleteBankOK(BANK_CARD_ID, () => {
            // Clears the remembered card whichever it was. Unless a card was just added, the next
            // cash-out then starts with the first of the list.
            this.cashOut.doClearLocalStorageCardInfo()
            this.cards.load()
          }),
        )
      },
    })
  }
}

VumoModule()
  .group('vumo.helvaran.rebate.rebateBankAdd.controller')
  .type('controller')
  .name('RebateBankAddController')
  .params([
    'Router',
    'RebateBankAddService',
    'RebateBankService',
    'VumoMessageService',
    'VumoListenerRegister',
  ])
  .action((...services) => new RebateBankAddController(...services))
  .build()
