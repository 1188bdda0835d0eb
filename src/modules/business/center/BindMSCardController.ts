import { Sending } from '@/common/Sending'
import { Current } from '@/common/Current'
import { Countdown } from '@/common/Countdown'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BindMSCardService, type InsuranceForm } from './BindMSCardService'

const CODE_WAIT = 120

/** Asks for a patient's medical-insurance card, its password and a code. */
export class BindMSCardController extends Scope {
  readonly userInfo: InsuranceForm & { name: string }
  private readonly person: RecordOf<'bindMSCard'>['bindModel']
  readonly countdown = new Countdown()
  readonly sending = new Sending()

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly service: BindMSCardService,
  ) {
    super()
    this.person = router.opened('bindMSCard').bindModel ?? {}
    const name = this.person.OFTEN_NAME ?? ''
    this.userInfo = { name, insuranceCardNum: '', insuranceCardPassword: '', validationNum: '' }
    this.$onDestroy(() => this.countdown.stop())
  }

  getValidateNum() {
    const { userInfo, countdown } = this
    if (!this.has(userInfo.insuranceCardNum, 'writeCardNum', '请输入医保卡号！')) return
    countdown.lock()
    const start = () => !this.$destroyed && countdown.start(CODE_WAIT)
    const release = () => countdown.release()
    this.service.getValidateNum(
      this.person,
      start,
      this.current.hospital.id,
      userInfo.insuranceCardNum,
      release,
    )
  }

  doBindInsuranceCard() {
    const { userInfo, router } = this
    const isComplete =
      this.has(userInfo.insuranceCardNum, 'writeCardNum', '请输入医保卡号！') &&
      this.has(userInfo.insuranceCardPassword, 'writePassword', '请输入密码！') &&
      this.has(userInfo.validationNum, 'writCheckCode', '请输入验证码！')
    if (!isComplete) return
    const leave = () => {
      this.message.broadcast({ content: this.i18n.get('bindMSCard.queryBindStatus', '请稍后查询绑定状态！') })
      // Past the patient's data, to where they were opened from.
      if (this.$isShown) router.back(2)
    }
    this.sending.start(() =>
      this.service.doBindInsuranceCard(this.person, leave, userInfo, this.current.hospital.id),
    )
  }

  private has(value: string, key: string, text: string) {
    if (!value) this.message.broadcast({ content: this.i18n.get(`bindMSCard.${key}`, text) })
    return !!value
  }
}

VumoModule()
  .group('vumo.helvaran.center.bindMSCard.controller')
  .type('controller')
  .name('BindMSCardController')
  .params(['Current', 'Router', 'VumoMessageService', 'VumoI18nService', 'BindMSCardService'])
  .action((...services) => new BindMSCardController(...services))
  .build()
