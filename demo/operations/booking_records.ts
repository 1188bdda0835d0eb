/*
 * Follows a booking after it was made: lists and shows it, takes payment, cancels and refunds it,
 * turns an appointment into a registration and checks the patient in. Handlers find the booking by
 * user and REG_ID, ask stateOf where it stands and then change the shared object, so later answers
 * show the change. recordOf gives the common fields, which the list, the detail and the result
 * screens extend or override. Besides its main order a booking can hold one for a surcharge and
 * one for the conversion, each with a status of its own.
 */
import dayjs from 'dayjs'
import { type Call, operation, Refusal, reply } from '../core/operations'
import { accounts, ownAccount } from '../world/accounts'
import { departmentOf } from '../world/booking_doctors'
import { ARRIVAL } from '../world/booking_rules'
import {
  type Booking,
  bookingOf,
  bookings,
  type BookingState,
  canConvert,
  isAhead,
  stateOf,
  tellPatient,
} from '../world/bookings'
import { codePictures } from '../world/cards'
import { hospitalOf } from '../world/hospitals'
import { onlineVisitOf } from '../world/online_visits'
import {
  cancelOrder,
  numberToPay,
  openOrder,
  type Order,
  payOrder,
  secondsLeft,
  statusOf,
} from '../world/orders'
import { partnerPage } from '../world/partner_page'
import { cardsAt, patientOf } from '../world/patients'
import { doctorAccount, doctorBehind, profileOf } from '../world/people'
import { isOver, openRefund, refunds } from '../world/refunds'
import { decrypt } from '../world/secrets'
import { answerOf, isVisited } from '../world/surveys'
import { serverTime } from '../world/time'

const BOOKING = 'appoint/action/AppointActionC.jspx'
const REGISTRATION = 'register/action/RegisterActionC.jspx'
const RECORDS = 'multibusiness/action/VisitTreeAcionC.jspx'

/** The code of each state, for an appointment and for a registration. */
const codes: Record<BookingState, [string, string]> = {
  unpaid: ['7', '8'],
  waiting: ['0', '0'],
  booked: ['1', '1'],
  failed: ['2', '2'],
  cancelled: ['6', '3'],
}
/**
 * The number in TYPE picks from each pair: 0 is the appointment, 1 the registration. A cancelled
 * booking reads 已取消 with TYPE '0' and 已退号 with '1'. Because of the Record type, a new BookingState
 * won't compile until it has texts here.
 */
const names: Record<BookingState, [string, string]> = {
  unpaid: ['待支付', '待支付'],
  waiting: ['预约中', '挂号中'],
  booked: ['预约成功', '挂号成功'],
  failed: ['预约失败', '挂号失败'],
  cancelled: ['已取消', '已退号'],
}
const colours: Record<BookingState, string> = {
  unpaid: 'color:#ff9900',
  waiting: 'color:#ff9900',
  booked: 'color:#5baa8a',
  failed: 'color:#ff777a',
  cancelled: 'color:#999999',
}

/** The hospitals write the time of a visit in two ways. */
const durationOf = ({ HOSPITAL_ID, date, duration, time }: Booking) =>
  Number(HOSPITAL_ID) % 2 ? `${duration}/${time}` : `${date} ${time}`

/**
 * Only one of the two type fields is filled: an unpaid appointment has APPOINT_TYPE '7' and an
 * empty REGIST_TYPE, an unpaid registration has '8' the other way round. CLINIC_DURATION depends
 * on the hospital's id: '2201' is odd and gets duration/time, '2202' gets date and time. The
 * hospital must exist, since it is read unchecked.
 */
