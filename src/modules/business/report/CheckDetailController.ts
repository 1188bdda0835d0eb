import { isCode } from '@/common/flags'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CheckDetailService } from './CheckDetailService'
import type { ExamRecord } from './legacy_reports'

declare module '@/screen_framework/states' {
  interface Opened {
    /** `isOwn`: whom the report is about is still the one of now. */
    check_detail: { selectDetailData: ExamRecord; isOwn: () => boolean }
  }
}

/** An exam and its pictures. */
export class CheckDetailController extends Scope {
  readonly opened
  pictures: string[] = []

  constructor(service: CheckDetailService, router: Router) {
    super()
    this.opened = router.opened('check_detail')
    const { isOwn } = this.opened
    if (!isOwn?.() || !isCode(this.exam.PICTURE_STATUS, 1)) return
    service.loadData(
      this.exam,
      ({ success, data }) => {
        if (!success) return
        const found = (data?.rows ?? []).flatMap(({ EXAM_PICTURE }) => EXAM_PICTURE || [])
        this.pictures = found.map((picture) => `data:image/jpg;base64,${picture}`)
      },
      () => {},
    )
  }

  get exam(): ExamRecord {
    return this.opened.selectDetailData ?? {}
  }
}

VumoModule()
  .group('vumo.helvaran.report.check.detail.controller')
  .type('controller')
  .name('CheckDetailController')
  .params(['CheckDetailService', 'Router'])
  .action((...services) => new CheckDetailController(...services))
  .build()
