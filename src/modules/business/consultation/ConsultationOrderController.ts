import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { onBack } from '@/common/navigation'
import { PagedRows } from '@/common/PagedRows'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { bridge, hasHost } from '@/vumo_framework/bridge'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { LoginService } from '../login/LoginService'
import { ConsultationOrderService } from './ConsultationOrderService'
import { openConsultedDoctor } from './consulted_doctor'
import { type ConsultOrder, isOver, isRated, kindName } from './consult_order'
import { getNextRouterByOrderState } from './order_states'

/** All consultations of the current patient: each leads to the screen of its state. */
export class ConsultationOrderController extends Scope {
  readonly orders: PagedRows<ConsultOrder>

  constructor(
    private readonly router: Router,
    current: Current,
    caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    login: LoginService,
    private readonly service: ConsultationOrderService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.orders = new PagedRows('patient', (_, answer) =>
      service.getOrderList(current.patient.USER_VS_ID, answer),
    )
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.orders.load() })
    // From here the talks with the doctors open.
    if (!caches.getStorageCache().get(CACHE_CONSTANTS.STORAGE_CACHE.YX_LOGIN_INFO)) login.getIMLoginInfo()
    onBack(() => {
      if (hasHost()) bridge.closeWebview({})
      else router.go('center->MAIN_TAB')
    })
  }

  findDoctor() {
    this.router.go('consult_doctor_main')
  }
  open({ scConsultId, orderState }: ConsultOrder) {
    const name = getNextRouterByOrderState(orderState)
    if (name) this.router.go(name, { consultOrderID: scConsultId })
  }
  openDoctor(order: ConsultOrder) {
    openConsultedDoctor(order)
  }

  mayRate(order: ConsultOrder) {
    return isOver(order) && !isRated(order)
  }
  rate({ scConsultId }: ConsultOrder) {
    this.router.go('consult_satisfaction', { consultOrderID: scConsultId })
  }

  mayDelete({ delFlag }: ConsultOrder) {
    return isCode(delFlag, 1)
  }
  delete({ scConsultId, consultType, doctorName }: ConsultOrder) {
    const common = textsOf('commonText')
    this.message.confirm({
      title: common('msgTitle', '消息'),
      about: `${kindName(consultType)} · ${doctorName ?? ''}`,
      content: textsOf('consultation_order')('deleteConfirm', '咨询订单删除后将无法恢复，确认删除？'),
      okText: common('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk &&
        this.service.deleteOrder(
          scConsultId,
          (content) => {
            this.orders.remove((order) => order.scConsultId === scConsultId)
            if (content) this.message.broadcast({ content, duration: 2000 })
          },
          () => this.orders.load(),
        ),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consultation_order.controller')
  .type('controller')
  .name('ConsultationOrderController')
  .params([
    'Router',
    'Current',
    'CacheServiceBus',
    'VumoMessageService',
    'LoginService',
    'ConsultationOrderService',
    'VumoListenerRegister',
  ])
  .action((...services) => new ConsultationOrderController(...services))
  .build()
