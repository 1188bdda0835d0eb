import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The message tab. */
export class MessageService extends Live {
  /** The part that the tab opens on; 0: the sessions. */
  menuTabFlag = 0
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MessageService: MessageService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.message.service')
  .type('service')
  .name('MessageService')
  .action(() => new MessageService())
  .build()
