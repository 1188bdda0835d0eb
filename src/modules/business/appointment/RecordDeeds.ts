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
import { type AppointRegistRecord, describeVisit, isRatedTooEarly, isUnexpired } from './booked_record'

const deptOf = ({ DEPT_CODE, DEPT_NAME, IS_ONLINE }: AppointRegistRecord) => ({
  DEPT_CODE,
  DEPT_NAME,
  IS_ONLINE,
})

/** What patients do about a booked record, on whichever screen it is: book once more, ask the doctor, rate, delete. */
export class RecordDeeds extends Live {
  readonly sending = new Sending()

  constructor(
    protected readonly screen: Scope,
    private readonly page: string,
  ) {
    super()
  }

  protected get router() {
    return injector.get('Router')
  }
  protected get message() {
    return injector.get('VumoMessageService')
  }
  protected get hospitals() {
    return injector.get('HospitalSwitchService')
  }
  protected record(element: string) {
    injector.get('OperationMonitor').record(element, this.page)
  }

  /** In the same department. */
  reappoint(record: AppointRegistRecord) {
    this.record('countReappoint')
    this.bookAgain(record, undefined, () =>
      this.router.go('appointment_doctor', { SELECT_DEPTGROUPDATA: deptOf(record) }),
    )
  }
  /** With the same doctor. */
  againAppoint(record: AppointRegistRecord) {
    this.record('countAgainAppoint')
    const { isHospitalFixed, launch, hospital } = injector.get('Current')
    if (isHospitalFixed && !isCode(record.HOSPITAL_ID, launch.hospitalID || hospital.id)) {
      const content = textsOf('appointment_regist_list')(
        'otherHospital',
        '当前入口只能预约本院，请在本院选择医生',
      )
      return this.message.broadcast({ content })
    }
    this.bookAgain(record, record.DOCTOR_CODE, () => this.openDoctor(record))
  }
  private bookAgain(record: AppointRegistRecord, doctorCode: string | undefined, open: () => void) {
    const { HOSPITAL_ID } = record
    const answer = ({
      CAN_AGAIN_APPOINT,
      AGAIN_MESSAGE,
    }: {
      CAN_AGAIN_APPOINT?: unknown
      AGAIN_MESSAGE?: string
    }) => {
      if (isOn(CAN_AGAIN_APPOINT)) return this.hospitals.openBookingIn(String(HOSPITAL_ID ?? ''), open)
      const unknown = textsOf('appointment_regist_list')('notAgain', '暂时不能预约，请稍后再试')
      this.message.message({ content: AGAIN_MESSAGE || unknown })
    }
    this.sending.start(() =>
      injector.get('AppointmentRegistListService').bookAgain(deptOf(record), HOSPITAL_ID, doctorCode, answer),
    )
  }

  /** The doctor's page, where questions are answered online. */
  openConsultation(record: AppointRegistRecord) {
    this.hospitals.openIn(String(record.HOSPITAL_ID ?? ''), () => this.openDoctor(record, 1))
  }
  private openDoctor(record: AppointRegistRecord, activeTab = 0) {
    const { HOSPITAL_NAME, DOCTOR_CODE, DOCTOR_NAME } = record
    const SELECT_DEPTGROUPDATA = deptOf(record)
    const HOSPITAL_ID = String(record.HOSPITAL_ID)
    this.router.go('doctor_info', {
      doctorInfo: { ...SELECT_DEPTGROUPDATA, HOSPITAL_ID, HOSPITAL_NAME, DOCTOR_CODE, DOCTOR_NAME },
      SELECT_DEPTGROUPDATA,
      activeTab,
    })
  }

  /** Once the patient has been there. */
  goToComment(record: ListedRecord) {
    this.record('countGoToComment')
    if (isRatedTooEarly(record))
      return void this.message.message({
        title: textsOf('commonText')('msgTitle', '消息'),
        content: textsOf('satisfaction_clinic')('jiuZhenHouContent', '您就诊之后才可以评价该医生！'),
      })
    if (isCode(record.IS_SUGGEST, 2) && isCode(record.IS_SCORE, 0))
      this.router.go('satisfaction_menu.satisfaction_hospital', { data: record })
    else this.rateDoctor(record)
  }
  rateDoctor(record: AppointRegistRecord) {
    const data = { ...record, TRADE_ORDER_NO: record.REG_ID }
    this.router.go('satisfaction_menu.satisfaction_doctor', { data })
  }

  /** `onLost`: nobody can say whether it was deleted. */
  deleteRecord(record: AppointRegistRecord, onDone: () => void, onLost?: () => void) {
    const text = textsOf('appointment_regist_deti')
    if (isUnexpired(record, record.REG_DATE))
      return this.message.broadcast({
        content: text('notExpired', '未过期的记录暂不支持删除 ，您可在就诊日期之后再操作'),
      })
    this.record('countDelete')
    const { USER_VS_ID = injector.get('Current').patient.USER_VS_ID } = record
    this.message.confirm({
      title: text('sms', '消息'),
      about: describeVisit(record),
      content: text('sureToDeleteIt', '该记录删除后，将无法恢复。请确认是否删除？'),
      okText: text('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk &&
        injector.get('AppointmentRegistDetilService').deleteList({ ...record, USER_VS_ID }, onDone, onLost),
    })
  }
}
