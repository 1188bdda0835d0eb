import { HttpServiceBus } from '@/app/HttpServiceBus'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import { isCode, isOn } from '@/common/flags'
import { LoadedList, LoadedRecord } from '@/common/LoadedRecord'
import { exact } from '@/common/money'
import { leaveScreen, onBack } from '@/common/navigation'
import { Sending } from '@/common/Sending'
import { rowsIn, textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointConfirmService } from '../../appoint/AppointConfirmService'
import { explainRefusal } from '../../appoint/booking_result_codes'
import { patientOf } from '../../payment/pay_order'
import { queryCards } from '../booking_cards'
import { explainVisitCard } from '../card_explanation'
import { CardChoice } from '../CardChoice'
import {
  AddClinicManagementService,
  type NewRush,
  type RushFeeInfo,
  type RushQuery,
  type RushRequest,
} from './AddClinicManagementService'
import {
  formatScheduleCalendarData,
  isSelectable,
  type RushCalendarMonth,
  type RushScheduleDay,
} from './rush_calendar'
import { describeGrab, kindOf, type RushRecord } from './rush_record'
import { deleteWatch } from './watched_doctor'

const STATE = 'add_clinic_management_new'

/** Sets up a reminder of a doctor's numbers, or an automatic grab: the days, and for a grab the card and the prepayment. */
export class AddClinicManagementControllerNew extends Scope {
  readonly opened: Partial<Opened[typeof STATE]>
  readonly schedule: LoadedList<RushScheduleDay>
  readonly fees: LoadedRecord<RushFeeInfo>
  scheduleData: RushCalendarMonth[] = []
  page = 0
  cards = new CardChoice()
  /** Every day to come is watched. */
  LONG_TERM = false
  choosedItem = 0
  readonly sending = new Sending()
  private readonly text = textsOf(STATE)
  private patientId?: string
  private chosenElsewhere?: string

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly monitor: OperationMonitor,
    private readonly service: AddClinicManagementService,
    private readonly confirming: AppointConfirmService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened(STATE)
    this.schedule = new LoadedList(
      'patient',
      (onReply, onError) => {
        if (!this.doctorInfo.DOCTOR_CODE) return
        service.queryCanRushScheduleList(this.query, (reply) => onReply(reply) && this.lay(), onError)
      },
      { onClear: () => Object.assign(this, { LONG_TERM: false, choosedItem: 0, scheduleData: [] }) },
    )
    this.fees = new LoadedRecord('patient', (onReply, onError) => {
      if (this.doctorInfo.DOCTOR_CODE) service.queryDoctorScheduleFee(this.query, onReply, onError)
    })
    this.getCardInfo()
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.loadAfresh() })
    onBack(() => this.back())
  }

  /** Whoever left now would not learn of the prepayment that is due. */
  private back() {
    if (this.sending.isBusy) this.message.broadcast({ content: this.text('waiting', '正在提交，请稍候') })
    else leaveScreen()
  }

  get doctorInfo(): RushRecord {
    return this.opened.DOCTOR_INFO ?? {}
  }
  get isReminder() {
    return kindOf(this.doctorInfo) === 0
  }
  /** What was set up before can only be deleted. */
  get hasFooter() {
    return !this.doctorInfo.RUSH_ID
  }
  get amounts() {
    return this.fees.data?.SCHEDULE_FEE ?? []
  }
  get paymentFee() {
    return this.amounts[this.choosedItem]
  }
  get isFree() {
    return isOn(this.fees.data?.IS_ONLY_ZERO) || !exact(this.paymentFee)?.gt(0)
  }
  get isReady() {
    return !!this.schedule.data && (this.isReminder || !!this.fees.data)
  }
  private get query(): RushQuery {
    const { HOSPITAL_ID: hospitalID, DEPT_CODE, DOCTOR_CODE } = this.doctorInfo
    const { USER_VS_ID } = this.current.patient
    const TYPE = kindOf(this.doctorInfo)
    return { hospitalID, DEPT_CODE, BUSSINESS_TYPE: 2, DOCTOR_CODE, USER_VS_ID, TYPE }
  }

  // Loading

  /** Nothing of another patient's days and prices stays in sight. */
  private loadAfresh() {
    this.schedule.loadOther()
    this.fees.loadOther()
    this.getCardInfo()
  }

  private lay() {
    const days = this.schedule.data ?? []
    this.scheduleData = days.length ? formatScheduleCalendarData(days) : []
    const isOpen = ({ weeks }: RushCalendarMonth) => weeks.flat().some(({ day }) => isSelectable(day))
    this.page = Math.max(0, this.scheduleData.findIndex(isOpen))
  }

  private getCardInfo() {
    const { current, doctorInfo } = this
    const { USER_VS_ID } = current.patient
    if (this.isReminder || !doctorInfo.DOCTOR_CODE) return
    if (USER_VS_ID !== this.patientId) this.cards = new CardChoice()
    this.patientId = USER_VS_ID
    const { cards, chosenElsewhere } = this
    this.chosenElsewhere = undefined
    const { USER_ID } = current.user
    queryCards(
      this.http,
      { hospitalID: doctorInfo.HOSPITAL_ID ?? '', USER_ID, USER_VS_ID, IS_ONLINE: 0, isAppoint: 0 },
      // Without a word a number cannot be typed.
      (list) => cards.take({ ...list, CARDNO_TO_APPOINT: list.CARDNO_TO_APPOINT || 0 }, chosenElsewhere),
    )
  }

  // The card

  record(element: string) {
    this.monitor.record(element, STATE)
  }
  changepatient() {
    this.record('countChangePatient')
    this.router.go('custom_patient', { onChosen: () => void this.router.returnTo(STATE) })
  }
  /** The patient has no card here yet. */
  selectCard() {
    this.router.go('patient_card_select', {
      isFilteringVirtual: false,
      onChosen: ({ CARD_NO }) => {
        this.chosenElsewhere = CARD_NO
        this.router.returnTo(STATE)
      },
    })
  }
  showChardNoInf() {
    explainVisitCard(STATE)
  }
  askForNewCard() {
    return this.cards.askForDetails(false, () => {})
  }
  private hasCard() {
    if (this.isReminder || this.cards.number.trim()) return true
    if (this.cards.mayType) {
      this.confirming.recordObstacle('InputOrChoosePatientIdCard')
      this.message.broadcast({ content: this.text('inputCardtoAppoint', '请输入就诊卡号'), field: 'card' })
    } else {
      this.confirming.recordObstacle('ChoosePatientIdCard')
      this.message.broadcast({ content: this.text('noCard', '请选择就诊卡'), field: 'card' })
    }
    return false
  }

  /** Late answers about another patient do nothing here. */
  private whileSame<A extends unknown[]>(action: (...values: A) => void) {
    return this.current.whileSame(this.whileShown(action), 'user', 'patient')
  }

  // The days

  selectDate(day?: RushScheduleDay) {
    if (!isSelectable(day)) return
    if (day.CLINIC_IS_TAKEN) return void (day.CLINIC_IS_TAKEN = false)
    if (!this.hasCard()) return
    const { DEPT_CODE, DOCTOR_CODE, HOSPITAL_ID } = this.doctorInfo
    this.service.judgeExitByDate(
      {
        CLINIC_DATE: day.CLINIC_DATE,
        ...{ DEPT_CODE, DOCTOR_CODE, HOSPITAL_ID },
        USER_ID: this.current.user.USER_ID,
        USER_VS_ID: this.current.patient.USER_VS_ID,
        TYPE: kindOf(this.doctorInfo),
        LONG_TERM: this.LONG_TERM ? '1' : '0',
        CARD_NO: this.cards.chosen.CARD_NO,
      },
      this.whileSame(({ EXIT, REASON }) => {
        if (!isCode(EXIT, 'false')) return this.message.broadcast({ content: REASON, duration: 3000 })
        day.CLINIC_IS_TAKEN = true
        this.LONG_TERM = false
      }),
    )
  }

  longTerm() {
    this.LONG_TERM = !this.LONG_TERM
    if (this.LONG_TERM) for (const day of this.schedule.data ?? []) day.CLINIC_IS_TAKEN = false
  }

  rushTips() {
    const content = this.isReminder
      ? this.text(
          'remindTips',
          '所选日期有号放出或退回时，我们会通知您，请尽快预约。<br>“待放号”：医院还没有放号；“已约满”：没有余号，等待退号。',
        )
      : this.text(
          'rushTips',
          '所选日期有号放出或退回时，系统自动为就诊者预约，并通知您。<br>抢号预交金用来支付抢到的号，多余的部分原路退回；没有抢到则全部退回。',
        )
    this.message.message({
      title: textsOf('appointment')('messageTitle', '提示'),
      content,
      okText: textsOf('appointment')('ok', '知道了'),
      tapBgToClose: true,
    })
  }

  // Setting it up

  /** The first schedule goes out as it came, the others with what they need. */
  private get chosenSchedules() {
    const days = (this.schedule.data ?? []).filter(({ CLINIC_IS_TAKEN }) => CLINIC_IS_TAKEN)
    const all = days.flatMap(({ DOCTOR_SCHEDULE_LIST }) => DOCTOR_SCHEDULE_LIST ?? [])
    return all.map((schedule, index) => {
      const { CLINIC_DATE, CLINIC_DURATION, SUM_FEE, RUSH_SCHEDULE_FLAG } = schedule
      const { BUSSINESS_TYPE, CLINIC_LABEL, CLINIC_TYPE } = schedule
      return index
        ? {
            ...{ CLINIC_DATE, CLINIC_DURATION, SUM_FEE, RUSH_SCHEDULE_FLAG },
            ...{ BUSSINESS_TYPE, CLINIC_LABEL, CLINIC_TYPE },
          }
        : schedule
    })
  }

  confirm() {
    if (!this.isReady) return
    const { chosenSchedules: schedules, LONG_TERM, isReminder } = this
    if (!LONG_TERM && !schedules.length)
      return this.message.broadcast({
        content: isReminder
          ? this.text('noRemindDate', '您没有选择有号提醒的日期,请选择')
          : this.text('noRushDate', '您没有选择自动抢号的日期,请选择'),
      })
    if (!this.hasCard() || (!isReminder && this.askForNewCard())) return
    const { DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, HOSPITAL_ID } = this.doctorInfo
    const request: RushRequest = {
      SCHEDULE_DATA: LONG_TERM ? undefined : JSON.stringify(schedules),
      ...{ DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, HOSPITAL_ID },
      USER_ID: this.current.user.USER_ID,
      TYPE: kindOf(this.doctorInfo),
      LONG_TERM: LONG_TERM ? '1' : '0',
      ADVICE_AMOUNT: this.paymentFee,
      IS_ONLY_ZERO: this.fees.data?.IS_ONLY_ZERO,
      ...this.person,
    }
    this.sending.start(() =>
      this.service.confirm(
        request,
        this.whileSame((reply) => {
          if (!reply.success) explainRefusal(this, 'grab', reply)
          else if (isReminder) this.showList()
          else this.pay(request, reply.data ?? {})
        }),
        // If only the answer got lost, it stands there with its prepayment.
        this.whileSame(() => this.showList()),
      ),
    )
  }

  /** For whom a number is booked; a reminder is for the account. */
  private get person() {
    const nobody = { USER_VS_ID: '', PATIENT_ID: '', CARD_NO: '', CARD_PWD: '', PATIENT_NAME: '' }
    if (this.isReminder) return { ...nobody, IS_CREATE_CARD: 0 as const }
    const { USER_VS_ID, OFTEN_NAME: PATIENT_NAME } = this.current.patient
    const { CARD_NO, PATIENT_ID } = this.cards.chosen
    const CARD_PWD = this.cards.newCard.password
    const IS_CREATE_CARD = CARD_NO ? (0 as const) : (1 as const)
    return { USER_VS_ID, PATIENT_ID, CARD_NO, CARD_PWD, PATIENT_NAME, IS_CREATE_CARD }
  }

  private showList() {
    this.router.returnTo('rush_clinic_record_list_new', { rush_type: kindOf(this.doctorInfo) })
  }

  private pay(request: RushRequest, rush: NewRush) {
    const { HOSPITAL_ID, ADD_CLINIC_TYPE = 1 } = this.doctorInfo
    const DOCTOR_INFO = { ...rush, HOSPITAL_ID, ADD_CLINIC_TYPE }
    if (this.isFree) return void this.router.go('rush_clinic_detail', { DOCTOR_INFO })
    // Without its number an order can only be paid from its record.
    if (!rush.OUT_TRADE_NO) return this.showList()
    const { CARD_NO, ADVICE_AMOUNT, SCHEDULE_DATA } = request
    const days = rowsIn<{ CLINIC_DATE?: string }>(SCHEDULE_DATA).map(({ CLINIC_DATE }) => CLINIC_DATE)
    this.router.go('payOrder', {
      payData: {
        kind: 'grab',
        patient: patientOf(request),
        hospitalID: HOSPITAL_ID ?? this.current.hospital.id,
        about: describeGrab({ ...request, REG_DATE: [...new Set(days)].join('、') }),
        TRADE_NO: rush.OUT_TRADE_NO,
        MARK_DESC: rush.MARK_DESC,
        MARK_DETAIL: this.text('markDetail', '抢号预交金'),
        AMOUNT: ADVICE_AMOUNT,
        USER_PAY_AMOUNT: ADVICE_AMOUNT,
        isShow: '0',
        IS_OPEN_BALANCE: 'fail',
        APPOINT_SUCCESS_PAY: 1,
        REMAIN_SECONDS: rush.PAY_REMAIN_TIME,
        CARD_NO,
        CARD_TYPE: this.cards.list.rows?.find((card) => card.CARD_NO === CARD_NO)?.CARD_TYPE ?? '',
        ROUTER: 'rush_clinic_record_list_new',
      },
      DOCTOR_INFO,
    })
  }

  delete() {
    deleteWatch(this.doctorInfo, () => this.showList())
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.add_clinic_management_new.controller')
  .type('controller')
  .name('AddClinicManagementControllerNew')
  .params([
    'Router',
    'Current',
    'HttpServiceBus',
    'VumoMessageService',
    'OperationMonitor',
    'AddClinicManagementService',
    'AppointConfirmService',
    'VumoListenerRegister',
  ])
  .action((...services) => new AddClinicManagementControllerNew(...services))
  .build()
