/*
 * Serves a patient's booking from the first page to payment: the cards that can be used, the
 * price, a check for unpaid orders, the booking itself and the binding of a 12320 account. The
 * booking operations differ mainly in two flags, today or a later day and paid now or not, and all
 * end in book. That function checks the request against the doctor's session, the patient and the
 * fee, picks a number and a card, opens an order if payment is due now, and keeps the booking.
 * Refused requests throw a Refusal. Bookings, cards, online visits and the 12320 binding are
 * shared state that later requests read.
 */
import { createHash } from 'node:crypto'
import dayjs from 'dayjs'
import { type Call, operation, Refusal, reply } from '../core/operations'
import { type DemoPatient, ownAccount } from '../world/accounts'
import '../world/booking_page'
import { type BookableDoctor, doctorOf, SHOWCASE } from '../world/booking_doctors'
import { feesOf } from '../world/booking_rows'
import { bookingParams, rulesOf } from '../world/booking_rules'
import { bookings, isTaken, keepBooking, stateOf, tellPatient } from '../world/bookings'
import { addCard, cardTypes, makeCard } from '../world/cards'
import { EXPERIENCE_HOSPITAL } from '../world/hospitals'
import { onlineVisits } from '../world/online_visits'
import { openOrder } from '../world/orders'
import { cardsAt, patientOf } from '../world/patients'
import { senderOf } from '../world/referrals'
import { decrypt } from '../world/secrets'
import { type Session, sessionsAhead } from '../world/sessions'
import { visitOf } from '../world/visits'
import { currentAddress, ownAddress, writtenAddress } from './addresses'
import { sessionOf } from './booking_choice'
import { openHospital } from './hospitals'

const BOOKING = 'appoint/action/AppointActionC.jspx'
const REGISTRATION = 'register/action/RegisterActionC.jspx'
const PATIENT = 'center/action/CustomPatientAction.jspx'

/**
 * Applies to the registration fee unless the doctor's case sets its own minutes; the surcharge
 * order uses this value regardless.
 */
const MINUTES_TO_PAY = 15
/**
 * Limits two things: the live bookings of one patient at one hospital on one day, and the unpaid
 * bookings of one user across all days and hospitals.
 */
const MOST_A_DAY = 3
const SENIOR = 65

// Before the booking

operation(PATIENT, 'queryCardInAppoint', (call) => {
  const { hospitalID, USER_VS_ID } = call.params
  const { HOSPITAL_ID } = openHospital(hospitalID).row
  const person = patientOf(ownAccount(call).patients, USER_VS_ID)
  // Only an online visit carries an address. Otherwise ADDRESS_ID is blank and the name and phone
  // fields are left out of the answer.
  const address = call.params.IS_ONLINE === '1' ? currentAddress(call) : undefined
  // The defaults hold for a hospital whose rules say nothing: no booking by a typed card number
  // and no building of cards.
  const { CARDNO_TO_APPOINT = 0, SELECT_FLAG = '1', REMOTE_BUILD_CARD = '' } = rulesOf(HOSPITAL_ID)
  return {
    rows: cardsAt(person, HOSPITAL_ID).map(
      ({ CARD_NO, CARD_SHOW, CARD_NAME, CARD_TYPE, PATIENT_ID, IS_DEFAULT }) => ({
        CARD_NO,
        CARD_SHOW,
        CARD_NAME,
        CARD_TYPE,
        PATIENT_ID,
        IS_DEFAULT: String(IS_DEFAULT),
      }),
    ),
    SELECT_FLAG,
    CARDNO_TO_APPOINT,
    REMOTE_BUILD_CARD,
    SUPPORT_PHYSICALCARD: cardTypes(HOSPITAL_ID).length ? 1 : 0,
    ADDRESS_ID: address?.ADDRESS_ID ?? '',
    ...(address && {
      ADDRESS_NAME: writtenAddress(address),
      ADDRESS_PHONE_NUMBER: address.PHONE_NUMBER,
    }),
    BIRTH_CERTIFICATE_NO: '',
  }
})

/**
 * Whole years are compared, so a patient one day short of the 65th birthday still counts as 64. A
 * patient without a date of birth pays the full fee, as does everyone at hospitals other than
 * SHOWCASE.
 */
