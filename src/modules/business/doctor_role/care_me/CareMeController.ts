/*
 * Pages through the followers of the doctor who is logged in and opens the message board for a
 * chosen one. The controller keeps the rows, the service fetches them, and the chosen row goes
 * along whole as paramData.
 */
import { PagedRows } from '@/common/PagedRows'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CareMeService, type Follower } from './CareMeService'

/** The patients who follow a doctor. */
export class CareMeController extends Scope {
  readonly followers: PagedRows<Follower>

  constructor(
    private readonly router: Router,
    service: CareMeService,
  ) {
    super()
    // The arrow function keeps the service as this; queryDoctorFuns passed bare would lose its
    // http and doctors.
    this.followers = new PagedRows('account', (page, answer) => service.queryDoctorFuns(page, answer))
  }

  open(paramData: Follower) {
    this.router.go('patientInfo.doctorMessageBoard', { paramData })
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.followers.controller')
  .type('controller')
  .name('CareMeController')
  .params(['Router', 'CareMeService'])
  .action((...services) => new CareMeController(...services))
  .build()
