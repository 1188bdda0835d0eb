import { dayText } from '@/common/dates'
import { isCode, isOn } from '@/common/flags'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Live, type Scope } from '@/screen_framework/scope'
import '@/app/services/OperationMonitor'
import '@/common/Current'
import '../hospital/HospitalSwitchService'
import './AppointmentRegistDetilService'
import type { ListedRecord } from './AppointmentRegistListService'
import './AppointmentRegistListService'
import { isUnexpired, visitTime } from './booked_record'
import { LaterPayment } from './LaterPayment'

/** "12月24日 周四 09:00-09:30 消化内科 王医生" */
const describe = (record: ListedRecord) =>
  [dayText(record.REG_DATE), visitTime(record), record.DEPT_NAME, record.DOCTOR_NAME]
    .filter(Boolean)
    .join(' ')

/** What patients do about the bookings of a list. */
export class BookingDeeds extends Live {
  readonly sending = new Sending()
  readonly payment: LaterPayment

  constructor(
    private readonly screen: Scope,
    private readonly page: string,
    /** The list is to be loaded again. */
    private readonly onChanged: () => void,
  ) {
    super()
    this.payment = new LaterPayment(screen, { ROUTER: 'appointment_regist_list', onChanged })
  }

  private get text() {
    return textsOf('appointment_regist_list')
  }
  private get router() {
    return injector.get('Router')
  }
  private get message() {
    return injector.get('VumoMessageService')
  }
  private get service() {
    return injector.get('AppointmentRegistListService')
  }
  private get hospitals() {
    return injector.get('HospitalSwitchService')
  }
  private record(element: string) {
    injector.get('OperationMonitor').record(element, this.page)
  }

  onAppointRecordListTap(RECORD: ListedRecord, ROUTE_STATE: string) {
    this.router.go('appointment_regist_detil', { RECORD, ROUTE_STATE })
  }

  // An order that waits

  onGoToPay(record: ListedRecord) {
    this.record('countOnGoToPay')
    const order = { ...record, C_REG_ID: record.REG_ID }
    this.payment.pay(order, 3, (...answers) => this.service.onGoToPay(record, ...answers))
  }
  goToPayRegist(record: ListedRecord) {
    this.record('countGoToPayRegist')
    const { HOSPITAL_ID, REG_ID: C_REG_ID } = record
    this.payment.pay(record, 4, (...answers) =>
      injector
        .get('AppointmentRegistDetilService')
        .goToPayRegist({ HOSPITAL_ID, C_REG_ID }, undefined, ...answers),
    )
  }

