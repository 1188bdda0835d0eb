import type { Current } from '@/common/Current'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { onBack } from '@/common/navigation'
import type { Code } from '@/common/records'
import { awaitRequests } from '@/common/requests'
import { whenShownAgain } from '@/common/shown_again'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import type { ConsultOrderDetailService } from './ConsultOrderDetailService'
import type { ConsultOrder } from './consult_order'
import { getNextRouterByOrderState } from './order_states'

type OrderState = 'consult_pay' | 'wait_chatting' | 'consult_order_detail' | 'consult_satisfaction'

/** One consultation, as the server has it whenever somebody looks; the way back leads to the list of all. */
export abstract class OrderScreen extends Scope {
  readonly record: LoadedRecord<ConsultOrder>
  protected readonly id?: Code
  /** The account that it was opened for. */
  private readonly isSameUser: () => boolean

  constructor(
    private readonly state: OrderState,
    protected readonly router: Router,
    current: Current,
    protected readonly details: ConsultOrderDetailService,
    protected readonly message: VumoMessageService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.id = router.opened(state).consultOrderID
    this.isSameUser = current.mark('user')
    this.record = new LoadedRecord('opened', (onReply, onError) => this.ask(onReply, onError))
    const lookAgain = () => this.$isShown && this.record.status.state !== 'loading' && this.record.load()
    listeners.regist({ when: 'ENTER', direction: 'back', action: lookAgain })
    this.$onDestroy(whenShownAgain(lookAgain))
    onBack(() => this.back())
  }

  get order() {
    return this.record.data
  }
  readonly isOwn = () => !!this.id && this.isSameUser()

  /** Runs whenever the order has come. */
  protected show(_order: ConsultOrder) {}
  /** Where the order belongs in its state; nothing when nobody knows that state. */
  protected screenOf({ orderState }: ConsultOrder): OrderState | undefined {
    return getNextRouterByOrderState(orderState)
  }
  /** What somebody reads who wanted this screen and gets another one. */
  protected whyElsewhere(_order: ConsultOrder): string | undefined {
    return undefined
  }

  protected back() {
    this.goToOrders()
  }
  goToOrders() {
    this.router.returnTo('consultation_order')
  }
  /** The same order on another screen, which takes the place of this one. */
  protected openInstead(name: OrderState) {
    this.router.makeBehindCurrent()
    this.router.go(name, { consultOrderID: this.id })
  }

  /** Whether another screen shows it now. */
  protected isLedOn(order: ConsultOrder) {
    const name = this.screenOf(order)
    if (!name || name === this.state) return false
    this.openInstead(name)
    return true
  }

  /** Shows what has changed meanwhile; nobody has asked, so nobody hears that no answer came. */
  protected follow() {
    const { order } = this
    const take = this.whileShown((found?: ConsultOrder | null) => {
      if (!found || !this.isSameUser() || this.order !== order) return
      this.record.data = found
      if (!this.isLedOn(found)) this.show(found)
    })
    const ask = () => this.details.getOrderDetail(this.id, ({ success, data }) => success && take(data))
    awaitRequests(ask, () => {}, { isBackground: true })
  }

  private ask(onReply: OnReply<ConsultOrder>, onError: () => void) {
    if (!this.id) return
    const isFirst = !this.record?.data
    this.details.getOrderDetail(
      this.id,
      (reply) => {
        if (!this.isSameUser() || !onReply(reply)) return
        if (!reply.success && !isFirst) this.message.refused(reply, undefined, 2000)
        if (!reply.success || !reply.data || !this.$isShown) return
        if (!this.isLedOn(reply.data)) return this.show(reply.data)
        const content = isFirst && this.whyElsewhere(reply.data)
        if (content) this.message.broadcast({ content })
      },
      onError,
    )
  }
}
