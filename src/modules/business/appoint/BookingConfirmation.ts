import { watch } from 'vue'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import '@/app/services/OperationMonitor'
import '@/common/Current'
import { Countdown } from '@/common/Countdown'
import type { FieldName } from '@/common/field_names'
import { isCode } from '@/common/flags'
import { exact, money } from '@/common/money'
import { leaveScreen, onBack } from '@/common/navigation'
import type { CardInfo, CityRecord, CustomPatient } from '@/common/records'
import { Sending } from '@/common/Sending'
import { injector } from '@/screen_framework/injector'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import '@/vumo_framework/VumoMessageService'
import '@/vumo_framework/VumoViewService'
import { describeVisit, type RecordRef, unpaidKind } from '../appointment/booked_record'
import type { ListedRecord } from '../appointment/AppointmentRegistListService'
import '../appointment/AppointmentRegistListService'
import { isNetworkDept, type SlotChoice, slotOf } from '../appointment/booking'
import type { AppointCardList } from '../appointment/booking_cards'
import { BookingDeeds } from '../appointment/BookingDeeds'
import { BookingFees } from '../appointment/BookingFees'
import { CardChoice } from '../appointment/CardChoice'
import { explainVisitCard } from '../appointment/card_explanation'
import { OrderSettlement } from '../appointment/OrderSettlement'
import { ExpandInfo } from '../center/ExpandInfo'
import '../address_manage/AddressmanageService'
import '../center/CustomPatientService'
import '../hospital/HospitalSwitchService'
import { type PayOrder, patientOf } from '../payment/pay_order'
import type {
  BookingConfirmService,
  BookingReply,
  BookingSubmission,
  PreferentialInfo,
} from './BookingConfirmService'
import { BookingSending } from './BookingSending'
import { loadPageData } from './booking_page_data'
import { askFirst } from './booking_questions'
import { type BookingRules, readingsOf, type Rule, type Settings } from './booking_settings'
import { detailsOf, submissionOf } from './booking_submission'
import { openFoundSlot } from './found_slot'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const ELECTRONIC_CARD = '电子健康卡'

/** What the ways of booking do differently. */
interface ConfirmOptions {
  state: 'appoint_confirm' | 'regist_confirm' | 'video_interrogation' | 'purchase_medince'
  service: BookingConfirmService
  rules: BookingRules
  /** The price is asked for after the settings, else before them. */
  asksSettingsFirst: boolean
  /** The schedule's price holds for everybody: the server is not asked for another one. */
  hasFixedPrice?: boolean
  /** How `virtualCardType` begins where virtual cards will do. */
  virtualCardType: '1' | '3'
  videoFailed: string
}

/**
 * The last page before a booking is sent: what is booked, for whom, with which card and for how much. One intention
 * makes one booking, whatever the taps, the line and the back key do.
 */
export abstract class BookingConfirmation extends Scope {
  /**
   * "unclear": nobody knows whether the booking was made; "done": it was, and the user has come back; "before": another
   * one for the same day was, and the user has not seen what came of it.
   */
  state: 'loading' | 'ready' | 'failed' | 'unclear' | 'done' | 'before' | 'guest' = 'loading'
  private earlier: ListedRecord | null = null
  /** For the earlier one. */
  readonly timeToPay = new Countdown()
  /** Whom the page shows, and so whom it books for. */
  patient: CustomPatient = {}
  cards = new CardChoice()
  /** The card that is booked with. */
  card: Partial<CardInfo> = {}
  fees!: BookingFees
  /** Absent while the server has not said what the booking costs. */
  page: PreferentialInfo | null = null
  birthCertificateNo = ''
  addresses = new ExpandInfo(true)
  readonly sending = new Sending()
  /** The server wants no further order: the records show those that wait. */
  mayOwe = false
  /** The hospital gets what the page says now. */
  isLocked = false
  readonly opened: Partial<Opened['appoint_confirm']>
  readonly message = injector.get('VumoMessageService')

  protected readonly current = injector.get('Current')
  protected readonly router = injector.get('Router')
  protected readonly post = new BookingSending(this)
  private readonly settlement: OrderSettlement
  readonly deeds: BookingDeeds
  private settings: Settings = {}
  private loads = 0
  /** The page shows what it did at the tap. */
  isStill = () => true
  private isSame = () => true
  /** Back from the form of a new card, the booking goes on by itself. */
  private goesOn = false
  private wasLedOn = false

