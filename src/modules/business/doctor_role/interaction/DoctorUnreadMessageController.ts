/*
 * Registers the shared UnreadScreen as a controller; the action appends 'doctor' to the injected
 * services, so the screen is built for that role.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import '@/modules/business/interaction/board/BoardService'
import { UnreadScreen } from '@/modules/business/interaction/board/UnreadScreen'

VumoModule()
  .group('vumo.helvaran.doctor_role.unread.controller')
  .type('controller')
  .name('DoctorUnreadMessageController')
  .params(['Router', 'BoardService'])
  .action((...services) => new UnreadScreen(...services, 'doctor'))
  .build()
