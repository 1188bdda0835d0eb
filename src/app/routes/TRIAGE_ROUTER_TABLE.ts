import { routes } from './entry'

export const TRIAGE_ROUTER_TABLE = routes('triage', {
  triageMain: { controller: 'TriagePicController', file: 'views/triage_pic' },
  bodySymptomList: { controller: 'BodySymptomListController', file: 'views/body_symptom_list' },
  onSetList: { controller: 'OnSetListController', file: 'views/onset_list' },
  auxiliarySymptomList: {
    controller: 'AuxiliarySymptomListController',
    file: 'views/auxiliary_symptom_list',
  },
  DiagnosticResult: { controller: 'DiagnosticResultController', file: 'views/diagnostic_result' },
  diagnosticInfo: { controller: 'DiagnosticInfoController', file: 'views/diagnostic_info' },
  diagnosticDetail: { controller: 'DiagnosticDetailController', file: 'views/diagnostic_detail' },
  triageSelectDept: { controller: 'TriageSelectDeptController', file: 'views/select_dept' },
})
