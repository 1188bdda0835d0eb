import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { HealthInformation } from './archive'
import { HealthArchive } from './HealthArchive'

/** What a person has gone through. */
export class MyHealthInformationService {
  constructor(private readonly archive: HealthArchive) {}

  getMyHealthInfo(onReply: OnReply<HealthInformation>, onError: () => void) {
    this.archive.ask('getMyHealthInfoAction', this.archive.identity, onReply, onError)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MyHealthInformationService: MyHealthInformationService
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.my.health.information.service')
  .type('service')
  .name('MyHealthInformationService')
  .params(['HealthArchive'])
  .action((archive) => new MyHealthInformationService(archive))
  .build()
