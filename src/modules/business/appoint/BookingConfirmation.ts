import dayjs from 'dayjs'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isSilent } from '@/app/HttpServiceBus'
import '@/app/services/OperationMonitor'
import '@/common/Current'
import { isCode, isOn } from '@/common/flags'
import { ageText, isDataBlank } from '@/common/identity'
import { mask } from '@/common/mask'
import { exact, money } from '@/common/money'
import { leaveScreen, onBack } from '@/common/navigation'
import type { CardInfo, CityRecord, Code, CustomPatient } from '@/common/records'
import { awaitRequests } from '@/common/requests'
import { Sending } from '@/common/Sending'
import { injector } from '@/screen_framework/injector'
import { plugins } from '@/screen_framework/plugins'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoLogger } from '@/vumo_framework/VumoLogger'
import '@/vumo_framework/VumoMessageService'
import '@/vumo_framework/VumoViewService'
import '../appointment/AppointmentRegistListService'
import { isNetworkDept, referralFlag, type SlotChoice, slotOf } from '../appointment/booking'
import type { RecordRef } from '../appointment/booked_record'
import { BookingFees } from '../appointment/BookingFees'
import { CardChoice } from '../appointment/CardChoice'
import { OrderSettlement } from '../appointment/OrderSettlement'
import { ExpandInfo } from '../center/ExpandInfo'
import '../center/CustomPatientService'
import '../center/QueryHisCardService'
import '../hospital/HospitalService'
import '../hospital/HospitalSwitchService'
import { videoAccount } from '../login/video_account'
import type { PayOrder } from '../payment/pay_order'
import type {
  BookingConfirmService,
  BookingDetails,
  BookingReply,
  BookingSubmission,
  OnBooked,
  PreferentialInfo,
} from './BookingConfirmService'
import { type BOOKING_RESULT_CODES, explainRefusal } from './booking_result_codes'
import { CardCheck } from './CardCheck'
import { takeGrabbedSlot } from './grabbed_slot'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const ELECTRONIC_CARD = '电子健康卡'
/** A hospital may still be at work when the line breaks. */
const SECOND_LOOK = 4000
/** For the video kit to log the user in. */
const PATIENCE = 20000

/** What an appointment and a registration for today do differently. */
export interface ConfirmOptions {
  state: 'appoint_confirm' | 'regist_confirm' | 'video_interrogation' | 'purchase_medince'
  service: BookingConfirmService
  /** Names of the hospital's settings, in the server's order. */
  settings: string
  /** The page's data are asked for after the settings, else before them. */
  asksSettingsFirst: boolean
  /** The schedule's price holds for everybody: the server is not asked for another one. */
  hasFixedPrice?: boolean
  payWay: 'APPOINT_PAY_WAY' | 'REGIST_PAY_WAY'
  showsFee: 'IS_SHOW_APT_FEE' | 'IS_SHOW_REG_FEE'
  /** How `virtualCardType` begins where virtual cards will do. */
  virtualCardType: '1' | '3'
  videoFailed: string
}

type Find = ReturnType<ReturnType<typeof records>['watch']>
const records = () => injector.get('AppointmentRegistListService')

/**
 * The last page before a booking is sent: what is booked, for whom, with which card and for how much. One intention
 * makes one booking, whatever the taps, the line and the back key do.
 */
export abstract class BookingConfirmation extends Scope {
  /** "unclear": nobody knows whether the booking was made; "done": it was, and the user has come back. */
  state: 'loading' | 'ready' | 'failed' | 'unclear' | 'done' | 'guest' = 'loading'
  /** Whom the page shows, and so whom it books for. */
  patient: CustomPatient = {}
  cards = new CardChoice()
  fees!: BookingFees
  /** Absent while the server has not said what the booking costs. */
  page: PreferentialInfo | null = null
  settings: Partial<Record<string, Code>> = {}
  birthCertificateNo = ''
  addresses = new ExpandInfo(true)
  readonly sending = new Sending()
  readonly opened: Partial<Opened['appoint_confirm']>

