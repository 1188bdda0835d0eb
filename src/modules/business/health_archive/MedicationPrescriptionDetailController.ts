import { OperationMonitor } from '@/app/services/OperationMonitor'
import { LoadedList } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ArchivePrescription, Visit } from './archive'
import { ClinicHospitalDetailService } from './ClinicHospitalDetailService'

declare module '@/screen_framework/states' {
  interface Opened {
    medication_prescription_detail: { TREATMENT_INFO: Visit; isOwn: () => boolean }
  }
}

/** The prescriptions of a visit, one of them unfolded at a time. */
export class MedicationPrescriptionDetailController extends Scope {
  readonly prescriptions: LoadedList<ArchivePrescription>
  readonly opened
  shown = -1

  constructor(
    service: ClinicHospitalDetailService,
    router: Router,
    private readonly monitor: OperationMonitor,
  ) {
    super()
    const opened = (this.opened = router.opened('medication_prescription_detail'))
    this.prescriptions = new LoadedList('opened', (onReply, onError) => {
      if (opened.TREATMENT_INFO && opened.isOwn?.())
        service.getDetailsRecipeInfo(opened.TREATMENT_INFO, onReply, onError)
      else onReply({ success: true, data: [] })
    })
  }

  turn(index: number) {
    const isFolded = this.shown !== index
    this.shown = isFolded ? index : -1
    if (isFolded) this.monitor.record('mediPresDetailShow', 'medication_prescription_detail')
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.medication.prescription.detail.controller')
  .type('controller')
  .name('MedicationPrescriptionDetailController')
  .params(['ClinicHospitalDetailService', 'Router', 'OperationMonitor'])
  .action((...services) => new MedicationPrescriptionDetailController(...services))
  .build()
