/*
 * Supplies the inherited post list with the posts of all doctors and reloads it when the user
 * comes back to the screen. The parent holds the rows and what can be done with them; this class
 * adds only the source and the refresh. The consultation entry screen extends it and so gets both.
 */
import type { PageAnswer } from '@/common/PagedRows'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorActionService } from '../appointment/AppointmentDoctorActionService'
import { DoctorPosts } from '../appointment/doctor_info/DoctorPosts'
import { ConsultDoctorMainService } from './ConsultDoctorMainService'
import type { DoctorDynamic } from './doctor_post'

/** What all doctors tell their patients, the newest first. */
export class ConsultFamousDoctorController extends DoctorPosts {
  constructor(
    router: Router,
    message: VumoMessageService,
    posts: AppointmentDoctorActionService,
    service: ConsultDoctorMainService,
    listeners: VumoListenerRegister,
  ) {
    super(router, message, posts, service)
    // Looks up the list when it runs, and starts over with a load so that changes made to a post
    // on another screen show up.
    const refresh = () => this.doctorActionList.load()
    // Limited to the way back: an entry forwards does not trigger it.
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: refresh })
  }

  /**
   * Replaces the source of the rows, while paging stays with the parent's list, which passes the
   * page and takes the answer.
   */
  protected loadPosts(page: number, answer: PageAnswer<DoctorDynamic>) {
    this.posts.getFamousAction(page, answer)
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_famous_doctor.controller')
  .type('controller')
  .name('ConsultFamousDoctorController')
  .params([
    'Router',
    'VumoMessageService',
    'AppointmentDoctorActionService',
    'ConsultDoctorMainService',
    'VumoListenerRegister',
  ])
  .action((...services) => new ConsultFamousDoctorController(...services))
  .build()
