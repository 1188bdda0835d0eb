import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ArchivePrescription, Visit, VisitDetail } from './archive'
import { HealthArchive } from './HealthArchive'

/** What was done in one visit or stay. */
export class ClinicHospitalDetailService {
  constructor(private readonly archive: HealthArchive) {}

  getClinicHospitalDetail(visit: Visit, onReply: OnReply<VisitDetail>, onError: () => void) {
    this.archive.ask('getClinicHospitalDetailActionC', this.paramsOf(visit), onReply, onError)
  }
  getDetailsRecipeInfo(visit: Visit, onReply: OnReply<ArchivePrescription[]>, onError: () => void) {
    this.archive.ask('getMediPresDetailActionC', this.paramsOf(visit), onReply, onError)
  }
  private paramsOf({ ORGANIZATION_CODE, IS_IN_HOSPITAL, NUMBER }: Visit) {
    return { ...this.archive.identity, ORGANIZATION_CODE, IS_IN_HOSPITAL, NUMBER }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicHospitalDetailService: ClinicHospitalDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.clinic.hospital.detail.service')
  .type('service')
  .name('ClinicHospitalDetailService')
  .params(['HealthArchive'])
  .action((archive) => new ClinicHospitalDetailService(archive))
  .build()
