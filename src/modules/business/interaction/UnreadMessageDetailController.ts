/*
 * Registers the shared thread page for the patient's side, which is fixed by the last argument;
 * the bare import makes sure the board service's module has run.
 */
import '@/modules/business/interaction/board/BoardService'
import { ThreadScreen } from '@/modules/business/interaction/board/ThreadScreen'
import { VumoModule } from '@/vumo_framework/VumoModule'

VumoModule()
  .group('vumo.helvaran.interaction.thread.controller')
  .type('controller')
  .name('UnreadMessageDetailController')
  .params(['Router', 'BoardService', 'VumoMessageService'])
  .action((...services) => new ThreadScreen(...services, 'patient'))
  .build()