  protected readonly message = injector.get('VumoMessageService')
  protected readonly current = injector.get('Current')
  protected readonly router = injector.get('Router')
  private readonly settlement: OrderSettlement
  private loads = 0
  /** The page shows what it did at the tap. */
  protected isStill = () => true
  /** The card that is booked with. */
  protected card: Partial<CardInfo> = {}
  private isSame = () => true
  private find: Find | null = null
  /** The hospital has the booking and has not answered yet. */
  protected isSent = false
  /** Back from the form of a new card, the booking goes on by itself. */
  private goesOn = false
  private wasLedOn = false
  private stepsBack = 1

  constructor(readonly options: ConfirmOptions) {
    super()
    this.opened = this.router.opened(options.state)
    this.settlement = new OrderSettlement(this, options.state)
    const listeners = injector.get('VumoListenerRegister')
    listeners.regist({ when: 'ENTER', direction: 'both', action: () => this.enter() })
    onBack(() => this.back())
  }

  protected text(key: string, chinese: string) {
    return injector.get('VumoI18nService').get(`${this.options.state}.${key}`, chinese)
  }
  protected tell(content: string, field?: string) {
    this.message.broadcast({ content, duration: 3000, field })
  }
  record(element: string) {
    injector.get('OperationMonitor').record(element, this.options.state)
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
    return !!this.page && !(isCode(this.settings[this.options.showsFee], 0) && this.fees.isFree)
  }
  /** The booking is paid in the app. */
  get isPaidHere() {
    return this.hospitalTakesMoney
  }
  protected get hospitalTakesMoney() {
    return isCode(this.settings[this.options.payWay], 1)
  }
  private get hasNoIdNo() {
    return !!this.patient.ID_NO?.startsWith('XNSF')
  }
  get asksBirthNumber() {
    return isCode(this.settings.BIRTH_NUMBER_SWITCH, 1) && this.hasNoIdNo
  }

  // Coming here

  private enter() {
    const { opened, router, current } = this
    if (this.goesOn) {
      this.goesOn = false
      return void this.submit(true)
    }
    const grabbed = takeGrabbedSlot(injector.get('CacheServiceBus'))
    if (grabbed) {
      Object.assign(opened, grabbed.booking)
      this.stepsBack = grabbed.steps
    }
    if (!this.hasBooking || (this.state === 'unclear' && this.isSame())) return
    if (opened.RECORD && !this.settlement.isAsking) return void (this.state = 'done')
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
    injector.get('HospitalSwitchService').openIn(HOSPITAL_ID, () => this.load(), leave)
  }

  /** The gate lets some partners' users pass without a login or a patient. */
  identify() {
    const { router } = this
    if (this.current.isLoggedIn) return this.choosePatient()
    router.go('login', { booking: this.booking })
  }
  private choosePatient() {
    const { router } = this
    const { state } = this.options
    router.go('custom_patient', { onChosen: () => void router.returnTo(state) })
  }

