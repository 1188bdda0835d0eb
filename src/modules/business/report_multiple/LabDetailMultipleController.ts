import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import { dayText } from '@/common/dates'
import { LoadedRecord } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type ResultLine, resultLineOf } from './lab_lines'
import { ReportDetailScreen } from './ReportDetailScreen'
import { ReportMultipleService } from './ReportMultipleService'
import { usableAddress } from './reports'

interface LabReport {
  /** A picture of the report in place of its lines. */
  picture?: string
  lines: ResultLine[]
}

/** What was tested, and how the results stand. */
export class LabDetailMultipleController extends ReportDetailScreen {
  protected readonly kind = 'LAB'
  readonly opened
  readonly report: LoadedRecord<LabReport>

  constructor(service: ReportMultipleService, router: Router, monitor: OperationMonitor, current: Current) {
    super(service, router, monitor, current)
    this.opened = router.opened('lab_detail')
    const { HOS_ID, PATIENT_ID, LAB_ID, PHOTO_URL } = this.opened
    const nothing = textsOf('lab_detail')('nolabdetailData', '暂无明细数据，请稍后重试')
    this.report = new LoadedRecord<LabReport>(
      'opened',
      (onReply, onError) => {
        if (!this.isOwn) return onReply({ success: true, data: null })
        const picture = service.pictureOf('LAB', HOS_ID, PATIENT_ID, LAB_ID)
        const address = picture.known || usableAddress(PHOTO_URL)
        const showPicture = (found: string) => {
          picture.keep(found)
          onReply({ success: true, data: { picture: found, lines: [] } })
        }
        if (address) return showPicture(address)
        service.queryLabDetail(
          this.opened,
          (reply) => {
            const lines = reply.data?.rows ?? []
            if (!reply.success || !Number(reply.data?.total) || !lines.length)
              return onReply({ success: false, message: nothing, data: null })
            this.consult = reply
            const found = usableAddress(lines[0].PHOTO_URL)
            if (found) showPicture(found)
            else onReply({ success: true, data: { lines: lines.map(resultLineOf) } })
          },
          onError,
        )
      },
      { empty: nothing },
    )
  }

  delLabItem() {
    const { LAB_ID, PATIENT_ID, LAB_ITEM = '', REPORT_DATE } = this.opened
    this.delete(LAB_ID, PATIENT_ID, `${LAB_ITEM} ${dayText(REPORT_DATE)}`)
  }
}

VumoModule()
  .group('vumo.helvaran.report.multiple.lab.detail.controller')
  .type('controller')
  .name('LabDetailMultipleController')
  .params(['ReportMultipleService', 'Router', 'OperationMonitor', 'Current'])
  .action((...services) => new LabDetailMultipleController(...services))
  .build()
