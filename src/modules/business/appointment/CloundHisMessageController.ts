import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What a notice says of a deposit that runs low. */
interface LowDeposit {
  patientName?: string
  hospitalName?: string
  /** Yuan: the least that should be left, all that was paid in, all that was spent, what is left. */
  paramValue?: string
  balance?: string
  amt?: string
  debt?: string
  cutOffDate?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    clound_his_message: { MESSAGE: LowDeposit }
  }
}

/** Tells relatives that a deposit runs low. */
export class CloundHisMessageController extends Scope {
  readonly MESSAGE: string

  constructor(router: Router) {
    super()
    const { patientName, cutOffDate, hospitalName, paramValue, balance, amt, debt } =
      router.opened('clound_his_message').MESSAGE ?? {}
    this.MESSAGE = patientName
      ? `您好，${patientName}，截止${cutOffDate}，您在${hospitalName}的住院预交金已不足${paramValue}元，请您及时缴纳预交金（您住院期间共缴纳预交金${balance}元，共花费${amt}元，预交金余额为${debt}元）。`
      : ''
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.clound.his.message.controller')
  .type('controller')
  .name('CloundHisMessageController')
  .params(['Router'])
  .action((...services) => new CloundHisMessageController(...services))
  .build()