  load() {
    const { current, options, booking, opened } = this
    const { patient, hospital, user } = current
    if (patient.USER_VS_ID !== this.patient.USER_VS_ID) this.startAfresh()
    this.patient = { ...patient }
    this.isSame = current.mark('user', 'hospital', 'patient')
    this.state = 'loading'
    // What was shown stays until all answers are there.
    const fees = new BookingFees(booking, this.cards)
    const next: Pick<this, 'fees' | 'page' | 'settings'> = { fees, page: null, settings: {} }
    let isAnswered = false

    const load = ++this.loads
    const ifLast =
      <A extends unknown[]>(take: (...values: A) => void) =>
      (...values: A) => {
        if (load === this.loads) take(...values)
      }
    let hasFailed = false
    const onError = () => (hasFailed = true)
    const { IS_ONLINE, DEPT_CODE } = booking.SELECT_DEPTGROUPDATA
    const { USER_VS_ID } = patient

    const askCards = () =>
      options.service.queryClientinfo(
        {
          hospitalID: hospital.id,
          USER_ID: patient.USER_ID,
          USER_VS_ID,
          IS_ONLINE,
          ...(options.state === 'appoint_confirm' && {
            DEPT_CODE,
            isConsltation: booking.consultation ? 1 : 0,
          }),
        },
        ifLast((list) => {
          this.cards.take(list, opened.CARD_NO)
          delete opened.CARD_NO
          this.birthCertificateNo ||= list.BIRTH_CERTIFICATE_NO ?? ''
        }),
        onError,
      )
    const askSettings = () =>
      injector.get('HospitalService').getParamValueByName(
        hospital.id,
        options.settings,
        ifLast((reply) => {
          if (isSilent(reply)) return onError()
          const { data } = reply
          if (data) next.settings = data
          isAnswered ||= !!data
        }),
        onError,
      )
    const askPage = () =>
      options.service.getPreferentialType(
        {
          HOSPITAL_ID: hospital.id,
          IS_ONLINE,
          USER_ID: user.USER_ID,
          USER_VS_ID,
          TYPE: booking.selSchedule.BUSSINESS_TYPE,
          AMOUNT: fees.total,
          DOCTOR_CLINIC_TYPE: booking.doctorInfo.DOCTOR_CLINIC_TYPE,
          CLINIC_TYPE: booking.selSchedule.CLINIC_TYPE,
        },
        ifLast((page) => {
          next.page = page
          fees.page = page
          isAnswered = true
        }),
        onError,
      )
    if (options.hasFixedPrice) next.page = {}
    const [first, second] = options.hasFixedPrice
      ? [askSettings, () => {}]
      : options.asksSettingsFirst
        ? [askSettings, askPage]
        : [askPage, askSettings]

    const end = ifLast(() => {
      if (hasFailed) return void (this.state = 'failed')
      Object.assign(this, next)
      this.start()
    })
    const goOn = ifLast(() => {
      // Without an answer to the first question nobody asks the second one.
      if (hasFailed || !isAnswered || !awaitRequests(second, end)) end()
    })
    awaitRequests(() => {
      askCards()
      first()
    }, goOn)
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
    const { settings, page, patient, addresses, fees } = this
    fees.offerCasebook(settings.CREATE_CASEBOOK_FEE, this.hospitalTakesMoney)
    const asksAddress = isCode(settings.PATIENT_ADDRESS_SWITCH, 1) && isCode(page?.EXIST_PATIENT_ADDRESS, 0)
    addresses.liveAddressFlag = asksAddress
    addresses.birthAddressFlag =
      asksAddress && isCode(settings.idNo_Check, 1) && (!patient.ID_NO || this.hasNoIdNo)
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
    if (this.isSent) this.tell(this.text('waiting', '正在提交，请稍候'))
    return this.isSent
  }
  back() {
    if (this.isStaying) return
    if (this.stepsBack > 1 && this.router.behind) this.router.back(this.stepsBack)
    else leaveScreen()
  }
  changepatient() {
    if (this.isStaying) return
    this.record('countChangePatient')
    this.choosePatient()
  }
  /** The patient has no card here yet. */
  selectCard() {
    if (this.isStaying) return
    const { router } = this
    const { state, virtualCardType } = this.options
    router.go('patient_card_select', {
      isFilteringVirtual: !String(this.settings.virtualCardType ?? '').startsWith(virtualCardType),
      onChosen: ({ CARD_NO }) => void router.returnTo(state, { CARD_NO }),
    })
  }
  toAddNewCard() {
    if (this.isStaying) return
    this.router.go('patient_card_add')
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
    const needsAddress = isCode(this.settings.BUILD_CARD_ADDRESS, 1)
    return this.cards.askForDetails(needsAddress, () => (this.goesOn = true))
  }
  get unclear() {
    return this.text('unclear', '网络中断，还不知道是否预约成功。请先查询结果，不要重复预约。')
  }
  showBooked() {
    const { RECORD } = this.opened
    if (RECORD) this.showResult(RECORD)
  }

