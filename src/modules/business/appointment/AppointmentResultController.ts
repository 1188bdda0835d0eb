import { OperationMonitor } from '@/app/services/OperationMonitor'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Countdown } from '@/common/Countdown'
import { goFeedback } from '@/common/help'
import { isCode, isOn } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { onBack } from '@/common/navigation'
import { isWebAddress, openOutside, whereFrom } from '@/common/outside'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { bridge } from '@/vumo_framework/bridge'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { OutNavigationService } from '../hospital_navigation/OutNavigationService'
import '../hospital_navigation/HospitalNavigationService'
import {
  type MarketingPicture,
  PrecisionMarketingService,
} from '../precisionMarketing/PrecisionMarketingService'
import { AppointmentResultService, type BookingResultReply, outcomeOf } from './AppointmentResultService'
import { LaterPayment, nextStep } from './LaterPayment'
import { SurchargeOffer } from './SurchargeOffer'

const STATE = 'appointment_result'
const RECORDS = 'zerede->MAIN_TAB.medicalGuide'
const MARKETING_PAGE = 1
const { RISK_USER_OPERTER } = CACHE_CONSTANTS.MEMORY_CACHE

/** What became of a booking, and what the patient needs on the day. */
export class AppointmentResultController extends Scope {
  readonly opened: Partial<Opened['appointment_result']>
  readonly result: LoadedRecord<BookingResultReply>
  readonly timeToPay = new Countdown()
  readonly surcharge = new SurchargeOffer(this, () => this.result.load())
  readonly payment: LaterPayment
  picture: MarketingPicture | null = null
  isPulled = false
  /** Ticked at the insurance: the insurer gives something along. */
  wantsGift = false
  private loads = 0

