import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorDynamic } from './doctor_post'
import { ConsultDoctorMainService, type NewAction } from './ConsultDoctorMainService'

/** What was written about doctors' posts since the user last looked. */
export class NewActionsController extends Scope {
  readonly actions: NewAction[]

  constructor(
    private readonly router: Router,
    private readonly service: ConsultDoctorMainService,
  ) {
    super()
    this.actions = router.opened('new_actions').actions?.commentAndReplyRecords ?? []
  }

  open({ doctorDynamics }: NewAction) {
    if (!doctorDynamics) return
    const open = (action: DoctorDynamic) => this.router.go('status_detail', { action })
    this.service.getDynamicDetail(doctorDynamics.id, open)
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.new_actions.controller')
  .type('controller')
  .name('NewActionsController')
  .params(['Router', 'ConsultDoctorMainService'])
  .action((...services) => new NewActionsController(...services))
  .build()
