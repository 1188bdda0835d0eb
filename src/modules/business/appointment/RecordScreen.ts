import '@/app/services/OperationMonitor'
import { Countdown } from '@/common/Countdown'
import { isOn } from '@/common/flags'
import { goFeedback } from '@/common/help'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { isWebAddress, openOutside, whereFrom } from '@/common/outside'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Scope } from '@/screen_framework/scope'
import '@/vumo_framework/VumoListenerRegister'
import '@/vumo_framework/VumoMessageService'
import '@/vumo_framework/VumoUtilsService'
import '../hospital_navigation/HospitalNavigationService'
import '../hospital_navigation/OutNavigationService'
import { type MarketingPicture } from '../precisionMarketing/PrecisionMarketingService'
import type { RecordRef } from './booked_record'
import type { SlotChoice } from './booking'
import './AppointmentRegistListService'
import { LaterPayment, nextStep, type PayableRecord } from './LaterPayment'
import { onlineStateIn } from './network_clinic/online_visit'
import { SurchargeOffer } from './SurchargeOffer'
import type { VisitTexts } from './visit_message'

/** What both screens of a booked record show of it. */
export interface ShownRecord extends PayableRecord, VisitTexts {
  /** How it stands, and more about that. */
  STATUS_TYPE?: string
  statusTypePlus?: string
  IS_REFERRAL?: Code
  /** The hospital that sends the patient. */
  REFERRAL_HOSPITAL_NAME?: string
  IS_SHOW_GET_TYPE?: Code
  GET_TYPE?: string
  /** 1: the department can be found inside the hospital. */
  IS_SHOW_NAVIGATION?: Code
  EXTEND_FIELD?: { HOSPITAL_AREA?: string } | null
  IS_SHOW_REFRESH?: unknown
  IS_SHOW_REAPPOINT?: unknown
  /** Its fees are paid like those of a visit. */
  IS_PARTICULAR_DEPT?: unknown
  CLINIC_MESSAGE?: string
  /** "1": something is to be paid on top of the fee. */
  SURCHARGES_FLAG?: Code
}

export const VISITS = 'zerede->MAIN_TAB.medicalGuide'

interface Settings<R> {
  state: 'appointment_result' | 'appointment_regist_detil'
  /** As the marketing pictures count the pages. */
  marketingPage: number
  /** There is no such record any more. */
  goneText?: string
  /** The record that the address that opened the app names, for a screen that was opened with none. */
  launched?: RecordRef
  /** How long the record waits for its payment. */
  secondsToPay: (record: R) => number
}

/** One booked record: loaded, paid for, and the ways to where the visit is. */
export abstract class RecordScreen<R extends ShownRecord> extends Scope {
  readonly opened: { RECORD?: RecordRef; ROUTE_STATE?: string; booking?: SlotChoice }
  readonly shown: LoadedRecord<R>
  readonly timeToPay = new Countdown()
  readonly surcharge = new SurchargeOffer(this, () => this.shown.load())
  readonly payment: LaterPayment
  picture: MarketingPicture | null = null
  isPulled = false
  protected readonly router = injector.get('Router')
  protected readonly message = injector.get('VumoMessageService')
  private readonly marketing = injector.get('PrecisionMarketingService')

