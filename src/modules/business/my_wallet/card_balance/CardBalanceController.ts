/*
 * Shows the balance of one visit card, asked for by its number and its holder's name. The current
 * card and patient fill the form, and where they give a number the balance is asked for at once;
 * following another person clears the form and proposes anew. What is typed takes the same way
 * through queryCardBalance, which either warns about an empty field or sends the request.
 */
import { isVirtual } from '@/common/cards'
import { Current } from '@/common/Current'
import type { FieldName } from '@/common/field_names'
import { followPerson } from '@/common/follow_person'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type CardBalance, CardBalanceService } from './CardBalanceService'

/** What is on any visit card whose number and holder are known. */
export class CardBalanceController extends Scope {
  readonly sending = new Sending()
  cardNo = ''
  name = ''
  balance: CardBalance | null = null

  constructor(
    private readonly current: Current,
    private readonly service: CardBalanceService,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.propose()
    // The balance goes together with number and name, or the old sum would stand beside the next
    // person.
    const forget = () => Object.assign(this, { cardNo: '', name: '', balance: null })
    followPerson({ forget, load: () => this.propose() })
  }

  private propose() {
    const { card, patient } = this.current
    // A virtual card proposes no number, so nothing is asked until one is typed.
    this.cardNo = isVirtual(card) ? '' : (card.CARD_NO ?? '')
    this.name = patient.OFTEN_NAME ?? ''
    if (this.cardNo) this.queryCardBalance()
  }

  queryCardBalance() {
    // Trimmed copies are checked and sent while the fields stay as typed; a number of blanks
    // counts as empty.
    const [cardNo, name] = [this.cardNo.trim(), this.name.trim()]
    if (!cardNo) return this.warn('inputNum', '请输入卡号', 'cardNo')
    if (!name) return this.warn('inputName', '请输入姓名', 'name')
    const show = (balance: CardBalance | null) => (this.balance = balance)
    // Ties the answer to the user, hospital and patient of this moment, so that a late one isn't
    // shown for somebody else.
    const showOwn = this.current.whileSame(show, 'user', 'hospital', 'patient')
    this.sending.start(() => this.service.queryCardBalance(showOwn, cardNo, name))
  }
  private warn(key: string, text: string, field: FieldName) {
    this.message.broadcast({ content: textsOf('card_balance')(key, text), field })
  }
}

VumoModule()
  .group('vumo.helvaran.card_balance.controller')
  .type('controller')
  .name('CardBalanceController')
  .params(['Current', 'CardBalanceService', 'VumoMessageService'])
  .action((...services) => new CardBalanceController(...services))
  .build()
