import { Current } from '@/common/Current'
import { onBack } from '@/common/navigation'
import { PagedRows } from '@/common/PagedRows'
import { HospitalSwitchService } from '@/modules/business/hospital/HospitalSwitchService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { VipOrderRecord } from './vip_order'
import { VipAppointRecordService } from './VipAppointRecordService'

/** The VIP visits that the patient has asked for. */
export class VipAppointRecordController extends Scope {
  orders!: PagedRows<VipOrderRecord>
  private isSame = () => false

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly service: VipAppointRecordService,
    private readonly hospitals: HospitalSwitchService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.enter()
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.enter() })
    onBack(() => void router.go('center->MAIN_TAB'))
  }

  /** Another patient's or hospital's orders begin afresh. */
  private enter() {
    if (this.isSame()) return
    const { user, patient, hospital } = this.current
    this.isSame = this.current.mark('user', 'patient', 'hospital')
    const whose = { USER_ID: user.USER_ID, USER_VS_ID: patient.USER_VS_ID, HOSPITAL_ID: hospital.id }
    this.orders = new PagedRows('todo', (page, answer) =>
      patient.USER_VS_ID ? this.service.getVipRecordList(whose, page, answer) : answer.rows([], true),
    )
    this.orders.load()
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
  .params(['Router', 'Current', 'VipAppointRecordService', 'HospitalSwitchService', 'VumoListenerRegister'])
  .action((...services) => new VipAppointRecordController(...services))
  .build()