  constructor(readonly options: ConfirmOptions) {
    super()
    this.opened = this.router.opened(options.state)
    openFoundSlot(this.opened)
    this.settlement = new OrderSettlement(this, options.state)
    this.deeds = new BookingDeeds(this, options.state, () => void this.load())
    const listeners = injector.get('VumoListenerRegister')
    listeners.regist({ when: 'ENTER', direction: 'both', action: () => this.enter() })
    onBack(() => this.back())
    this.$onDestroy(
      watch(
        [() => this.current.idsOf(['user', 'patient']), () => this.sending.isBusy],
        () => this.followPatient(),
        { flush: 'sync' },
      ),
    )
  }

  /** Somebody else has become current behind the page; one that comes back into sight looks by itself. */
  private followPatient() {
    if (!this.$isShown || this.isSame() || this.state !== 'ready' || this.sending.isBusy) return
    // Nobody has asked to be led anywhere.
    this.wasLedOn = true
    this.enter()
  }

  text(key: string, chinese: string) {
    return injector.get('VumoI18nService').get(`${this.options.state}.${key}`, chinese)
  }
  tell(content: string, field?: FieldName) {
    this.message.broadcast({ content, duration: 3000, field })
  }
  record(element: string) {
    injector.get('OperationMonitor').record(element, this.options.state)
  }
  /** The hospital's settings for a rule; none where this way of booking does not have it. */
  reads<R extends Rule>(rule: R) {
    return readingsOf(rule, this.options.rules, this.settings)
  }

  // What is shown

  abstract get pageTitle(): string
  abstract get subTitle(): string | undefined
  /** Names the deed. */
  abstract get action(): string
  /** What the button says. */
  get actionText() {
    const { isPaidHere, fees, action } = this
    return isPaidHere && fees.due ? `${action} ${money(fees.due)}` : action
  }

  /** Without it there is nothing to confirm: the page was loaded anew. */
  get hasBooking() {
    return !!this.opened.selSchedule
  }
  get booking(): SlotChoice {
    const { SELECT_DEPTGROUPDATA, referral, doctorInfo, selSchedule, CLINIC_DETAIL, ...rest } = this
      .opened as Opened['appoint_confirm']
    const { CLINIC_SOURCE, consultation } = rest
    return {
      ...{ SELECT_DEPTGROUPDATA, referral, doctorInfo, selSchedule, CLINIC_DETAIL },
      ...{ CLINIC_SOURCE, consultation },
    }
  }
  get slot() {
    return slotOf(this.booking)
  }
  get dept() {
    const { doctorInfo, SELECT_DEPTGROUPDATA } = this.booking
    const { DEPT_CODE, DEPT_NAME } = doctorInfo.DEPT_CODE ? doctorInfo : SELECT_DEPTGROUPDATA
    return { DEPT_CODE, DEPT_NAME }
  }
  get isNetworkDept() {
    return isNetworkDept(this.booking.SELECT_DEPTGROUPDATA)
  }
  get isCardHidden() {
    return !!this.booking.CLINIC_DETAIL.isHidden
  }
  get showsFee() {
    const switches = [
      this.reads('hidesFreeAppointment').IS_SHOW_APT_FEE,
      this.reads('hidesFreeRegistration').IS_SHOW_REG_FEE,
    ]
    return !!this.page && !(this.fees.isFree && switches.some((shows) => isCode(shows, 0)))
  }
  /** The booking is paid in the app. */
  get isPaidHere() {
    return this.hospitalTakesMoney
  }
  private get hospitalTakesMoney() {
    const ways = [
      this.reads('paysAppointment').APPOINT_PAY_WAY,
      this.reads('paysRegistration').REGIST_PAY_WAY,
    ]
    return ways.some((way) => isCode(way, 1))
  }
  /** Nothing is left to pay, and the order waits for the patient's word. */
  get isOrdered() {
    return this.settlement.isAsking
  }
  /** It stays as it was made; the next patient chooses anew. */
  get isFixed() {
    return this.settlement.isTheirs
  }
  private get hasNoIdNo() {
    return !!this.patient.ID_NO?.startsWith('XNSF')
  }
  get asksBirthNumber() {
    return isCode(this.reads('birthNumber').BIRTH_NUMBER_SWITCH, 1) && this.hasNoIdNo
  }

  // Coming here

  private enter() {
    const { opened, router, current } = this
    if (this.goesOn) {
      this.goesOn = false
      return void this.submit(true)
    }
    if (!this.hasBooking) return
    if (opened.RECORD && !this.isOrdered) return void (this.state = 'done')
    if (this.isOrdered && this.isSame()) return
    if (!current.isLoggedIn || !current.patient.USER_VS_ID) {
      this.state = 'guest'
      // Who comes back without it is not sent there again.
      if (!this.wasLedOn) this.identify()
      this.wasLedOn = true
      return
    }
    this.state = 'loading'
    const { HOSPITAL_ID } = this.booking.doctorInfo
    const leave = () => void router.back()
    injector.get('HospitalSwitchService').openIn(HOSPITAL_ID, () => void this.load(), leave)
  }

