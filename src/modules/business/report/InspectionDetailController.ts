import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type ResultLine, resultLineOf } from '../report_multiple/lab_lines'
import { usableAddress } from '../report_multiple/reports'
import { type LabRecord, linesOf } from './legacy_reports'

declare module '@/screen_framework/states' {
  interface Opened {
    inspectiondetail: { INSPECTION_DETAIL: LabRecord; isOwn: () => boolean }
  }
}

/** A lab report: its picture, or its lines. */
export class InspectionDetailController extends Scope {
  readonly opened
  readonly lines: ResultLine[]

  constructor(router: Router) {
    super()
    this.opened = router.opened('inspectiondetail')
    this.lines = linesOf(this.report).map((line) => ({ ...resultLineOf(line), isOpen: false }))
  }

  get report(): LabRecord {
    return this.opened.INSPECTION_DETAIL ?? {}
  }
  get picture() {
    return usableAddress(this.report.PHOTO_URL)
  }
}

VumoModule()
  .group('vumo.helvaran.report.inspection.detail.controller')
  .type('controller')
  .name('InspectionDetailController')
  .params(['Router'])
  .action((router) => new InspectionDetailController(router))
  .build()
