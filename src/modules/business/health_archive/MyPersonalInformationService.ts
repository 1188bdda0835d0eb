import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { PersonalInformation } from './archive'
import { HealthArchive } from './HealthArchive'

/** Who a person is. */
export class MyPersonalInformationService {
  constructor(private readonly archive: HealthArchive) {}

  getPersonalInfo(onReply: OnReply<PersonalInformation>, onError: () => void) {
    const { idCardNo, name, phoneNumber } = this.archive.identity
    this.archive.ask('getPersonalInfoActionC', { idCardNo, name, phoneNumber }, onReply, onError)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MyPersonalInformationService: MyPersonalInformationService
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.my.personal.information.service')
  .type('service')
  .name('MyPersonalInformationService')
  .params(['HealthArchive'])
  .action((archive) => new MyPersonalInformationService(archive))
  .build()
