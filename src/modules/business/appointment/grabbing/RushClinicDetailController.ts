import { textsOf } from '@/common/text'
import { Sending } from '@/common/Sending'
import { injector } from '@/screen_framework/injector'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { kindOf } from './rush_record'
import { RushRecordScreen } from './RushRecordScreen'
import { nameOf, openWatchedDoctor } from './watched_doctor'

/** One reminder or automatic grab: how it stands and what can be done about it. */
export class RushClinicDetailController extends RushRecordScreen {
  readonly sending = new Sending()

  constructor() {
    // Of a grab that failed and one that is over.
    super('rush_clinic_detail')
  }

  /** There is a number to book. */
  goDoctorInfo() {
    openWatchedDoctor(this.record)
  }

  /** It begins once its prepayment is there. */
  get isDue() {
    return Number(this.record.PAY_TIME) > 0
  }
  goToPay() {
    this.router.go('waiting_for_payment_detail', { DOCTOR_INFO: this.opened.DOCTOR_INFO })
  }

  cancelRush() {
    const { record } = this
    const text = textsOf('rush_clinic_detail')
    const cancel = () =>
      this.sending.start(() =>
        injector.get('AddClinicManagementService').cancelRush(record, () => this.load()),
      )
    this.message.confirm({
      title: text('sms', '消息'),
      about: nameOf(record),
      content: text('outTime', '取消后将不能为您抢该医生的号，请问是否确认？'),
      okText: kindOf(record) ? text('stop', '取消抢号') : text('stopReminder', '取消提醒'),
      cancelText: text('goOn', '继续等待'),
      isLoss: true,
      onSelect: (isOk) => isOk && cancel(),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.rush_clinic_detail.controller')
  .type('controller')
  .name('RushClinicDetailController')
  .action(() => new RushClinicDetailController())
  .build()
