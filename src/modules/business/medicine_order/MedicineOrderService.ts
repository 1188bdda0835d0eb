import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { PageAnswer } from '@/common/PagedRows'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { patientOf, type PayOrder } from '../payment/pay_order'
import { isAwaitingParcel, type Logistics, type MedicineOrder, type Supplier } from './medicine_orders'

const ORDERS = '/netorder/action/NetOrderActionC.jspx'
const SIZE = 10

type Asked = Pick<MedicineOrder, 'MASTER_ID' | 'ORDER_STATUS'>

/** Medicine that is sent home. */
export class MedicineOrderService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly current: Current,
  ) {}

  getOrderInfo(PAGE: number, answer: PageAnswer<MedicineOrder>) {
    this.http.connect<{ rows?: MedicineOrder[] } | null>({
      url: ORDERS,
      params: { op: 'getNetOrderInfo', PAGE, ROWS: SIZE },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => answer.rows(data?.rows),
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }

  /** Before it is sent an order has no parcel: nobody needs to read that. */
  getLogisticsInfo({ MASTER_ID, ORDER_STATUS }: Asked, onInfo: (info: Logistics) => void) {
    this.http.connect<Logistics | null>({
      url: ORDERS,
      params: { op: 'getDeliveryInfo', MASTER_ID },
      refusal: isAwaitingParcel(ORDER_STATUS) ? 'NOTHING' : 'TOAST',
      onSuccess: ({ data }) => onInfo(data ?? {}),
      onRefused: () => onInfo({}),
      onError: () => onInfo({}),
    })
  }

  /** The order as it is now, with its parcel. */
  getLatestOrderInfo(order: Asked, onOrder: (order: MedicineOrder) => void) {
    let latest: MedicineOrder | undefined
    let logisticsInfo: Logistics | undefined
    const finish = () => latest && logisticsInfo && onOrder({ ...latest, logisticsInfo })
    this.getLogisticsInfo(order, (info) => {
      logisticsInfo = info
      finish()
    })
    this.http.connect<MedicineOrder | null>({
      url: ORDERS,
      params: { op: 'getOrderInfo', MASTER_ID: order.MASTER_ID },
      refusal: 'TOAST',
      onSuccess: this.withData('MASTER_ID', (data) => {
        latest = data
        finish()
      }),
    })
  }

  getSupplierInfo({ MERCHANT_CODE }: MedicineOrder, onSupplier: (supplier: Supplier) => void) {
    this.http.connect<Supplier | null>({
      url: '/netorder/action/NetOrderRuleAction.jspx',
      params: { op: 'getOrderRuleInfo', MERCHANT_ID: MERCHANT_CODE },
      refusal: 'TOAST',
      onSuccess: ({ data }) => (data ? onSupplier(data) : this.message.refused(null)),
    })
  }

  /** `onRefused`: the order is no longer what the screen shows, and may be paid. */
  toPay(
    { MASTER_ID, PATIENT_NAME }: MedicineOrder,
    onOrder: (payData: PayOrder) => void,
    onRefused: () => void,
  ) {
    interface Created {
      OUT_TRADE_NO: string
      DESC?: string
      DETAIL_DESC?: string
      TOTAL_FEE?: string
    }
    const patient = patientOf({ PATIENT_NAME })
    const hospitalID = this.current.hospital.id
    this.http.connect<Created | null>({
      url: ORDERS,
      params: { op: 'createHvOrder', MASTER_ID },
      refusal: 'TOAST',
      onRefused,
      onSuccess: this.withData('OUT_TRADE_NO', (data) =>
        onOrder({
          kind: 'medicine',
          ...{ patient, hospitalID, MASTER_ID },
          about: [patient.OFTEN_NAME, data.DETAIL_DESC].filter(Boolean).join(' '),
          TRADE_NO: data.OUT_TRADE_NO,
          MARK_DESC: data.DESC,
          MARK_DETAIL: data.DETAIL_DESC,
          AMOUNT: data.TOTAL_FEE,
        }),
      ),
    })
  }

  /** An answer that does not even name the order is none. */
  private withData<T>(id: keyof T, use: (data: T) => void) {
    return ({ data }: { data?: T | null }) => (data?.[id] ? use(data) : this.message.refused(null))
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MedicineOrderService: MedicineOrderService
  }
}

VumoModule()
  .group('vumo.helvaran.medicine_order.service')
  .type('service')
  .name('MedicineOrderService')
  .params(['HttpServiceBus', 'VumoMessageService', 'Current'])
  .action((...services) => new MedicineOrderService(...services))
  .build()
