/*
 * Books numbers through the app's own services and checks in the demo world what became of them:
 * held, paid, given up, refused, cancelled or looked up again. `submissionOf` builds a request
 * from the chosen slot, the current patient and the card list, and `send` hands it to a confirm
 * service and returns the reply. Replies come by callback while `app.pass()` lets time go on, so a
 * result is read after a pass. The demo's bookings and orders are shared by the steps of a test,
 * which makes the order of those steps matter.
 */
import { takeStrangers } from '@demo/core/belonging'
import { setFault } from '@demo/core/operations'
import { bookings, stateOf } from '@demo/world/bookings'
import { cancelOrder, orderOf, payOrder } from '@demo/world/orders'
import { describe, expect, it, vi } from 'vitest'
import type { BookingReply, BookingSubmission, OnBooked } from '../appoint/BookingConfirmService'
import type { AppointRegistRecord } from './booked_record'
import { feesOf, type SlotChoice, slotOf } from './booking'
import { type AppointCardList, mayMakeCard, preselectedCard } from './booking_cards'
import { chooseDay, doctorAt, doctorOfCase, startAtHospital } from './testing'

type App = Awaited<ReturnType<typeof startAtHospital>>

/**
 * Starts from an empty list, so a query that never answers looks the same as a patient without
 * cards.
 */
async function cardsOf(app: App) {
  const { hospital, patient } = app.get('Current')
  let cards: AppointCardList = {}
  const { USER_ID, USER_VS_ID } = patient
  app
    .get('AppointConfirmService')
    .queryClientinfo({ hospitalID: hospital.id, USER_ID, USER_VS_ID }, (list) => (cards = list))
  await app.pass()
  return cards
}

/**
 * `more` is spread last into `postdata`, so a test can replace one field of a request that is
 * otherwise right. It does not touch IS_CREATE_CARD, which follows from the preselected card
 * alone.
 */
async function submissionOf(
  app: App,
  booking: SlotChoice,
  more: Partial<BookingSubmission['postdata']> = {},
) {
  const { hospital, patient } = app.get('Current')
  const { HID, HB_TIME } = slotOf(booking)
  const { selSchedule, doctorInfo } = booking
  const AMOUNT = feesOf(booking).SUM_FEE
  // With no cards, or with a SELECT_FLAG other than 1, nothing is preselected: CARD_NO becomes ''
  // and IS_CREATE_CARD below becomes 1.
  const { CARD_NO = '', PATIENT_ID } = preselectedCard(await cardsOf(app)) ?? {}
  const submission: BookingSubmission = {
    hospitalID: hospital.id,
    HID: `${HID}/${HB_TIME}`,
    AMOUNT,
    IS_REFERRAL: 0,
    IS_CREATE_CARD: CARD_NO ? 0 : 1,
    USER_ID: patient.USER_ID,
    USER_VS_ID: patient.USER_VS_ID,
    postdata: {
      DEPT_CODE: doctorInfo.DEPT_CODE,
      DOCTOR_CODE: doctorInfo.DOCTOR_CODE,
      HIS_SCHEDULE_ID: selSchedule.HIS_SCHEDULE_ID,
      REG_DATE: selSchedule.CLINIC_DATE,
      PATIENT_NAME: patient.OFTEN_NAME,
      ID_NO: patient.ID_NO,
      CARD_NO,
      PATIENT_ID,
      ...more,
    },
  }
  return submission
}

type Answer = Parameters<NonNullable<OnBooked['onSuccess']>>[0]
/**
 * A refusal comes through `onSuccess` too, with `success` false. If no answer arrives during the
 * pass, the result is undefined in spite of the `!`, so a caller whose reply is lost must not read
 * it.
 */
async function send(app: App, book: (on: OnBooked) => void) {
  let answer: Answer | undefined
  book({ onSuccess: (reply) => (answer = reply) })
  await app.pass()
  return answer!
}
/**
 * Looks at the booking itself and not at the reply, by the REG_ID that both share. It fails if the
 * reply carries no REG_ID of a known booking.
 */
const stateOfRecord = (reply: Answer) =>
  stateOf(bookings.value.find(({ REG_ID }) => REG_ID === (reply.data as BookingReply).REG_ID)!)

