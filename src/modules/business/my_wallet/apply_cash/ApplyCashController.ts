/*
 * Shows the rebate account and leads to the two pages where money is taken out. Both ways run
 * through `cashOut`, which counts the tap, sends users without an identity number to
 * authentication, and asks the server whether the account is blocked before it opens the page. The
 * account is loaded again on the way back and on a pull.
 */
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellLocked } from '../../regist/locked_account'
import { askVisitStatus } from '../visit_status'
import { ApplyCashService } from './ApplyCashService'
import { convertFlag, isCashOut, type RebateAccount, type RebateDetailRecord } from './rebates'

/**
 * Compared with the `resultCode` of a refused check; this one gets the dialog for locked accounts,
 * others the usual refusal message.
 */
const LOCKED = '0020612'
const text = (key: string, chinese: string) => textsOf('apply_cash')(key, chinese)

/** What the account was credited, and the ways to take it out. */
export class ApplyCashController extends Scope {
  readonly account: LoadedRecord<RebateAccount>
  readonly sending = new Sending()
  isPulled = false

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly service: ApplyCashService,
    private readonly message: VumoMessageService,
    private readonly monitor: OperationMonitor,
    listeners: VumoListenerRegister,
  ) {
    super()
    // The callback reads `this.account?.data` with a question mark because the field is unassigned
    // until this constructor call returns.
    this.account = new LoadedRecord('account', (onReply, onError) =>
      service.getRecord((reply) => {
        // The records of last time stay in sight: a refusal would go unnoticed.
        if (!reply.success && this.account?.data) message.refused(reply)
        return onReply(reply)
      }, onError),
    )
    const load = () => this.account.load()
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: load })
  }

  get hasTips() {
    // Both are needed: without a current hospital the explanation is not offered, even if the
    // server sent one.
    return !!this.current.hospital.id && !!this.account.data?.fundExplain
  }
  /** "1" to a bank card, "2" as credit of the phone. */
  offers(way: '1' | '2') {
    const { SHOW_CASH_DETAIL, CASH_WAYS } = this.account.data ?? {}
    // Looks for the digit anywhere in the value, which may be a number: 12 offers both ways, 2
    // just the phone. A missing value offers none, nor does any value while `SHOW_CASH_DETAIL` is
    // empty.
    return !!SHOW_CASH_DETAIL && String(CASH_WAYS ?? '').includes(way)
  }
  /** Whether a tap tells why it failed. */
  hasReason(record: RebateDetailRecord) {
    return isCashOut(record) && convertFlag(record.FLAG)[1] === 'danger'
  }

  onRefresh() {
    this.isPulled = false
    this.account.load()
  }
  showTips() {
    this.monitor.record('countApplyTips', 'apply_cash')
    this.message.message({ title: text('tips', '返现说明'), content: this.account.data?.fundExplain })
  }
  showReason(record: RebateDetailRecord) {
    // Asked again here, so a tap on a record without a reason does nothing.
    if (this.hasReason(record))
      this.message.message({ title: text('failDetail', '失败原因'), content: record.DETAIL_INFO })
  }

  toPhone() {
    // The balance is read at the tap and handed to the next page as `AMOUNT`; it is not read again
    // after the check.
    const { CURRENT_BALANCE: AMOUNT } = this.account.data ?? {}
    this.cashOut('countApplyByRecharge', () => this.router.go('phone_fee_charging', { AMOUNT }))
  }
  toBankCard() {
    const { CURRENT_BALANCE: AMOUNT } = this.account.data ?? {}
    this.cashOut('countApplyByBank', () => this.router.go('rebateBank', { AMOUNT }))
  }
  private cashOut(element: string, open: () => void) {
    // Recorded before any check, so taps that end at authentication or in a refusal are counted
    // too.
    this.monitor.record(element, 'apply_cash')
    if (!this.current.user.ID_NO) return void this.router.go('account_authentication')
    this.sending.start(() =>
      this.service.checkBlackList(open, (reply) =>
        reply.resultCode === LOCKED
          ? tellLocked(this, reply.message, { texts: 'apply_cash', page: 'blackListApplyCash' })
          : this.message.refused(reply),
      ),
    )
  }

  onGetNjRecordBtn() {
    this.monitor.record('countOnGetNjRecordBtn', 'apply_cash')
    // Shares `sending` with cashing out, so both report their progress through the same object.
    askVisitStatus(this.sending)
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.applyCash.controller')
  .type('controller')
  .name('ApplyCashController')
  .params([
    'Router',
    'Current',
    'ApplyCashService',
    'VumoMessageService',
    'OperationMonitor',
    'VumoListenerRegister',
  ])
  .action((...services) => new ApplyCashController(...services))
  .build()
