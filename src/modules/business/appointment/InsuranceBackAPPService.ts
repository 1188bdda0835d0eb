import type { InsuranceUserInfo } from '@/app/launch_address'
import type { TransitScreen } from '@/common/TransitScreen'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ChannelEntryService, type OnChannelReply } from './ChannelEntryService'

/** Asks the server where to send who came back from an insurance page. */
export class InsuranceBackAPPService {
  constructor(private readonly channels: ChannelEntryService) {}

  insuranceBackAPP(identity: InsuranceUserInfo, onDone: OnChannelReply, screen: TransitScreen) {
    this.channels.ask('insuranceBackAppLogin', identity, onDone, screen)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    InsuranceBackAPPService: InsuranceBackAPPService
  }
}

VumoModule()
  .group('vumo.helvaran.insurancebackapp.service')
  .type('service')
  .name('InsuranceBackAPPService')
  .params(['ChannelEntryService'])
  .action((channels) => new InsuranceBackAPPService(channels))
  .build()
