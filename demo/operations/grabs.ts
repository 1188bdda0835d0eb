/*
 * Registers the operations for watching a doctor's sessions, either as a reminder (TYPE '0') or as
 * an automatic grab with an advance payment (TYPE '1'). The client first asks for days and fees,
 * then adds the grab, which is kept together with its payment order where there is one. Later
 * requests look the grab up for the calling user and ask stateOf for its state, which decides the
 * code, the list and the permitted actions. The last part moves the demo's time forward from a
 * small page, so that sessions get freed, orders end and visits begin.
 */
import dayjs from 'dayjs'
import { type Call, operation, Refusal } from '../core/operations'
import { page } from '../core/pages'
import { ownAccount } from '../world/accounts'
import { type BookableDoctor, doctorOf } from '../world/booking_doctors'
import { feesOf, scheduleRow } from '../world/booking_rows'
import { beginVisit } from '../world/bookings'
import {
  bookingOfGrab,
  cancelGrab,
  doctorWatched,
  freedSession,
  dropGrabs,
  freeSlot,
  type Grab,
  grabOf,
  grabsOf,
  keepGrab,
  MINUTES_TO_PAY,
  refundOf,
  stateOf,
} from '../world/grabs'
import { hospitalOf } from '../world/hospitals'
import { endOrders, openOrder, secondsLeft } from '../world/orders'
import { patientOf } from '../world/patients'
import { sessionsAhead } from '../world/sessions'
import { cardFor, refuseAsShown } from './bookings'
import { openHospital } from './hospitals'

const BOOKING = 'appoint/action/AppointActionC.jspx'

/** 0 waiting, 1 there is a number, 2 booked, 3 not to be had, 4 over. */
const codes = { unpaid: '0', watching: '0', released: '1', grabbed: '2', failed: '3', over: '4' }

/**
 * Takes the hospital from either spelling of the parameter and looks the doctor up by the ID in
 * the hospital's own row.
 */
function askedDoctor({ params }: Call): BookableDoctor {
  const { HOSPITAL_ID } = openHospital(params.hospitalID ?? params.HOSPITAL_ID).row
  const doctor = doctorOf(HOSPITAL_ID, params.DEPT_CODE, params.DOCTOR_CODE)
  if (!doctor) throw new Refusal('没有找到该医生')
  return doctor
}

// Setting one up

operation(BOOKING, 'getCanRushScheduleActionC', (call) => {
  const doctor = askedDoctor(call)
  const sessions = sessionsAhead(doctor)
  // The last element bounds the calendar, so the sessions have to come in date order. With no
  // sessions it is '', no day is <= '', and the answer has no rows.
  const last = sessions.at(-1)?.CLINIC_DATE ?? ''
  const days: string[] = []
  // Comparing dates as text works because the format is zero-padded with the year first, and
  // CLINIC_DATE must have the same form. If today is the 1st and the last session is on the 3rd,
  // this gives three days.
  for (let day = dayjs(); day.format('YYYY/MM/DD') <= last; day = day.add(1, 'day'))
    days.push(day.format('YYYY/MM/DD'))
  return {
    rows: days.map((CLINIC_DATE) => {
      // A day without sessions still gets a row, with flag 0 and an empty list.
      const ofDay = sessions.filter((session) => session.CLINIC_DATE === CLINIC_DATE)
      // The flag belongs to the day: one session with ISTIME '3' sets it, and every schedule
      // listed for that day carries it too. It is worked out before sessions with ISTIME '2' or
      // '4' are dropped from the list.
      const RUSH_SCHEDULE_FLAG = ofDay.some(({ ISTIME }) => ISTIME === '3') ? 1 : 0
      return {
        CLINIC_DATE,
        RUSH_SCHEDULE_FLAG,
        DOCTOR_SCHEDULE_LIST: ofDay
          .filter(({ ISTIME }) => !['2', '4'].includes(ISTIME))
          .map((session) => ({ ...scheduleRow(doctor, session), RUSH_SCHEDULE_FLAG })),
      }
    }),
  }
})