export function recordOf(booking: Booking) {
  const state = stateOf(booking)
  // Serves both as a truth value here and as an index elsewhere, so TYPE has to be '0' or '1'.
  const at = Number(booking.TYPE)
  const { HOSPITAL_NAME } = hospitalOf(booking.HOSPITAL_ID)!.row
  const { USER_ID, USER_VS_ID, PATIENT_NAME, PATIENT_ID, CARD_NO, CARD_TYPE, ID_NO, PHONE_NUMBER } = booking
  const { HOSPITAL_ID, DEPT_CODE, DEPT_NAME, IS_ONLINE, DOCTOR_CODE, DOCTOR_NAME, REG_ID, TYPE, HID } =
    booking
  return {
    ...{ HOSPITAL_ID, HOSPITAL_NAME, DEPT_CODE, DEPT_NAME, IS_ONLINE, DOCTOR_CODE, DOCTOR_NAME },
    ...{ REG_ID, C_REG_ID: REG_ID, HID, TYPE },
    ...{ USER_ID, USER_VS_ID, PATIENT_NAME, PATIENT_ID, CARD_NO, CARD_TYPE, ID_NO, PHONE_NUMBER },
    APPOINT_TYPE: at ? '' : codes[state][0],
    REGIST_TYPE: at ? codes[state][1] : '',
    CLINIC_DURATION: durationOf(booking),
    REG_CREATE_TIME: serverTime(booking.createdAt),
    VISIT_STATUS: 0,
    MARK_DESC: booking.label,
    AMOUNT: booking.amount.toFixed(2),
  }
}

/** As lists show it. */
export function listedRecord(booking: Booking) {
  const state = stateOf(booking)
  const doctor = answerOf('doctor', booking.REG_ID)
  // Fields below the spread replace those of recordOf, VISIT_STATUS among them, so the spread must
  // stay first. IS_SUGGEST is '0' without an answer about the doctor, '1' with one and '2' once
  // something was appended. DELET_FLAG 0 for unpaid bookings agrees with the refusal in
  // deleteAppintRegistRecordActionC.
  return {
    ...recordOf(booking),
    REG_DATE: `${booking.date.replace(/\//g, '-')} 00:00:00`,
    VISIT_STATUS: isVisited(booking) ? '2' : 0,
    IS_NEED_VISIT: 0,
    IS_SUGGEST: doctor?.appended ? '2' : doctor ? '1' : '0',
    IS_SCORE: answerOf('hospital', booking.REG_ID) ? '1' : '0',
    DELET_FLAG: state === 'unpaid' ? 0 : 1,
    STATUS_DESC: names[state][Number(booking.TYPE)],
    STATUS_DESC_STYLE: colours[state],
    REMAIN_SECORDS: state === 'unpaid' ? secondsLeft(booking.order!) : 0,
  }
}

operation(RECORDS, 'getVisitTreeAppointMoreRecsActionC', (call) => {
  const { USER_VS_ID, CURRENT_PAGE = '1' } = call.params
  // The list is filtered by the id of the patient found in the account, not by the parameter
  // itself.
  const { USER_VS_ID: own } = patientOf(ownAccount(call).patients, USER_VS_ID)
  // filter makes a new array, so reverse leaves the store's own order alone.
  const all = bookings.value.filter((one) => one.USER_VS_ID === own && !one.isDeleted).reverse()
  // Ten to a page, counted from 1: page 3 starts at 20 and ends before 30. Past the end the list
  // is empty.
  const first = (Number(CURRENT_PAGE) - 1) * 10
  return {
    curHosTimerAppoint: { AppointPaytimer: '15' },
    moreAppointRegs: all.slice(first, first + 10).map(listedRecord),
  }
})

const FAILED = '医院未能为您保留号源，已支付的费用将在1至3个工作日内原路退回。如有疑问请联系客服。'

