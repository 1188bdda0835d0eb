import { leaveScreen } from '@/common/navigation'
import { Scope } from '@/screen_framework/scope'
import { VumoDeviceMsgService } from '@/vumo_framework/device/VumoDeviceMsgService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ChangePhoneService } from './ChangePhoneService'

/** Moves the account to another phone number. */
export class ChangePhoneController extends Scope {
  user = { phone: '', checkCode: '' }

  constructor(
    listeners: VumoListenerRegister,
    private readonly messageReader: VumoDeviceMsgService,
    readonly service: ChangePhoneService,
  ) {
    super()
    listeners.regist({ focus: 'change_phone', when: 'BEFORE_LEAVE', action: () => service.clearTask() })
  }

  getValiteCode() {
    this.service.getCodeByPhone(this.user.phone)
    this.messageReader.getMessage((code) => (this.user.checkCode = code))
  }
  submit() {
    const { phone, checkCode } = this.user
    this.service.requestChangePhone(phone, checkCode, () => void leaveScreen())
  }
}

VumoModule()
  .group('vumo.helvaran.login.change_phone.controller')
  .type('controller')
  .name('ChangePhoneController')
  .params(['VumoListenerRegister', 'VumoDeviceMsgService', 'ChangePhoneService'])
  .action((...services) => new ChangePhoneController(...services))
  .build()
