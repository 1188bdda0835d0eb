import { isCode, isOn } from '@/common/flags'
import { isDataBlank } from '@/common/identity'
import { LoadedRecord } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { ScrollArea } from '@/common/ScrollArea'
import { Sending } from '@/common/Sending'
import { whenShownAgain } from '@/common/shown_again'
import { listIn, textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import '@/common/Current'
import '@/vumo_framework/VumoListenerRegister'
import '@/vumo_framework/VumoMessageService'
import '../AppointmentRegistDetilService'
import '../AppointmentRegistListService'
import { describeVisit, type RecordRef, unpaidKind } from '../booked_record'
import { RecordDeeds } from '../RecordDeeds'
import '../VideoInterrogationService'
import './ConntectDoctorService'
import { MedicineApplication } from './MedicineApplication'
import { type OnlineClinicDetail, type OnlineState, progressOf, ratedVisit } from './online_visit'
import './PurchaseMedinceService'

/** A visit in a doctor's network clinic as it stands, and what the patient can do about it now. */
export class OnlineVisit extends Scope {
  readonly record: LoadedRecord<OnlineClinicDetail>
  /** For who has registered and not applied yet. */
  readonly application: MedicineApplication
  readonly sending = new Sending()
  isPulled = false
  private readonly area = new ScrollArea(this)
  private readonly deeds: RecordDeeds
  private readonly reference: Required<Pick<RecordRef, 'HOSPITAL_ID' | 'REG_ID'>>
  private readonly opened: Partial<Opened[OnlineState]>
  private readonly router = injector.get('Router')

  constructor(readonly state: OnlineState) {
    super()
    const current = injector.get('Current')
    this.opened = this.router.opened(state)
    const { REG_ID = '', HOSPITAL_ID = current.hospital.id } = this.opened
    this.application = this.opened.application ?? new MedicineApplication()
    this.reference = { REG_ID, HOSPITAL_ID }
    this.deeds = new RecordDeeds(this, state)
    this.record = new LoadedRecord(
      // What it needs besides is the person's: the draft of an application.
      'person',
      (onReply, onError) =>
        injector.get('VideoInterrogationService').queryAppointDetail(
          this.reference,
          (reply) => {
            this.isPulled = false
            if (onReply(reply) && reply.data) this.take(reply.data)
          },
          () => {
            this.isPulled = false
            onError()
          },
        ),
      { empty: textsOf(state)('gone', '该记录已不存在'), onClear: () => this.application.empty() },
    )
    const lookAgain = () => this.$isShown && !this.sending.isBusy && this.record.load()
    const returned = () => {
      // Perhaps from its payment: nobody may read there that it still waits for one.
      if (this.isUnpaid) this.record.data = null
      lookAgain()
    }
    injector.get('VumoListenerRegister').regist({ when: 'ENTER', direction: 'back', action: returned })
    this.$onDestroy(whenShownAgain(lookAgain))
    onBack(() => this.back())
  }

  private take(record: OnlineClinicDetail) {
    if (this.$isShown) injector.get('AppointmentRegistListService').seen(this.reference, record)
    if (isOn(record.NEED_SEND_IM)) this.tellDoctor(record)
    if (!this.opened.isForRating || !this.$isShown) return
    this.opened.isForRating = false
    this.goToComment()
  }
  private tellDoctor(record: OnlineClinicDetail) {
    const { REG_ID } = this.reference
    injector
      .get('ConntectDoctorService')
      .sendImMsg(REG_ID, record, () => injector.get('PurchaseMedinceService').updateBusinessStatus(REG_ID))
  }

  get progress() {
    return progressOf(this.state, this.record.data?.BUSINESS_STATUS)
  }
  /** Registered, paid or not, but the doctor does not know what for. */
  get isToApply() {
    const { BUSINESS_STATUS, CONDITION_DESCRIPTION } = this.record.data ?? {}
    if (this.state !== 'purchase_medince') return false
    return isCode(BUSINESS_STATUS, 0) || (this.isUnpaid && !CONDITION_DESCRIPTION)
  }
  /** The medicine is on its way: it is paid for by an order of its own. */
  get isSent() {
    const { BUSINESS_STATUS, DRUG_LIST, DRUG_DELIVERY_INFO } = this.record.data ?? {}
    const isPrescribed = this.state === 'video_interrogation' || !isDataBlank(DRUG_LIST)
    return isCode(BUSINESS_STATUS, 2) && !!DRUG_DELIVERY_INFO?.ADDRESS && isPrescribed
  }
  get isUnpaid() {
    return !!this.record.data && !!unpaidKind(this.record.data)
  }
  get pictures() {
    const { DRUG_LIST_PICTURE, EXAM_TEST_ITEMS_PICTURE } = this.record.data ?? {}
    const listOf = (value?: string[] | string | null) => listIn(value) ?? (value ? [String(value)] : [])
    return { medicine: listOf(DRUG_LIST_PICTURE), exams: listOf(EXAM_TEST_ITEMS_PICTURE) }
  }

  /** The booking stands: only the application goes out, however often that takes. */
  async apply() {
    const { application, sending, reference } = this
    if (sending.isBusy || !application.isComplete()) return
    const release = sending.hold()
    try {
      const written = await application.prepare(reference.HOSPITAL_ID, () => this.$isShown)
      if (!written) return
      const request = { ...written, REG_ID: reference.REG_ID }
      if (!(await injector.get('PurchaseMedinceService').confirmPurchaseInfo(request))) return
      application.empty()
      this.record.load()
      this.area.toTop()
    } finally {
      release()
    }
  }

  /** Its booking can be paid there. */
  pay() {
    this.router.go('appointment_regist_detil', { RECORD: this.reference, ROUTE_STATE: this.state })
  }

  cancel() {
    const { data: record } = this.record
    if (!record) return
    const text = textsOf('appointment_regist_deti')
    const isRegistration = this.state === 'purchase_medince' && !isCode(record.CANCEL_ACTION, 0)
    injector.get('VumoMessageService').confirm({
      title: text('cancelmessage', '取消提示'),
      about: describeVisit(record),
      content: isRegistration
        ? text('isCancelRegist', '是否取消该挂号？')
        : text('isCancelAppoint', '是否取消该预约？'),
      cancelText: text('keep', '不取消'),
      okText: isRegistration ? text('deedregistration', '取消挂号') : text('deedappointment', '取消预约'),
      isLoss: true,
      onSelect: (isOk) => isOk && this.giveUp(isRegistration, record),
    })
  }
  private giveUp(isRegistration: boolean, { PAY_STATUS }: OnlineClinicDetail) {
    const bookings = injector.get('AppointmentRegistDetilService')
    const ids = { ...this.reference, C_REG_ID: this.reference.REG_ID, PAY_STATUS }
    // What the server says now also tells when no answer came.
    const look = () => {
      this.record.load()
      this.area.toTop()
    }
    if (isRegistration) bookings.registCancel({ ...ids, USER_ID: '' }, look, look)
    else bookings.appointCancel(ids, look, look)
  }

  goToComment() {
    const { data } = this.record
    if (data) this.deeds.goToComment({ ...ratedVisit(data), ...this.reference })
  }

  chatWithDoctor() {
    const { HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE, PATIENT_NAME } = this.record.data ?? {}
    const doctor = { hospitalId: String(HOSPITAL_ID), deptCode: DEPT_CODE, doctorCode: DOCTOR_CODE }
    injector.get('PurchaseMedinceService').chatWithDoctor({ ...doctor, type: 1 }, { visitName: PATIENT_NAME })
  }

  goToMedicine() {
    this.router.go('medicineOrder')
  }

  private back() {
    const { router, opened, state, record } = this
    const cameFromDoctor = state === 'video_interrogation' && router.behind === 'doctor_info' && !!record.data
    if (!router.wayBack && (opened.isNew || cameFromDoctor)) router.go('zerede->MAIN_TAB.medicalGuide')
    else leaveScreen()
  }
}