operation(BOOKING, 'getDoctorScheduleFeeActionC', (call) => {
  // A sum of 30 gives the choices '30.00' and '80.00'. A sum of 0 gives an empty list and
  // IS_ONLY_ZERO '1'. addRushClinicActionC accepts the same two amounts, so change both together.
  const { sum } = feesOf(askedDoctor(call))
  return {
    // A number of the special clinic costs more.
    SCHEDULE_FEE: sum ? [sum.toFixed(2), (sum + 50).toFixed(2)] : [],
    IS_ONLY_ZERO: sum ? '0' : '1',
    APPOINT_PAY_WAY: '1',
    REGIST_PAY_WAY: '1',
    DECLARATION_SHOW: '1',
    FEE_SHOW: '1',
  }
})

/**
 * The states in which a grab still runs. It counts as a duplicate and, if automatic, can't be
 * deleted yet.
 */
const isOpen = (grab: Grab) => ['unpaid', 'watching', 'released'].includes(stateOf(grab))
/**
 * Finds a running grab of the same type for the same doctor, so a reminder doesn't block an
 * automatic grab. A kept grab without dates covers every date; otherwise one shared date is
 * enough. Asking with an empty list finds only a grab without dates.
 */
const existing = ({ params, userId }: Call, dates: string[]) =>
  grabsOf(userId).find(
    (grab) =>
      isOpen(grab) &&
      grab.TYPE === params.TYPE &&
      grab.DOCTOR_CODE === params.DOCTOR_CODE &&
      (!grab.dates.length || dates.some((date) => grab.dates.includes(date))),
  )

operation(BOOKING, 'judgeRushDetailExitActionC', (call) => {
  const { CLINIC_DATE = '', TYPE } = call.params
  const found = existing(call, [CLINIC_DATE])
  return {
    EXIT: found ? 'true' : 'false',
    REASON: found ? `您已为该日期设置过${TYPE === '0' ? '放号提醒' : '自动抢号'}` : '',
  }
})

operation(BOOKING, 'addRushClinicActionC', (call) => {
  // The fields named here are taken out; what is left in post goes on to cardFor.
  const { TYPE, LONG_TERM, SCHEDULE_DATA = '[]', ADVICE_AMOUNT, IS_CREATE_CARD, ...post } = call.params
  const doctor = askedDoctor(call)
  const account = ownAccount(call, post.USER_ID)
  const { HOSPITAL_ID, HOSPITAL_NAME } = openHospital(post.HOSPITAL_ID).row
  const schedules = JSON.parse(SCHEDULE_DATA) as { CLINIC_DATE: string }[]
  // Several sessions of one day count once.
  const dates = [...new Set(schedules.map(({ CLINIC_DATE }) => CLINIC_DATE))]
  // Only a long-term request may come without dates, and the empty list is then kept to mean every
  // date.
  if (!dates.length && LONG_TERM !== '1') throw new Refusal('请选择日期')
  // Repeats the check of judgeRushDetailExitActionC, since nothing makes a client ask that first.
  const found = existing(call, dates)
  if (found) throw new Refusal('您已为该医生设置过，请勿重复提交')

  const common = { HOSPITAL_ID, DEPT_CODE: doctor.DEPT_CODE, DOCTOR_CODE: doctor.DOCTOR_CODE, dates }
  const { USER_ID } = account.record
  // A reminder ends here: it needs no patient, card or payment.
  if (TYPE === '0') return { RUSH_ID: keepGrab({ ...common, TYPE, USER_ID }).RUSH_ID }

  refuseAsShown(doctor, false, !!account.binding12320)
  const person = patientOf(account.patients, post.USER_VS_ID)
  // A card that is made for a grab needs no address.
  const card = cardFor(person, HOSPITAL_ID, { ...post, ADDRESS: '-' }, { IS_CREATE_CARD })
  // The amount must be the fee or the fee plus 50: with a sum of 30, 30 and 80 pass and 50 is
  // refused. With a sum of 0 both choices are 0. A missing amount counts as 0, and text that is no
  // number matches neither.
  const { sum } = feesOf(doctor)
  const amount = Number(ADVICE_AMOUNT || 0)
  if (![sum, sum && sum + 50].includes(amount)) throw new Refusal('预交金已更新，请重新选择')
  const MARK_DESC = '挂号费'
  // An order is opened only when there is something to pay, and before the grab is kept, because
  // the grab holds it. The deadline is in milliseconds, hence the factor of 60,000 on the minutes.
  const order = amount
    ? openOrder({
        ...{ HOSPITAL_ID, USER_ID, USER_VS_ID: person.USER_VS_ID, amount },
        title: '抢号预交金',
        detail: `${HOSPITAL_NAME} ${doctor.DEPT_NAME} ${doctor.DOCTOR_NAME}`,
        deadline: Date.now() + MINUTES_TO_PAY * 60_000,
      })
    : undefined
  const { USER_VS_ID } = person
  const { RUSH_ID } = keepGrab({
    ...common,
    ...{ TYPE: '1', USER_ID, USER_VS_ID, CARD_NO: card.CARD_NO, order },
  })
  return {
    ...{ RUSH_ID, MARK_DESC, flag: 3 },
    OUT_TRADE_NO: order?.TRADE_NO ?? '',
    PAY_REMAIN_TIME: order ? secondsLeft(order) : 0,
  }
})

