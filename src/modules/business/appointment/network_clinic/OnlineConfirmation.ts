import type { FieldName } from '@/common/field_names'
import { followPerson } from '@/common/follow_person'
import { isCode } from '@/common/flags'
import { EXPERIENCE_HOSPITAL } from '@/common/records'
import { ScrollArea } from '@/common/ScrollArea'
import { injector } from '@/screen_framework/injector'
import type { Opened } from '@/screen_framework/states'
import type { AppointSubmission } from '../../appoint/AppointConfirmService'
import '../../appoint/AppointConfirmService'
import { BookingConfirmation } from '../../appoint/BookingConfirmation'
import type { BookingDetails, BookingSubmission } from '../../appoint/BookingConfirmService'
import { proveCard, tellTrial } from '../../appoint/booking_questions'
import '../../regist/RegistConfirmService'
import type { RecordRef } from '../booked_record'
import { isSameDay } from '../booking'
import '../VideoInterrogationService'
import { MedicineApplication } from './MedicineApplication'
import { type OnlineState, progressOf } from './online_visit'
import type { PurchaseApplication } from './PurchaseMedinceService'
import './PurchaseMedinceService'

/** Books a visit in a doctor's network clinic; medicine and examinations are applied for on a second page. */
export class OnlineConfirmation extends BookingConfirmation {
  readonly application: MedicineApplication | null
  /** The second page. */
  isApplying = false
  /** Where the hospital leaves it to the patient. */
  wantsDelivery = true
  isInRange = true
  private readonly scroll = new ScrollArea(this)
  private written: Omit<PurchaseApplication, 'REG_ID'> | null = null
  /** Booked, though the application has not arrived: what follows once it has. */
  private rest: (() => void) | null = null

  constructor(private readonly online: OnlineState) {
    super({
      state: online,
      service: injector.get('AppointConfirmService'),
      // Its doctors see everybody, wherever they are; whether something is paid depends on the schedule alone.
      rules: {
        hidesFreeAppointment: false,
        hidesFreeRegistration: false,
        paysAppointment: false,
        paysRegistration: false,
        casebook: false,
        virtualCards: false,
        newCardAddress: true,
        cardPassword: false,
        costBearer: false,
        birthNumber: false,
        addresses: false,
        childrenNotice: false,
        extraPayNotice: false,
        distance: false,
        delivery: true,
        cardBalanceNotice: true,
      },
      asksSettingsFirst: true,
      hasFixedPrice: true,
      virtualCardType: '1',
      videoFailed: '',
    })
    this.application = online === 'purchase_medince' ? new MedicineApplication() : null
    // What somebody writes of an illness is for nobody else.
    followPerson({ forget: () => this.forget() })
  }

  /** What is left to do for a booking of the patient before is done in its record. */
  private forget() {
    this.application?.empty()
    this.rest = this.written = null
  }

  get pageTitle() {
    return this.application ? this.text('title', '购药开单') : this.text('title', '视频问诊')
  }
  get subTitle() {
    return undefined
  }
  get action() {
    return this.application ? this.text('next', '下一步') : this.text('confirm', '确认挂号')
  }
  override get actionText() {
    return this.application ? this.action : super.actionText
  }
  override get isPaidHere() {
    return isSameDay(this.booking.selSchedule)
  }
  /** The doctor's side calls, whatever the department: nothing is to be prepared here. */
  override get isNetworkDept() {
    return false
  }
  /** Cards are made for nothing here, and come with the address to send medicine to. */
  override get booking() {
    const { CLINIC_DETAIL, SELECT_DEPTGROUPDATA, ...booking } = super.booking
    return {
      ...booking,
      SELECT_DEPTGROUPDATA: { ...SELECT_DEPTGROUPDATA, IS_ONLINE: '1' },
      CLINIC_DETAIL: { ...CLINIC_DETAIL, ARCHIVE_FEE: undefined },
    }
  }
  /** Only the application has to be sent again. */
  get isBooked() {
    return !!this.rest && !this.sending.isBusy
  }
  /** Not while it is unclear what became of the booking. */
  get showsApplication() {
    return this.isApplying && (this.state === 'ready' || this.state === 'loading')
  }
  get progress() {
    const { steps, now } = progressOf(this.online)
    return { steps, now: this.isApplying ? now + 1 : now }
  }

  // Delivery

  get offersDelivery() {
    return isCode(this.reads('delivery').DISTRIBUTION_TYPE, 1, 2)
  }
  get mayRefuseDelivery() {
    return isCode(this.reads('delivery').DISTRIBUTION_TYPE, 1)
  }
  get isDelivered() {
    return this.offersDelivery && (this.wantsDelivery || !this.mayRefuseDelivery)
  }
  get hasCashNotice() {
    return isCode(this.reads('cardBalanceNotice').NET_HOS_QUERY_CARD_CASH, 1)
  }

  protected override start() {
    super.start()
    const { ADDRESS_ID } = this.cards.list
    this.isInRange = true
    if (!this.offersDelivery || !isCode(this.reads('delivery').DISTRIBUTION_SCOPE_SWITCH, 1) || !ADDRESS_ID)
      return
    injector
      .get('VideoInterrogationService')
      .isInDistributionRange(this.current.hospital.id, ADDRESS_ID, (isIn) => {
        if (ADDRESS_ID === this.cards.list.ADDRESS_ID) this.isInRange = isIn
      })
  }

  protected override get missing(): [text: string, field: FieldName] | undefined {
    if (!this.isDelivered) return undefined
    if (!this.cards.list.ADDRESS_ID) return [this.text('noAddress', '请选择收货地址'), 'address']
    if (this.isInRange) return undefined
    return [this.text('outOfRange', '该地址不在配送范围之内，请重新选择收货地址'), 'address']
  }

