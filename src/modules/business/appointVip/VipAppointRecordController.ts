import { onBack } from '@/common/navigation'
import { PagedRows } from '@/common/PagedRows'
import { HospitalSwitchService } from '@/modules/business/hospital/HospitalSwitchService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { VipOrderRecord } from './vip_order'
import { VipAppointRecordService } from './VipAppointRecordService'

/** The VIP visits that the patient has asked for. */
export class VipAppointRecordController extends Scope {
  readonly orders: PagedRows<VipOrderRecord>

  constructor(
    private readonly router: Router,
    service: VipAppointRecordService,
    private readonly hospitals: HospitalSwitchService,
  ) {
    super()
    this.orders = new PagedRows('person', (page, answer) => service.getVipRecordList(page, answer))
    this.orders.load()
    onBack(() => void router.go('center->MAIN_TAB'))
  }

  goVipAppointDetail(VIP_APPOINT_INFO: VipOrderRecord) {
    this.router.go('vip_appoint_detail', { VIP_APPOINT_INFO })
  }

  /** The same once more, on another day. */
  vipReappoint({ REG_DATE: _, ...order }: VipOrderRecord) {
    this.hospitals.openIn(order.HOSPITAL_ID, () =>
      this.router.go('vip_confirm_appoint', { DOCTOR_TOTAL_INFO: order }),
    )
  }

  goToDoctorInfo(order: VipOrderRecord) {
    const { DEPT_CODE, DEPT_NAME, IS_INVENTED_DEPT } = order
    this.hospitals.openBookingIn(order.HOSPITAL_ID, () =>
      this.router.go('doctor_info', {
        doctorInfo: order,
        SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME, IS_INVENTED_DEPT },
      }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.vip.appoint.record.controller')
  .type('controller')
  .name('VipAppointRecordController')
  .params(['Router', 'VipAppointRecordService', 'HospitalSwitchService'])
  .action((...services) => new VipAppointRecordController(...services))
  .build()