/** What to bring and where to go; the marks stand for codes to show. */
function visitTexts(booking: Booking) {
  // Online visits get no codes and no way to the hospital, so the fields for them are left out
  // altogether.
  if (onlineVisitOf(booking)) return { MSG: '医生会在就诊时间内在线接诊，无需到院。', ATTENTION_MATTERS: '' }
  // Without a place the area is named instead, followed by the department.
  const { isToday, where } = {
    isToday: booking.TYPE === '1',
    where: `${booking.place || booking.area}${booking.DEPT_NAME}`,
  }
  const { QRCODE, EANCODE } = codePictures(booking.REG_ID)
  // %b% stays in the text as a mark. Each code travels as REG_ID and picture with a bar between
  // them, and the sentence about the number in the queue is dropped when the booking has none.
  return {
    MSG: `请${isToday ? '今天' : '就诊当天'}提前30分钟到${where}报到，出示%b%取号。${booking.no ? `您的序号是${booking.no}。` : ''}`,
    ATTENTION_MATTERS: '<br>请携带身份证和就诊卡，以及以往的病历和检查报告。',
    BAR_CODE: `${booking.REG_ID}|${EANCODE}`,
    QR_CODE: `${booking.REG_ID}|${QRCODE}`,
    CLINIC_BAR_CODE: '',
    ID_NO_QR_CODE: '',
    IS_SHOW_GET_TYPE: '1',
    GET_TYPE: '现场取号',
    IS_PICTURE: '0',
  }
}

function stateTexts(booking: Booking) {
  const state = stateOf(booking)
  const isUnpaid = state === 'unpaid'
  const isBooked = state === 'booked'
  const isOnline = !!onlineVisitOf(booking)
  // An online visit has nothing to convert at the hospital, whatever canConvert says.
  const isConvertible = canConvert(booking) && !isOnline
  // Unpaid comes before convertible: the button then carries TYPE, '0' or '1', and '2' is left for
  // the conversion. Both branches of the visit texts must set MSG, because the detail operation
  // appends to it and would otherwise show the word undefined.
  return {
    STATUS_TYPE: names[state][Number(booking.TYPE)],
    statusTypePlus: '',
    FLAG: 1,
    IS_SHOW_HANDLE_MESSAGE: state === 'failed' ? 1 : 0,
    HANDLE_MESSAGE: state === 'failed' ? FAILED : '',
    WARN_MSG: '',
    ...(isBooked && !isVisited(booking) ? visitTexts(booking) : { MSG: '', ATTENTION_MATTERS: '' }),
    IS_SHOW_BUTTON: isUnpaid || isConvertible ? '1' : '0',
    BUTTON_ACTION: isUnpaid ? booking.TYPE : isConvertible ? '2' : '',
    CAN_APPOINT2REGIST_FLAG: isConvertible ? '1' : '0',
    IS_SHOW_REFRESH: state === 'waiting' ? 1 : 0,
    IS_SHOW_REAPPOINT: ['failed', 'cancelled'].includes(state),
    IS_SHOW_NAVIGATION: isBooked && !isOnline && !isVisited(booking) ? 1 : 0,
    SURCHARGES_FLAG: booking.surcharge ? '1' : '0',
    CONSULTATION_FLAG: '',
    CONSULTATION_FEE_TIPS: '',
    IS_REFERRAL: booking.sender ? '2' : '0',
    REFERRAL_HOSPITAL_NAME: hospitalOf(booking.sender)?.row.HOSPITAL_NAME ?? '',
    IS_PARTICULAR_DEPT: false,
    CLINIC_MESSAGE: '',
  }
}

/** Doctors answer online what was left open by a visit. */
function consultationAfter(booking: Booking) {
  // Everything hangs on whether a doctor stands behind the account: if not, isConsultOpen is false
  // and consultNewData has no value.
  const account = doctorAccount(booking.DOCTOR_CODE ?? '')
  const doctor = doctorBehind(account)
  return {
    isConsultOpen: !!doctor,
    visited: isVisited(booking),
    consultNewData: doctor && {
      ...{ scDoctorId: `sc${doctor.DOCTOR_CODE}`, rlUser: account },
      ...{ doctorName: doctor.DOCTOR_NAME, doctorSex: doctor.DOCTOR_SEX },
      doctorPhoto: profileOf(account).icon,
    },
  }
}