  /** The gate lets some partners' users pass without a login or a patient. */
  identify() {
    const { router } = this
    if (this.current.isLoggedIn) return this.choosePatient()
    router.go('login', { booking: this.booking })
  }
  private choosePatient() {
    this.router.go('custom_patient', { onChosen: this.comeBack })
  }
  /** For the screens that are opened from here; this one may have been built anew by then. */
  private get comeBack() {
    const { router, options } = this
    return () => void router.returnTo(options.state)
  }

  async load() {
    const { current, opened, booking } = this
    const { patient } = current
    if (patient.USER_VS_ID !== this.patient.USER_VS_ID) this.startAfresh()
    this.patient = { ...patient }
    this.isSame = current.mark()
    this.state = 'loading'
    const load = ++this.loads
    const isLast = () => load === this.loads
    this.timeToPay.stop()

    if (this.post.isOpen) {
      const found = await this.post.findEarlier()
      if (!isLast()) return
      this.earlier = found ?? null
      if (found) this.countDown(found)
      if (found !== null) return void (this.state = found ? 'before' : 'unclear')
    }
    // What was shown stays until all answers are there.
    const fees = new BookingFees(booking, this.cards)
    const data = await loadPageData(this, {
      fees,
      onCards: (list) => {
        if (!isLast()) return
        if (this.isNetworkDept) this.nameAddress(list)
        this.cards.take(list, opened.CARD_NO)
        delete opened.CARD_NO
        this.birthCertificateNo ||= list.BIRTH_CERTIFICATE_NO ?? ''
      },
    })
    if (!isLast()) return
    if (!data) return void (this.state = 'failed')
    Object.assign(this, data, { fees })
    this.start()
  }

  /** Some hospitals send only the number of the address that medicine goes to. */
  private nameAddress({ ADDRESS_ID, ADDRESS_NAME }: AppointCardList) {
    if (!ADDRESS_ID || ADDRESS_NAME) return
    injector.get('AddressmanageService').queryAddressInfoById(ADDRESS_ID, ({ ADDRESS, DETIL_ADDRESS }) => {
      const { list } = this.cards
      if (list.ADDRESS_ID === ADDRESS_ID) list.ADDRESS_NAME = [ADDRESS, DETIL_ADDRESS].join(' ')
    })
  }

  /** Nothing of one patient gets into the booking of another. */
  protected startAfresh() {
    this.cards = new CardChoice()
    this.addresses = new ExpandInfo(true)
    this.birthCertificateNo = ''
    this.page = null
    this.settings = {}
  }

  protected start() {
    const { page, patient, addresses, fees } = this
    fees.offerCasebook(this.reads('casebook').CREATE_CASEBOOK_FEE, this.hospitalTakesMoney)
    const { PATIENT_ADDRESS_SWITCH, idNo_Check } = this.reads('addresses')
    const asksAddress = isCode(PATIENT_ADDRESS_SWITCH, 1) && isCode(page?.EXIST_PATIENT_ADDRESS, 0)
    addresses.liveAddressFlag = asksAddress
    addresses.birthAddressFlag = asksAddress && isCode(idNo_Check, 1) && (!patient.ID_NO || this.hasNoIdNo)
    const located = injector
      .get('CacheServiceBus')
      .getStorageCache()
      .get<CityRecord>(STORAGE_CACHE.LOAD_CURRENT_CITY_INFO)
    if (located) void addresses.preset(located)
    this.state = 'ready'
    if (!page?.MSG || !this.$isShown) return
    this.message.message({
      title: this.text('messageTitle', '温馨提示'),
      content: page.MSG,
      okText: this.text('isOk', '确定'),
    })
  }

  // Going elsewhere

