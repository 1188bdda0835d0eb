/*
 * Takes a typed voucher number, sends it for exchange and keeps the list of earlier exchanges
 * current. The loaded record does double duty: the screen lists it, and exchangeCoupons reads its
 * couponsOpen switch, so no number goes out before the record has arrived. Either outcome of a
 * sending ends in a new load of that record.
 */
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { money } from '@/common/money'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CouponsService, type ExchangeRecords, type Voucher } from './CouponsService'

const text = (key: string, chinese: string) => textsOf('coupons')(key, chinese)

/** Redeems a voucher, and shows those redeemed so far. */
export class CouponsController extends Scope {
  readonly records: LoadedRecord<ExchangeRecords>
  readonly sending = new Sending()
  number = ''

  constructor(
    private readonly service: CouponsService,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.records = new LoadedRecord('account', (...answer) => service.queryCouponsExchangeRecord(...answer))
  }

  exchangeCoupons() {
    const number = this.number.trim()
    if (!this.records.data) return
    // Asked before the number is looked at, so while exchange is closed an empty field brings that
    // message and not the one about a missing number.
    if (isCode(this.records.data.couponsOpen, 0))
      return this.message.broadcast({ content: text('unOpenMsg', '抵用券兑换活动暂未开放') })
    if (!number)
      return this.message.broadcast({
        content: text('inputTicketFirst', '请先输入抵用券号！'),
        field: 'number',
      })
    this.sending.start(() =>
      this.service.exchangeCoupons(
        number,
        (message) => {
          // Emptied once the exchange went through; after a lost answer the number stays in the
          // field for another try.
          this.number = ''
          this.message.broadcast({ content: message })
          this.records.load()
        },
        // It may have been redeemed all the same.
        () => this.records.load(),
      ),
    )
  }

  showActRule({ AMOUNT }: Voucher) {
    this.message.message({ content: text('canGetMoney', '可提现金额：') + money(AMOUNT) })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.coupons.controller')
  .type('controller')
  .name('CouponsController')
  .params(['CouponsService', 'VumoMessageService'])
  .action((...services) => new CouponsController(...services))
  .build()