  showChardNoInf() {
    this.record('countShowChardNoInf')
    this.message.message({
      title: this.text('messageTitle', '温馨提示'),
      content: this.text(
        'cardNoinfo',
        '就诊卡是医院存储您就诊卡资料的磁性卡，是您与医院挂号，付款等交互的唯一实体凭据（某些地区可由医保卡代替），由于医疗的特殊和保密性需要，每家医院的就诊卡不通用。为保证您的挂号等操作的顺利进行，请正确填选您正在使用的就诊卡。没有就诊卡的患者，请到您就诊的医院凭个人身份证办理就诊卡。',
      ),
      okText: this.text('isOk', '确定'),
    })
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
    if (opened.RECORD) return void (this.state = 'done')
    // The patient or the hospital has become another one behind the page.
    if (!this.isSame()) return this.enter()
    const { loads } = this
    this.isStill = () => loads === this.loads
    const isAgreed = this.isNetworkDept ? await this.openVideo() : await this.askAboutAge()
    if (!isAgreed || !(isAgreed === 'asked' || isBack || (await this.tellExtraPay()))) return
    if (!(await this.mayBook()) || !this.$isShown || !this.isStill()) return
    if (!this.isCardHidden && !this.cards.number.trim()) {
      this.options.service.recordObstacle('InputOrChoosePatientIdCard')
      return this.message.broadcast({
        content: this.text('inputCardtoAppoint', '请输入就诊卡号'),
        field: 'card',
      })
    }
    if (this.askForNewCard()) return
    const [complaint, field] = this.missing ?? []
    if (complaint) return this.tell(complaint, field)
    this.card = this.cards.chosen
    await this.book(isBack)
  }