operation(BOOKING, 'getAppointRegistDetailParaActionC', ({ params, userId }) => {
  const booking = bookingOf(userId, params.REG_ID)
  const state = stateOf(booking)
  const isOnline = !!onlineVisitOf(booking)
  // The dates are compared as text, so booking.date must be written like the format here. Today is
  // taken from the clock and time zone of the machine running this.
  const isHere = state === 'booked' && !isOnline && booking.date === dayjs().format('YYYY/MM/DD')
  // The same condition that cancel applies; change both together, or the button will offer what
  // cancel refuses.
  const mayCancel = state === 'unpaid' || (state === 'booked' && isAhead(booking))
  const wasVisited = isVisited(booking)
  // cancel files the refund under the booking's REG_ID, which is how it is found again.
  const refund = refunds.value.find(({ key }) => key === booking.REG_ID)
  const texts = stateTexts(booking)
  const sent = state === 'booked' && !isOnline && !wasVisited ? '取号短信已发送到您的手机（重发短信）。' : ''
  // Fees are found by their Chinese label, so a label changed in booking.fees leaves its field
  // empty here.
  const fee = (name: string) => booking.fees.find(({ feedesc }) => feedesc === name)?.fee ?? ''
  // MSG has to follow the spread of texts to keep the added sentence. PAY_STATUS looks at the
  // refund first, '4' while it runs and '5' when it is over, because the order may still say paid.
  // CANCEL_ACTION adds 10 to TYPE while unpaid: 11 is an unpaid registration, 1 a booked one.
  return {
    ...recordOf(booking),
    ...texts,
    MSG: texts.MSG + sent,
    REG_DATE: booking.date,
    SIGN_TYPE: booking.isSigned ? '3' : '0',
    IS_SHOW_SIGN: isHere ? 1 : 0,
    CAN_SIGN: isHere ? 1 : 0,
    SIGN_TYPE_HOSPITAL: '1',
    SIGN_RANGE: isHere ? ARRIVAL : '',
    IS_SHOW_SIGNTYPE: 0,
    PAY_STATUS: refund ? (isOver(refund) ? '5' : '4') : booking.order?.status === 'paid' ? '1' : '0',
    APPOINT_SOURCE: booking.isByPhone ? '20003' : '20001',
    AMOUNT_NAME: '挂号费用',
    REG_FEE: fee('挂号费'),
    DIAG_FEE: fee('诊疗费'),
    PHARMACY_FEE: fee('药事费'),
    REG_FEE_REPLACE: '',
    FEE_DETAIL: '',
    IS_SHOW_FEE: '1',
    EXTEND_FIELD: { EXPENSE_DETAIL: booking.fees, HOSPITAL_AREA: booking.area },
    isSupportMerge: 0,
    TRADE_ORDER_NO: booking.order?.TRADE_NO ?? refund?.OUT_TRADE_NO ?? '',
    IS_COUNT_DOWN: state === 'unpaid' ? 1 : 0,
    BUTTON_NAME: state === 'unpaid' ? secondsLeft(booking.order!) : '',
    IS_SHOW_CANCEL: mayCancel ? 1 : 0,
    CANCEL_ACTION: Number(booking.TYPE) + (state === 'unpaid' ? 10 : 0),
    IS_SHOW_AGAIN_APPOINT: wasVisited,
    ...consultationAfter(booking),
    COMMENT_DETAIL: {
      commentDetail: {
        SHOW_COMMENT: wasVisited ? 1 : 0,
        COMMENT_BUTTON_NAME: answerOf('doctor', booking.REG_ID) ? '查看评价' : '评价',
      },
    },
    SHOW_TEL_APPOINT_PAY: booking.isByPhone && state === 'waiting' ? '1' : '0',
    CANCEL_WARN_MSG: '',
    REFUND_MESSAGE:
      booking.isCancelled && booking.order?.status === 'paid'
        ? `已支付的¥${booking.amount.toFixed(2)}将在1至3个工作日内原路退回。`
        : '',
    APPOINT_FAIL_MSG: '',
  }
})

/**
 * Names, prices and links are sent in any case; only the flags taken from hasOffers decide whether
 * they appear. A booking that doesn't say counts as having none.
 */