// The records

const daysOf = ({ dates }: Grab) => dates.join('、')

/**
 * Builds the record that the lists and the detail share. The schedule of a freed session is spread
 * first, so the grab's own fields win where names coincide.
 */
function rowOf(grab: Grab) {
  const { HOSPITAL_ID, RUSH_ID, TYPE, order } = grab
  const doctor = doctorWatched(grab)
  const { DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, DOCTOR_TITLE } = doctor
  const freed = freedSession(grab)
  const state = stateOf(grab)
  // The order! below relies on a grab being unpaid only if it has an order.
  const isUnpaid = state === 'unpaid'
  return {
    ...(freed && scheduleRow(doctor, freed)),
    ...{ HOSPITAL_ID, RUSH_ID, TYPE, DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, DOCTOR_TITLE },
    HOSPITAL_NAME: hospitalOf(HOSPITAL_ID)!.row.HOSPITAL_NAME,
    IS_ONLINE: '0',
    STATUS: codes[state],
    IS_NEED_PAY_RECORD: isUnpaid ? '1' : '0',
    RUSH_PAY_STATUS: order ? (isUnpaid ? '0' : '1') : '',
    PAY_REMAIN_TIME: isUnpaid ? secondsLeft(order!) : 0,
    CLINIC_LABEL: `${DEPT_NAME}专家门诊`,
    MARK_DESC: '挂号费',
    REG_ID: grab.REG_ID ?? '',
    REG_DATE: daysOf(grab),
  }
}

const PAGE = 10
operation(BOOKING, 'getRushClinicAppointMoreRecsActionC', (call) => {
  const { HOSPITAL_ID, CURRENT_PAGE = '1' } = call.params
  const own = grabsOf(call.userId).filter((grab) => !HOSPITAL_ID || grab.HOSPITAL_ID === HOSPITAL_ID)
  // Pages count from 1, so page 2 starts at index 10.
  const from = (Number(CURRENT_PAGE) - 1) * PAGE
  // The page is cut before the records are sorted into lists, so each list holds only what falls
  // on this page and may be empty.
  const shown = own.slice(from, from + PAGE)
  const rows = (isMeant: (grab: Grab) => boolean) => shown.filter(isMeant).map(rowOf)
  return {
    hidRemindProcessingList: rows(({ TYPE }) => TYPE === '0'),
    autoRushProcessingList: rows((grab) => grab.TYPE === '1' && stateOf(grab) === 'watching'),
    autoRushUnpaiedList: rows((grab) => stateOf(grab) === 'unpaid'),
    autoRushedList: rows((grab) => grab.TYPE === '1' && !isOpen(grab)),
    morerRushClinicRecords: shown.map(rowOf),
  }
})

