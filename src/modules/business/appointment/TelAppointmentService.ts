import type { TelUserInfo } from '@/app/launch_address'
import type { TransitScreen } from '@/common/TransitScreen'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ChannelEntryService, type OnChannelReply } from './ChannelEntryService'

/** Asks the server where to send who came by the telephone-appointment channel. */
export class TelAppointmentService {
  constructor(private readonly channels: ChannelEntryService) {}

  telAppointRedict(identity: TelUserInfo, onDone: OnChannelReply, screen: TransitScreen) {
    this.channels.ask('telAppointLogin', identity, onDone, screen)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    TelAppointmentService: TelAppointmentService
  }
}

VumoModule()
  .group('vumo.helvaran.telappointment.service')
  .type('service')
  .name('TelAppointmentService')
  .params(['ChannelEntryService'])
  .action((channels) => new TelAppointmentService(channels))
  .build()
