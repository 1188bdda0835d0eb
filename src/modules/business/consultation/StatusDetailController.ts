import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorActionService } from '../appointment/AppointmentDoctorActionService'
import { DoctorPosts } from '../appointment/doctor_info/DoctorPosts'
import { ConsultDoctorMainService } from './ConsultDoctorMainService'
import type { DoctorDynamic } from './doctor_post'

/** One post with its comments. */
export class StatusDetailController extends DoctorPosts {
  /** Nothing after a reload. */
  readonly post?: DoctorDynamic

  constructor(
    router: Router,
    message: VumoMessageService,
    posts: AppointmentDoctorActionService,
    service: ConsultDoctorMainService,
  ) {
    super(router, message, posts, service)
    this.post = router.opened('status_detail').action
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.status_detail.controller')
  .type('controller')
  .name('StatusDetailController')
  .params(['Router', 'VumoMessageService', 'AppointmentDoctorActionService', 'ConsultDoctorMainService'])
  .action((...services) => new StatusDetailController(...services))
  .build()
