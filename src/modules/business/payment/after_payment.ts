import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isCode, isSameId } from '@/common/flags'
import { leaveScreen } from '@/common/navigation'
import { injector } from '@/screen_framework/injector'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import type { Opened } from '@/screen_framework/states'
import { kindOf } from './order_kinds'
import { describeOrder, type OrderPatient, type PayOrder } from './pay_order'
import type { TradeStatus } from './PayOrderService'
import type {} from '../my_wallet/clinic_payment/ClinicPaidController'
import type {} from '../patient_card_recharge/PatientCardRecordsController'
import type {} from '../patient_recharge/RechargeRecordsController'

declare module '@/screen_framework/states' {
  // What the screens after a payment are told.
  interface Opened {
    perpaid_record: { fromPayOrder?: boolean } & OfPatient
  }
}

/** A list of somebody else than the current patient. */
export interface OfPatient {
  patient?: OrderPatient
}
const ofTheirs = ({ patient }: PayOrder): OfPatient => {
  const { USER_VS_ID } = injector.get('Current').patient
  return isSameId(patient.USER_VS_ID ?? USER_VS_ID, USER_VS_ID) ? {} : { patient }
}

const router = () => injector.get('Router')
const recordOf = ({ hospitalID, REG_ID, C_REG_ID }: PayOrder) => ({
  HOSPITAL_ID: hospitalID,
  REG_ID: REG_ID ?? C_REG_ID,
})

/** Nobody gets back to the form of a booking that is made. */
const stepsOf = (order: PayOrder) =>
  kindOf(order).business === 0 && !isCode(order.APPOINT_SUCCESS_PAY, 1) ? 2 : 1
function back(order: PayOrder) {
  if (router().behind) router().back(stepsOf(order))
  else leaveScreen()
}
/** Goes on to something else: nothing leads back to this order. */
export function leaveFor(order: PayOrder, next: () => void) {
  router().makeBehindCurrent(stepsOf(order))
  next()
}

type Along = Pick<Partial<Opened['payOrder']>, 'lastPayData' | 'booking' | 'DOCTOR_INFO'>

/** For who does not see what was paid for. */
export function tellPaid(order: PayOrder) {
  const content = injector
    .get('VumoI18nService')
    .get('payOrder.cameMeanwhile', '{{what}} 支付成功', { what: describeOrder(order) })
  injector.get('VumoMessageService').broadcast({ content })
}

/** For who has tried to pay, and has lost the booking with it. */
export function tellDropped(order: PayOrder, reason = '') {
  const i18n = injector.get('VumoI18nService')
  const isBooking = !kindOf(order).isAhead && order.kind !== 'conversion'
  const content = isBooking
    ? i18n.get('payOrder.bookingDropped', '支付未成功，预约已取消，请重新预约')
    : i18n.get('payOrder.orderDropped', '支付未成功，订单已取消，请重新办理')
  injector.get('VumoMessageService').message({
    about: describeOrder(order),
    content: reason
      ? `${content}<br>${i18n.get('payOrder.reason', '原因：{{reason}}', { reason })}`
      : content,
  })
}

/** Opens what was paid for, as the server has it now; where that can't be loaded `ScreenState` says that it is paid. */
export function showPaid(order: PayOrder, along: Along = {}) {
  openPaid(order, along)
  const { entries, index } = router()
  entries[index].record.isPaid = true
}

