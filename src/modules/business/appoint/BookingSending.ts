import { isSilent } from '@/app/HttpServiceBus'
import { isOn } from '@/common/flags'
import type { Matter } from '@/common/UnansweredService'
import '@/common/UnansweredService'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/VumoMessageService'
import type { ListedRecord } from '../appointment/AppointmentRegistListService'
import '../appointment/AppointmentRegistListService'
import { type RecordRef, type SentBooking, stands } from '../appointment/booked_record'
import '../center/QueryHisCardService'
import type { BookingConfirmation } from './BookingConfirmation'
import type { BookingReply, BookingSubmission, OnBooked } from './BookingConfirmService'
import { type BOOKING_RESULT_CODES, explainRefusal } from './booking_result_codes'

type Reply = Parameters<NonNullable<OnBooked['onSuccess']>>[0]

const records = () => injector.get('AppointmentRegistListService')
const unanswered = () => injector.get('UnansweredService')
const matterOf = ({ USER_VS_ID, HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE, REG_DATE }: SentBooking): Matter => [
  'booking',
  ...[USER_VS_ID, HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE, REG_DATE],
]

/** Sends the booking of a page once, and finds out what became of it when no answer comes. */
export class BookingSending {
  /** The hospital has the booking and has not answered yet. */
  isUnderWay = false

  constructor(private readonly page: BookingConfirmation) {}

  private get sent() {
    return records().sending(this.page.booking, this.page.patient)
  }
  private readonly look = (sent: SentBooking) => {
    const { page } = this
    if (page.$isShown) page.message.loading({ content: page.text('looking', '正在确认预约结果') })
    return records().find(sent)
  }

  /** The server's yes; a refusal is explained, and an answer that got lost is looked up. */
  async send(
    way: keyof typeof BOOKING_RESULT_CODES,
    { postdata, USER_VS_ID = '', hospitalID }: BookingSubmission,
    book: (on: OnBooked) => void,
  ): Promise<BookingReply | null> {
    const { page, sent, look } = this
    if (postdata.CARD_NO)
      injector
        .get('QueryHisCardService')
        .updateCardByUserVsId(() => {}, USER_VS_ID, postdata.CARD_NO, hospitalID, true)
    const { reply, found } = await unanswered().send(matterOf(sent), sent, {
      send: () => this.ask(book),
      look,
    })
    if (found) this.await(sent, found)
    if (!reply) this.tell(found)
    if (!reply || reply === 'kept') return null
    if (isOn(reply.success)) {
      this.await(sent, reply.data)
      return reply.data
    }
    if (page.$isShown) explainRefusal(page, way, reply)
    return null
  }

  /** "kept": refused, and the user has read why; null: nobody knows whether it was booked. */
  private async ask(book: (on: OnBooked) => void) {
    this.isUnderWay = true
    const reply = await new Promise<Reply | 'kept' | null>((resolve) =>
      book({
        onSuccess: resolve,
        onError: (reason) => resolve(typeof reason === 'object' ? 'kept' : null),
        onStopped: () => resolve('kept'),
        // A notice has come in place of the answer.
        onSettled: () => resolve(null),
      }),
    )
    this.isUnderWay = this.page.isLocked = false
    if (reply === 'kept') return reply
    return !reply || isSilent(reply) || (isOn(reply.success) && !reply.data?.REG_ID) ? null : reply
  }

  /** The line may drop, or the app end, before the patient has seen what came of it. */
  private await(sent: SentBooking, { REG_ID }: RecordRef) {
    unanswered().keepOpen(matterOf(sent), { ...sent, REG_ID })
  }

  /** An earlier try for the same patient, doctor and day may have arrived, from whichever screen. */
  get isOpen() {
    return unanswered().isOpen(matterOf(this.sent))
  }
  /** The booking that it made and that still stands; null: none, undefined: nobody can say. */
  async findEarlier(): Promise<ListedRecord | null | undefined> {
    const { sent } = this
    const found = await unanswered().find(matterOf(sent), this.look)
    this.page.message.hideLoading()
    if (!found || !stands(found)) return found && null
    this.await(sent, found)
    return found
  }

  /** Whether the booking was made, though nobody said so. */
  async lookUp() {
    const { sent } = this
    const found = await unanswered().find(matterOf(sent), this.look)
    if (found) this.await(sent, found)
    this.tell(found)
  }

  private tell(found: RecordRef | null | undefined) {
    const { page } = this
    page.message.hideLoading()
    if (found) return page.showResult({ HOSPITAL_ID: found.HOSPITAL_ID, REG_ID: found.REG_ID })
    // By now the page may be another patient's.
    if (page.isStill()) page.reopen(found === null)
    if (found === null) page.message.refused(null, page.text('notBooked', '刚才没有提交成功，请重新提交'))
    else if (!page.$isShown || !page.isStill()) page.tell(page.unclear)
  }
}
