import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { type Amount, exact, money } from '@/common/money'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import type { LaterOrder } from '../../appointment/AppointmentRegistDetilService'
import { BOOKING } from '../../appointment/AppointmentDeptGroupService'
import type { AppointRegistRecord } from '../../appointment/booked_record'
import { bookingOrder } from '../../appointment/booked_record'
import type { OrderKind } from '../../payment/order_kinds'
import { patientOf, type PayOrder, tradeNoOf } from '../../payment/pay_order'
import { type ClinicBill, type ClinicBillGroup, dayOf, type UnpaidBooking } from './bills'
import { isInsured } from './insurance'

export const PAYMENT = 'payment/action/PaymentActionC.jspx'
const INSURANCE = 'medicalSecurity/action/MedicalSecurityActionC.jspx'
const { CLINIC_PAYMENT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE

/** The numbers by which a patient has asked for bills. */
export interface BillNumbers {
  patientId?: string
  cardNo?: string
  clinicNumber?: string
}

/** Keeps the card that a patient asked by, for the next time at the same hospital. */
export class LastCard {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
  ) {}

  keep(hospitalId: string | undefined, { patientId, cardNo, clinicNumber }: BillNumbers) {
    const { USER_VS_ID } = this.current.patient
    const kept = { USER_VS_ID, patientId, hospitalId, cardNo, CLINIC_NO: clinicNumber }
    this.caches.getStorageCache().set(CLINIC_PAYMENT_INFO, kept)
  }
  at(hospitalId?: string): BillNumbers {
    const kept = this.caches
      .getStorageCache()
      .get<BillNumbers & { USER_VS_ID?: string; hospitalId?: string }>(CLINIC_PAYMENT_INFO)
    const isTheirs =
      kept?.USER_VS_ID === this.current.patient.USER_VS_ID && String(kept?.hospitalId) === String(hospitalId)
    return isTheirs && kept?.patientId ? { patientId: kept.patientId, cardNo: kept.cardNo } : {}
  }
}

export interface Settlement extends Pick<ClinicBill, 'STATUS' | 'PATIENT_PAY_AMOUNT' | 'ERROR_MSG'> {
  TRADE_NO?: string
}

interface BillOrder {
  OUT_TRADE_NO?: string
  DESC?: string
  TOTAL_FEE?: Code
  PATIENT_PAY_AMOUNT?: Code | null
  /** "1": `TOTAL_FEE` is what `DISCOUNT_FEE` has left of `ORIGINAL_FEE`. */
  FEE_DISCOUNT_SWITCH?: Code
  ORIGINAL_FEE?: Amount
  DISCOUNT_FEE?: Amount
}

/** What the pages for unpaid bills ask the servers besides the bills themselves; refusals are shown here. */
export abstract class ToPayService extends Live {
  readonly lastCard: LastCard

  constructor(
    protected readonly http: HttpServiceBus,
    protected readonly current: Current,
    caches: CacheServiceBus,
  ) {
    super()
    this.lastCard = new LastCard(caches, current)
  }

  /** One bill, or several joined by ",". */
  deleteClinicPayment(onOk: () => void, PRIMARY_KEY: string) {
    this.http.connect({
      url: PAYMENT,
      params: { op: 'hiddenPayResByPrimaryKey', PRIMARY_KEY },
      refusal: 'TOAST',
      onSuccess: onOk,
    })
  }

  /** Of a booking the list does not say when it is. Nobody waits for that, and nothing is said where it fails. */
  findVisit({ HOSPITAL_ID, REG_ID }: UnpaidBooking, onVisit: (visit: AppointRegistRecord) => void) {
    this.http.inBackground(() =>
      this.http.connect<AppointRegistRecord | null>({
        url: BOOKING,
        params: { op: 'getAppointRegistDetailParaActionC', HOSPITAL_ID, REG_ID },
        showLoading: false,
        errorText: '',
        refusal: 'NOTHING',
        onSuccess: ({ data }) => data && onVisit(data),
      }),
    )
  }

