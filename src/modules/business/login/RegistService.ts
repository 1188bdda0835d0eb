import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Timer } from '@/vumo_framework/VumoUtilsService'

/** What the registration form of a hospital asks for. */
export interface RegistSwitches {
  isCheckMsg?: boolean
  isGuideShow?: boolean
  isRemarkShow?: boolean
}

/** Whether a phone belongs to an account already; the flags stand in `data` or beside it. */
export interface PhoneState {
  isRegist?: Code | boolean
  isGreaterThanNinety?: Code | boolean
}

/** Registration requests, and what the screens around a registration hand each other. */
export class RegistService extends Live {
  /** The phone whose account is to be reclaimed. */
  IS_PHONE_NUMBER?: string
  /** 1: the next code is asked for without looking whether the phone is registered. */
  NORMAL_PROCESS = 0
  APPOINTMENT_REGISTER?: unknown
  /** `voiceCode` 1: the next code comes by a call; `isCountdown` 1: its reply starts the lock. */
  voiceCode = { voiceCode: 0, isCountdown: 0 }
  /** Seconds until another call may be asked for. */
  timeCtrl = 0
  isTimer = 0
  timer?: Timer
  second = -1
  task?: Timer
  isAutoInput?: string

  /** Asks which fields the current hospital's form has. */
  isShow(record: RegistSwitches) {}
  /** Checks the terms and the phone, then asks the server whether the phone is registered. */
  mobilePhoneNumberIsInvalid(
    phone: string,
    screen: { userInfo: { isAgree?: unknown } },
    onReply: (reply: ServerResult<PhoneState | null> & PhoneState) => void,
  ) {}
  /** Tells where the new account's app came from. */
  getUMengInfo(account: { USER_CODE?: string }) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RegistService: RegistService
  }
}

VumoModule()
  .group('vumo.helvaran.login.regist.service')
  .type('service')
  .name('RegistService')
  .action(() => new RegistService())
  .build()
