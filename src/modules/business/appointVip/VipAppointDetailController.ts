import { onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { VipOrderRecord } from './vip_order'

/** One VIP visit that was asked for, also right after that. */
export class VipAppointDetailController extends Scope {
  readonly vipDetailData: VipOrderRecord | undefined

  constructor(router: Router) {
    super()
    this.vipDetailData = router.opened('vip_appoint_detail').VIP_APPOINT_INFO
    onBack(() => void router.go('vip_appoint_record'))
  }
}

VumoModule()
  .group('vumo.helvaran.vip.appoint.detail.controller')
  .type('controller')
  .name('VipAppointDetailController')
  .params(['Router'])
  .action((router) => new VipAppointDetailController(router))
  .build()
