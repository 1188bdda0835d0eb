import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Treatments } from './archive'
import { HealthArchive } from './HealthArchive'

/** A person's visits and stays. */
export class TreatmentInformationListService {
  constructor(private readonly archive: HealthArchive) {}

  getTreatmentInfo(onReply: OnReply<Treatments>, onError: () => void) {
    this.archive.ask('getTreatmentInformationActionC', this.archive.identity, onReply, onError)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    TreatmentInformationListService: TreatmentInformationListService
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.treatment.information.list.service')
  .type('service')
  .name('TreatmentInformationListService')
  .params(['HealthArchive'])
  .action((archive) => new TreatmentInformationListService(archive))
  .build()
