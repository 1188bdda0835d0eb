import { Countdown } from '@/common/Countdown'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { parsed } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Live, type Scope } from '@/screen_framework/scope'
import './AppointmentRegistDetilService'
import type { Surcharge } from './AppointmentRegistDetilService'
import { type AppointRegistRecord, bookingOrder, type RecordRef } from './booked_record'

const secondsIn = (text?: string) =>
  Number(parsed<{ data?: { REMAIN_SEC?: Code } }>(text)?.data?.REMAIN_SEC) || 0

/** What is still to be paid on top of a booking's fee, for as long as that is possible. */
export class SurchargeOffer extends Live {
  readonly timeLeft = new Countdown()
  private offer: { surcharge: Surcharge; record: AppointRegistRecord } | null = null

  constructor(
    private readonly screen: Scope,
    /** The time is over: the booking has changed. */
    private readonly onEnd: () => void,
  ) {
    super()
  }

  get shown() {
    return this.timeLeft.left > 0 ? (this.offer?.surcharge.SURCHARGE_RECORD ?? null) : null
  }

  /** Asks whether `record`, loaded by `reference`, has one. */
  load(reference: RecordRef, record: AppointRegistRecord & { SURCHARGES_FLAG?: Code }) {
    this.hide()
    if (!isCode(record.SURCHARGES_FLAG, 1)) return
    injector.get('AppointmentRegistDetilService').querySurchargesFeeDetil(
      reference,
      this.screen.whileShown((surcharge) => {
        const seconds = secondsIn(surcharge?.REMAING_TIME)
        if (!isCode(surcharge?.SURCHARGE_RECORD?.PAY_STATUS, 0) || seconds <= 0) return
        this.offer = { surcharge, record }
        this.timeLeft.start(seconds, this.onEnd)
      }),
    )
  }

  hide() {
    this.timeLeft.stop()
    this.offer = null
  }

  pay() {
    if (!this.offer) return
    const { surcharge, record } = this.offer
    const { SURCHARGES_AMOUNT, SURCHARGES_NAME, TRADE_ORDER_NO } = surcharge.SURCHARGE_RECORD ?? {}
    const { CARD_NO, REG_ID } = surcharge.REG_RECORD ?? {}
    this.hide()
    injector.get('Router').go('payOrder', {
      payData: {
        ...bookingOrder(record, 'surcharge'),
        record: surcharge.SURCHARGE_RECORD,
        AMOUNT: SURCHARGES_AMOUNT,
        TRADE_NO: TRADE_ORDER_NO,
        ...{ CARD_NO, REG_ID, C_REG_ID: REG_ID },
        flag: record.FLAG,
        ROUTER: 'appointment_result',
        MARK_DESC: SURCHARGES_NAME,
        MARK_DETAIL: SURCHARGES_NAME,
      },
    })
  }
}
