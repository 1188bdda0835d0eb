import { routes } from './entry'

export const REPORT_MULTIPLE_ROUTER_TABLE = routes('report_multiple', {
  report_multiple: { controller: 'ReportMultipleController', file: 'index' },
  lab_detail: 'LabDetailMultipleController',
  exam_detail: 'ExamDetailMultipleController',
  mulreport_query_by_card: { controller: 'ReportMultipleQueryByCardController', file: 'views/query_by_card' },
  details_page: 'DetailsPageController',
  add_inpatient_number: 'AddInpatientNumberController',
  index_hosp: { controller: 'ReportMultipleHospController', file: 'index_hosp' },
})