  constructor(private readonly settings: Settings<R>) {
    super()
    const { state } = settings
    this.opened = this.router.opened(state)
    this.opened.RECORD ??= settings.launched
    this.payment = new LaterPayment(this, {
      ROUTER: state,
      visitState: onlineStateIn(this.opened.ROUTE_STATE),
      booking: () => this.opened.booking,
      onSettled: state === 'appointment_result' ? (record) => this.settled(record) : undefined,
      onChanged: () => this.loadAfresh(),
    })
    const none = textsOf('appointment_result')('empty', '没有可显示的预约，请在就诊记录中查看')
    this.shown = new LoadedRecord<R>('opened', (...answers) => this.load(...answers), {
      empty: this.opened.RECORD?.REG_ID ? settings.goneText : none,
    })
    const listeners = injector.get('VumoListenerRegister')
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.returned() })
    listeners.regist({ when: 'BEFORE_LEAVE', action: () => this.stopTimers() })
  }

  protected abstract query(record: RecordRef, onReply: OnReply<R>, onError: () => void): void

  private load(onReply: OnReply<R>, onError: () => void) {
    const { RECORD } = this.opened
    if (!RECORD?.REG_ID) return onReply({ success: true, data: null })
    this.query(
      RECORD,
      (reply) => {
        if (!onReply(reply)) return
        if (!reply.success && this.shown.data) this.message.refused(reply)
        if (reply.success && reply.data && this.$isShown) this.follow(reply.data)
      },
      onError,
    )
  }

  /** How it stood before must not show, nor what could be done then: it may be paid or cancelled by now. */
  protected loadAfresh() {
    this.shown.data = null
    this.shown.load()
  }
  protected returned() {
    this.loadAfresh()
  }
  private settled(RECORD: RecordRef) {
    this.opened.RECORD = RECORD
    this.loadAfresh()
  }
  private stopTimers() {
    this.timeToPay.stop()
    this.surcharge.hide()
  }
  refreshView() {
    this.isPulled = false
    this.record('countRefresh')
    this.shown.load()
  }

  protected follow(record: R) {
    injector.get('AppointmentRegistListService').seen(this.opened.RECORD!, record)
    const seconds = this.settings.secondsToPay(record)
    this.timeToPay.stop()
    if (seconds > 0) this.timeToPay.start(seconds, () => this.loadAfresh())
    if (!this.picture) {
      this.marketing.deptCode = record.DEPT_CODE ?? ''
      this.marketing.queryPMPicture(this.settings.marketingPage, 0, 8, (answer) => {
        this.picture = this.marketing.pictureOf(answer)
      })
    }
    if (isOn(record.IS_PARTICULAR_DEPT)) this.offerBills(record)
    this.surcharge.load(this.opened.RECORD!, record)
  }

  private offerBills({ CLINIC_MESSAGE, HOSPITAL_ID, HOSPITAL_NAME }: R) {
    const text = textsOf('appointment')
    this.message.confirm({
      title: text('clinicMsgTitle', '温馨提示'),
      content: CLINIC_MESSAGE,
      okText: text('letsGo', '在线支付'),
      cancelText: text('knowIt', '取消'),
      onSelect: (isOk) =>
        isOk &&
        this.router.go('clinic_payment_revise', {
          HOSPITALID_TREE: String(this.opened.RECORD?.HOSPITAL_ID ?? HOSPITAL_ID),
          hospitalName: HOSPITAL_NAME,
          onBack: () => this.router.go(VISITS),
        }),
    })
  }

  /** Pays for the booking, or turns it into a registration. `paidBy`: the id by which an appointment is paid. */
  protected payNow(record: R, paidBy = record.C_REG_ID) {
    const step = nextStep(record)
    if (step === 'appointment') this.payment.payAppointment(record, paidBy)
    if (step === 'registration') this.payment.payRegistration(record)
    if (step === 'convert') this.payment.convert(record)
  }

  /** Visits that doctors arranged have a list of their own. */
  protected toConsultation() {
    const consType = this.shown.data?.CONSULTATION_FLAG
    if (consType !== 'MDT' && consType !== 'RPP') return false
    this.router.go('consulationnote', { consType })
    return true
  }

  goToDeptLocat() {
    this.record('countGoToDeptLocat')
    const { opened, shown } = this
    this.router.go('hospital_navigation', {
      fixedPositionInfro: {
        HOSPITAL_ID: String(opened.RECORD?.HOSPITAL_ID ?? ''),
        DEPT_NAME: shown.data?.DEPT_NAME,
        HOSPITAL_AREA: shown.data?.EXTEND_FIELD?.HOSPITAL_AREA ?? opened.booking?.selSchedule.HOSPITAL_AREA,
      },
    })
  }
  goToHospitalLocat() {
    this.record('countHospitalLocal')
    const { HOSPITAL_ID, HOSPITAL_NAME } = this.shown.data ?? {}
    const id = String(this.opened.RECORD?.HOSPITAL_ID ?? HOSPITAL_ID ?? '')
    injector.get('OutNavigationService').openNavigationOut(id, HOSPITAL_NAME)
  }
  goToFeedback() {
    goFeedback(this.settings.state === 'appointment_result' ? 'appointRegistResult' : 'appointRegistDetail')
  }
  toPMdetial() {
    if (this.picture) this.marketing.openPicture(this.settings.marketingPage, this.picture)
  }

  /** The insurer's page, signed. */
  protected openInsurance(
    { RISK_URL, RISK_URL_WEIXIN }: { RISK_URL?: string; RISK_URL_WEIXIN?: string },
    more = '',
  ) {
    const address = whereFrom() === 'WEIXIN' ? RISK_URL_WEIXIN : RISK_URL
    if (!isWebAddress(address)) return
    const page = address + more
    const sign = injector.get('VumoUtilsService').SecurityUtils.md5(page)
    openOutside(`${page}&riskSign=${sign}`, {
      frame: (webUrl) => this.router.go('risk_web_url', { webUrl }),
    })
  }

  record(element: string, isUrgent = false) {
    injector.get('OperationMonitor').record(element, this.settings.state, isUrgent)
  }
  protected get memory() {
    return injector.get('CacheServiceBus').getMemoryCache()
  }
}
