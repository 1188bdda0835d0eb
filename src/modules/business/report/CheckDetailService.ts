import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ExamRecord } from './legacy_reports'

type Pictures = { rows?: { EXAM_PICTURE?: string }[] } | null

/** The pictures of an exam. */
export class CheckDetailService {
  constructor(private readonly http: HttpServiceBus) {}

  loadData(exam: ExamRecord, onReply: (reply: ServerResult<Pictures>) => void, onError: () => void) {
    const { EXAM_DATE_TIME, EXAM_CLASS, EXAM_SUB_CLASS, EXAM_SOURCE, PATIENT_ID } = exam
    this.http.connect<Pictures>({
      url: 'report/action/ExamActionC.jspx',
      params: {
        op: 'queryExamPicture',
        ...{ EXAM_DATE_TIME, EXAM_CLASS, EXAM_SUB_CLASS, PATIENT_ID },
        EXAM_PICTURE_SOURCE: EXAM_SOURCE,
      },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CheckDetailService: CheckDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.report.check.detail.service')
  .type('service')
  .name('CheckDetailService')
  .params(['HttpServiceBus'])
  .action((http) => new CheckDetailService(http))
  .build()
