import { clockText, Countdown } from '@/common/Countdown'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { handleError } from '@/screen_framework/exception'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PersonalChatService } from '../patients_group/PersonalChatService'
import { ConsultOrderDetailService } from './ConsultOrderDetailService'
import { openConsultedDoctor } from './consulted_doctor'
import { type ConsultOrder, type OrderKey, PHONE, talkOf } from './consult_order'
import { OrderScreen } from './OrderScreen'
import { ORDER } from './order_states'
import { type Deed, waitingStatusOf } from './waiting_status'
import { WaitChattingService } from './WaitChattingService'

declare module '@/screen_framework/states' {
  interface Opened {
    wait_chatting: OrderKey
  }
}

const FINISHED = 5
const LOOK_AGAIN = 30_000

/** A consultation that waits for its doctor, and what became of it when no doctor came. */
export class WaitChattingController extends OrderScreen {
  readonly sending = new Sending()
  /** The doctor's time to take it. */
  private readonly due = new Countdown()
  /** The server has been told that this time is over. */
  private isReported = false

  constructor(
    router: Router,
    current: Current,
    details: ConsultOrderDetailService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    private readonly service: WaitChattingService,
    private readonly chat: PersonalChatService,
  ) {
    super('wait_chatting', router, current, details, message, listeners)
    listeners.regist({ when: 'LEAVE', direction: 'both', action: () => this.due.stop() })
    this.$onDestroy(() => this.due.stop())
    const look = () => {
      if (this.isWaiting && this.$isShown && document.visibilityState !== 'hidden') this.follow()
    }
    const timer = setInterval(look, LOOK_AGAIN)
    this.$onDestroy(() => clearInterval(timer))
  }

  get status() {
    return this.order && waitingStatusOf(this.order)
  }
  get isWaiting() {
    return isCode(this.order?.orderState, ORDER.WAITING)
  }
  /** In seconds; not a number where the server does not say. */
  get dueTime() {
    return parseInt(String(this.order?.doctorDueTime), 10)
  }
  get remainTime() {
    return textsOf('wait_chatting')('due', '医生将于{{time}}内接诊，超时订单将自动关闭', {
      time: clockText(this.due.left, 'h时m分s秒'),
    })
  }

  protected show(order: ConsultOrder) {
    const { dueTime } = this
    this.due.stop()
    if (!this.status) this.report(order)
    if (!this.isWaiting || isNaN(dueTime)) return
    if (dueTime > 0) this.isReported = false
    if (!this.isReported) this.due.start(dueTime, () => this.expire())
  }
  /** Nothing that the patient has written leaves the device with it. */
  private report({ scConsultId, orderState, consultType }: ConsultOrder) {
    const data = JSON.stringify({ scConsultId, orderState, consultType })
    handleError(new Error(`orderStatusCode状态未找到：${data}`))
  }
  private expire() {
    this.isReported = true
    this.service.updateOrder(this.id!, () => this.record.load())
  }

  act() {
    const deeds: Record<Deed, () => void> = {
      cancel: () => this.cancel(),
      talk: () => this.router.go('personal_chat', talkOf(this.order!)),
      finish: () => this.finish(),
      again: () => openConsultedDoctor(this.order!, { onBack: () => this.goToOrders(), isAgain: true }),
    }
    if (this.status) deeds[this.status.deed]()
  }

  private cancel() {
    const text = textsOf('wait_chatting')
    this.message.confirm({
      title: textsOf('commonText')('msgTitle', '消息'),
      content: text('cancelConfirm', '您的咨询订单已经成功提交给医生，是否仍要取消？'),
      okText: text('cancel', '取消订单'),
      cancelText: text('goOnWaiting', '继续等待'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk && this.sending.start(() => this.service.cancelOrder(this.id!, () => this.record.load())),
    })
  }

  /** The doctor has called: the patient says that it is done. */
  private finish() {
    const text = textsOf('wait_chatting')
    this.message.confirm({
      title: textsOf('commonText')('msgTitle', '消息'),
      content: isCode(this.order?.consultType, PHONE)
        ? text('finishPhone', '订单完成后将无法再接听医生的来电，确认完成？')
        : text('finishVideo', '订单完成后将无法再接听医生的视频申请，确认完成？'),
      okText: text('finishYes', '确认完成'),
      cancelText: text('finishNo', '暂不确认'),
      onSelect: (isOk) =>
        isOk &&
        this.sending.start(() =>
          this.chat.finishConsult(this.id!, FINISHED, () => this.openInstead('consult_satisfaction')),
        ),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.wait_chatting.controller')
  .type('controller')
  .name('WaitChattingController')
  .params([
    'Router',
    'Current',
    'ConsultOrderDetailService',
    'VumoMessageService',
    'VumoListenerRegister',
    'WaitChattingService',
    'PersonalChatService',
  ])
  .action((...services) => new WaitChattingController(...services))
  .build()