const offersOf = ({ hasOffers = false }: Booking) => ({
  IS_SHOW_RISK: hasOffers,
  IS_SHOW_RISK_NEW: hasOffers,
  RISK_NAME: '就诊意外险',
  RISK_PREM_TEXT: '3元/次',
  RISK_OTHERS: '就诊当天往返途中和院内意外，最高赔付10万元',
  RISK_CHECK_BOX_UP: '1',
  RISK_URL: partnerPage('就诊保险'),
  RISK_URL_WEIXIN: partnerPage('就诊保险'),
  RISK_OPERATION: 'Visit',
  SHOW_DIAGNOSIS: false,
  SHOW_NEW_DIAGNOSIS: hasOffers,
  NEW_DIAGNOSIS_TITLE: '就医陪诊',
  NEW_DIAGNOSIS_TEXT: '专人陪同挂号、取药、检查',
  NEW_DIAGNOSIS_URL: partnerPage('就医陪诊'),
  NEW_DIAGNOSIS_URL_WEIXIN: partnerPage('就医陪诊'),
})

operation(BOOKING, 'appointRegistResultActionC', ({ params, userId }) => {
  const booking = bookingOf(userId, params.REG_ID)
  const { order } = booking
  // Nothing was left to pay: the app says so, and the booking stands.
  if (params.HANDLE_NO_PAY_FLAG === '1' && order?.amount === 0 && order.status === 'open') payOrder(order)
  // Must be read after payOrder: taken earlier, a booking just settled at 0 would still be
  // reported as it stood before.
  const state = stateOf(booking)
  // $payTime$ and $suggestion$ are left in the text as marks; PAY_TIME and SUGGESTION go out
  // beside it.
  const closing: Record<BookingState, string> = {
    unpaid: '请在$payTime$内完成支付，逾期号源将自动释放。',
    waiting: '医院正在处理，通常需要几秒钟，请稍后刷新。',
    booked: '就诊信息已发送到您的手机。不能就诊时，请提前取消。',
    failed: '您可以重新选择其他时间或医生。$suggestion$',
    cancelled: '号源已释放，您可以重新预约。',
  }
  return {
    ...recordOf(booking),
    ...stateTexts(booking),
    REG_DATE: booking.date,
    FINAL_MSG: closing[state],
    SUGGESTION: '意见反馈',
    RETURN_VISIT_TREE: 1,
    IS_SHOW_COUPONS: false,
    PAY_TIME: state === 'unpaid' ? secondsLeft(order!) : 0,
    ...offersOf(booking),
  }
})

// Paying later

function billOf({ CARD_NO, CARD_TYPE, discounts }: Booking, order: Order) {
  // The order is a parameter of its own because a conversion is paid through a different one than
  // booking.order. Without discounts the list is empty and IS_OPEN_BALANCE says 'fail'.
  const { list, isMerged } = discounts ?? { list: [], isMerged: false }
  return {
    OUT_TRADE_NO: numberToPay(order),
    REMAIN_SECONDS: secondsLeft(order),
    isShow: '0',
    IS_OPEN_BALANCE: list.length ? 'success' : 'fail',
    USER_PAY_AMOUNT: order.amount.toFixed(2),
    isSupportMerge: isMerged ? 1 : 0,
    PREFERENTIAL_FEE: list,
    ...{ CARD_NO, CARD_TYPE },
  }
}
function bill({ params, userId }: Call) {
  const booking = bookingOf(userId, params.C_REG_ID)
  const { order } = booking
  // A missing order and one that is no longer open end the same way, so a stale screen can't start
  // a second payment.
  if (!order || statusOf(order) !== 'open') throw new Refusal('该订单已不需要支付，请刷新后查看')
  // Bookings made by phone get their card only now. It must be one the patient holds at this
  // hospital, and it is written to the booking before billOf reads CARD_NO from there.
  if (booking.isByPhone) {
    const { patients } = accounts.value.find(({ record }) => record.USER_ID === userId)!
    const card = cardsAt(patientOf(patients, booking.USER_VS_ID), booking.HOSPITAL_ID).find(
      ({ CARD_NO }) => CARD_NO === params.CARD_NO,
    )
    if (!card) throw new Refusal('请选择就诊者本人的就诊卡')
    booking.CARD_NO = card.CARD_NO!
  }
  return billOf(booking, order)
}
operation(REGISTRATION, 'afterRegist2FeeActionC', bill)
operation(BOOKING, 'afterAppoint2FeeActionC', (call) => {
  // Appointments get the discounts as JSON text, or empty text when there are none; registrations
  // above get the plain list.
  const { PREFERENTIAL_FEE: list, ...order } = bill(call)
  return { ...order, PREFERENTIAL_FEE: list.length ? JSON.stringify(list) : '' }
})

