import type { Code } from '@/common/records'
import type { Point } from '@/common/web_map'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BookingConfirmation } from '../appoint/BookingConfirmation'
import type { BookingSubmission } from '../appoint/BookingConfirmService'
import { proveCard } from '../appoint/booking_questions'
import { AppointmentAutoSignService } from '../appointment/AppointmentAutoSignService'
import { RegistConfirmService } from './RegistConfirmService'

/** Nobody waits longer for a position. */
const PATIENCE = 15000

/** Confirms a registration for today. */
export class RegistConfirmController extends BookingConfirmation {
  appointRuleShow = false
  private position: Promise<Point | null> | null = null

  constructor(
    private readonly service: RegistConfirmService,
    private readonly positions: AppointmentAutoSignService,
  ) {
    super({
      state: 'regist_confirm',
      service,
      rules: {
        hidesFreeAppointment: false,
        hidesFreeRegistration: true,
        paysAppointment: false,
        paysRegistration: true,
        casebook: true,
        virtualCards: true,
        newCardAddress: true,
        cardPassword: false,
        costBearer: false,
        birthNumber: true,
        addresses: true,
        childrenNotice: true,
        extraPayNotice: true,
        distance: true,
        delivery: false,
        cardBalanceNotice: false,
      },
      asksSettingsFirst: false,
      virtualCardType: '3',
      videoFailed: '网络科室挂号失败！',
    })
  }

  get pageTitle() {
    return this.text('title', '确认挂号信息')
  }
  get subTitle() {
    return undefined
  }
  get action() {
    return this.text('confirm', '确认挂号')
  }
  get rules() {
    return [
      this.text('appointRuleOne', '预约成功，请按照短信指引前往医院就诊'),
      this.text('appointRuleTwo', '实名信息预约，就诊者信息不符将无法取号就医'),
    ]
  }
  showAppointRule() {
    this.appointRuleShow = !this.appointRuleShow
  }

  /** Some departments register only people who are at the hospital. */
  protected override async mayBook() {
    const { SIGN_RANGE, LIMIT_ALERT, RANGE_LIMIT_DEPT } = this.reads('distance')
    const isLimited = String(RANGE_LIMIT_DEPT ?? '')
      .split(',')
      .includes(this.dept.DEPT_CODE ?? '')
    if (!isLimited || !LIMIT_ALERT || !SIGN_RANGE) return true
    const isNear = this.isWithin(SIGN_RANGE, await (this.position ??= this.locate()))
    if (isNear) return true
    // Asked anew next time: the patient may have come nearer, or have allowed it.
    this.position = null
    if (!this.$isShown) return false
    this.message.message({
      title: '温馨提示',
      content:
        isNear === null
          ? '该科室挂号需要获取您的当前位置，请先在系统设置中打开当前应用获取定位的权限!'
          : String(LIMIT_ALERT),
      okText: '知道了',
    })
    return false
  }

  /** `range` is "longitude,latitude-metres"; null when a position is missing. */
  private isWithin(range: Code, here: Point | null) {
    const [place, radius] = String(range).split('-')
    const [longitude, latitude] = place.split(',')
    if (!longitude || !latitude || !radius || !here) return null
    const distance = this.positions.getGreatCircleDistance(latitude, longitude, here.latitude, here.longitude)
    return distance < 0 ? null : distance < parseInt(radius)
  }

  private locate() {
    return new Promise<Point | null>((resolve) => {
      setTimeout(() => resolve(null), PATIENCE)
      this.positions.getlocation(
        (longitude, latitude) => resolve({ longitude: Number(longitude), latitude: Number(latitude) }),
        () => resolve(null),
      )
    })
  }

  protected async book() {
    const { submission, fees } = this
    const { expenses } = fees
    const { postdata } = submission
    const order: BookingSubmission = {
      ...submission,
      IS_ONLINE: this.isNetworkDept ? '1' : '0',
      EXPENSE_DETAIL: expenses.length ? JSON.stringify(expenses) : undefined,
    }
    const proven = await proveCard(this, postdata)
    if (!proven) return
    order.postdata = proven
    const reply = await this.post.send('regist', order, (on) => this.service.confirmRegist(order, on))
    if (!reply) return
    if (reply.businessType === 'REGIST_NOPAY')
      return this.showResult({ HOSPITAL_ID: order.hospitalID, REG_ID: reply.REG_ID })
    const { HID, CLINIC_DURATION } = postdata
    this.pay(order, reply, {
      kind: 'registration',
      ROUTER: 'regist_doctorSchedule',
      HID,
      CLINIC_DURATION,
    })
  }
}

VumoModule()
  .group('vumo.helvaran.regist.regist_registConfirm.controller')
  .type('controller')
  .name('RegistConfirmController')
  .params(['RegistConfirmService', 'AppointmentAutoSignService'])
  .action((...services) => new RegistConfirmController(...services))
  .build()