const isSenior = (hospitalId: string, { DATE_OF_BIRTH }: DemoPatient) =>
  hospitalId === SHOWCASE && !!DATE_OF_BIRTH && dayjs().diff(DATE_OF_BIRTH, 'year') >= SENIOR

operation(BOOKING, 'confirmAppointRegistPageActionC', (call) => {
  const { HOSPITAL_ID = '', USER_VS_ID, AMOUNT } = call.params
  // Uses the same test as checkAmount, so that the price shown here and the price accepted at
  // booking agree.
  const half = isSenior(HOSPITAL_ID, patientOf(ownAccount(call).patients, USER_VS_ID))
  const price = half
    ? {
        AMOUNT_TYPE: '1',
        HAS_SPECIAL_AMOUNT: (Number(AMOUNT) / 2).toFixed(2),
        FLAG: 1,
        ACTIVITY_MSG: '65周岁以上患者费用减半',
      }
    : { AMOUNT_TYPE: '0' }
  // The order of the spreads matters: the hospital's page settings replace the blanks, and the
  // price replaces both. A senior asked for 25 gets HAS_SPECIAL_AMOUNT '12.50' and FLAG 1, even if
  // the page sets another FLAG.
  return {
    REFERRAL_TERM: '',
    FLAG: 0,
    ACTIVITY_MSG: '',
    MSG: '',
    REG_FEE_REPLACE: '',
    EXIST_PATIENT_ADDRESS: 0,
    ...rulesOf(HOSPITAL_ID).page,
    ...price,
  }
})

operation(BOOKING, 'checkToBePaidOrder', ({ params, userId }) => {
  // A number can be taken between the choice and this request, so it is tested again before the
  // user goes on to pay. A request without hid skips the test.
  if (params.hid && isTaken(params.hid)) throw new Refusal('该号源已被约走，请重新选择')
  const unpaid = bookings.value.filter((one) => one.USER_ID === userId && stateOf(one) === 'unpaid')
  if (unpaid.length >= MOST_A_DAY) throw new Refusal('您有多笔待支付的订单，请先完成支付或取消')
})

// The booking

type Params = Call['params']
/**
 * Parsed from JSON sent by the client, so any field may be absent and needs a fallback before use.
 */
interface Posted {
  [field: string]: string | undefined
}

/** The card that was named, or one that is made now. */
export function cardFor(person: DemoPatient, hospitalId: string, post: Posted, params: Params) {
  const { REMOTE_BUILD_CARD, CARDNO_TO_APPOINT } = rulesOf(hospitalId)
  // Building a card is allowed only where the rules set REMOTE_BUILD_CARD. The value 'input' also
  // demands a password of exactly six digits, tested after decrypting, and some hospitals want an
  // address.
  if (params.IS_CREATE_CARD === '1') {
    if (!REMOTE_BUILD_CARD) throw new Refusal('本院不支持在线建卡，请先添加就诊卡')
    if (REMOTE_BUILD_CARD === 'input' && !/^\d{6}$/.test(decrypt(post.CARD_PWD)))
      throw new Refusal('请设置6位数字的就诊卡密码')
    if (bookingParams(hospitalId).BUILD_CARD_ADDRESS === '1' && !post.ADDRESS)
      throw new Refusal('建卡需要填写地址')
    return makeCard(person, hospitalId)
  }
  const own = cardsAt(person, hospitalId).find(({ CARD_NO }) => CARD_NO === post.CARD_NO)
  // A known card must also carry the posted PATIENT_ID, with a missing one read as blank. A
  // mismatch falls through to the refusal at the end.
  if (own && (post.PATIENT_ID ?? '') === own.PATIENT_ID) return own
  // An unknown number is added as the hospital's first card type, but only where CARDNO_TO_APPOINT
  // permits it and no PATIENT_ID was posted, since that would point to a card already on file.
  if (!own && CARDNO_TO_APPOINT && !post.PATIENT_ID)
    return addCard(person, hospitalId, cardTypes(hospitalId)[0].ITEM_VALUE, post.CARD_NO ?? '')
  throw new Refusal('就诊卡与就诊者信息不符，请重新选择就诊卡')
}