  /** Whoever leaves now could change what the page says of the booking. */
  protected get isStaying() {
    const { isUnderWay } = this.post
    if (isUnderWay) this.tell(this.text('waiting', '正在提交，请稍候'))
    return isUnderWay
  }
  private leave(go: () => void) {
    if (this.isStaying) return
    if (!this.isOrdered) return go()
    this.settlement.giveUp(() => {
      delete this.opened.RECORD
      if (this.$isShown) go()
    })
  }
  back() {
    this.leave(() => {
      const { steps = 1 } = this.opened
      if (steps > 1 && this.router.behind) this.router.back(steps)
      else leaveScreen()
    })
  }
  changepatient() {
    this.leave(() => {
      this.record('countChangePatient')
      this.choosePatient()
    })
  }
  showRecords() {
    this.router.go('appointment_regist_list')
  }
  /** The patient has no card here yet. */
  selectCard() {
    if (this.isStaying) return
    const { router, options, comeBack } = this
    const { virtualCardType = '' } = this.reads('virtualCards')
    router.go('patient_card_select', {
      isFilteringVirtual: !String(virtualCardType).startsWith(options.virtualCardType),
      onChosen: ({ CARD_NO }) => void router.returnTo(options.state, { CARD_NO }),
      onBack: comeBack,
    })
  }
  toAddNewCard() {
    if (this.isStaying) return
    this.router.go('patient_card_add', { onBackFromList: this.comeBack })
  }
  toAddAddress() {
    if (this.isStaying) return
    this.record('countToAddAddress')
    this.router.go('address_manage', { ROUTER: this.options.state })
  }
  toSendAddress() {
    this.record('countToSendAddress')
    injector.get('VumoViewService').openModalFromUrl({
      url: 'modules/business/appoint/views/send_address',
      scope: this,
      animation: 'scale-in',
    })
  }
  askForNewCard() {
    const needsAddress = isCode(this.reads('newCardAddress').BUILD_CARD_ADDRESS, 1)
    return this.cards.askForDetails(needsAddress, () => (this.goesOn = true))
  }

  showChardNoInf() {
    explainVisitCard(this.options.state)
  }
  showRegistCostMsg() {
    this.message.message({
      title: this.text('registAmountDetail', '挂号费明细'),
      content: this.fees.parts,
    })
  }
  showBirthCertificateNoTemplate() {
    this.record('countShowBirthCertificateNoTemplate')
    this.message.dialog({
      title: this.text('birthCertificateNoTemplate', '出生证模板（仅供参考）'),
      template: 'modules/business/appoint/views/delay_views/birth_certificate_no_template',
      scope: this,
      buttons: [
        {
          text: this.text('birthCertificateNoTemplateIsOk', '确定'),
          style: 'ok_button',
          click: () => this.message.closePopup(),
        },
      ],
    })
  }

  // Booking

  /** Sends what the page shows; `isBack`: the patient has just given the details of a new card. */
  async submit(isBack = false) {
    if (this.sending.isBusy || this.state !== 'ready') return
    const release = this.sending.hold()
    try {
      await this.attempt(isBack)
    } finally {
      release()
    }
  }

  private async attempt(isBack: boolean) {
    const { opened, settlement } = this
    const wasAsking = settlement.isAsking
    if (await settlement.isOpen()) return
    // Given up, as it was another patient's.
    if (wasAsking) delete opened.RECORD
    if (!this.$isShown) return
    if (opened.RECORD) return void (this.state = 'done')
    // The patient or the hospital has become another one behind the page.
    if (!this.isSame()) return this.enter()
    this.stayStill()
    this.mayOwe = false
    if (!(await askFirst(this, isBack)) || !(await this.mayBook())) return
    if (!this.$isShown || !this.isStill()) return
    if (!this.isCardHidden && !this.cards.number.trim()) return this.complainAboutCard()
    if (this.askForNewCard()) return
    const [complaint, field] = this.missing ?? []
    if (complaint) return this.tell(complaint, field)
    this.card = this.cards.chosen
    this.isLocked = true
    await this.book().finally(() => (this.isLocked = false))
  }
  private stayStill() {
    const { loads } = this
    this.isStill = () => loads === this.loads
  }

  private complainAboutCard() {
    const { service } = this.options
    const { mayType } = this.cards
    service.recordObstacle(mayType ? 'InputOrChoosePatientIdCard' : 'ChoosePatientIdCard')
    const content = mayType
      ? this.text('inputCardtoAppoint', '请输入就诊卡号')
      : this.text('noCard', '请选择就诊卡')
    this.message.broadcast({ content, field: 'card' })
  }

  /** What the patient still has to say, and the field for it. */
  protected get missing(): [text: string, field: FieldName] | undefined {
    const { addresses, birthCertificateNo } = this
    if (this.asksBirthNumber && !birthCertificateNo)
      return [this.text('birthCertificateNoError1', '请输入出生证号！'), 'birthCertificateNo']
    if (this.asksBirthNumber && !/^[A-Za-z\d]+$/.test(birthCertificateNo))
      return [this.text('birthCertificateNoError2', '出生证号不合法！'), 'birthCertificateNo']
    if (addresses.birthAddressFlag && !addresses.birthRegion.length)
      return [this.text('birthAddressNoError1', '请输入出生地区！'), 'birthAddress']
    if (addresses.liveAddressFlag && !addresses.liveRegion.length)
      return [this.text('presentAddressNoError1', '请输入现居住地！'), 'liveAddress']
    return undefined
  }

