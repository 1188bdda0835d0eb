/*
 * Runs the screen of one booked record on top of `RecordScreen`. The record is loaded by the
 * reference in `opened`, and `follow` then fetches cards where one must be chosen and offers to
 * check in. Paying, cancelling, signing and deleting all start from the record currently shown,
 * and several of them end by loading it again. Answers that may come late are checked against the
 * shown record or the visible screen before they act. Leaving depends on where the user came from,
 * as steps already completed must not be reached again.
 */
import '@/common/Current'
import { isCode, isOn, isSameId } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { ScrollArea } from '@/common/ScrollArea'
import { Sending } from '@/common/Sending'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { decodeAddress } from '@/modules/business/login/launch_text'
import { injector } from '@/screen_framework/injector'
import type { StateName } from '@/screen_framework/states'
import { bridge, hasHost } from '@/vumo_framework/bridge'
import { VumoModule } from '@/vumo_framework/VumoModule'
import '../appoint/AppointConfirmService'
import '../center/QueryHisCardService'
import '../hospital/HospitalService'
import '../hospital/HospitalSwitchService'
import './AppointmentAutoSignService'
import './AppointmentRegistDetilService'
import './AppointmentRegistListService'
import type { RecordRef } from './booked_record'
import { explainVisitCard } from './card_explanation'
import { CardChoice } from './CardChoice'
import { chatAfterVisit } from './chat_after_visit'
import { forgetLaunch } from './launched_booking'
import type { LaterCard } from './AppointmentRegistDetilService'
import {
  cancelKind,
  type CancelKind,
  isPaidByCardChoice,
  isSignedIn,
  type RecordDetail,
  recommendedDoctor,
  signRange,
  stepOf,
} from './record_detail'
import { RecordCancelling } from './RecordCancelling'
import { RecordDeeds } from './RecordDeeds'
import { RecordScreen, VISITS } from './RecordScreen'

const STATE = 'appointment_regist_detil'
const RESULT = 'appointment_result'
/** Nobody gets back to what is done. */
const PASSED = ['appoint_confirm', 'regist_confirm', 'payOrder']
/**
 * The first mark stands in the record's message text and is replaced by the second after sending,
 * so their order matters.
 */
const RESENT = ['（重发短信）', '（短信已重发）']

/** By which names the taps are counted. */
const PAYING: Partial<Record<string, string>> = {
  registration: 'countGoToPayRegist',
  convert: 'countAppointToRegist',
}
/**
 * Being a full `Record`, it does not compile until every kind of cancelling has a name; in
 * `PAYING` a missing step falls back to `countGoToPay`.
 */
const CANCELLING: Record<CancelKind, string> = {
  appointment: 'countAppointCancel',
  converted: 'countAppToRegCancel',
  registration: 'countRegistCancel',
  order: 'countCancelAppointOrder',
  registrationOrder: 'countCancelAppointOrder',
  offline: 'countOfflineCancel',
}

/**
 * The launch address counts only if it names this screen and carries a record id; otherwise the
 * record has to come from the opener.
 */
function launchedRecord(): RecordRef | undefined {
  const { wx_forward, hospitalID, regId } = injector.get('Current').launch
  if (wx_forward !== STATE || !regId) return undefined
  return { HOSPITAL_ID: decodeAddress(hospitalID), REG_ID: decodeAddress(String(regId)) }
}

/** One booked record: where to be, when and with what, and all that can be done about it. */
export class AppointmentRegistDetilController extends RecordScreen<RecordDetail> {
  readonly deeds = new RecordDeeds(this, STATE)
  readonly cancelling = new RecordCancelling(this, () => this.reload())
  cards = new CardChoice()
  readonly sending = new Sending()
  /** Checking in is offered once for each time the record is opened. */
  private wasOffered = false
  private readonly area = new ScrollArea(this)

  constructor() {
    super({
      state: STATE,
      marketingPage: 9,
      goneText: textsOf(STATE)('gone', '该记录已不存在'),
      launched: launchedRecord(),
      // Only a record marked as counting down has a time limit. A `BUTTON_NAME` of "90" gives 90
      // seconds, and a text that does not begin with a number gives 0.
      secondsToPay: ({ IS_COUNT_DOWN, BUTTON_NAME }) =>
        isCode(IS_COUNT_DOWN, 1) ? parseInt(String(BUTTON_NAME), 10) || 0 : 0,
    })
    onBack(() => this.back())
    injector.get('VumoListenerRegister').regist({ when: 'BEFORE_LEAVE', action: () => forgetLaunch(STATE) })
  }