  constructor(
    private readonly router: Router,
    private readonly service: AppointmentResultService,
    private readonly message: VumoMessageService,
    private readonly caches: CacheServiceBus,
    private readonly monitor: OperationMonitor,
    private readonly marketing: PrecisionMarketingService,
    private readonly hospitals: HospitalSwitchService,
    private readonly way: OutNavigationService,
    private readonly utils: VumoUtilsService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened(STATE)
    this.payment = new LaterPayment(this, {
      ROUTER: STATE,
      booking: () => this.opened.booking,
      onSettled: (RECORD) => {
        this.opened.RECORD = RECORD
        this.loadAfresh()
      },
      onChanged: () => this.result.load(),
    })
    this.result = new LoadedRecord<BookingResultReply>(
      (onReply, onError) => {
        const { RECORD, booking } = this.opened
        if (!RECORD?.REG_ID) return onReply({ success: true, data: null })
        const load = ++this.loads
        this.service.queryAppointmentResult(
          RECORD,
          booking,
          (reply) => {
            if (load !== this.loads) return
            if (!reply.success && this.result.data) message.refused(reply)
            onReply(reply)
            if (reply.success && reply.data && this.$isShown) this.follow(reply.data)
          },
          onError,
        )
      },
      textsOf(STATE)('empty', '没有可显示的预约，请在就诊记录中查看'),
    )
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.loadAfresh() })
    listeners.regist({
      when: 'BEFORE_LEAVE',
      action: () => {
        this.timeToPay.stop()
        this.surcharge.hide()
      },
    })
    onBack(() => this.forwardBack())
  }

  /** How it stood before must not show: it may have been paid meanwhile. */
  private loadAfresh() {
    this.result.data = null
    this.result.load()
  }

  refreshView() {
    this.isPulled = false
    this.record('countRefresh')
    this.result.load()
  }

  private follow(reply: BookingResultReply) {
    const seconds = parseInt(String(reply.PAY_TIME), 10)
    this.timeToPay.stop()
    if (outcomeOf(reply) === 'unpaid' && seconds > 0) this.timeToPay.start(seconds, () => this.result.load())
    this.wantsGift = !!this.caches.getMemoryCache().get(RISK_USER_OPERTER)
    if (isOn(reply.IS_SHOW_RISK_NEW)) this.record(`showInsurance${reply.RISK_OPERATION ?? ''}`)
    if (!this.picture) {
      this.marketing.deptCode = reply.DEPT_CODE ?? ''
      this.marketing.queryPMPicture(MARKETING_PAGE, 0, 8, (answer) => {
        this.picture = this.marketing.pictureOf(answer)
      })
    }
    if (isOn(reply.IS_PARTICULAR_DEPT)) this.offerBills(reply)
    this.surcharge.load(this.opened.RECORD!, reply)
  }

  private offerBills({ CLINIC_MESSAGE }: BookingResultReply) {
    const text = textsOf('appointment')
    this.message.confirm({
      title: text('clinicMsgTitle', '温馨提示'),
      content: CLINIC_MESSAGE,
      okText: text('letsGo', '在线支付'),
      cancelText: text('knowIt', '取消'),
      onSelect: (isOk) => isOk && this.router.go('clinic_payment_revise', {}),
    })
  }

  /** Pays for the booking, or turns it into a registration. */
  returnPay() {
    this.record('countReturnPay', true)
    const record = this.result.data
    switch (record && nextStep(record)) {
      case 'appointment':
        return this.payment.payAppointment(record!, record!.REG_ID)
      case 'registration':
        return this.payment.payRegistration(record!)
      case 'convert':
        return this.payment.convert(record!)
    }
  }

  // Ways on

  forwardBack() {
    bridge.closeWebview({})
    if (!this.toConsultation()) this.router.go(RECORDS)
  }
  returnVisitTree() {
    this.router.go(RECORDS)
  }
  returnAppointRegistMor() {
    this.record('countComplite', true)
    if (!this.toConsultation()) this.router.go('appointment_regist_list')
  }
  /** Visits that doctors arranged have a list of their own. */
  private toConsultation() {
    const consType = this.result.data?.CONSULTATION_FLAG
    if (consType !== 'MDT' && consType !== 'RPP') return false
    this.router.go('consulationnote', { consType })
    return true
  }

  todetail() {
    this.record('countToDetail', true)
    this.router.go('appointment_regist_detil', { RECORD: this.opened.RECORD!, ROUTE_STATE: STATE })
  }

  /** Where it was booked, with what was chosen there; else the department of the record. */
  reappoint() {
    this.record('countReappoint')
    const { booking, RECORD } = this.opened
    const { HOSPITAL_ID, DEPT_CODE, DEPT_NAME, IS_ONLINE } = { ...RECORD, ...this.result.data }
    const choice = booking
      ? {
          SELECT_DEPTGROUPDATA: booking.SELECT_DEPTGROUPDATA,
          referral: booking.referral,
          selDateStr: booking.selDateStr,
        }
      : { SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME, IS_ONLINE } }
    this.hospitals.openBookingIn(String(HOSPITAL_ID ?? ''), () =>
      this.router.go('appointment_doctor', { ...choice, isLast: true }),
    )
  }

  goToDeptLocat() {
    this.record('countGoToDeptLocat')
    const { HOSPITAL_ID } = this.opened.RECORD ?? {}
    this.router.go('hospital_navigation', {
      fixedPositionInfro: {
        HOSPITAL_ID: String(HOSPITAL_ID ?? ''),
        DEPT_NAME: this.result.data?.DEPT_NAME,
        HOSPITAL_AREA: this.opened.booking?.selSchedule.HOSPITAL_AREA,
      },
    })
  }
  goToHospitalLocat() {
    this.record('countHospitalLocal')
    const { HOSPITAL_ID, HOSPITAL_NAME } = this.result.data ?? {}
    this.way.openNavigationOut(String(this.opened.RECORD?.HOSPITAL_ID ?? HOSPITAL_ID ?? ''), HOSPITAL_NAME)
  }

  toCouponsRecord() {
    this.record('countToCouponsRecord')
    const { RECORD } = this.opened
    this.router.go('couponsRecord', {
      onBack: () =>
        this.router.go('appointment_regist_detil', { RECORD: RECORD!, ROUTE_STATE: 'couponsRecord' }),
    })
  }
  goToFeedback() {
    goFeedback('appointRegistResult')
  }

  // What others offer

  noSelectRiskFree() {
    this.wantsGift = !this.wantsGift
    this.caches.getMemoryCache().set(RISK_USER_OPERTER, this.wantsGift)
  }
  goToBuyRisk() {
    const { RISK_URL, RISK_URL_WEIXIN, RISK_CHECK_BOX_UP } = this.result.data ?? {}
    const address = whereFrom() === 'WEIXIN' ? RISK_URL_WEIXIN : RISK_URL
    if (!isWebAddress(address)) return
    const withGift = this.wantsGift && isCode(RISK_CHECK_BOX_UP, 1)
    const page = `${address}&backup=${withGift ? 1 : 2}`
    openOutside(`${page}&riskSign=${this.utils.SecurityUtils.md5(page)}`, {
      frame: (webUrl) => this.router.go('risk_web_url', { webUrl }),
    })
  }
  withTheDiagnosis() {
    this.record('countWithTheDiagnosis')
    const { NEW_DIAGNOSIS_URL, NEW_DIAGNOSIS_URL_WEIXIN } = this.result.data ?? {}
    const webUrl = whereFrom() === 'WEIXIN' ? NEW_DIAGNOSIS_URL_WEIXIN : NEW_DIAGNOSIS_URL
    if (isWebAddress(webUrl)) this.router.go('abouthelv_webview', { webUrl, name: '就医陪诊' })
  }
  toPMdetial() {
    if (this.picture) this.marketing.openPicture(MARKETING_PAGE, this.picture)
  }

  private record(element: string, isUrgent = false) {
    this.monitor.record(element, STATE, isUrgent)
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.result.controller')
  .type('controller')
  .name('AppointmentResultController')
  .params([
    'Router',
    'AppointmentResultService',
    'VumoMessageService',
    'CacheServiceBus',
    'OperationMonitor',
    'PrecisionMarketingService',
    'HospitalSwitchService',
    'OutNavigationService',
    'VumoUtilsService',
    'VumoListenerRegister',
  ])
  .action((...services) => new AppointmentResultController(...services))
  .build()
