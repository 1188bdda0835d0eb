import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Treatments, Visit } from './archive'
import { ArchiveTab } from './ArchiveTab'
import { HealthArchive } from './HealthArchive'
import { TreatmentInformationListService } from './TreatmentInformationListService'

/** Visits of clinics, and stays in hospitals. */
export class TreatmentInformationListController extends ArchiveTab<Treatments> {
  private readonly opened

  constructor(
    service: TreatmentInformationListService,
    private readonly archive: HealthArchive,
    private readonly router: Router,
  ) {
    super((onReply, onError) => service.getTreatmentInfo(onReply, onError))
    this.opened = router.opened('my_health_archive')
  }

  get isInhospital() {
    return this.opened.isInhospital ?? 0
  }
  set isInhospital(list: 0 | 1) {
    this.opened.isInhospital = list
  }
  get visits(): Visit[] {
    const { DIAG_CLINIC, DIAG_HOSPITAL } = this.record.data ?? {}
    return (this.isInhospital ? DIAG_HOSPITAL : DIAG_CLINIC) ?? []
  }

  open(TREATMENT_INFO: Visit) {
    this.router.go('clinic_hospital_detail', { TREATMENT_INFO, isOwn: this.archive.mark() })
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.treatment.information.list.controller')
  .type('controller')
  .name('TreatmentInformationListController')
  .params(['TreatmentInformationListService', 'HealthArchive', 'Router'])
  .action((...services) => new TreatmentInformationListController(...services))
  .build()
