/*
 * Registers the shared list of unread messages for the patient's side; the bare import runs the
 * board service's module, whose name `.params` relies on.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import '@/modules/business/interaction/board/BoardService'
import { UnreadScreen } from '@/modules/business/interaction/board/UnreadScreen'

VumoModule()
  .group('vumo.helvaran.interaction.unread.controller')
  .type('controller')
  .name('UnreadMessageController')
  .params(['Router', 'BoardService'])
  .action((...services) => new UnreadScreen(...services, 'patient'))
  .build()
