import dayjs from 'dayjs'
import { now } from '@/common/dates'
import { isYes } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { HospitalSwitchService } from '@/modules/business/hospital/HospitalSwitchService'
import { leaveScreen } from '@/common/navigation'
import { isNothing, patientOf } from '@/modules/business/payment/pay_order'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { UnansweredService } from '@/common/UnansweredService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type SentOrder, VipAppointRecordService } from './VipAppointRecordService'
import { VipConfirmAppointService } from './VipConfirmAppointService'
import { daysOf, type VipOrderRecord } from './vip_order'

const STATE = 'vip_confirm_appoint'
const WRONG_ORDER = '就诊结束日期必须大于就诊起始日期'

/** Asks for a visit to a doctor on some day within a time that suits the patient. */
export class VipConfirmAppointController extends Scope {
  readonly opened: Partial<Opened['vip_confirm_appoint']>
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly service: VipConfirmAppointService,
    private readonly records: VipAppointRecordService,
    private readonly unanswered: UnansweredService,
    private readonly hospitals: HospitalSwitchService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened(STATE)
    this.opened.DATE_SELECT ??= { START_DATE: '', END_DATE: '', IS_AGREE: false }
    listeners.regist({ when: 'HARDWARE_BACK', action: ({ stopAction }) => stopAction() })
    // The user may have been at another hospital since.
    listeners.regist({
      when: 'ENTER',
      direction: 'both',
      action: () => this.goToHospital(() => {}),
    })
  }

  get doctor() {
    return this.opened.DOCTOR_TOTAL_INFO
  }
  get choice() {
    return this.opened.DATE_SELECT!
  }
  get amount() {
    return this.doctor?.AMOUNT ?? this.doctor?.VIP_FEE ?? ''
  }

  private goToHospital(open: () => void) {
    this.hospitals.openIn(this.doctor?.HOSPITAL_ID, open, leaveScreen)
  }

  /** `date` as "YYYY/MM/DD"; a start after the end, or the other way round, is not taken. */
  chooseDate(end: 'START_DATE' | 'END_DATE', date: string) {
    if (this.sending.isBusy) return
    const { choice } = this
    const { START_DATE, END_DATE }: typeof choice = { ...choice, [end]: date }
    if (dayjs(date).isBefore(now(), 'day')) this.tell('past', '就诊日期不能早于今天', end)
    else if (START_DATE && END_DATE && START_DATE > END_DATE) this.tell('dateOrder', WRONG_ORDER, end)
    else choice[end] = date
  }

  /** The gate lets some partners' users pass without a login or a patient. */
  changepatient() {
    if (this.sending.isBusy) return
    const { router, current, opened } = this
    if (!current.isLoggedIn)
      return void router.go('login', { target: { state: STATE, record: { ...opened } } })
    router.go('custom_patient', { onChosen: () => void router.returnTo(STATE) })
  }
  goSeeRule() {
    this.router.go('vip_appoint_rule', { VIP_APPOINT_TERM: this.doctor?.VIP_APPOINT_TERM ?? '' })
  }

  private tell(key: string, text: string, field?: 'START_DATE' | 'END_DATE') {
    this.message.broadcast({ content: textsOf(STATE)(key, text), field })
  }

  vipAppointConfirm() {
    const { START_DATE, END_DATE, IS_AGREE } = this.choice
    const { doctor, current } = this
    if (!START_DATE) return this.tell('noStart', '请选择就诊开始日期', 'START_DATE')
    if (!END_DATE) return this.tell('noEnd', '请选择就诊结束日期', 'END_DATE')
    if (START_DATE > END_DATE) return this.tell('dateOrder', WRONG_ORDER, 'END_DATE')
    if (!IS_AGREE) return this.tell('noAgree', '请先阅读并确认用户条款')
    if (!doctor || !current.isLoggedIn || !current.patient.USER_VS_ID) return this.changepatient()
    if (doctor.HOSPITAL_ID && !this.hospitals.isCurrent(doctor.HOSPITAL_ID))
      return this.goToHospital(() => {})
    if (this.sending.isBusy) return
    const release = this.sending.hold()
    void this.order(doctor).finally(release)
  }

  /** Sends it once; what became of an order without an answer is looked up among the patient's. */
  private async order(doctor: VipOrderRecord) {
    const { amount, current, choice, records } = this
    const { user, patient, hospital } = current
    const { USER_ID } = user
    const { USER_VS_ID } = patient
    const { DEPT_CODE, DOCTOR_CODE } = doctor
    const days = { REG_DATE_START: choice.START_DATE, REG_DATE_END: choice.END_DATE }
    const order = {
      ...days,
      AMOUNT: amount,
      PATIENT_NAME: patient.OFTEN_NAME,
      ID_NO: patient.ID_NO,
      PHONE_NUMBER: patient.PHONE,
      ...{ USER_ID, USER_VS_ID },
    }
    const isFree = isNothing(amount)
    const { reply, found } = await this.unanswered.send(
      ['vip', USER_VS_ID, hospital.id, DEPT_CODE, DOCTOR_CODE, days.REG_DATE_START, days.REG_DATE_END],
      { ...days, ...{ USER_ID, USER_VS_ID, DEPT_CODE, DOCTOR_CODE }, HOSPITAL_ID: hospital.id },
      {
        send: async () => {
          const reply = await this.service.vipConfirmAppointPay({ hospitalID: hospital.id, doctor, ...order })
          // Nobody can pay an order without its number.
          return isYes(reply) && !isFree && !reply.data?.OUT_TRADE_NO ? null : reply
        },
        look: (sent: SentOrder) => records.find(sent),
      },
    )
    if (!reply) return this.showFound(found)
    if (!isYes(reply)) return
    const { id: HOSPITAL_ID, name: HOSPITAL_NAME } = hospital
    const ordered = { ...doctor, ...order, HOSPITAL_ID, HOSPITAL_NAME, STATUS: '0', STATUS_DESC: '待处理' }
    if (isFree) return this.showFound(ordered)
    // What is not paid for is not ordered.
    if (!this.$isShown) return
    const payData = {
      kind: 'vip' as const,
      patient: patientOf(order),
      about: [patient.OFTEN_NAME, daysOf(ordered), doctor.DEPT_NAME, doctor.DOCTOR_NAME]
        .filter(Boolean)
        .join(' '),
      record: ordered,
      AMOUNT: amount,
      hospitalID: hospital.id,
      C_REG_ID: reply.ORDER_NO,
      TRADE_NO: reply.data?.OUT_TRADE_NO,
      MARK_DESC: 'VIP预约',
      MARK_DETAIL: '服务费',
    }
    this.router.go('payOrder', { payData })
  }

  /** Null: it has not arrived; undefined: nobody knows. */
  private showFound(order: VipOrderRecord | null | undefined) {
    if (order && this.$isShown) return void this.router.go('vip_appoint_detail', { VIP_APPOINT_INFO: order })
    if (order) return this.tell('orderedMeanwhile', 'VIP预约已提交，请到VIP预约中查看')
    if (order === null)
      return this.message.refused(null, textsOf(STATE)('notOrdered', '刚才没有提交成功，请重新提交'))
    if (!this.$isShown) return
    const text = textsOf(STATE)
    this.message.confirm({
      content: text('unclear', '网络中断，还不知道是否提交成功。请先查看预约记录，不要重复提交。'),
      okText: text('seeRecords', '查看记录'),
      onSelect: (isOk) => isOk && this.router.go('vip_appoint_record'),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.vip.confirm.appoint.controller')
  .type('controller')
  .name('VipConfirmAppointController')
  .params([
    'Router',
    'Current',
    'VumoMessageService',
    'VipConfirmAppointService',
    'VipAppointRecordService',
    'UnansweredService',
    'HospitalSwitchService',
    'VumoListenerRegister',
  ])
  .action((...services) => new VipConfirmAppointController(...services))
  .build()