/** A card that is missing, a case-book and, outside the network clinic, the age change what a visit costs. */
function checkAmount(
  hospitalId: string,
  doctor: BookableDoctor,
  person: DemoPatient,
  { AMOUNT: amount, ONLINE_BUSINESS_TYPE }: Params,
) {
  const { archiveFee = 0 } = rulesOf(hospitalId)
  const { sum } = feesOf(doctor)
  const factor = !ONLINE_BUSINESS_TYPE && isSenior(hospitalId, person) ? 0.5 : 1
  // Yields each total with the age factor on the whole and on the visit fee alone. With a sum of
  // 20, an archive fee of 5 and a factor of 0.5 this gives 10, 15, 12.5 and 15, so either way of
  // halving passes.
  const totals = [sum, sum + archiveFee].flatMap((total) => [total * factor, sum * factor + archiveFee])
  const casebook = Number(bookingParams(hospitalId).CREATE_CASEBOOK_FEE ?? 0)
  // The case-book fee is optional and not halved: if it is 1, the 10 above also allows 11.
  const allowed = totals.flatMap((total) => [total, total + casebook])
  // Comparing two-decimal strings avoids floating-point differences. A missing amount becomes
  // 'NaN' and matches no valid total.
  if (!allowed.some((total) => total.toFixed(2) === Number(amount).toFixed(2)))
    throw new Refusal('费用已更新，请返回后重新选择号源')
}

function chooseNumber(session: Session, doctor: BookableDoctor, chosen: string, isToday: boolean) {
  if (doctor.case?.hasNoNumbers) return { HID: '', time: '', no: '' }
  // The choice has the form 'A,B/09:00': several numbers that share one time. The first free one
  // in session order is taken, so the booking still succeeds if A has gone and B is left.
  const [ids, time] = chosen.split('/')
  const place = session.free.find(({ HID }) => ids.split(',').includes(HID))
  // Must come before the test of place, because an empty choice finds no place either and would be
  // reported as a number already taken.
  if (!ids) throw new Refusal('请选择号源')
  if (!place)
    throw new Refusal('该号源刚刚被约走，请选择其他时间', { resultCode: isToday ? '0020602' : '0020405' })
  if (place.time !== time) throw new Refusal('就诊时间与号源不符，请重新选择')
  return { ...place, no: `${place.no}号` }
}

export function refuseAsShown({ case: shown }: BookableDoctor, isToday: boolean, isBound: boolean) {
  // The case can hold separate answers for registering today and for booking ahead. One marked
  // isUntilBound stops applying once the account is bound to 12320.
  const answer = isToday ? shown?.registration : shown?.appointment
  if (answer && !(shown!.isUntilBound && isBound)) throw new Refusal(answer.message, answer)
}

function discountsOf(hospitalId: string, doctor: BookableDoctor, amount: number) {
  const kind = doctor.case?.discounts ?? (rulesOf(hospitalId).isMerging ? 'merged' : undefined)
  // A free visit gets no discount, which keeps the amount from falling below zero.
  if (!kind || !amount) return { amount, list: [], isMerged: false }
  const list =
    kind === 'all'
      ? [
          { preferentialName: '首次预约优惠', preferentialFee: (amount / 2).toFixed(2) },
          { preferentialName: '健康积分抵扣', preferentialFee: (amount - amount / 2).toFixed(2) },
        ]
      : [{ preferentialName: '线上预约优惠', preferentialFee: '1.00' }]
  // For a fee of 20, 'all' lists two discounts of 10.00 and leaves 0 to pay, while the other kinds
  // take off 1 and leave 19. Only 'merged' sets isMerged.
  return { amount: kind === 'all' ? 0 : amount - 1, list, isMerged: kind === 'merged' }
}

/** The network clinic names the day alone. */
function sessionOfPost(doctor: BookableDoctor, { HIS_SCHEDULE_ID, REG_DATE, CLINIC_DURATION }: Posted) {
  const isMeant = (one: Session) => one.CLINIC_DATE === REG_DATE && one.CLINIC_DURATION === CLINIC_DURATION
  // An empty schedule id counts as missing, hence the || operator. The first session ahead with
  // the posted date and part of day is then used.
  return sessionOf(doctor, HIS_SCHEDULE_ID || sessionsAhead(doctor).find(isMeant)?.HIS_SCHEDULE_ID)
}

