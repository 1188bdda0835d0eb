import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isCode, isOn } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import { onBack } from '@/common/navigation'
import { isWebAddress, whereFrom } from '@/common/outside'
import { injector } from '@/screen_framework/injector'
import { bridge } from '@/vumo_framework/bridge'
import { VumoModule } from '@/vumo_framework/VumoModule'
import '../hospital/HospitalSwitchService'
import { type BookingResultReply, outcomeOf } from './AppointmentResultService'
import type { RecordRef } from './booked_record'
import type { OnlineState } from './network_clinic/online_visit'
import { RecordScreen, VISITS } from './RecordScreen'
import './VideoInterrogationService'

const STATE = 'appointment_result'
const { RISK_USER_OPERTER } = CACHE_CONSTANTS.MEMORY_CACHE

/** What became of a booking, and what the patient needs on the day. */
export class AppointmentResultController extends RecordScreen<BookingResultReply> {
  /** Ticked at the insurance: the insurer gives something along. */
  wantsGift = false

  constructor() {
    super({
      state: STATE,
      marketingPage: 1,
      secondsToPay: (reply) =>
        outcomeOf(reply) === 'unpaid' ? parseInt(String(reply.PAY_TIME), 10) || 0 : 0,
    })
    onBack(() => this.forwardBack())
  }

  protected query(record: RecordRef, onReply: OnReply<BookingResultReply>, onError: () => void) {
    const { booking } = this.opened
    injector.get('AppointmentResultService').queryAppointmentResult(
      record,
      booking,
      (reply) => {
        // What is paid later may be a visit online: nobody is to travel for that, as its own record says.
        if (booking || !reply.success) return onReply(reply)
        injector.get('VideoInterrogationService').findState(record, (online) => {
          if (online && this.$isShown) this.openOnline(online, record)
          else onReply(reply)
        })
      },
      onError,
    )
  }
  private openOnline(online: OnlineState, { HOSPITAL_ID, REG_ID }: RecordRef) {
    this.router.makeBehindCurrent()
    this.router.go(online, { HOSPITAL_ID, REG_ID, isNew: true })
  }

  protected follow(reply: BookingResultReply) {
    super.follow(reply)
    this.wantsGift = !!this.memory.get(RISK_USER_OPERTER)
    if (isOn(reply.IS_SHOW_RISK_NEW)) this.record(`showInsurance${reply.RISK_OPERATION ?? ''}`)
  }

  returnPay() {
    this.record('countReturnPay', true)
    const record = this.shown.data
    if (record) this.payNow(record, record.REG_ID)
  }

  // Ways on

  forwardBack() {
    bridge.closeWebview({})
    if (!this.toConsultation()) this.router.go(VISITS)
  }
  returnVisitTree() {
    this.router.go(VISITS)
  }
  returnAppointRegistMor() {
    this.record('countComplite', true)
    if (!this.toConsultation()) this.router.go('appointment_regist_list')
  }
  todetail() {
    this.record('countToDetail', true)
    this.router.go('appointment_regist_detil', { RECORD: this.opened.RECORD!, ROUTE_STATE: STATE })
  }

  /** Where it was booked, with what was chosen there; else the department of the record. */
  reappoint() {
    this.record('countReappoint')
    const { booking, RECORD } = this.opened
    const { HOSPITAL_ID, DEPT_CODE, DEPT_NAME, IS_ONLINE } = { ...RECORD, ...this.shown.data }
    const choice = booking
      ? {
          SELECT_DEPTGROUPDATA: booking.SELECT_DEPTGROUPDATA,
          referral: booking.referral,
          selDateStr: booking.selDateStr,
        }
      : { SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME, IS_ONLINE } }
    injector
      .get('HospitalSwitchService')
      .openBookingIn(String(HOSPITAL_ID ?? ''), () =>
        this.router.go('appointment_doctor', { ...choice, isLast: true }),
      )
  }

  toCouponsRecord() {
    this.record('countToCouponsRecord')
    const { RECORD } = this.opened
    this.router.go('couponsRecord', {
      onBack: () =>
        this.router.go('appointment_regist_detil', { RECORD: RECORD!, ROUTE_STATE: 'couponsRecord' }),
    })
  }

  // What others offer

  noSelectRiskFree() {
    this.wantsGift = !this.wantsGift
    this.memory.set(RISK_USER_OPERTER, this.wantsGift)
  }
  goToBuyRisk() {
    const reply = this.shown.data ?? {}
    const withGift = this.wantsGift && isCode(reply.RISK_CHECK_BOX_UP, 1)
    this.openInsurance(reply, `&backup=${withGift ? 1 : 2}`)
  }
  withTheDiagnosis() {
    this.record('countWithTheDiagnosis')
    const { NEW_DIAGNOSIS_URL, NEW_DIAGNOSIS_URL_WEIXIN } = this.shown.data ?? {}
    const webUrl = whereFrom() === 'WEIXIN' ? NEW_DIAGNOSIS_URL_WEIXIN : NEW_DIAGNOSIS_URL
    if (isWebAddress(webUrl)) this.router.go('abouthelv_webview', { webUrl, name: '就医陪诊' })
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.result.controller')
  .type('controller')
  .name('AppointmentResultController')
  .action(() => new AppointmentResultController())
  .build()
