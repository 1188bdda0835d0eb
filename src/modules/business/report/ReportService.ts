import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { LegacyReply } from './CheckService'
import type { LabRecord } from './legacy_reports'

const LABS = 'report/action/LabActionC.jspx'
type OnReply = (reply: LegacyReply<LabRecord>) => void

/** Lab reports of the current hospital. */
export class ReportService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly router: Router,
  ) {}

  loadData(page: number, onReply: OnReply, onError: () => void) {
    const hospitalID = this.current.hospital.id
    this.ask({ op: 'queryLabDetail', hospitalID, start: 0, page, rows: 10 }, onReply, onError)
  }
  searchData(TEST_NO: string, onReply: OnReply, onError: () => void) {
    this.ask({ op: 'queryLabByTestNo', start: 0, page: 1, rows: 8, TEST_NO }, onReply, onError)
  }
  private ask(params: Record<string, unknown>, onSuccess: OnReply, onError: () => void) {
    this.http.connect<LegacyReply<LabRecord>['data']>({
      url: LABS,
      params,
      showLoading: false,
      onSuccess,
      onError,
    })
  }

  /** Whether reports can be searched by their number. */
  getIsDisplayQueryParam(onReply: (value?: Code) => void) {
    this.http.connect<{ QUERY_LAB_SHOW?: Code } | null>({
      url: 'hospitalInform/action/HospitalinforActionC.jspx',
      params: {
        op: 'queryHospitalParam',
        hospitalId: this.current.hospital.id || undefined,
        paramName: 'QUERY_LAB_SHOW',
      },
      showLoading: false,
      cache: { by: 'TIME', value: 60 },
      refusal: 'NOTHING',
      onSuccess: ({ data }) => onReply(data?.QUERY_LAB_SHOW),
    })
  }

  goToReport(tabIndex: number) {
    this.router.go('report', { tabIndex })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ReportService: ReportService
  }
}

VumoModule()
  .group('vumo.helvaran.report.service')
  .type('service')
  .name('ReportService')
  .params(['HttpServiceBus', 'Current', 'Router'])
  .action((...services) => new ReportService(...services))
  .build()
