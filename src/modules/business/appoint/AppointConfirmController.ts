/*
 * Completes the booking of an appointment for a later day, on top of the confirmation page that
 * the base class provides. A booking passes through up to four steps: the patient must fit the
 * consultation, the bearer of the cost may be asked, the submission is put together, and then one
 * of three ways is taken. These are card proof and booking without an order, booking with an order
 * and payment, or plain booking without an order. Each question can end the process without
 * anything being booked.
 */
import dayjs from 'dayjs'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isCode, isSameId } from '@/common/flags'
import { EXPERIENCE_HOSPITAL } from '@/common/records'
import { injector } from '@/screen_framework/injector'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import '../login/RsaUtilService'
import { AppointConfirmService, type AppointSubmission } from './AppointConfirmService'
import { BookingConfirmation } from './BookingConfirmation'
import { tellTrial } from './booking_questions'
import { CardCheck } from './CardCheck'

const { MEDICAL_CARDNO } = CACHE_CONSTANTS.MEMORY_CACHE

const consultationNames = {
  MDT: 'MDT会诊特需门诊',
  RPP: '远程病理会诊特需门诊',
  ORDINARY: '普通会诊特需门诊',
}

/** Confirms an appointment for a later day. */
export class AppointConfirmController extends BookingConfirmation {
  constructor(private readonly service: AppointConfirmService) {
    super({
      state: 'appoint_confirm',
      service,
      rules: {
        hidesFreeAppointment: true,
        hidesFreeRegistration: false,
        paysAppointment: true,
        paysRegistration: false,
        casebook: true,
        virtualCards: true,
        newCardAddress: true,
        cardPassword: true,
        costBearer: true,
        birthNumber: true,
        addresses: true,
        childrenNotice: true,
        extraPayNotice: true,
        distance: false,
        delivery: false,
        cardBalanceNotice: false,
      },
      asksSettingsFirst: true,
      virtualCardType: '1',
      videoFailed: '网络科室预约失败！',
    })
  }

  get pageTitle() {
    return this.booking.consultation ? '会诊预约确认' : '确认预约信息'
  }
  get subTitle() {
    const { consultation } = this.booking
    // Undefined without a consultation, and a flag that is not in the table gets the ordinary
    // name.
    return consultation && (consultationNames[consultation.consultationFlag] ?? consultationNames.ORDINARY)
  }
  get action() {
    return this.text('confirm', '确认预约')
  }
  /** Some hospitals have the card proved, and nothing paid here. One that is made with the booking needs no proof. */
  private get provesCard() {
    return isCode(this.reads('cardPassword').isVerifyMedicalCard, 1) && !this.cards.isNew
  }
  override get isPaidHere() {
    // Proof of the card excludes payment: where proof is needed, APPOINT_PAY_WAY 1 still leads to
    // a booking without an order.
    return isCode(this.booking.CLINIC_DETAIL.APPOINT_PAY_WAY, 1) && !this.provesCard
  }

  /** A consultation was agreed on for one patient: nobody else can be booked for it. */
  private get isForAnother() {
    const { consultation } = this.booking
    // A consultation that names no USER_VS_ID binds nobody, so it lets every patient through.
    return !!consultation?.USER_VS_ID && !isSameId(consultation.USER_VS_ID, this.patient.USER_VS_ID)
  }
  private tellWhose() {
    this.message.broadcast({ content: this.text('ownConsultation', '会诊只能由申请会诊的就诊者本人预约') })
  }
  override changepatient() {
    // With the right patient chosen, a change is refused. With the wrong one it stays possible,
    // since book() would refuse and there would be no way forward.
    if (this.booking.consultation && !this.isForAnother) this.tellWhose()
    else super.changepatient()
  }

  protected async book() {
    if (this.isForAnother) return this.tellWhose()
    const IS_MEDICAL_TYPE = await this.askWhoPays()
    // Compared with undefined on purpose: an empty string means that the question did not arise,
    // and the booking goes on.
    if (IS_MEDICAL_TYPE === undefined) return
    const { current, booking } = this
    const { consultation } = booking
    const { user, patient } = { user: current.user, patient: this.patient }
    const { postdata, ...common } = this.submission
    // The dates and the phone go into a copy of postdata, so the object from the base class is not
    // changed. Without a SERVER_TIME dayjs takes the device's present time.
    const submission: AppointSubmission = {
      ...common,
      postdata: {
        ...postdata,
        APPT_MADE_DATE: dayjs(booking.doctorInfo.SERVER_TIME).format('YYYY/MM/DD'),
        PHONE_NUMBER: patient.PHONE,
      },
      PHONE: user.PHONE_NUMBER,
      PSWD: user.PASSWORD,
      APPOINT_SOURCE: current.userSource,
      IS_MEDICAL_TYPE,
    }
    // Replaces the expense detail only where the slot has one. The reservation id is sent as text:
    // 12 becomes "12", a missing one "".
    if (consultation && this.slot.EXPENSE_DETAIL) {
      const { consultationFlag, reservationId, consultPatientKeyId } = consultation
      submission.EXPENSE_DETAIL = JSON.stringify({
        consultationFlag,
        reservationId: String(reservationId ?? ''),
        consultPatientKeyId,
      })
    }
    if (this.provesCard) {
      const proof = await this.checkCard()
      // Leaving the card check without a proof ends the booking silently.
      if (!proof) return
      Object.assign(submission, proof)
      return this.bookWithoutOrder(submission)
    }
    if (this.isPaidHere) await this.bookWithOrder(submission)
    else await this.bookWithoutOrder(submission)
  }

