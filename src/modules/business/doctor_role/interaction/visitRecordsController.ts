/*
 * Shows a patient's visits page by page and opens the lab reports among them. The patient is read
 * once, when the screen opens. PagedRows then asks for a page, the service fetches it, and the
 * callback gives PagedRows the new rows, a refusal or a failure.
 */
import { Current } from '@/common/Current'
import { PagedRows } from '@/common/PagedRows'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { LabRecord } from '../../report/legacy_reports'
import { type VisitRecord, VisitRecordsService } from './visitRecordsService'

/**
 * Has to equal the ten rows a page that the service asks for, as the slice below counts with it.
 */
const SIZE = 10

/** The visits of a doctor's patient, with what was found then. */
export class VisitRecordsController extends Scope {
  readonly visits: PagedRows<VisitRecord>

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    service: VisitRecordsService,
  ) {
    super()
    const patient = router.opened('patientInfo.visitRecords').paramData ?? {}
    this.visits = new PagedRows(
      'opened',
      (page, answer) =>
        service.loadData(
          patient,
          page,
          ({ success, message, data }) => {
            if (!success) return answer.refuse(message)
            const rows = data?.rows ?? []
            // The reply holds the earlier pages too: on page 3 the slice starts at index 20.
            // Whether the list is finished is judged by the uncut rows, so a total of 23 goes on
            // after 20 rows and ends with 23. A missing total counts as 0 and ends it.
            answer.rows(
              rows.slice((page - 1) * SIZE).map((visit) => ({
                ...visit,
                REGIST_LIST: visit.REGIST_LIST ?? [],
                LAB_LIST: visit.LAB_LIST ?? [],
                EXAM_LIST: visit.EXAM_LIST ?? [],
              })),
              Number(data?.total ?? 0) <= rows.length,
            )
          },
          answer.fail,
        ),
      { size: SIZE },
    )
  }

  openLab(report: LabRecord) {
    // The cut is made in a copy. In the listed report itself, each opening would take two more
    // characters away.
    this.router.go('inspectiondetail', {
      INSPECTION_DETAIL: { ...report, LABDETAIL: report.LABDETAIL?.slice(1, -1) },
      isOwn: this.current.mark('user'),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.visits.controller')
  .type('controller')
  .name('visitRecordsController')
  .params(['Current', 'Router', 'visitRecordsService'])
  .action((...services) => new VisitRecordsController(...services))
  .build()
