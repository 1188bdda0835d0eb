import { Countdown } from '@/common/Countdown'
import type { FieldName } from '@/common/field_names'
import { money } from '@/common/money'
import { Sending } from '@/common/Sending'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  PayConfirmService,
  type PartnerAccount,
  type PartnerCard,
  type PartnerPayment,
} from './PayConfirmService'
import type { Outcome } from './PaymentChannels'

declare module '@/screen_framework/states' {
  interface Opened {
    payConfirm: PartnerPayment & { CARD_INFO: PartnerAccount }
  }
}

/** Whole when there is little of it. */
const endOf = (number = '') => number.slice(-4)

/** A card or the wallet of the partner bank pays. */
export class PayConfirmController extends Scope {
  readonly payment: Partial<Opened['payConfirm']>
  readonly pickerItems: { text: string; value: number; card: PartnerCard }[]
  chosen = 0
  pswd = ''
  msgCode = ''
  readonly countdown = new Countdown()
  readonly sending = new Sending()
  private outcome: Outcome = 'failed'

  constructor(
    private readonly router: Router,
    private readonly service: PayConfirmService,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.payment = router.opened('payConfirm')
    const { cardList, balance } = this.payment.CARD_INFO ?? {}
    const cards = (cardList ?? []).map((card) => ({ text: `桐坪银行(尾号${endOf(card.cardNo)})`, card }))
    const wallet = { text: `钱包余额(${money(balance) || '¥'})`, card: { mobile: '' } }
    this.pickerItems = [...cards, wallet].map((item, value) => ({ ...item, value }))
    listeners.regist({ when: 'LEAVE', action: () => this.payment.onLeft?.(this.outcome) })
    this.$onDestroy(() => this.countdown.stop())
  }

  private get card() {
    return this.pickerItems[this.chosen]?.card
  }

  getMsgCode() {
    const { card, countdown, payment } = this
    if (!card || countdown.isLocked) return
    countdown.lock()
    void this.service.getMsgCode(payment as PartnerPayment, card).then((isSent) => {
      countdown.release()
      if (isSent && !this.$destroyed) countdown.start(120)
    })
  }

  submit() {
    const { card, pswd, msgCode } = this
    if (!card) return this.warn('warnCard1', '请先选择一张银行卡！')
    if (!pswd) return this.warn('warnPwd', '请输入密码！', 'password')
    if (!msgCode) return this.warn('warnMsg', '请输入验证码！', 'code')
    if (this.sending.isBusy) return
    const release = this.sending.hold()
    this.outcome = 'asked'
    void this.service
      .paySubmit(this.payment as PartnerPayment, msgCode, pswd, card)
      .then((isPaid) => this.finish(isPaid))
      .finally(release)
  }

  private finish(isPaid: boolean | null) {
    if (isPaid === false) {
      this.outcome = 'failed'
      // Another code may be asked for at once.
      return this.countdown.stop()
    }
    if (!this.$isShown) return
    // Without an answer only the server can tell: whoever opened this page asks it.
    if (!isPaid) return void this.router.back()
    const { AMOUNT = '', onLeft } = this.payment
    this.payment.onLeft = undefined
    this.router.makeBehindCurrent()
    this.router.go('payResult', { AMOUNT, onLeft: () => onLeft?.('paid') })
  }

  private warn(key: string, text: string, field?: FieldName) {
    this.message.broadcast({ content: this.i18n.get(`payConfirm.${key}`, text), field })
  }
}

VumoModule()
  .group('vumo.helvaran.payConfirm.controller')
  .require(['vumo.helvaran.payResult.controller'])
  .type('controller')
  .name('PayConfirmController')
  .params(['Router', 'PayConfirmService', 'VumoMessageService', 'VumoI18nService', 'VumoListenerRegister'])
  .action((...services) => new PayConfirmController(...services))
  .build()
