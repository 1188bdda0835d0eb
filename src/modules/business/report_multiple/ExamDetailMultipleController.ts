import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import { dayText } from '@/common/dates'
import { isCode } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ReportDetailScreen } from './ReportDetailScreen'
import { ReportMultipleService } from './ReportMultipleService'
import { examTitle, type ReportRecord, usableAddress } from './reports'

/** The findings of an exam and its pictures. */
export class ExamDetailMultipleController extends ReportDetailScreen {
  protected readonly kind = 'EXAM'
  readonly opened
  readonly pictures: LoadedList<string>

  constructor(service: ReportMultipleService, router: Router, monitor: OperationMonitor, current: Current) {
    super(service, router, monitor, current)
    this.opened = router.opened('exam_detail')
    const nothing = textsOf('exam_detail')('noPicData', '暂无检查单图片信息')
    this.pictures = new LoadedList<string>(
      'opened',
      (onReply, onError) => {
        const show = (data: string[]) => onReply({ success: true, data })
        const { examDetailData: exam } = this.opened
        const isByAddress = isCode(exam?.PICTURE_SOURCE, 1)
        if (!exam || !this.isOwn || (!isByAddress && !isCode(exam.PICTURE_SOURCE, 0))) return show([])
        const picture = service.pictureOf('EXAM', exam.HOSPITAL_ID, exam.PATIENT_ID, exam.EXAM_ID)
        const address = isByAddress && (picture.known || usableAddress(exam.PHOTO_URL))
        if (address) {
          picture.keep(address)
          return show([address])
        }
        service.queryExamDetail(
          exam,
          (reply) => {
            if (!reply.success) return onReply({ success: false, message: nothing, data: null })
            this.consult = reply
            const rows = reply.data?.rows ?? []
            if (!isByAddress)
              return show(
                rows.flatMap(({ EXAM_PICTURE }) =>
                  EXAM_PICTURE ? [`data:image/jpg;base64,${EXAM_PICTURE}`] : [],
                ),
              )
            const found = usableAddress(rows[0]?.PHOTO_URL)
            picture.keep(found)
            show(found ? [found] : [])
          },
          onError,
        )
      },
      { empty: nothing },
    )
  }

  get exam(): ReportRecord {
    return this.opened.examDetailData ?? {}
  }
  get TITLE() {
    return examTitle(this.exam)
  }
  /** Findings and advice. */
  get YXJY() {
    return [this.exam.IMPRESSION, this.exam.RECOMMENDATION].filter(Boolean).join('/')
  }

  delExamItem() {
    const { EXAM_ID, PATIENT_ID, REPORT_DATE } = this.exam
    this.delete(EXAM_ID, PATIENT_ID, `${this.TITLE} ${dayText(REPORT_DATE)}`)
  }
}

VumoModule()
  .group('vumo.helvaran.report.multiple.exam.detail.controller')
  .type('controller')
  .name('ExamDetailMultipleController')
  .params(['ReportMultipleService', 'Router', 'OperationMonitor', 'Current'])
  .action((...services) => new ExamDetailMultipleController(...services))
  .build()
