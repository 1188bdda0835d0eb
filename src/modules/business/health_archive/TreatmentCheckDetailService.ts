import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ArchiveLine, ArchiveReport } from './archive'
import { HealthArchive } from './HealthArchive'

/** The results of one report. */
export class TreatmentCheckDetailService {
  constructor(private readonly archive: HealthArchive) {}

  getCheckDetail(report: ArchiveReport, onReply: OnReply<ArchiveLine[]>, onError: () => void) {
    const { NUMBER, ORGANIZATION_CODE, REPORT_NO, IS_EXAMINATION, IS_IN_HOSPITAL } = report
    const { ID_NO, PATIENT_NAME, ...partner } = this.archive.identity
    this.archive.ask<{ rows?: ArchiveLine[] }>(
      'getCheckDetailListActionC',
      {
        ...{ ID_NO, PATIENT_NAME, NUMBER, ORGANIZATION_CODE, REPORT_NO, IS_EXAMINATION },
        SOURCE_TYPE: IS_IN_HOSPITAL,
        ...partner,
      },
      (reply) => onReply({ ...reply, data: reply.data?.rows }),
      onError,
    )
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    TreatmentCheckDetailService: TreatmentCheckDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.treatment.check.detail.service')
  .type('service')
  .name('TreatmentCheckDetailService')
  .params(['HealthArchive'])
  .action((archive) => new TreatmentCheckDetailService(archive))
  .build()
