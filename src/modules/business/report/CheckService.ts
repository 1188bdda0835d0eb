import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ExamRecord } from './legacy_reports'

export type LegacyReply<T> = ServerResult<{ total?: Code; rows?: T[] } | null>

/** Exam reports of the current hospital. */
export class CheckService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  loadData(page: number, onReply: (reply: LegacyReply<ExamRecord>) => void, onError: () => void) {
    this.http.connect<LegacyReply<ExamRecord>['data']>({
      url: 'report/action/ExamActionC.jspx',
      params: { op: 'queryDetailExam', hospitalID: this.current.hospital.id, start: 0, page, rows: 10 },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CheckService: CheckService
  }
}

VumoModule()
  .group('vumo.helvaran.report.check.service')
  .type('service')
  .name('CheckService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new CheckService(...services))
  .build()