// Cancelling

function cancel({ userId }: Call, regId?: string) {
  const booking = bookingOf(userId, regId)
  // Read once, before anything changes: cancelling the order and setting isCancelled both bear on
  // what stateOf looks at.
  const state = stateOf(booking)
  // An unpaid booking can be given up at any time by cancelling its order. Otherwise it must be
  // booked and still ahead, and the refusal comes before the first change.
  if (state === 'unpaid') cancelOrder(booking.order!)
  else if (state !== 'booked' || !isAhead(booking)) throw new Refusal('该记录已不能取消，请刷新后查看')
  booking.isCancelled = true
  // Nothing more is asked for a visit that does not take place.
  for (const order of [booking.surcharge, booking.conversion])
    if (order && statusOf(order) === 'open') cancelOrder(order)
  // Tells whether money has to go back. An unpaid booking had its order cancelled above and gets
  // no refund; a paid one of 50 opens a refund of 50 and the message says so.
  const isPaid = booking.order?.status === 'paid'
  if (isPaid)
    openRefund({
      OUT_TRADE_NO: booking.order!.TRADE_NO,
      MODEL_CODE: booking.TYPE === '1' ? '01' : '03',
      ...{ HOSPITAL_ID: booking.HOSPITAL_ID, USER_ID: booking.USER_ID, amount: booking.amount },
      ...{ title: '挂号费', key: booking.REG_ID },
    })
  return reply({ message: isPaid ? '已取消，费用将在1至3个工作日内原路退回' : '已取消', data: null })
}
/**
 * These operations name the booking in REG_ID, while abandonRegisterActionC uses C_REG_ID, hence
 * the separate argument of cancel.
 */
const byOwnId = (call: Call) => cancel(call, call.params.REG_ID)
for (const op of [
  'abandonAppointActionC',
  'abandonAppoint2RegistActionC',
  'cancelAfterAppointPayActionC',
  'cancelAfterAppointPayC',
  'offlineCancelActionC',
  'cancelRegisterLockActionC',
])
  operation(BOOKING, op, byOwnId)
operation(REGISTRATION, 'abandonRegisterActionC', (call) => cancel(call, call.params.C_REG_ID))
// Changes nothing: the lookup runs only so that it can refuse a booking it doesn't find, and void
// drops its result.
operation(
  BOOKING,
  'abandonAppointDelayActionC',
  ({ params, userId }) => void bookingOf(userId, params.REG_ID),
)
operation(BOOKING, 'regCancelVerifyActionC', ({ params, userId }) => {
  bookingOf(userId, params.REG_ID)
  return { RISK_CANCEL_MSG: '' }
})

// The day of the visit, and after it

