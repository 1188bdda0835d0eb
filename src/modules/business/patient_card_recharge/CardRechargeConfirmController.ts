/*
 * Takes the amount for topping up a patient's card and leads to payment. The opened record holds
 * the card as last looked up, while card holds what is chosen or typed; money can be submitted
 * only while the two agree. If they differ, goRecharge() looks the card up and puts the result
 * into the opened record, from which show() fills the form again. Returning to the screen
 * refreshes the record, and a change of person clears it.
 */
import { Current } from '@/common/Current'
import type { FieldName } from '@/common/field_names'
import { isCode, isOn } from '@/common/flags'
import { followPerson } from '@/common/follow_person'
import { isAmount } from '@/common/money'
import { openedQuestion } from '@/common/owner'
import type { CardInfo } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { PayOrder } from '../payment/pay_order'
import { CardRechargeConfirmService } from './CardRechargeConfirmService'
import { PatientCardRechargeService } from './PatientCardRechargeService'
import { RechargeCard } from './recharge'

const STATE = 'card_recharge_confirm'

/** How much a card is topped up with. */
export class CardRechargeConfirmController extends Scope {
  /**
   * Partial, because the fields can be missing after a change of person; the getters below
   * therefore allow for each being absent.
   */
  readonly opened: Partial<RecordOf<'card_recharge_confirm'>>
  readonly sending = new Sending()
  readonly card = new RechargeCard()
  rechargeAmount = ''
  isPulled = false

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly service: CardRechargeConfirmService,
    private readonly cards: PatientCardRechargeService,
    private readonly message: VumoMessageService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened(STATE)
    const found = openedQuestion(this.opened, ['rechargeInfo', 'cardParams', 'lastPayData'])
    const forget = () => {
      found.forgetOthers()
      this.rechargeAmount = ''
      this.show()
    }
    followPerson({ forget })
    // Called once by hand, so that the first display and the one after a change of person are
    // filled in the same way.
    forget()
    listeners.regist({
      when: 'ENTER',
      direction: 'back',
      action: () => {
        // What was on the card before a payment would look as if the money had not come.
        if (this.found) this.found.TOTAL_AMOUNT = undefined
        // Comes after the clearing: if the refresh brings no new record, the old total stays
        // hidden.
        this.doRefresh()
      },
    })
  }

  get info() {
    return this.opened.rechargeInfo
  }
  /** The card as the hospital has it: the one that the money goes to. */
  get found() {
    return this.info?.rows?.[0]
  }
  get hospitalName() {
    return this.info?.HOSPITAL_NAME || this.current.hospital.name
  }
  get patientName() {
    return this.found?.PATIENT_NAME || this.current.patient.OFTEN_NAME
  }
  /** The card can be changed here. */
  get isChoice() {
    return isCode(this.info?.STATUS, 2)
  }
  /** Another card is named than the one that was found: it has to be looked up first. */
  get isOther() {
    // With STATUS 2 and card A found, typing B makes this true until B has been looked up. With
    // another STATUS a found card is enough, whatever the field says.
    return !this.found || (this.isChoice && this.card.CARD_SHOW !== this.number)
  }
  /** Of the card that was found, else the hospital's proposal. */
  private get number() {
    // The found card comes first, then the number in the info, then the one the screen was opened
    // with. Only null or undefined moves on to the next; an empty text does not.
    return this.found?.CARD_NO ?? this.info?.CARD_NO ?? this.opened.cardParams?.CARD_NO ?? ''
  }

  private show() {
    this.card.offer(this.info?.CARD_LIST?.rows)
    // Set after offer(), so the field ends on the number of the record whatever the offered list
    // has done.
    this.card.CARD_SHOW = this.number
  }

  selectItem(card: CardInfo) {
    this.card.choose(card)
    // Choosing the card that is already found needs no new request.
    if (this.isOther) this.goRecharge()
  }
  /** Looks the chosen card up. */
  goRecharge() {
    if (!this.card.CARD_SHOW.trim()) return this.warn('pHCardNo', '请选择或输入就诊卡', 'CARD_SHOW')
    // Tells the lookup whether the number is still the hospital's own proposal or one that the
    // patient has put in.
    const isProposed = this.card.CARD_SHOW === this.info?.CARD_NO
    const take = (found: RecordOf<'card_recharge_confirm'>) => {
      // Merged into the same object, since the getters read from it; show() must follow, so that
      // the field matches the newly found card and isOther can turn false.
      Object.assign(this.opened, found)
      this.show()
    }
    this.sending.start(() => this.cards.goRecharge(this.card, isProposed, take))
  }

  doRefresh() {
    this.isPulled = false
    // A missing STATUS becomes 'none', which is not in the list, so there is no refresh. The
    // number 0 and the text '0' both pass, thanks to String().
    if (!['0', ''].includes(String(this.info?.STATUS ?? 'none'))) return
    // Without info, or with IS_OPEN_RHCMS on, the reply is ignored and the record from before
    // stays.
    const take = (info: typeof this.info | null) => {
      // Such a hospital sends less the second time.
      if (!info || isOn(info.IS_OPEN_RHCMS)) return
      this.opened.rechargeInfo = info
      this.show()
    }
    // QUERY_TYPE stands behind the spread, so it wins over one that is already in cardParams.
    this.cards.queryConfirmInfo({ ...this.opened.cardParams, QUERY_TYPE: '1' }, take)
  }

  rechargeSubmit() {
    const amount = this.rechargeAmount.trim()
    // The card is settled before the amount is looked at. For another card this only starts the
    // lookup; the patient has to submit again once the result is shown.
    if (!this.found || this.isOther) return this.goRecharge()
    if (!amount) return this.warn('inputMoney', '请输入充值金额', 'rechargeAmount')
    // Tested after the empty case, so that a blank field and a wrong number get different
    // messages.
    if (!isAmount(amount)) return this.warn('inputValidMoney', '请输入正确的金额！', 'rechargeAmount')
    // Read before sending starts, so the request and the payment screen use the card and payment
    // data as they were at the tap.
    const { found, info } = this
    const { lastPayData } = this.opened
    const open = (payData: PayOrder) => this.router.go('payOrder', { payData, lastPayData })
    this.sending.start(() =>
      this.service.rechargeSubmit(open, found, amount, info?.hospitalID, lastPayData?.patient),
    )
  }

  /**
   * Names the field along with the text, so the message belongs to the input that is wrong.
   */
  private warn(key: string, text: string, field: FieldName) {
    this.message.broadcast({ content: textsOf(STATE)(key, text), field })
  }
}

VumoModule()
  .group('vumo.helvaran.card_recharge_confirm.controller')
  .type('controller')
  .name('CardRechargeConfirmController')
  .params([
    'Router',
    'Current',
    'CardRechargeConfirmService',
    'PatientCardRechargeService',
    'VumoMessageService',
    'VumoListenerRegister',
  ])
  .action((...services) => new CardRechargeConfirmController(...services))
  .build()
