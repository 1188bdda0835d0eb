import { routes } from './entry'

export const MEDICAL_ROUTER_TABLE = routes('medical', {
  medical: { controller: 'MedicalController', file: 'index' },
  medical_detail: 'MedicalDetailController',
  medical_statement: 'MedicalStatementController',
  my_medical: { controller: 'MedicalController', file: 'index' },
})