  private get records() {
    return injector.get('AppointmentRegistDetilService')
  }
  /** What it was loaded by. */
  private get reference(): RecordRef {
    return this.opened.RECORD ?? {}
  }

  /**
   * Turns the service's two callbacks into three outcomes: the data, a refusal with its text, or a
   * plain error when no refusal object was received.
   */
  protected query(record: RecordRef, onReply: OnReply<RecordDetail>, onError: () => void) {
    this.records.queryAppointRegistParaDetil<RecordDetail>(
      record,
      (data) => onReply({ success: true, data }),
      (error) => {
        if (typeof error !== 'object') return onError()
        // Why a hospital has closed stands beside the kind of refusal.
        const { message } = (error.data ?? {}) as { message?: string }
        // The refusal's own text goes before the one inside its data. `success` and `data` follow
        // the spread so that nothing in the error can override them.
        onReply({ ...error, message: error.message || message, success: false, data: null })
        // It was the current one, and has closed.
        if (!injector.get('Current').hospital.id && this.$isShown) this.tellClosed()
      },
    )
  }

  private tellClosed() {
    this.message.message({
      content: textsOf(STATE)('closed', '医院正在维护，请稍后重试！'),
      onOk: () => this.router.go(VISITS),
    })
  }

  /**
   * The flag is cleared before the base goes on, so that a load started from there may offer
   * checking in once more.
   */
  protected returned() {
    this.wasOffered = false
    super.returned()
  }
  /**
   * Also handed to cancelling and deleting as their way to refresh the page.
   */
  private reload() {
    this.area.toTop()
    this.loadAfresh()
  }

  protected follow(record: RecordDetail) {
    super.follow(record)
    if (isPaidByCardChoice(record)) this.loadCards(record)
    if (recommendedDoctor(record) && isOn(record.visited))
      injector.get('OperationMonitor').record('countRecommendDetailVisit', 'recommend_regist_detil')
    this.offerCheckIn(record)
  }

  // Paying

  private loadCards({ HOSPITAL_ID, USER_ID, USER_VS_ID }: RecordDetail) {
    // Remembers which loaded object the cards are asked for. If the record has been loaded again
    // by the time they arrive, the identity check drops the outdated list.
    const load = this.shown.data
    const query = { hospitalID: String(HOSPITAL_ID), USER_ID, USER_VS_ID, IS_ONLINE: 0 }
    this.records.queryClientinfo(query, (list) => {
      if (this.shown.data === load) this.cards.take(list)
    })
  }

  /** The patient has no card at the record's hospital yet. */
  selectCard() {
    const { USER_VS_ID, PATIENT_NAME: name } = this.shown.data ?? {}
    // Cards are chosen among those of the current patient.
    if (USER_VS_ID && !isSameId(USER_VS_ID, injector.get('Current').patient.USER_VS_ID)) {
      const content = textsOf(STATE)('otherPatient', '该预约的就诊人是{{name}}，请先切换就诊人', { name })
      return this.message.broadcast({ content })
    }
    const hospitalId = String(this.reference.HOSPITAL_ID ?? '')
    // The steps run in the reverse of their order here: the hospital's `virtualCardType` is
    // fetched, `take` unwraps it, and `choose` opens the hospital and then the card list. A value
    // of 12 turns the filter off, since it starts with 1; 0 or a missing value leaves it on.
    const choose = ({ virtualCardType = '' }: { virtualCardType?: Code } = {}) =>
      injector.get('HospitalSwitchService').openIn(hospitalId, () =>
        this.router.go('patient_card_select', {
          isFilteringVirtual: !String(virtualCardType).startsWith('1'),
          // The card is stored before returning, so the screen already has it when it shows again.
          onChosen: (card) => {
            this.cards.pick(card)
            this.router.returnTo(STATE)
          },
        }),
      )
    const take = ({ data }: { data?: { virtualCardType?: Code } }) => choose(data)
    this.sending.start(() =>
      injector.get('HospitalService').getParamValueByName(hospitalId, 'virtualCardType', take),
    )
  }
  showChardNoInf() {
    explainVisitCard(STATE)
  }
  askForNewCard() {
    this.cards.askForDetails(false, () => {})
  }

