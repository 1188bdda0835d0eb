import type { InsuranceUserInfo } from '@/app/launch_address'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ChannelEntryService, type OnChannelReply } from './ChannelEntryService'

/** Asks the server where to send who came back from an insurance page. */
export class InsuranceBackAPPService {
  constructor(private readonly channels: ChannelEntryService) {}

  insuranceBackAPP(identity: InsuranceUserInfo, onDone: OnChannelReply, onFail?: () => void) {
    this.channels.ask('insuranceBackAppLogin', identity, onDone, onFail)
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