operation(BOOKING, 'getDetailInfoByRushIdActionC', (call) => {
  const { params, userId } = call
  const grab = grabOf(userId, params.RUSH_ID)
  const state = stateOf(grab)
  const { order, createdAt, CARD_NO = '' } = grab
  const booking = bookingOfGrab(grab)
  const refund = refundOf(grab)
  // Wording by order status; a paid order reads differently once part of it is refunded.
  const payment = { open: '待支付', paid: refund ? '已支付，余款退回' : '已支付', cancelled: '已关闭' }
  // Whole hours since the grab was set up, at least 1: 20 minutes round to 0 and become 1, 100
  // minutes become 2. Only a grabbed record shows them.
  const hours = Math.max(1, Math.round((Date.now() - createdAt) / 3_600_000))
  const { patients, record } = ownAccount(call)
  // The row comes first, so that REG_ID and REG_DATE can be replaced by those of the booking.
  return {
    ...rowOf(grab),
    REG_ID: booking?.REG_ID ?? '',
    RUSH_CLINIC: ['failed', 'over'].includes(state) ? '1' : '0',
    APPOINT_PAY_WAY: order ? '1' : '',
    REGIST_PAY_WAY: order ? '1' : '',
    ADVANCE_AMOUNT: order?.amount.toFixed(2) ?? '',
    REFUND_AMOUNT: refund ? refund.toFixed(2) : '0',
    HAS_BALANCE: refund ? '1' : '',
    RUSH_TRADE_ORDER_NO: order?.TRADE_NO ?? '',
    PAY_TIME: state === 'unpaid' ? secondsLeft(order!) : 0,
    PAYMENT_STATUS_SHOW: order ? payment[order.status] : '',
    CARD_NO,
    CARD_TYPE: '1',
    PATIENT_NAME: patients.find(({ USER_VS_ID }) => USER_VS_ID === grab.USER_VS_ID)?.OFTEN_NAME ?? '',
    PHONE_NUMBER: booking?.PHONE_NUMBER ?? record.PHONE_NUMBER,
    REG_DATE: booking?.date ?? daysOf(grab),
    CLINIC_DURATON_APPOINT: booking ? `${booking.duration}/${booking.time}` : '',
    RUSH_SUM_HOUR: state === 'grabbed' ? hours : 0,
    RUSH_DETAIL_LIST: booking ? [{ STATUS: 2 }] : [],
  }
})

operation(BOOKING, 'updateCancelRushActionC', ({ params, userId }) =>
  cancelGrab(grabOf(userId, params.RUSH_ID)),
)
operation(BOOKING, 'deleteRushClinicRecordActionC', ({ params, userId }) => {
  const grab = grabOf(userId, params.RUSH_ID)
  // A running automatic grab has to be cancelled first; a reminder can be deleted in any state.
  if (grab.TYPE === '1' && isOpen(grab)) throw new Refusal('请先取消抢号')
  dropGrabs([grab])
})
/**
 * Shared by the check and the clearing, so both mean the same records. Grabbed ones are left out
 * and survive the clearing.
 */
const endedBadly = (userId?: string) =>
  grabsOf(userId).filter((grab) => grab.TYPE === '1' && ['failed', 'over'].includes(stateOf(grab)))
operation(BOOKING, 'checkHasClearFailureRecordActionC', ({ userId }) => {
  if (!endedBadly(userId).length) throw new Refusal('没有失效的抢号记录')
})
operation(BOOKING, 'clearRushFailureRecordActionC', ({ userId }) => dropGrabs(endedBadly(userId)))
operation(BOOKING, 'getRushStatusByRushIdActionC', ({ params, userId }) => ({
  STATUS: codes[stateOf(grabOf(userId, params.RUSH_ID))],
}))
// '4' is the code for over; any other STATUS takes the cancellation back.
operation(BOOKING, 'updateRushRecordStatusActionC', ({ params, userId }) => {
  grabOf(userId, params.RUSH_ID).isCancelled = params.STATUS === '4'
})

// Time moves on

const moves: Record<string, { name: string; move: () => string }> = {
  free: { name: '有人退号', move: freeSlot },
  end: { name: '支付时限已到', move: () => `已关闭${endOrders()}笔待支付的订单` },
  begin: { name: '就诊时间已到', move: beginVisit },
}
// The answer is the text the move returns, which the page below shows as it is. The buttons are
// made from the keys of moves, so a new entry gets its button without further change.
operation('demo/time', 'move', ({ params }) => moves[params.to ?? ''].move())

page(
  '/demo/time',
  () => `<p>最近设置的提醒或抢号得到退出的号；所有待支付的订单关闭；下一个已约好的就诊现在开始。</p>
    ${Object.entries(moves)
      .map(([to, { name }]) => `<p><button data-to="${to}">${name}</button></p>`)
      .join('')}
    <p role="status"></p>
    <style>button { padding: 12px 24px; font: inherit }</style>
    <script>
      for (const button of document.querySelectorAll('button'))
        button.onclick = async () => {
          const reply = await fetch('/APP/demo/time?op=move&to=' + button.dataset.to)
          document.querySelector('[role=status]').textContent = (await reply.json()).data
        }
    </script>`,
  '让时间前进：退号、支付超时、就诊开始',
)