  /** With an electronic card some hospitals want to know who bears the cost; undefined: no answer. */
  private async askWhoPays(): Promise<'' | '0' | '1' | undefined> {
    const isAsked = isCode(this.reads('costBearer').VIRTUAL_APPOINT_USER_TYPE, 1)
    // Asked only if the hospital wants it and the chosen card has type 0.
    if (!isAsked || !isCode(this.cards.chosen.CARD_TYPE, 0)) return ''
    const isInsured = await new Promise<boolean | undefined>((resolve) =>
      this.message.confirm({
        content: this.text('userType', '请选择本次就诊的费用类型'),
        cancelText: this.text('selfPay', '自费用户'),
        okText: this.text('insured', '医保用户'),
        tapBgToClose: true,
        onSelect: resolve,
      }),
    )
    // False is an answer here, self-pay, and becomes "0". Only closing the question without a
    // choice gives undefined, so that has to be tested first.
    return isInsured === undefined ? undefined : isInsured ? '1' : '0'
  }

  private async checkCard() {
    const memory = injector.get('CacheServiceBus').getMemoryCache()
    const { USER_VS_ID } = this.patient
    // The cache has a single entry that carries its owner's id. Remembering a card for a second
    // patient therefore replaces the first one's.
    const remembered = memory.get<{ USER_VS_ID?: string; CARD_NO: string }>(MEDICAL_CARDNO)
    const isOwn = remembered?.USER_VS_ID === USER_VS_ID
    const check = Scope.under(
      this,
      () => new CardCheck(isOwn ? remembered!.CARD_NO : this.cards.chosen.CARD_NO, isOwn),
    )
    const proof = await check.ask(this.text('cardNoisOK', '预约就诊卡验证'))
    if (!proof) return null
    // Stored only after a completed check. If the patient no longer wants the number remembered,
    // only their own entry is removed and another patient's stays.
    if (check.isRemembered) memory.set(MEDICAL_CARDNO, { USER_VS_ID, CARD_NO: proof.number })
    else if (isOwn) memory.remove(MEDICAL_CARDNO)
    return { MEDICAL_CARD_ID: proof.number, MEDICAL_CARD_PWD: proof.password }
  }

  private async bookWithoutOrder(submission: AppointSubmission) {
    const { consultation } = this.booking
    const reply = await this.post.send('appoint', submission, (on) =>
      this.service.confirmAppointNopay(submission, on, consultation),
    )
    if (!reply) return
    const RECORD = { HOSPITAL_ID: submission.hospitalID, REG_ID: reply.REG_ID }
    // For the trial hospital, while the page is still shown, the result is handed to tellTrial as
    // the next step; otherwise it is shown at once.
    if (submission.hospitalID !== EXPERIENCE_HOSPITAL || !this.$isShown) return this.showResult(RECORD)
    this.opened.RECORD = RECORD
    tellTrial(this, () => this.showResult(RECORD))
  }

  private async bookWithOrder(submission: AppointSubmission) {
    // A promise settles only once. After a success the later resolve(false) has no effect, while a
    // refusal or an error leaves it as the only answer. This relies on onSettled coming after
    // onSuccess.
    const mayPay = await new Promise<boolean>((resolve) =>
      this.service.checkToBePaidOrder(this.booking.consultation?.hid ?? '', {
        onSuccess: () => resolve(true),
        onRefused: () => (this.mayOwe = true),
        onSettled: () => resolve(false),
      }),
    )
    // The check takes time, so the page and the booking are tested again before an order is
    // opened, which would hold a number.
    if (!mayPay || !this.$isShown || !this.isStill()) return
    const reply = await this.post.send('appointWithOrder', submission, (on) =>
      this.service.confirmAppointPay(submission, on),
    )
    if (reply) this.pay(submission, reply, { kind: 'appointment', ROUTER: 'appoint_confirm' })
  }
}

VumoModule()
  .group('vumo.helvaran.appoint.appoint_appointConfirm.controller')
  .type('controller')
  .name('AppointConfirmController')
  .params(['AppointConfirmService'])
  .action((...services) => new AppointConfirmController(...services))
  .build()