  /** The order for an appointment that waits for its payment. */
  goToPay(onOrder: (order: PayOrder) => void, record: UnpaidBooking) {
    const { HOSPITAL_ID: hospitalID, PATIENT_ID, USER_ID, REG_ID: C_REG_ID, MARK_DESC, AMOUNT } = record
    this.http.connect<LaterOrder>({
      url: 'appoint/action/AppointActionC.jspx',
      params: {
        op: 'afterAppoint2FeeActionC',
        ...{ hospitalID, PATIENT_ID, USER_ID, C_REG_ID, MARK_DESC, AMOUNT },
        postdata: JSON.stringify(record),
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onOrder({ ...orderOf(record, data, 'appointment'), C_REG_ID }),
    })
  }
  /** And for a registration. */
  goToPayRegist(onOrder: (order: PayOrder) => void, record: UnpaidBooking) {
    const { HOSPITAL_ID, REG_ID } = record
    this.http.connect<LaterOrder>({
      url: 'register/action/RegisterActionC.jspx',
      params: { op: 'afterRegist2FeeActionC', HOSPITAL_ID, C_REG_ID: REG_ID },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onOrder(orderOf(record, data, 'standingRegistration')),
    })
  }

  /** How the insurance settles a bill that was paid. */
  loadPreSettlement(
    onReply: (settlement: Settlement) => void,
    HOSPITAL_ID: string | undefined,
    bill: ClinicBill,
  ) {
    const { SERIAL_NO, VISIT_DATE, PRESC_ATTR } = bill
    const { ID_NO, USER_VS_ID } = this.current.patient
    this.http.connect<Settlement>({
      url: INSURANCE,
      params: {
        op: 'queryPreSettlementAndSettlementStatus',
        ...{ SERIAL_NO, VISIT_DATE, PRESC_ATTR, HOSPITAL_ID, ID_NO, USER_VS_ID },
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onReply(data),
    })
  }
  /** After a settlement that failed: the bill may be paid again. `onEnd` gets what the server says if it refuses. */
  backToPre(
    onEnd: (isOk: boolean, message?: string) => void,
    hospitalID: string | undefined,
    TRADE_NO?: string,
  ) {
    this.http.connect({
      url: INSURANCE,
      params: { op: 'backToPre', hospitalID, TRADE_NO },
      refusal: 'NOTHING',
      onSuccess: () => onEnd(true),
      onRefused: ({ message }) => onEnd(false, message),
      onError: () => onEnd(false),
    })
  }

  /** What the server takes for the total: of most hospitals the number of bills. */
  protected totalOf(_group: ClinicBillGroup, chosen: ClinicBill[]): Amount {
    return chosen.length
  }

  /**
   * Makes one order of the chosen bills; with `isByInsurance` the insurance pays its part. `ADD_KEY` stands for what is
   * charged on top.
   */
  PaymentGetOrder(
    onOrder: (order: PayOrder) => void,
    group: ClinicBillGroup,
    chosen: ClinicBill[],
    isByInsurance: boolean,
    { ADD_KEY }: { ADD_KEY?: string } = {},
  ) {
    const { HOSPITAL_ID, PAYMENT_INFO: [first] = [] } = group
    const nameAndCost = ({ ITEM_NAME, ITEM_CLASS, ITEM_COSTS }: ClinicBill) =>
      [ITEM_NAME ?? ITEM_CLASS, exact(ITEM_COSTS) && `${ITEM_COSTS}元`].filter(Boolean).join('：')
    const patient = patientOf({ PATIENT_ID: first?.PATIENT_ID })
    const { OFTEN_NAME, USER_VS_ID, ID_NO } = patient
    const DETAILS = chosen.map(({ VISIT_DATE, SERIAL_NO, ITEM_CLASS, PRESC_ATTR, REC_MASTER_ID }) => ({
      VISIT_DATE,
      SERIAL_NO,
      ITEM_CLASS,
      PRESC_ATTR,
      REC_MASTER_ID,
    }))
    const [{ SERIAL_NO, PRESC_ATTR, ITEM_CLASS }] = chosen
    const VISIT_DATE = dayOf(chosen[0])
    const title = textsOf('clinicPayment')('markDescName', '缴费单')
    this.http.connect<BillOrder>({
      url: PAYMENT,
      type: 'POST',
      params: {
        op: 'getOrderNoForFee',
        MODEL_HOSPITAL_ID: HOSPITAL_ID,
        hospitalID: HOSPITAL_ID,
        details: JSON.stringify(DETAILS),
        MARK_DESC: `${OFTEN_NAME}-缴费单`,
        MARK_DETAIL: chosen.map(nameAndCost).join('，'),
        TOTAL: this.totalOf(group, chosen),
        MS_STATUS: (chosen.find(isInsured) ?? chosen[0]).MS_STATUS,
        USER_ID: this.current.user.USER_ID,
        USER_NAME: OFTEN_NAME,
        IS_MS_PAY: isByInsurance ? '1' : '0',
        ...{ USER_VS_ID, ID_NO, PRESC_ATTR, SERIAL_NO, VISIT_DATE, ADD_KEY },
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) =>
        onOrder({
          kind: 'bill',
          patient,
          hospitalID: HOSPITAL_ID ?? this.current.hospital.id,
          MARK_DESC: `${OFTEN_NAME}-${title}`,
          MARK_DETAIL: data.DESC,
          about: data.DESC ?? '',
          AMOUNT: money(data.TOTAL_FEE, { sign: '' }),
          PRESC_ATTR: chosen.map((bill) => bill.PRESC_ATTR).join(','),
          ...{ ITEM_CLASS, SERIAL_NO, DETAILS },
          TRADE_NO: tradeNoOf(data.OUT_TRADE_NO),
          ...(isCode(data.FEE_DISCOUNT_SWITCH, 1) &&
            exact(data.DISCOUNT_FEE)?.gt(0) && {
              ORIGINAL_AMOUNT: data.ORIGINAL_FEE,
              DISCOUNT_AMOUNT: data.DISCOUNT_FEE,
            }),
          PATIENT_PAY_AMOUNT: exact(data.PATIENT_PAY_AMOUNT)?.toString() ?? '',
          CARD_NO: first?.CARD_NO,
          TOTAL: group.TOTAL,
        }),
    })
  }
}

/** The order of a booking is a copy: the record in the list stays as it is. */
function orderOf(record: UnpaidBooking, order: LaterOrder, kind: OrderKind): PayOrder {
  const { OUT_TRADE_NO, REMAIN_SECONDS, isShow, IS_OPEN_BALANCE, USER_PAY_AMOUNT } = order
  return {
    ...bookingOrder(record, kind),
    ...{ TRADE_NO: tradeNoOf(OUT_TRADE_NO), REMAIN_SECONDS, isShow, IS_OPEN_BALANCE, USER_PAY_AMOUNT },
    MARK_DESC: record.MARK_DESC,
    MARK_DETAIL: record.MARK_DESC,
    AMOUNT: record.AMOUNT,
    APPOINT_SUCCESS_PAY: 1,
  }
}