function book(call: Call, isToday: boolean, isPaidNow: boolean) {
  const { params } = call
  const account = ownAccount(call, params.USER_ID)
  const { HOSPITAL_ID, HOSPITAL_NAME } = openHospital(params.hospitalID).row
  const person = patientOf(account.patients, params.USER_VS_ID)
  const post: Posted = JSON.parse(params.postdata ?? '{}')
  const doctor = doctorOf(HOSPITAL_ID, post.DEPT_CODE, post.DOCTOR_CODE)
  if (!doctor) throw new Refusal('没有找到该医生')
  if (HOSPITAL_ID === EXPERIENCE_HOSPITAL && person.PATIENT_TYPE !== 0)
    throw new Refusal('体验医院只能使用体验就诊者')
  const session = sessionOfPost(doctor, post)
  // Catches a session that no longer fits the posted date, and a request sent to the operation for
  // the wrong kind of day.
  if (session.CLINIC_DATE !== post.REG_DATE || session.isToday !== isToday)
    throw new Refusal('所选日期与排班不符，请重新选择')
  // The client may hold outdated patient details. A missing ID_NO is read as blank, so it matches
  // a patient who has none on file.
  if (post.PATIENT_NAME !== person.OFTEN_NAME || (post.ID_NO ?? '') !== person.ID_NO)
    throw new Refusal('就诊者信息已更新，请重新选择就诊者')
  refuseAsShown(doctor, isToday, !!account.binding12320)
  // Unpaid bookings count as well, because they hold a place until they lapse. With three on the
  // day, the fourth is refused.
  const sameDay = bookings.value.filter(
    (one) =>
      one.USER_VS_ID === person.USER_VS_ID &&
      one.HOSPITAL_ID === HOSPITAL_ID &&
      one.date === session.CLINIC_DATE &&
      ['unpaid', 'waiting', 'booked'].includes(stateOf(one)),
  )
  if (sameDay.length >= MOST_A_DAY)
    throw new Refusal(`同一就诊者每天最多约${MOST_A_DAY}个号`, {
      resultCode: isToday ? '0020607' : '0020504',
    })
  const isReferral = params.isReferral === '2'
  const sender = isReferral ? senderOf(HOSPITAL_ID, params.REFERRAL_DIRECTION) : undefined
  if (isReferral && !sender) throw new Refusal('转诊信息不完整，请从转诊医院列表重新预约')
  checkAmount(HOSPITAL_ID, doctor, person, params)
  const place = chooseNumber(session, doctor, params.HID ?? '', isToday)
  // Comes after the other checks because it may make or add a card, which a later refusal would
  // leave behind without a booking.
  const card = doctor.case?.isCardHidden ? undefined : cardFor(person, HOSPITAL_ID, post, params)

  const total = Number(params.AMOUNT)
  const { amount, list, isMerged } = discountsOf(HOSPITAL_ID, doctor, total)
  // Reads kept only when called, which lets it be handed to openOrder before the booking exists.
  // Calling it before kept is assigned would throw a ReferenceError.
  const tell = () => tellPatient(kept, params.ONLINE_BUSINESS_TYPE ? '请按时在线就诊，无需到院' : undefined)
  const order = isPaidNow
    ? openOrder({
        HOSPITAL_ID,
        USER_ID: account.record.USER_ID,
        USER_VS_ID: person.USER_VS_ID,
        amount,
        title: '挂号费',
        detail: `${HOSPITAL_NAME} ${doctor.DEPT_NAME} ${doctor.DOCTOR_NAME}`,
        deadline: Date.now() + (doctor.case?.minutes ?? MINUTES_TO_PAY) * 60_000,
        onPaid: tell,
      })
    : undefined
  // Keeps the full fee as amount, while the order holds what is left after discounts. An empty
  // EXPENSE_DETAIL is replaced by '{}' because JSON.parse fails on an empty string. The
  // reservationId is what later links a consultation note to this booking.
  const kept = keepBooking({
    ...place,
    ...visitOf(HOSPITAL_ID, doctor, session, person, card),
    label: post.MARK_DESC ?? '',
    place: post.LOC_INFO ?? '',
    area: params.HOSPITAL_AREA ?? '',
    amount: total,
    order,
    discounts: { list, isMerged },
    sender,
    reservationId: params.reservationId || JSON.parse(params.EXPENSE_DETAIL || '{}').reservationId,
    confirms: doctor.case?.confirms,
    hasOffers: doctor.case?.hasOffers,
    surcharge: doctor.case?.surcharge
      ? openOrder({
          HOSPITAL_ID,
          USER_ID: account.record.USER_ID,
          USER_VS_ID: person.USER_VS_ID,
          amount: doctor.case.surcharge,
          title: '检查费',
          detail: `${doctor.DEPT_NAME}检查费`,
          deadline: Date.now() + MINUTES_TO_PAY * 60_000,
        })
      : undefined,
  })
  if (params.ONLINE_BUSINESS_TYPE) {
    const address = params.ADDRESS_ID ? ownAddress(call) : undefined
    // The address is written out field by field, so the visit keeps the text as it stood at
    // booking.
    onlineVisits.value.push({
      booking: kept,
      type: params.ONLINE_BUSINESS_TYPE as '0' | '1',
      address: address && {
        ADDRESS_ID: address.ADDRESS_ID,
        NAME: String(address.NAME),
        PHONE: address.PHONE_NUMBER,
        ADDRESS: writtenAddress(address),
      },
    })
  }
  // Without an order the patient is told at once; with one, the message waits for onPaid.
  if (!order) {
    tell()
    return { REG_ID: kept.REG_ID }
  }
  return {
    REG_ID: kept.REG_ID,
    OUT_TRADE_NO: order.TRADE_NO,
    USER_PAY_AMOUNT: amount.toFixed(2),
    IS_OPEN_BALANCE: list.length ? 'success' : 'fail',
    isSupportMerge: isMerged ? 1 : 0,
    PREFERENTIAL_FEE: list.length ? JSON.stringify(list) : '',
    isShow: '0',
  }
}

