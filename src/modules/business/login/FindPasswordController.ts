import { CenterUtilService } from '@/modules/business/center/CenterUtilService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoDeviceMsgService } from '@/vumo_framework/device/VumoDeviceMsgService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FindPasswordService } from './FindPasswordService'

/** Sets a new password for a registered phone. */
export class FindPasswordController extends Scope {
  userInfo = { phoneNum: '', loginNum: '', newPassword: '', userName: '' }
  isNeedNameCheck = false

  constructor(
    router: Router,
    listeners: VumoListenerRegister,
    private readonly messageReader: VumoDeviceMsgService,
    private readonly checks: CenterUtilService,
    private readonly i18n: VumoI18nService,
    readonly service: FindPasswordService,
  ) {
    super()
    this.userInfo.phoneNum = router.opened('find_password').phone ?? ''
    listeners.regist({ focus: 'find_password', when: 'BEFORE_LEAVE', action: () => service.clearTask() })
  }

  getValiteCode() {
    this.isNeedNameCheck = false
    this.service.getValiteCode(this.userInfo.phoneNum, () => (this.isNeedNameCheck = true))
    this.messageReader.getMessage((code) => (this.userInfo.loginNum = code))
  }

  submit() {
    const { checks, userInfo, isNeedNameCheck } = this
    if (!checks.validateMobil(userInfo.phoneNum) || !checks.validatePassWord(userInfo.newPassword)) return
    if (!checks.validateCheckCode(userInfo.loginNum)) return
    const noName = this.i18n.get('new_password.changPassFail', '用户名不能为空')
    if (isNeedNameCheck && !checks.isDataBlankAndHint(userInfo.userName, noName)) return
    this.service.resetPassword({
      ...userInfo,
      userName: isNeedNameCheck ? userInfo.userName.trim() : undefined,
    })
  }
}

VumoModule()
  .group('vumo.helvaran.login.find_password.controller')
  .type('controller')
  .name('FindPasswordController')
  .params([
    'Router',
    'VumoListenerRegister',
    'VumoDeviceMsgService',
    'CenterUtilService',
    'VumoI18nService',
    'FindPasswordService',
  ])
  .action((...services) => new FindPasswordController(...services))
  .build()
