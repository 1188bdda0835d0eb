import { isCode } from '@/common/flags'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import type { Scope } from '@/screen_framework/scope'
import type { ListedRecord } from './AppointmentRegistListService'
import { LaterPayment } from './LaterPayment'
import { describeVisit, unpaidKind } from './booked_record'
import { RecordDeeds } from './RecordDeeds'

/** What patients do about the bookings of a list. */
export class BookingDeeds extends RecordDeeds {
  readonly payment: LaterPayment

  constructor(
    screen: Scope,
    page: string,
    /** The list is to be loaded again. */
    private readonly onChanged: () => void,
  ) {
    super(screen, page)
    this.payment = new LaterPayment(screen, { ROUTER: 'appointment_regist_list', onChanged })
  }

  private get text() {
    return textsOf('appointment_regist_list')
  }
  private get service() {
    return injector.get('AppointmentRegistListService')
  }

  onAppointRecordListTap(RECORD: ListedRecord, ROUTE_STATE: string) {
    this.router.go('appointment_regist_detil', { RECORD, ROUTE_STATE })
  }

  // An order that waits

  pay(record: ListedRecord) {
    if (unpaidKind(record) === 'appointment') this.onGoToPay(record)
    else this.goToPayRegist(record)
  }
  onGoToPay(record: ListedRecord) {
    this.record('countOnGoToPay')
    const order = { ...record, C_REG_ID: record.REG_ID }
    this.payment.pay(order, 'appointment', (...answers) => this.service.onGoToPay(record, ...answers))
  }
  goToPayRegist(record: ListedRecord) {
    this.record('countGoToPayRegist')
    const { HOSPITAL_ID, REG_ID: C_REG_ID } = record
    this.payment.pay(record, 'standingRegistration', (...answers) =>
      injector
        .get('AppointmentRegistDetilService')
        .goToPayRegist({ HOSPITAL_ID, C_REG_ID }, undefined, ...answers),
    )
  }

  onCancelPay(record: ListedRecord) {
    this.message.confirm({
      title: this.text('cancelTitle', '取消提示'),
      about: describeVisit(record),
      content: this.text('isCancel', '是否取消该订单？'),
      okText: this.text('cancelOrder', '取消订单'),
      cancelText: this.text('keep', '保留'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk &&
        this.service.onCancelPay(record, (reply) => {
          if (this.screen.$isShown) this.onChanged()
          if (reply && !reply.success) this.message.refused(reply, undefined, 3000)
          else if (reply)
            this.message.message({
              title: this.text('systemTip', '系统提示'),
              content: reply.message || this.text('isCancelled', '订单已取消'),
            })
        }),
    })
  }

  // Once more

  /** In the same department, with the same doctor, or a word with that doctor. */
  chooseAgain(record: ListedRecord) {
    const { DEPT_NAME = '', DOCTOR_NAME, DOCTOR_CODE } = record
    if (!DOCTOR_CODE || !DOCTOR_NAME) return this.reappoint(record)
    const ways: [name: string, go: () => void][] = [
      [this.text('sameDoctor', '约{{name}}医生', { name: DOCTOR_NAME }), () => this.againAppoint(record)],
      [this.text('sameDept', '约{{name}}其他医生', { name: DEPT_NAME }), () => this.reappoint(record)],
      [
        this.text('consult', '在线咨询{{name}}医生', { name: DOCTOR_NAME }),
        () => this.goToConsultDoctorInfo(record),
      ],
    ]
    this.message.actionsheet({
      buttons: ways.map(([name]) => ({ text: name })),
      cancelButton: true,
      onClick: (at) => ways[at]?.[1](),
    })
  }

  goToConsultDoctorInfo(record: ListedRecord) {
    this.record('countAppointListToDoctorInfo')
    this.openConsultation(record)
  }

  // After the visit

  goToSeeComment(record: ListedRecord) {
    this.record('countToSeeComment')
    this.rateDoctor(record)
  }
  consultDoctor(record: ListedRecord) {
    this.record('countConsultDoctor')
    this.hospitals.openIn(String(record.HOSPITAL_ID ?? ''), () => {
      const { id, name } = injector.get('Current').hospital
      this.router.go('doctorMessageBoard', {
        paramData: { ...record, HOSPITAL_ID: id, HOSPITAL_NAME: name },
      })
    })
  }

  delete(record: ListedRecord) {
    if (isCode(record.DELET_FLAG, 1)) this.deleteRecord(record, this.onChanged, this.onChanged)
  }
}
