/*
 * Registers the shared ThreadScreen as a controller, built from the three injected services in the
 * order of params, with 'doctor' as its last argument.
 */
import '@/modules/business/interaction/board/BoardService'
import { ThreadScreen } from '@/modules/business/interaction/board/ThreadScreen'
import { VumoModule } from '@/vumo_framework/VumoModule'

VumoModule()
  .group('vumo.helvaran.doctor_role.thread.controller')
  .type('controller')
  .name('DoctorUnreadMessageDetailController')
  .params(['Router', 'BoardService', 'VumoMessageService'])
  .action((...services) => new ThreadScreen(...services, 'doctor'))
  .build()
