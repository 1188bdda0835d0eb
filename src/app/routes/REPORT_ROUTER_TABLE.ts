import { routes } from './entry'

export const REPORT_ROUTER_TABLE = routes('report', {
  report: { controller: 'ReportMainController', file: 'index' },
  inspectiondetail: { controller: 'InspectionDetailController', file: 'views/inspection_detail' },
  check_detail: 'CheckDetailController',
  notice_check: 'CheckController',
  notice_inspection: 'InspectionController',
})