  /** The one thing to do now: to pay, or to make a registration of it. */
  goToPayNew() {
    // The checks go from cheap to specific: converting needs no card, nor does a record paid
    // without a card choice; only then are the cards looked at.
    const record = this.shown.data
    if (!record) return
    const step = stepOf(record)
    this.record(PAYING[step ?? ''] ?? 'countGoToPay')
    if (step === 'convert') return this.payment.convert(record)
    if (!isPaidByCardChoice(record)) return this.pay(record)
    const { cards } = this
    // This tap merely fetches the cards; paying takes another tap once they are known.
    if (!cards.isKnown) return this.loadCards(record)
    const { CARD_NO, PATIENT_ID } = cards.chosen
    // A card about to be created has no number yet, so `isNew` is enough to go on.
    if (!CARD_NO && !cards.isNew) {
      injector
        .get('AppointConfirmService')
        .recordObstacle(cards.mayType ? 'InputOrChoosePatientIdCard' : 'ChoosePatientIdCard')
      const content = cards.mayType
        ? textsOf('appointment_regist_deti')('inputCardtoAppoint', '请输入就诊卡号')
        : textsOf('appointment_regist_deti')('noCard', '请选择就诊卡')
      return this.message.broadcast({ content, field: 'card' })
    }
    // A truthy answer means that details are still being asked for, and the payment stops here.
    if (cards.askForDetails(false, () => {})) return
    // Nothing waits for this update: its callback is empty, and the payment goes on whatever comes
    // of it.
    if (CARD_NO)
      injector
        .get('QueryHisCardService')
        .updateCardByUserVsId(() => {}, record.USER_VS_ID ?? '', CARD_NO, String(record.HOSPITAL_ID), true)
    // The patient id of the chosen card replaces the record's own in a copy; the shown record is
    // not touched.
    this.pay(
      { ...record, PATIENT_ID },
      { CARD_NO, CARD_PWD: cards.newCard.password, IS_CREATE_CARD: cards.isNew ? '1' : '0' },
    )
  }
  /**
   * Does nothing for any step other than these two; `convert` has been dealt with by the caller.
   */
  private pay(record: RecordDetail, card?: LaterCard) {
    const step = stepOf(record)
    if (step === 'registration') this.payment.payRegistration(record, card)
    if (step === 'appointment') this.payment.payAppointment(record, undefined, card)
  }

  /**
   * Marks checking in as offered, so that the reload after cancelling does not ask the patient to
   * sign in. Without a record, or when it has no kind of cancelling, nothing more happens.
   */
  cancel() {
    this.wasOffered = true
    const { data } = this.shown
    const kind = data && cancelKind(data)
    if (!kind) return
    this.record(CANCELLING[kind])
    this.cancelling.start(this.reference, data)
  }

  // Checking in

  sign() {
    const { data } = this.shown
    if (!data) return
    // Takes the end of the time range: `08:00/08:30` gives the date followed by 08:30. A duration
    // without a slash is used whole, and a missing one leaves only the date and a space.
    const time = `${data.REG_DATE} ${(data.CLINIC_DURATION ?? '').split('/').pop()}`
    // The code to show stays in sight.
    const look = (isSigned: boolean) => isSigned && this.shown.load()
    // Loads without `reload`, which would scroll to the top; a failed attempt loads nothing.
    this.sending.start(() => this.records.sign(this.reference, time, look))
  }

  /**
   * Needs a range to sign in and a record not yet signed. The flag is set before the position is
   * asked for, so another load during the wait cannot start a second offer.
   */
  private offerCheckIn(record: RecordDetail) {
    const range = signRange(record)
    if (this.wasOffered || !range || isSignedIn(record)) return
    this.wasOffered = true
    const service = injector.get('AppointmentAutoSignService')
    const { reference } = this
    const fail = (...why: Parameters<typeof service.recodeFailSign>) => service.recodeFailSign(...why)
    service.getlocation(
      this.whileShown((longitude: string | number, latitude: string | number) => {
        // The position arrives as longitude, latitude, but the distance takes latitude first. A
        // negative result counts as no position. With a radius of 500, a distance of 499 passes
        // and exactly 500 is refused.
        const metres = service.getGreatCircleDistance(range.latitude, range.longitude, latitude, longitude)
        if (metres < 0) fail(2, '未获取到用户经纬坐标', 0, 0, 0, 0, reference)
        else if (metres >= range.radius)
          fail(3, '不在签到范围内', latitude, longitude, metres, range.radius, reference)
        else if (isCode(record.SIGN_TYPE_HOSPITAL, 0)) this.sign()
        else this.askToSign()
      }),
      () => fail(2, '未获取到用户经纬坐标', 0, 0, 0, 0, reference),
    )
  }
  private askToSign() {
    const text = textsOf('appointment_regist_deti')
    this.message.confirm({
      title: text('arrived', '提示'),
      content: text('isArrived', '您已到达医院，是否现在签到？'),
      okText: text('sign', '就诊签到'),
      tapBgToClose: true,
      // Any answer but the confirming one leaves the record unsigned.
      onSelect: (isOk) => isOk && this.sign(),
    })
  }