  /** What the patient still has to say, and the field for it. */
  protected get missing(): [text: string, field: string] | undefined {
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

  /** Doctors of network departments see their patients by video, which only the phone app can show. */
  private async openVideo(): Promise<boolean> {
    const { service, videoFailed } = this.options
    if (!plugins().device) {
      service.recordObstacle('NetDeptSupportWeb')
      this.tell(this.text('notSuportnetWork', '网络科室暂不支持网页版！'))
      return false
    }
    const { TyRtc } = plugins()
    if (!TyRtc) {
      VumoLogger.info('*******视频插件初始化失败！*******')
      service.recordObstacle('VideoInitFail')
      this.tell(videoFailed)
      return false
    }
    try {
      const isIn = await new Promise<boolean>((resolve) => {
        setTimeout(() => resolve(false), PATIENCE)
        TyRtc.login(
          () => resolve(true),
          () => resolve(false),
          videoAccount(this.current.user),
        )
      })
      if (!isIn) this.tell('网络科室登录失败！')
      return isIn && this.$isShown
    } catch {
      service.recordObstacle('NetDeptAppointFail')
      this.tell(videoFailed)
      return false
    }
  }

  private isListed(codes?: Code) {
    return String(codes ?? '')
      .split(',')
      .includes(this.booking.doctorInfo.DEPT_CODE ?? '')
  }

  /** "asked": the patient has read one notice, which is enough. */
  private async askAboutAge(): Promise<boolean | 'asked'> {
    const { TJ_CHILDREN_AGE, TJ_CHILDREN_DEPT, CHILDREN_AGE_INFO } = this.settings
    const age = ageText(this.patient.DATE_OF_BIRTH)
    const years = age.endsWith('个月') ? Math.round((parseInt(age) / 12) * 10) / 10 : parseInt(age)
    const isAsked = !!this.page && this.isListed(TJ_CHILDREN_DEPT) && years >= Number(TJ_CHILDREN_AGE)
    if (!isAsked || !CHILDREN_AGE_INFO) return true
    const isSure = await new Promise<boolean | undefined>((resolve) =>
      this.message.confirm({
        title: this.text('messageTitle', '温馨提示'),
        content: String(CHILDREN_AGE_INFO),
        cancelText: '否',
        okText: '是',
        onSelect: resolve,
      }),
    )
    return !!isSure && 'asked'
  }

  private async tellExtraPay() {
    const { EXTRA_PAY_TIP, EXTRA_PAY_DEPT } = this.settings
    if (isDataBlank(EXTRA_PAY_TIP) || !this.isListed(EXTRA_PAY_DEPT)) return true
    return new Promise<boolean | undefined>((resolve) =>
      this.message.message({
        title: this.text('messageTitle', '温馨提示'),
        content: String(EXTRA_PAY_TIP),
        okText: '知道了',
        tapBgToClose: true,
        onOk: resolve,
      }),
    )
  }

  /** What else may stand in the way. */
  protected async mayBook() {
    return true
  }
  protected abstract book(isBack: boolean): Promise<void>

  protected get details(): BookingDetails {
    const { booking, slot, patient, cards, fees, dept } = this
    const { doctorInfo, selSchedule } = booking
    const { CARD_NO = '', PATIENT_ID } = this.card
    const { password, address } = cards.newCard
    return {
      ...dept,
      DOCTOR_CODE: doctorInfo.DOCTOR_CODE,
      DOCTOR_NAME: doctorInfo.DOCTOR_NAME,
      MARK_DESC: selSchedule.CLINIC_LABEL,
      CLINIC_TYPE: selSchedule.CLINIC_TYPE,
      REG_DATE: selSchedule.CLINIC_DATE,
      CLINIC_DURATION: slot.HB_TIME,
      AMOUNT_TEXT: money(fees.total),
      AMOUNT: fees.due,
      AMOUNT_TYPE: this.page?.AMOUNT_TYPE,
      PATIENT_ID,
      PATIENT_NAME: patient.OFTEN_NAME,
      ID_NO: patient.ID_NO,
      ID_NO_STAR: mask(patient.ID_NO),
      BIRTH_CERTIFICATE_NO: this.birthCertificateNo,
      PHONE_NUMBER_STAR: mask(patient.PHONE),
      LOC_INFO: selSchedule.CLINIC_POSITION,
      CARD_NO,
      HID: slot.HID,
      PHARMACY_FEE: fees.own.PHARMACY_FEE,
      DIAG_FEE: fees.own.DIAG_FEE,
      CARD_PWD: password,
      ADDRESS: address,
      HB_TYPE: slot.HB_TYPE,
      HB_NO: slot.HB_NO,
      HIS_SCHEDULE_ID: selSchedule.HIS_SCHEDULE_ID,
      ...this.addresses.addresses(''),
    }
  }

  protected get submission(): BookingSubmission {
    const { booking, details, current, dept } = this
    const { referral, selSchedule } = booking
    return {
      hospitalID: current.hospital.id,
      postdata: details,
      MARK_DESC: selSchedule.CLINIC_LABEL,
      HID: `${details.HID ?? ''}/${details.CLINIC_DURATION ?? ''}`,
      AMOUNT: details.AMOUNT ?? '',
      USER_ID: current.user.USER_ID,
      PATIENT_ID: details.PATIENT_ID,
      USER_VS_ID: this.patient.USER_VS_ID,
      ADDRESS_ID: this.cards.list.ADDRESS_ID,
      DEPT_CODE: dept.DEPT_CODE,
      IS_ONLINE: booking.SELECT_DEPTGROUPDATA.IS_ONLINE,
      IS_REFERRAL: referralFlag(booking),
      REFERRAL_REG_ID: referral?.REFERRAL_REG_ID,
      REFERRAL_DIRECTION: referral?.REFERRAL_DIRECTION,
      HOSPITAL_AREA: selSchedule.HOSPITAL_AREA,
    }
  }

  /** The server's yes; a refusal is explained, and an answer that got lost is looked up. */
  protected async send(
    way: keyof typeof BOOKING_RESULT_CODES,
    { postdata, USER_VS_ID = '', hospitalID }: BookingSubmission,
    book: (on: OnBooked) => void,
  ): Promise<BookingReply | null> {
    if (postdata.CARD_NO)
      injector
        .get('QueryHisCardService')
        .updateCardByUserVsId(() => {}, USER_VS_ID, postdata.CARD_NO, hospitalID, true)
    this.find = records().watch(this.booking)
    this.isSent = true
    type Reply = Parameters<NonNullable<OnBooked['onSuccess']>>[0]
    const reply = await new Promise<Reply | 'lost' | 'kept'>((resolve) =>
      book({
        onSuccess: resolve,
        // A reply that comes this way has been dealt with.
        onError: (reason) => resolve(typeof reason === 'object' ? 'kept' : 'lost'),
        onSettled: () => resolve('kept'),
      }),
    )
    this.isSent = false
    if (reply === 'kept') return null
    if (reply === 'lost' || isSilent(reply) || (isOn(reply.success) && !reply.data?.REG_ID)) {
      await this.lookUp()
      return null
    }
    if (isOn(reply.success)) return reply.data
    if (this.$isShown) explainRefusal(this, way, reply)
    return null
  }

  /** Whether the booking was made, though nobody said so. */
  async lookUp(isLast = false): Promise<void> {
    const { find } = this
    if (!find) return
    this.message.loading({ content: this.text('looking', '正在确认预约结果') })
    const found = await new Promise<RecordRef | null | undefined>((resolve) =>
      find(resolve, () => resolve(undefined)),
    )
    if (found === null && !isLast) {
      await new Promise((resolve) => setTimeout(resolve, SECOND_LOOK))
      return this.lookUp(true)
    }
    this.message.hideLoading()
    if (found) return this.showResult({ HOSPITAL_ID: found.HOSPITAL_ID, REG_ID: found.REG_ID })
    // By now the page may be another patient's.
    if (this.isStill()) this.state = found === null ? 'ready' : 'unclear'
    if (found === null) this.tell(this.text('notBooked', '刚才没有提交成功，请重新提交'))
    else if (!this.$isShown || !this.isStill()) this.tell(this.unclear)
  }

  /** The booking stands, or waits to be paid: the server says which. */
  protected showResult(RECORD: RecordRef) {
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
  protected pay(submission: BookingSubmission, reply: BookingReply, order: PayOrder) {
    const { opened, router } = this
    const { CARD_NO, CARD_TYPE, CARD_NAME, PATIENT_ID } = this.card
    opened.RECORD = { HOSPITAL_ID: submission.hospitalID, REG_ID: reply.REG_ID }
    if (!this.$isShown) return this.tellElsewhere()
    // Without its number an order can only be paid from its record.
    if (!reply.OUT_TRADE_NO && !exact(submission.AMOUNT)?.eq(0)) return this.showResult(opened.RECORD)
    this.settlement.pay(
      {
        MARK_DESC: this.page?.REG_FEE_REPLACE || this.text('markDesc', '挂号费'),
        MARK_DETAIL: submission.MARK_DESC,
        AMOUNT: submission.AMOUNT,
        hospitalID: submission.hospitalID,
        CARD_NO,
        CARD_TYPE,
        PATIENT_ID,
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

  /** At the hospital that people only try the app with. */
  protected tellTrial(onRead: () => void) {
    this.message.message({
      title: this.text('message', '消息'),
      content: this.text('hospitalmessage', '体验医院仅供用户体验，不能作为实际就诊依据'),
      tapBgToClose: true,
      onOk: onRead,
    })
  }

  /** Some hospitals register only who proves the card; null when the patient gave up. */
  protected async proveCard(postdata: BookingDetails): Promise<BookingDetails | null> {
    if (!isCode(this.current.hospital.is_regist_card_pwd, 1) || !postdata.CARD_NO) return postdata
    const check = Scope.under(this, () => new CardCheck(postdata.CARD_NO))
    const proof = await check.ask(
      injector.get('VumoI18nService').get('regist_confirm.cardVerification', '挂号就诊卡验证'),
    )
    return proof && { ...postdata, CARD_NO: proof.number, CARD_PWD: proof.password }
  }

  /** The day of the booking, by the server's clock. */
  protected get today() {
    return dayjs(this.booking.doctorInfo.SERVER_TIME).format('YYYY/MM/DD')
  }
}