describe('a number', () => {
  it('is held while it is paid for, kept once it is, and free again when that was given up', async () => {
    const app = await startAtHospital()
    // The day does not end in between.
    vi.setSystemTime(new Date().setHours(12))
    // This doctor has one number left on the day, so a single booking is enough to use the day up.
    const doctor = await doctorOfCase(app, '最后一个号')
    const book = async () => {
      const submission = await submissionOf(app, await chooseDay(app, doctor))
      return send(app, (on) => app.get('AppointConfirmService').confirmAppointPay(submission, on))
    }
    const first = await book()
    expect(stateOfRecord(first)).toBe('unpaid')
    // `toEqual` allows no other field: while the first order is unpaid, the day offers no slots at
    // all.
    expect((await chooseDay(app, doctor)).CLINIC_DETAIL).toEqual({ ISTIME: '0' })
    // Giving up the order frees the number. Without this, the second `book` would find no slot to
    // choose.
    cancelOrder(orderOf(first.data.OUT_TRADE_NO))

    const second = await book()
    payOrder(orderOf(second.data.OUT_TRADE_NO))
    expect(stateOfRecord(second)).toBe('booked')
    // Sixteen minutes later the number is still taken, so a paid booking does not lapse the way a
    // mere hold could. Starting at noon keeps this within the same day.
    await app.pass(16 * 60_000)
    expect((await chooseDay(app, doctor)).CLINIC_DETAIL).toEqual({ ISTIME: '0' })
  })

  it('that was taken meanwhile is refused', async () => {
    const app = await startAtHospital()
    const doctor = await doctorOfCase(app, '最后一个号')
    // Built once and sent twice: the second request still names the number that the first one
    // took. Choosing the day again would not give that slot.
    const submission = await submissionOf(app, await chooseDay(app, doctor, 'today'))
    const book = () => send(app, (on) => app.get('RegistConfirmService').confirmRegist(submission, on))
    expect((await book()).success).toBe(true)
    // The code is compared as well, so that a refusal for some other reason does not pass for this
    // one.
    expect(await book()).toMatchObject({ success: false, resultCode: '0020602' })
  })

  it('of another day, another card or another price is not booked', async () => {
    const app = await startAtHospital()
    const doctor = await doctorOfCase(app, '顺利')
    const booking = await chooseDay(app, doctor)
    const other = await chooseDay(app, doctor, 'paidThere')
    const good = await submissionOf(app, booking)
    // Each entry differs from `good` in one respect: the slot of another day, another amount,
    // another card number, another patient name. What is refused is therefore due to that one
    // difference.
    const wrong: BookingSubmission[] = [
      { ...good, HID: (await submissionOf(app, other)).HID },
      { ...good, AMOUNT: '1.00' },
      await submissionOf(app, booking, { CARD_NO: '0010031905' }),
      await submissionOf(app, booking, { PATIENT_NAME: '李桂兰' }),
    ]
    for (const submission of wrong) {
      const reply = await send(app, (on) =>
        app.get('AppointConfirmService').confirmAppointPay(submission, on),
      )
      expect(reply.success).toBe(false)
    }
    // Two of the four attempts are expected here, so a change to the list above may change this
    // number too.
    expect(takeStrangers()).toHaveLength(2)
  })
})

it('where nothing is paid in the app, the booking stands at once and is in the records', async () => {
  const app = await startAtHospital()
  const booking = await chooseDay(app, await doctorOfCase(app, '顺利'), 'paidThere')
  const submission = await submissionOf(app, booking)
  const { data } = await send(app, (on) =>
    app.get('AppointConfirmService').confirmAppointNopay(submission, on),
  )
  const records = app.get('AppointmentRegistDetilService')
  let record: AppointRegistRecord | null | undefined
  // Overwrites the shared `record`, so each `load` must be followed by its checks before the next
  // one.
  const load = async (REG_ID: string) => {
    records.queryAppointRegistParaDetil({ HOSPITAL_ID: '2101', REG_ID }, (found) => (record = found))
    await app.pass()
  }
  await load(data.REG_ID)
  expect(record).toMatchObject({ TYPE: '0', APPOINT_TYPE: '1', REG_DATE: booking.selSchedule.CLINIC_DATE })
  // Not waited for separately: the pass inside the next `load` covers both the cancelling and the
  // query, and the record must already show the new type.
  records.appointCancel(record!, () => {})
  await load(data.REG_ID)
  expect(record).toMatchObject({ APPOINT_TYPE: '6' })
  await load('none')
  // The cancelled record would still be here if the callback had not run, so null proves that an
  // unknown REG_ID is answered with nothing.
  expect(record).toBeNull()
})

it('a patient without a card gets one with the booking, if password and address come along', async () => {
  const app = await startAtHospital('2201', 1)
  expect(mayMakeCard(await cardsOf(app))).toBe(true)
  const booking = await chooseDay(app, await doctorAt(app, '220101', 1))
  // Both attempts send a password and differ in the address alone. `submissionOf` reads the cards
  // again each time, so the second attempt still asks for a card if the first one made none.
  const book = async (address: string) => {
    const CARD_PWD = app.get('RsaUtilService').getRsaResult('123456')
    const submission = await submissionOf(app, booking, { CARD_PWD, ADDRESS: address })
    return send(app, (on) => app.get('AppointConfirmService').confirmAppointPay(submission, on))
  }
  expect((await book('')).success).toBe(false)
  expect((await book('浙江省杭州市云麓路1号')).success).toBe(true)
  expect((await cardsOf(app)).rows).toHaveLength(1)
})

it('whose answer got lost is found in the records, and only what came of it', async () => {
  const app = await startAtHospital()
  const booking = await chooseDay(app, await doctorOfCase(app, '顺利'))
  const submission = await submissionOf(app, booking)
  const book = () => send(app, (on) => app.get('AppointConfirmService').confirmAppointPay(submission, on))
  const records = app.get('AppointmentRegistListService')
  // `sent` is declared further down, so this may be called only after that line has run. It turns
  // both null and undefined into undefined, which is why the checks that tell them apart call
  // `find` directly.
  const lookUp = async () => {
    const found = records.find(sent)
    await app.pass()
    return (await found)?.REG_ID
  }
  // An earlier one with the same doctor on the same day.
  const { data } = await book()
  // Puts two seconds between the earlier booking and the attempt noted in `sent`, so that they do
  // not fall on the same moment.
  await app.pass(2000)
  await cardsOf(app)

  const sent = records.sending(booking, app.get('Current').patient)
  // null means that the records were searched and nothing came of this attempt; the earlier
  // booking with the same doctor and day must not be taken for it.
  expect(await records.find(sent)).toBeNull()
  // The booking is still made, as the next lines show, but its answer does not arrive. That is why
  // the result of `book` is ignored here.
  setFault('getAppointPayOrderNo', 'lose')
  await book()
  const [last] = bookings.value.slice(-1)
  expect(last.REG_ID).not.toBe(data.REG_ID)
  expect(await lookUp()).toBe(last.REG_ID)
  setFault('getVisitTreeAppointMoreRecsActionC', 'refuse')
  // undefined means that the records could not be searched, which must stay distinct from null:
  // the booking may well exist.
  expect(await records.find(sent)).toBeUndefined()
})
