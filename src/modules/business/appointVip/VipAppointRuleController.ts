import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The terms of whoever finds the day. */
export class VipAppointRuleController extends Scope {
  readonly VIP_APPOINT_TERM: string

  constructor(router: Router) {
    super()
    this.VIP_APPOINT_TERM = router.opened('vip_appoint_rule').VIP_APPOINT_TERM ?? ''
  }
}

VumoModule()
  .group('vumo.helvaran.vip.appoint.rule.controller')
  .type('controller')
  .name('VipAppointRuleController')
  .params(['Router'])
  .action((router) => new VipAppointRuleController(router))
  .build()