function openConversion(booking: Booking) {
  // The conversion costs as much as the booking and stays payable for 15 minutes. The type is
  // written out because the order appears inside its own initialiser.
  const order: Order = openOrder({
    HOSPITAL_ID: booking.HOSPITAL_ID,
    USER_ID: booking.USER_ID,
    USER_VS_ID: booking.USER_VS_ID,
    amount: booking.amount,
    title: '挂号费',
    detail: `${booking.DEPT_NAME} ${booking.DOCTOR_NAME}`,
    deadline: Date.now() + 15 * 60_000,
    // order is read only when the callback runs, so openOrder must not call it before returning.
    // Payment turns the same booking into a registration, under the same REG_ID, with this order
    // as its main one.
    onPaid: () => Object.assign(booking, { TYPE: '1', order }),
  })
  return order
}
operation(BOOKING, 'changeAppoint2RegesiterActionC', (call) => {
  const { REG_ID, CARD_PWD } = call.params
  const booking = bookingOf(call.userId, REG_ID)
  if (!canConvert(booking)) throw new Refusal('请在就诊当天转为挂号')
  const needsPassword = hospitalOf(booking.HOSPITAL_ID)!.params.isAppointToRegistCardPwd === '1'
  // The password is decrypted only where the hospital demands one, and must then be exactly six
  // digits.
  if (needsPassword && !/^\d{6}$/.test(decrypt(CARD_PWD))) throw new Refusal('就诊卡号或密码不正确')
  // An open conversion is used again, so asking twice doesn't leave two orders to pay. One that is
  // closed is replaced.
  if (!booking.conversion || statusOf(booking.conversion) !== 'open')
    booking.conversion = openConversion(booking)
  // The empty PREFERENTIAL_FEE must come after the spread, as it replaces the list from billOf:
  // discounts aren't offered on a conversion.
  return { ...billOf(booking, booking.conversion), IS_PAY: '1', PREFERENTIAL_FEE: '' }
})
operation(BOOKING, 'appointSignActionC', (call) => {
  const { REG_ID } = call.params
  // Without a number everybody who is there gets checked in.
  if (!REG_ID) return null
  const booking = bookingOf(call.userId, REG_ID)
  // Waiting, unpaid, failed and cancelled bookings can't be checked in. Signing in twice just sets
  // the same flag, which the detail shows as SIGN_TYPE '3'.
  if (stateOf(booking) !== 'booked') throw new Refusal('该记录不能签到')
  booking.isSigned = true
  return reply({ message: '签到成功', data: null })
})
/** Why nobody was checked in on arrival: the hospital only counts them. */
operation(BOOKING, 'recordAppointSignFailActionC', () => null)

operation(BOOKING, 'reSendMsgActionC', ({ params, userId }) => {
  tellPatient(bookingOf(userId, params.REG_ID))
  return reply({ message: 'true', data: null })
})
operation(BOOKING, 'querySurchargesFeeDetil', ({ params, userId }) => {
  const { surcharge, CARD_NO, PATIENT_ID, REG_ID } = bookingOf(userId, params.REG_ID)
  if (!surcharge) throw new Refusal('该记录没有加收费用')
  // REMAING_TIME is JSON text inside the answer, not an object. PAY_STATUS is '0' only while the
  // surcharge is open.
  return {
    REMAING_TIME: JSON.stringify({ data: { REMAIN_SEC: secondsLeft(surcharge) } }),
    SURCHARGE_RECORD: {
      PAY_STATUS: statusOf(surcharge) === 'open' ? '0' : '1',
      SURCHARGES_NAME: surcharge.title,
      SURCHARGES_AMOUNT: surcharge.amount.toFixed(2),
      TRADE_ORDER_NO: surcharge.TRADE_NO,
    },
    REG_RECORD: { CARD_NO, PATIENT_ID, REG_ID },
  }
})
operation(RECORDS, 'deleteAppintRegistRecordActionC', ({ params, userId }) => {
  const booking = bookingOf(userId, params.REG_ID)
  // An unpaid booking still has an order waiting, and deleting it would take it out of the
  // patient's list.
  if (stateOf(booking) === 'unpaid') throw new Refusal('请先支付或取消该订单')
  // Only a mark: the visit list leaves the booking out, but it stays in the store together with
  // its order.
  booking.isDeleted = true
  return reply({ message: '删除成功', data: null })
})

// The message goes out either way; CAN_AGAIN_APPOINT tells whether it applies. A department that
// can't be found counts as closed.
operation(BOOKING, 'getDeptDetailActionC', ({ params }) => ({
  CAN_AGAIN_APPOINT: departmentOf(params.HOSPITAL_ID ?? '', params.DEPT_CODE) ? 1 : 0,
  AGAIN_MESSAGE: '该科室已停止预约',
}))

/** Where patients can write to doctors. */
operation('patientwords/action/PatientWordsActionC.jspx', 'queryParameter', ({ params }) =>
  params.hospitalID === '2201' ? '1' : '0',
)
