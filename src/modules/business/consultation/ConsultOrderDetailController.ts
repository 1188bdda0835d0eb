/*
 * Decides what the screen of a finished consultation offers: reopening the talk, showing the
 * rating or asking for one. The order and its id come from the parent class, and the getters
 * derive everything from that order on each read, so they follow a reload without further work.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ConsultOrderDetailService } from './ConsultOrderDetailService'
import { isOver, isRated, type OrderKey, talkOf, TEXT } from './consult_order'
import { OrderScreen } from './OrderScreen'

declare module '@/screen_framework/states' {
  interface Opened {
    consult_order_detail: OrderKey
  }
}

/** A consultation that is over, with all that was said of it. */
export class ConsultOrderDetailController extends OrderScreen {
  constructor(
    router: Router,
    current: Current,
    details: ConsultOrderDetailService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
  ) {
    super('consult_order_detail', router, current, details, message, listeners)
  }

  get showFootButton() {
    // False until the order has arrived, and for consultations by phone or video even when they
    // are over.
    return !!this.order && isOver(this.order) && isCode(this.order.consultType, TEXT)
  }
  get evaluation() {
    // Null while the order is missing, still running or not yet rated. It and mayRate exclude each
    // other, since they test isRated in opposite ways.
    return this.order && isOver(this.order) && isRated(this.order) ? this.order.satisfyResult : null
  }
  get mayRate() {
    return !!this.order && isOver(this.order) && !isRated(this.order)
  }

  openTalk() {
    // Call it only once the order is loaded: the `!` satisfies the compiler but checks nothing at
    // run time.
    this.router.go('personal_chat', talkOf(this.order!))
  }
  rate() {
    this.router.go('consult_satisfaction', { consultOrderID: this.id })
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_order_detail.controller')
  .type('controller')
  .name('ConsultOrderDetailController')
  .params(['Router', 'Current', 'ConsultOrderDetailService', 'VumoMessageService', 'VumoListenerRegister'])
  .action((...services) => new ConsultOrderDetailController(...services))
  .build()