  getMessage() {
    const { data } = this.shown
    if (!data) return
    // Changes the text of the shown record in place, so no reload is needed. A message that reads
    // "true" is no text for the user and is dropped.
    const answer = (isSent: boolean, message?: string) => {
      if (isSent) data.MSG = data.MSG?.split(RESENT[0]).join(RESENT[1])
      else this.message.refused({ message: message === 'true' ? undefined : message })
    }
    this.sending.start(() => this.records.reSendMsg(data, answer))
  }

  // Once more

  /** The same department, or the same doctor. */
  bookAgain(withDoctor: boolean) {
    const { data } = this.shown
    if (!data) return
    if (withDoctor) this.deeds.againAppoint(data)
    else this.deeds.reappoint(data)
  }
  /** After the visit the recommended doctor is written to; until then the doctor's page says what can be asked. */
  consult() {
    // Without a loaded record, a completed visit or a recommended doctor, the other way is taken.
    const { data } = this.shown
    const doctor = data && isOn(data.visited) && recommendedDoctor(data)
    if (!doctor) return this.goToConsultNewDoctor()
    this.sending.start(() => chatAfterVisit(data, doctor))
  }
  goToConsultNewDoctor() {
    this.record('countAppointDetailToDoctorInfo')
    if (this.shown.data) this.deeds.openConsultation(this.shown.data)
  }

  goToRefund(OUT_TRADE_NO?: string) {
    this.router.go('refund_detail_new', { OUT_TRADE_NO, HOSPITAL_ID: this.shown.data?.HOSPITAL_ID })
  }
  goToComment() {
    if (this.shown.data) this.deeds.goToComment(this.shown.data)
  }
  goToRiskMsg() {
    this.record('RiskMessage', true)
    this.openInsurance(this.shown.data ?? {})
  }

  delete() {
    // Leaves only if the screen is still shown when the deletion is done; a user who has moved on
    // stays where they are.
    const leave = this.whileShown(() => this.leaveDeleted())
    if (this.shown.data) this.deeds.deleteRecord(this.shown.data, leave, () => this.reload())
  }
  /** The page of its result has nothing to show any more. */
  private leaveDeleted() {
    const { router } = this
    // Holds only if the result page both opened this one and lies directly behind it, outside a
    // host app. Plain going back would then land on a result whose record is gone.
    const leadsToResult = this.opened.ROUTE_STATE === RESULT && router.behind === RESULT && !hasHost()
    if (!leadsToResult || router.wayBack) return this.back()
    // The router is set back before the list is opened, and going back from that list leads to the
    // visits.
    router.makeBehindCurrent(2)
    router.go('appointment_regist_list', { onBack: () => router.go(VISITS) })
  }

  /**
   * An explicit way back goes first, then the consultation, then the screen named by
   * `ROUTE_STATE`; the history is searched only when none of these applies.
   */
  back() {
    const { router, opened } = this
    if (router.wayBack) return router.wayBack()
    const { ROUTE_STATE = '' } = opened
    if (this.toConsultation()) return
    switch (ROUTE_STATE) {
      case 'appoint_confirm':
      case 'regist_confirm':
      case 'payOrder':
      case 'couponsRecord':
      case VISITS:
        return void router.go(VISITS)
      case 'appointment_regist_list':
      case 'clinicPaid':
      case 'clinic_payment_revise':
      case 'rush_clinic_detail':
      case 'rush_clinic_success':
        return void router.returnTo(ROUTE_STATE as StateName)
      case RESULT:
        // Without a host there is no web view to close, and the history below decides.
        if (hasHost()) return bridge.closeWebview({})
    }
    // Nearest entry first. With `payOrder`, `appoint_confirm` and `doctor_info` behind, the first
    // that is not passed has index 2, so three steps back reach `doctor_info`.
    const behind = router.entries.slice(0, router.index).reverse()
    const steps = behind.findIndex(({ state }) => !PASSED.includes(state.name))
    // If all entries behind are passed ones, the visits are opened. With an ordinary entry
    // directly behind, or none at all, `leaveScreen` takes over.
    if (steps > 0) router.back(steps + 1)
    else if (steps < 0 && behind.length) router.go(VISITS)
    else leaveScreen()
  }
}

// No params are listed because the constructor takes none; services are fetched from the injector
// by name when needed.
VumoModule()
  .group('vumo.helvaran.appointment.appointment_regist_detil.controller')
  .type('controller')
  .name('AppointmentRegistDetilController')
  .action(() => new AppointmentRegistDetilController())
  .build()