  protected override startAfresh() {
    super.startAfresh()
    this.isApplying = false
    this.application?.empty()
  }

  // Booking

  /** Whoever has booked already only sends what has not arrived. */
  override async submit(isBack = false) {
    const { application, isApplying, sending } = this
    if (isApplying && !application!.isComplete()) return
    if (!this.rest) return super.submit(isBack)
    if (sending.isBusy) return
    const release = sending.hold()
    try {
      if (await this.prepare()) await this.finish()
    } finally {
      release()
    }
  }

  /** A request without its pictures is not sent. */
  private async prepare() {
    const { application, current } = this
    const isWanted = () => this.$isShown && this.isStill() && this.isApplying
    if (application) this.written = await application.prepare(current.hospital.id, isWanted)
    return !application || !!this.written
  }

  private turnTo(isApplying: boolean) {
    this.isApplying = isApplying
    this.scroll.toTop()
  }

  protected async book() {
    if (this.application && !this.isApplying) return this.turnTo(true)
    if (isSameDay(this.booking.selSchedule)) await this.register()
    else await this.appoint()
  }

  private async appoint() {
    if (!(await this.prepare())) return
    const { submission, current } = this
    const order: AppointSubmission = {
      ...submission,
      PHONE: current.user.PHONE_NUMBER,
      APPOINT_SOURCE: current.userSource,
    }
    const reply = await this.post.send('appoint', order, (on) =>
      injector.get('AppointConfirmService').confirmAppointNopay(order, on),
    )
    if (!reply) return
    const RECORD = { HOSPITAL_ID: order.hospitalID, REG_ID: reply.REG_ID }
    const open = () => this.openVisit(RECORD)
    if (order.hospitalID !== EXPERIENCE_HOSPITAL) return this.goOn(RECORD, open)
    await this.goOn(RECORD, () => {
      if (this.$isShown) tellTrial(this, open)
    })
  }

  private async register() {
    const { submission } = this
    const postdata = await proveCard(this, submission.postdata)
    if (!postdata || !(await this.prepare())) return
    const order = { ...submission, postdata }
    const reply = await this.post.send('regist', order, (on) =>
      injector.get('RegistConfirmService').confirmRegist(order, on),
    )
    if (!reply) return
    const RECORD = { HOSPITAL_ID: order.hospitalID, REG_ID: reply.REG_ID }
    if (reply.businessType === 'REGIST_NOPAY') return this.goOn(RECORD, () => this.openVisit(RECORD))
    const payment = {
      kind: 'onlineVisit' as const,
      FEE_TYPE: (this.opened as Opened[OnlineState]).netHosRegistFeeType,
      HID: postdata.HID,
      CLINIC_DURATION: postdata.CLINIC_DURATION,
      ROUTER: this.online,
    }
    await this.goOn(RECORD, () => this.pay(order, reply, payment))
  }

  protected override get details(): BookingDetails {
    return {
      ...super.details,
      CLINIC_DURATION: this.booking.selSchedule.CLINIC_DURATION,
      PHONE_NUMBER: this.patient.PHONE,
      HIS_SCHEDULE_ID: '',
      ...(this.application && { IS_ONLINE: '1', AMOUNT_TYPE: '0' }),
    }
  }
  protected override get submission(): BookingSubmission {
    const { slot, cards, isDelivered, application } = this
    return {
      ...super.submission,
      HID: `${slot.HID ?? ''}/${slot.HB_TIME ?? ''}`,
      ADDRESS_ID: isDelivered ? cards.list.ADDRESS_ID : '',
      IS_ONLINE: '1',
      ONLINE_BUSINESS_TYPE: application ? '1' : '0',
    }
  }

  // Once it is booked

  private async goOn(RECORD: RecordRef, next: () => void) {
    this.opened.RECORD = RECORD
    this.rest = next
    await this.finish()
  }

  /** The application follows the booking, and the payment the application. */
  private async finish() {
    const { written, rest, opened } = this
    if (written) {
      this.post.isUnderWay = true
      const application = { ...written, REG_ID: opened.RECORD!.REG_ID! }
      const hasArrived = await injector.get('PurchaseMedinceService').confirmPurchaseInfo(application)
      this.post.isUnderWay = false
      // What that means for the booking stands above the form.
      if (!hasArrived) return this.scroll.toTop()
      this.written = null
    }
    this.rest = null
    rest?.()
  }

  /** Found though its answer got lost. */
  override showResult(RECORD: RecordRef) {
    // Until the application has arrived or failed it is not sent again.
    const release = this.sending.hold()
    if (this.isStill()) this.state = 'ready'
    void this.goOn(RECORD, () => this.openVisit(RECORD)).finally(release)
  }
  override showBooked() {
    if (this.opened.RECORD) this.openVisit(this.opened.RECORD)
  }
  private openVisit({ HOSPITAL_ID, REG_ID }: RecordRef) {
    const { router, online, rest } = this
    const application = (rest && this.application) || undefined
    if (!this.$isShown) return this.tellElsewhere()
    // Nobody gets back to book the same again.
    router.makeBehindCurrent()
    router.go(online, { HOSPITAL_ID, REG_ID, isNew: true, application })
  }

  override back() {
    if (this.isStaying) return
    if (this.rest) this.showBooked()
    else if (this.isApplying) {
      // Nobody waits for the pictures any longer.
      this.message.hideLoading()
      this.turnTo(false)
    } else super.back()
  }
}