/** Paid in the app, unless the hospital or the session is one where nobody does. */
function isPaidThere({ params }: Call) {
  const post: Posted = JSON.parse(params.postdata ?? '{}')
  const doctor = doctorOf(params.hospitalID ?? '', post.DEPT_CODE, post.DOCTOR_CODE)
  // Either source is enough: a rule for the whole hospital, or the posted doctor's session. An
  // unknown doctor leaves the hospital's rule to decide, and book then refuses the request.
  return rulesOf(params.hospitalID).isPaidThere || (!!doctor && sessionOfPost(doctor, post).isPaidThere)
}

operation(BOOKING, 'sendAppointInfoActionC', (call) => {
  const isVerified = /^\d{6}$/.test(decrypt(call.params.MEDICAL_CARD_PWD))
  const { isVerifyMedicalCard } = bookingParams(call.params.hospitalID)
  if (isVerifyMedicalCard === '1' && !isVerified) throw new Refusal('就诊卡号或密码不正确')
  // Booking without an order needs one of three grounds: a six-digit card password, payment at the
  // hospital, or an online visit.
  if (!isVerified && !isPaidThere(call) && !call.params.ONLINE_BUSINESS_TYPE)
    throw new Refusal('该号源需要在线支付')
  return book(call, false, false)
})
operation(BOOKING, 'getAppointPayOrderNo', (call) => book(call, false, true))

operation(REGISTRATION, 'getRegistPayOrderNo', (call) => {
  const { CARD_PWD } = JSON.parse(call.params.postdata ?? '{}')
  const needsPassword = bookingParams(call.params.hospitalID).isRegistCardPwd === '1'
  if (needsPassword && !/^\d{6}$/.test(decrypt(CARD_PWD))) throw new Refusal('就诊卡号或密码不正确')
  // The businessType tells the client that no payment follows, since this answer has no trade
  // number.
  if (isPaidThere(call)) return { ...book(call, true, false), businessType: 'REGIST_NOPAY' }
  return book(call, true, true)
})

// The account of the 12320 platform

const PLATFORM_PASSWORD = createHash('md5').update('demo123').digest('hex')

operation(BOOKING, 'save12320Pswd', (call) => {
  const { USERCODE = '', PHONE_NUMBER = '', PSWD } = call.params
  const account = ownAccount(call, call.params.USER_ID)
  if (PSWD !== PLATFORM_PASSWORD) throw new Refusal('账号或密码不正确')
  if (USERCODE === 'locked')
    throw new Refusal('该12320账户已停用，请联系12320平台', { resultCode: '0410007' })
  // From here on, refuseAsShown lets this account past the refusals marked isUntilBound.
  account.binding12320 = true
  Object.assign(account.record, { CO_PHONE: PHONE_NUMBER, CO_USERCODE: USERCODE })
  return reply({ message: '绑定成功' })
})
