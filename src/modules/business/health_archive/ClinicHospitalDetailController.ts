import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Visit, VisitDetail } from './archive'
import { ClinicHospitalDetailService } from './ClinicHospitalDetailService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** `isOwn`: the archive is still that of the person of now. */
    clinic_hospital_detail: { TREATMENT_INFO: Visit; isOwn: () => boolean }
  }
}

/** One visit or stay, and what belongs to it. */
export class ClinicHospitalDetailController extends Scope {
  readonly detail: LoadedRecord<VisitDetail>
  readonly opened

  constructor(
    service: ClinicHospitalDetailService,
    private readonly router: Router,
  ) {
    super()
    const opened = (this.opened = router.opened('clinic_hospital_detail'))
    this.detail = new LoadedRecord('opened', (onReply, onError) => {
      if (opened.TREATMENT_INFO && opened.isOwn?.())
        service.getClinicHospitalDetail(opened.TREATMENT_INFO, onReply, onError)
      else onReply({ success: true, data: null })
    })
  }

  get visit(): Visit {
    return this.opened.TREATMENT_INFO ?? {}
  }
  get isStay() {
    return isCode(this.visit.IS_IN_HOSPITAL, 1)
  }
  get reports() {
    return this.detail.data?.DETAIL_CHECK_LIST ?? []
  }
  /** Orders are written for stays only. */
  get advices() {
    return (this.isStay && this.detail.data?.DETAIL_ADVICE_LIST) || []
  }
  get prescriptionCount() {
    return Number(this.detail.data?.RECIPENUM) || 0
  }

  private get isOwn() {
    return this.opened.isOwn ?? (() => false)
  }
  openReports() {
    this.router.go('treatment_check_list', { DETAIL_CHECK_LIST: this.reports, isOwn: this.isOwn })
  }
  openPrescriptions() {
    this.router.go('medication_prescription_detail', { TREATMENT_INFO: this.visit, isOwn: this.isOwn })
  }
  openAdvices() {
    this.router.go('medical_information', { DETAIL_ADVICES_LIST: this.advices, isOwn: this.isOwn })
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.clinic.hospital.detail.controller')
  .type('controller')
  .name('ClinicHospitalDetailController')
  .params(['ClinicHospitalDetailService', 'Router'])
  .action((...services) => new ClinicHospitalDetailController(...services))
  .build()