function openPaid(order: PayOrder, { lastPayData, booking, DOCTOR_INFO }: Along) {
  const { kind, hospitalID, C_REG_ID } = order
  // The record there only stops asking for it.
  if (returnToRecord(order)) return tellPaid(order)
  if (order.visitState) return void router().returnTo(order.visitState, recordOf(order))
  switch (kind) {
    case 'bill':
      // Bills can be paid of other hospitals than the current one.
      return router().go('clinicPaid', { hospitalId: String(hospitalID) || undefined, ...ofTheirs(order) })
    case 'deposit':
      return router().go('perpaid_record', { fromPayOrder: true, ...ofTheirs(order) })
    case 'healthCardTopUp':
      return router().go('patient_card_records', { fromPayOrder: true, isHealthCard: 1, ...ofTheirs(order) })
    case 'cardTopUp':
      return router().go('patient_card_records', { fromPayOrder: true, lastPayData, ...ofTheirs(order) })
    case 'olderCardTopUp':
      return router().go('recharge_records', {
        fromPayOrder: true,
        card: order.rechargedCard,
        ...ofTheirs(order),
      })
    case 'medicine':
    case 'consultation':
      return router().goTo(kindOf(order).state)
    case 'grab':
      return router().go('rush_clinic_detail', { DOCTOR_INFO })
    case 'onlineVisit':
      return router().goTo(order.ROUTER!, { REG_ID: C_REG_ID, HOSPITAL_ID: hospitalID, isNew: true })
    case 'vip':
      return router().go('vip_appoint_detail', { VIP_APPOINT_INFO: order.record! })
    case 'surcharge':
    case 'registration':
    case 'conversion':
    case 'appointment':
    case 'standingRegistration':
      injector
        .get('CacheServiceBus')
        .getMemoryCache()
        .set(CACHE_CONSTANTS.MEMORY_CACHE.RISK_USER_OPERTER, true)
      return router().go('appointment_result', { RECORD: recordOf(order), ROUTE_STATE: 'payOrder', booking })
    default:
      // A new kind says here what it shows.
      return kind satisfies never
  }
}

/** Goes where the order came from, which still waits to be paid. */
export function leaveUnpaid(order: PayOrder) {
  if (!showRecord(order)) back(order)
}

/** Goes where a new order can be made, or to what is left of a booking. */
export function leaveDropped(order: PayOrder) {
  if (showRecord(order)) return
  if (order.kind === 'vip') return void router().returnTo('vip_confirm_appoint')
  if (order.kind === 'onlineVisit') return void router().returnTo('doctor_info', { activeTab: 2 })
  back(order)
}

/** `deed` is what the patient agrees to; ends with whether they go on as before. */
function ask(question: Parameters<VumoMessageService['confirm']>[0], deed: () => void) {
  return new Promise<boolean>((resolve) =>
    injector.get('VumoMessageService').confirm({
      ...question,
      onSelect: (isOk) => {
        resolve(!isOk)
        if (isOk) deed()
      },
    }),
  )
}

/** Before an order goes because its patient does. */
export function askToGiveUp(order: PayOrder, giveUp: () => void) {
  const i18n = injector.get('VumoI18nService')
  const question = {
    about: describeOrder(order),
    content: i18n.get('payOrder.goBackConfirm', '支付订单已创建，是否取消本次交易？'),
    isLoss: true,
    okText: i18n.get('commonText.yes', '是'),
    cancelText: i18n.get('commonText.no', '否'),
  }
  return ask(question, giveUp)
}

/** Before somebody leaves an order that stays as it is. */
export function askToLeave(order: PayOrder, status: TradeStatus, leave: () => void) {
  const i18n = injector.get('VumoI18nService')
  const { records } = kindOf(order)
  const isUnclear = status === 'open'
  const question = {
    title: i18n.get('payOrder.leaveTitle', '确认要离开？'),
    content: isUnclear
      ? i18n.get('payOrder.leaveUnclear', '支付结果正在确认中，稍后可在{{records}}中查看。请勿重复支付。', {
          records,
        })
      : i18n.get('payOrder.goBack', '超过支付时效后订单将被取消，请尽快完成支付。'),
    okText: i18n.get('commonText.query', '确认离开'),
    cancelText: isUnclear ? i18n.get('payOrder.wait', '继续等待') : i18n.get('commonText.going', '继续支付'),
  }
  return ask(question, leave)
}

/** What is paid on top of a fee is paid from the booking's record, which shows what became of it. */
function returnToRecord({ kind }: PayOrder) {
  const { behind } = router()
  const isRecord = behind === 'appointment_result' || behind === 'appointment_regist_detil'
  return kind === 'surcharge' && isRecord && router().returnTo(behind)
}

function showRecord(order: PayOrder) {
  if (returnToRecord(order)) return true
  const { ROUTER = '' } = order
  if (ROUTER === 'appointment_regist_detil') return router().returnTo(ROUTER)
  if (ROUTER === 'appointment_result')
    return router().go('appointment_regist_detil', { RECORD: recordOf(order) })
  if (ROUTER === 'waiting_for_payment_detail') return router().returnTo(ROUTER)
  return ROUTER === 'rush_clinic_record_list_new' && router().returnTo(ROUTER, { rush_type: 1 })
}
