import { LoadedList } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type ArchiveLine, type ArchiveReport, isLabTest } from './archive'
import { TreatmentCheckDetailService } from './TreatmentCheckDetailService'

declare module '@/screen_framework/states' {
  interface Opened {
    treatment_check_detail: { CHECK_DETAIL: ArchiveReport; isOwn: () => boolean }
  }
}

/** One report of the archive. */
export class TreatmentCheckDetailController extends Scope {
  readonly lines: LoadedList<ArchiveLine>
  readonly opened

  constructor(service: TreatmentCheckDetailService, router: Router) {
    super()
    const opened = (this.opened = router.opened('treatment_check_detail'))
    this.lines = new LoadedList('opened', (onReply, onError) => {
      const { CHECK_DETAIL } = opened
      if (!CHECK_DETAIL || !opened.isOwn?.()) return onReply({ success: true, data: [] })
      service.getCheckDetail(
        CHECK_DETAIL,
        // An examination has one result, whatever else comes along.
        (reply) => onReply(this.isLab ? reply : { ...reply, data: reply.data?.slice(0, 1) }),
        onError,
      )
    })
  }

  get report(): ArchiveReport {
    return this.opened.CHECK_DETAIL ?? {}
  }
  get isLab() {
    return isLabTest(this.report)
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.treatment.check.detail.controller')
  .type('controller')
  .name('TreatmentCheckDetailController')
  .params(['TreatmentCheckDetailService', 'Router'])
  .action((...services) => new TreatmentCheckDetailController(...services))
  .build()
