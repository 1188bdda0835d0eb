/*
 * Collects the name, the last four card digits and the phone number for the account a refund
 * should go to, and sends them. The refund comes from the record that 'refund_apply' was opened
 * with. submit() reports the first failed check and sends nothing, or else passes the entry and
 * the form to MyRefundService.refundApply. Either kind of reply, and a lost one, leads back to the
 * previous screen.
 */
import type { ServerResult } from '@/app/HttpServiceBusService'
import { openedFor } from '@/common/owner'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MyRefundService } from './MyRefundService'
import type { RefundEntry } from './refunds'

/** The bank account that gets a refund. */
export class MyRefundApplyController extends Scope {
  readonly refund: RefundEntry
  readonly isOwn: () => boolean
  /**
   * These keys go unchanged into the JSON that refundApply sends, so renaming one changes the
   * request.
   */
  readonly form = { USER_NAME: '', USER_BANK_LASTCARD: '', USER_PHONE_NUMBER: '' }
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly service: MyRefundService,
    private readonly message: VumoMessageService,
  ) {
    super()
    const opened = router.opened('refund_apply')
    // Opened without an entry, this is {}, and refundApply then uses the current hospital.
    this.refund = opened.applyInfo ?? {}
    this.isOwn = openedFor('account', opened)
  }

  submit() {
    const { USER_NAME: name, USER_BANK_LASTCARD: card, USER_PHONE_NUMBER: phone } = this.form
    const checks: [
      isWrong: boolean,
      field: keyof MyRefundApplyController['form'],
      key: string,
      text: string,
    ][] = [
      [!name.trim(), 'USER_NAME', 'checkName', '姓名不能为空！'],
      [!card, 'USER_BANK_LASTCARD', 'checkCardNull', '银行卡号不能为空！'],
      [!/^\d{4}$/.test(card), 'USER_BANK_LASTCARD', 'checkCard', '银行卡号错误，请重新输入！'],
      [!phone, 'USER_PHONE_NUMBER', 'checkPhoneNull', '手机号不能为空！'],
      [phone.length !== 11, 'USER_PHONE_NUMBER', 'checkPhoneLen', '手机号长度输入错误，请重新输入！'],
      [!/^1[3-9]\d{9}$/.test(phone), 'USER_PHONE_NUMBER', 'checkPhone', '手机号格式错误！'],
    ]
    // The first match wins, so the order matters: an empty card also fails the four-digit pattern
    // but gets the "empty" text, and a phone number of ten digits gets the length text, not the
    // format one.
    const wrong = checks.find(([isWrong]) => isWrong)
    if (wrong) {
      const [, field, key, text] = wrong
      return this.message.broadcast({ content: textsOf('refund_apply')(key, text), field })
    }
    // Refused or not: the list of refunds says how it stands now.
    const leave = (reply: ServerResult) => {
      const done = textsOf('refund_apply')('done', '已提交，退款将转入该账户')
      if (reply.success) this.message.broadcast({ content: reply.message || done })
      else this.message.refused(reply)
      this.router.back()
    }
    // Without a reply the server may still have saved the account, so the patient is sent to look
    // at the status and nothing is sent again.
    const lookAgain = () => {
      this.router.back()
      this.message.broadcast({
        content: textsOf('refund_apply')('lostAccount', '没有收到结果，请查看退款的状态'),
      })
    }
    this.sending.start(() => this.service.refundApply(leave, lookAgain, this.refund, this.form))
  }
}

VumoModule()
  .group('vumo.helvaran.myRefundApply.controller')
  .type('controller')
  .name('MyRefundApplyController')
  .params(['Router', 'MyRefundService', 'VumoMessageService'])
  .action((...services) => new MyRefundApplyController(...services))
  .build()