  /** What else may stand in the way. */
  protected async mayBook() {
    return true
  }
  protected abstract book(): Promise<void>

  protected get details() {
    return detailsOf(this)
  }
  protected get submission() {
    return submissionOf(this, this.details)
  }

  // What became of it

  get unclear() {
    return this.text('unclear', '网络中断，还不知道是否预约成功。请先查询结果，不要重复预约。')
  }
  /** Whether the booking was made, though nobody said so. */
  async lookUp() {
    if (this.sending.isBusy) return
    const release = this.sending.hold()
    this.stayStill()
    await this.post.lookUp().finally(release)
  }
  /** After an answer got lost; `isClear`: nothing was booked. */
  reopen(isClear: boolean) {
    if (!isClear) this.state = 'unclear'
    else if (this.page) this.state = 'ready'
    else void this.load()
  }
  showBooked() {
    const { RECORD } = this.opened
    if (RECORD) this.showResult(RECORD)
  }
  /** Nobody has a number without paying for it in time. */
  get unpaidEarlier() {
    return this.earlier && unpaidKind(this.earlier) ? this.earlier : null
  }
  /** Once the time is over the same number can be booked anew. */
  private countDown({ deadline = 0 }: ListedRecord) {
    const left = (deadline - Date.now()) / 1000
    const look = () => this.$isShown && void this.load()
    // Servers count whole seconds, and may let it go a moment later.
    if (left > 0) this.timeToPay.start(left, () => setTimeout(look, 1000))
  }
  showEarlier() {
    const { HOSPITAL_ID, REG_ID } = this.earlier ?? {}
    this.router.go('appointment_result', { RECORD: { HOSPITAL_ID, REG_ID } })
  }
  /** The patient wants another number for the same day. */
  bookAnother() {
    injector.get('AppointmentRegistListService').seen(this.earlier ?? {})
    void this.load()
  }

  /** The booking stands, or waits to be paid: the server says which. */
  showResult(RECORD: RecordRef) {
    const { options, booking, opened } = this
    opened.RECORD = RECORD
    injector.get('CacheServiceBus').getMemoryCache().set(MEMORY_CACHE.RISK_USER_OPERTER, true)
    if (this.$isShown) this.router.go('appointment_result', { RECORD, ROUTE_STATE: options.state, booking })
    else this.tellElsewhere()
  }
  /** The user has left before the answer came. */
  protected tellElsewhere() {
    this.tell(this.text('bookedMeanwhile', '预约已提交，请到预约记录中查看'))
  }

  /** Hands the order of the booking to the payment. */
  protected pay(
    submission: BookingSubmission,
    reply: BookingReply,
    order: Pick<PayOrder, 'kind'> & Partial<PayOrder>,
  ) {
    const { opened, router } = this
    const { CARD_NO, CARD_TYPE, CARD_NAME } = this.card
    opened.RECORD = { HOSPITAL_ID: submission.hospitalID, REG_ID: reply.REG_ID }
    if (!this.$isShown) return this.tellElsewhere()
    // Without its number an order can only be paid from its record.
    const isUnknown = !reply.OUT_TRADE_NO && !exact(submission.AMOUNT)?.eq(0)
    // By the time of a late answer the booking may have been found in the records, and cancelled there.
    const isOver = !!injector.get('PaymentLedger').endOf(opened.RECORD)
    if (isUnknown || isOver) return this.showResult(opened.RECORD)
    this.settlement.pay(
      {
        patient: patientOf({ ...submission.postdata, USER_VS_ID: submission.USER_VS_ID }),
        MARK_DESC: this.page?.REG_FEE_REPLACE || this.text('markDesc', '挂号费'),
        MARK_DETAIL: submission.MARK_DESC,
        AMOUNT: submission.AMOUNT,
        hospitalID: submission.hospitalID,
        CARD_NO,
        CARD_TYPE,
        about: describeVisit(submission.postdata),
        REG_ID: reply.REG_ID,
        C_REG_ID: reply.REG_ID,
        ...order,
      },
      reply,
      {
        booking: this.booking,
        isHealthCard: CARD_NAME === ELECTRONIC_CARD,
        onDeclined: () => {
          delete opened.RECORD
          if (this.$isShown) router.back()
        },
      },
    )
  }
}