  onCancelPay(record: ListedRecord) {
    this.message.confirm({
      title: this.text('cancelTitle', '取消提示'),
      about: describe(record),
      content: this.text('isCancel', '是否取消该订单？'),
      okText: this.text('cancelOrder', '取消订单'),
      cancelText: this.text('keep', '保留'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk &&
        this.sending.start(() =>
          this.service.onCancelPay(record, (reply) => {
            if (this.screen.$isShown) this.onChanged()
            if (reply && !reply.success) this.message.refused(reply, undefined, 3000)
            else if (reply)
              this.message.message({
                title: this.text('systemTip', '系统提示'),
                content: reply.message || this.text('isCancelled', '订单已取消'),
              })
          }),
        ),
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

  reappoint(record: ListedRecord) {
    this.record('countReappoint')
    this.bookAgain(record, undefined, () =>
      this.router.go('appointment_doctor', { SELECT_DEPTGROUPDATA: this.deptOf(record) }),
    )
  }
  againAppoint(record: ListedRecord) {
    this.record('countAgainAppoint')
    this.bookAgain(record, record.DOCTOR_CODE, () => this.openDoctor(record))
  }
  goToConsultDoctorInfo(record: ListedRecord) {
    this.record('countAppointListToDoctorInfo')
    this.hospitals.openIn(String(record.HOSPITAL_ID ?? ''), () => this.openDoctor(record, 1))
  }

  private bookAgain(record: ListedRecord, doctorCode: string | undefined, open: () => void) {
    const { isHospitalFixed, launch, hospital } = injector.get('Current')
    const { HOSPITAL_ID } = record
    if (isHospitalFixed && !isCode(HOSPITAL_ID, launch.hospitalID || hospital.id))
      return this.message.broadcast({
        content: this.text('otherHospital', '当前入口只能预约本院，请在本院选择医生'),
      })
    this.sending.start(() =>
      this.service.bookAgain(
        this.deptOf(record),
        HOSPITAL_ID,
        doctorCode,
        this.screen.whileShown(({ CAN_AGAIN_APPOINT, AGAIN_MESSAGE }) => {
          if (isOn(CAN_AGAIN_APPOINT)) this.hospitals.openBookingIn(String(HOSPITAL_ID ?? ''), open)
          else
            this.message.message({
              content: AGAIN_MESSAGE || this.text('notAgain', '暂时不能预约，请稍后再试'),
            })
        }),
      ),
    )
  }
  private deptOf({ DEPT_CODE, DEPT_NAME, IS_ONLINE }: ListedRecord) {
    return { DEPT_CODE, DEPT_NAME, IS_ONLINE }
  }
  private openDoctor(record: ListedRecord, activeTab = 0) {
    const { HOSPITAL_NAME, DOCTOR_CODE, DOCTOR_NAME } = record
    const SELECT_DEPTGROUPDATA = this.deptOf(record)
    const HOSPITAL_ID = String(record.HOSPITAL_ID)
    this.router.go('doctor_info', {
      doctorInfo: { ...SELECT_DEPTGROUPDATA, HOSPITAL_ID, HOSPITAL_NAME, DOCTOR_CODE, DOCTOR_NAME },
      SELECT_DEPTGROUPDATA,
      activeTab,
    })
  }

  // After the visit

  goToComment(record: ListedRecord) {
    this.record('countGoToComment')
    const { VISIT_STATUS, IS_NEED_VISIT, IS_SUGGEST, IS_SCORE } = record
    if (VISIT_STATUS && !isCode(VISIT_STATUS, 2) && isCode(IS_NEED_VISIT, 0, ''))
      return void this.message.message({
        title: textsOf('commonText')('msgTitle', '消息'),
        content: textsOf('satisfaction_clinic')('jiuZhenHouContent', '您就诊之后才可以评价该医生！'),
      })
    if (isCode(IS_SUGGEST, 2) && isCode(IS_SCORE, 0))
      this.router.go('satisfaction_menu.satisfaction_hospital', { data: record })
    else this.rateDoctor(record)
  }
  goToSeeComment(record: ListedRecord) {
    this.record('countToSeeComment')
    this.rateDoctor(record)
  }
  private rateDoctor(record: ListedRecord) {
    const data = { ...record, TRADE_ORDER_NO: record.REG_ID }
    this.router.go('satisfaction_menu.satisfaction_doctor', { data })
  }

  consultDoctor(record: ListedRecord) {
    this.record('countConsultDoctor')
    this.hospitals.openIn(String(record.HOSPITAL_ID ?? ''), () => {
      const { hospital, patient } = injector.get('Current')
      this.router.go('doctorMessageBoard', {
        paramData: {
          ...record,
          HOSPITAL_ID: hospital.id,
          HOSPITAL_NAME: hospital.name,
          USER_VS_ID: patient.USER_VS_ID,
          OFTEN_NAME: patient.OFTEN_NAME,
        },
      })
    })
  }

  delete(record: ListedRecord) {
    if (!isCode(record.DELET_FLAG, 1)) return
    if (isUnexpired(record, record.REG_DATE))
      return this.message.broadcast({
        content: this.text('notExpired', '未过期的记录暂不支持删除 ，您可在就诊日期之后再操作'),
      })
    this.record('countDelete')
    const { REG_ID, USER_VS_ID = injector.get('Current').patient.USER_VS_ID } = record
    this.message.confirm({
      title: textsOf('commonText')('msgTitle', '消息'),
      about: describe(record),
      content: this.text('sureToDeleteIt', '该记录删除后，将无法恢复。请确认是否删除？'),
      okText: this.text('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk &&
        this.sending.start(() =>
          injector
            .get('AppointmentRegistDetilService')
            .deleteList(REG_ID, USER_VS_ID, this.onChanged, this.onChanged),
        ),
    })
  }
}
