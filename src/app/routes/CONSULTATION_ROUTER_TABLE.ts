import { routes } from './entry'

export const CONSULTATION_ROUTER_TABLE = routes('consultation', {
  add_information: 'AddInformationController',
  consult_pay: 'ConsultPayController',
  wait_chatting: 'WaitChattingController',
  consult_contract: 'ConsultContractController',
  consult_order_detail: 'ConsultOrderDetailController',
  consultation_order: 'ConsultationOrderController',
  consult_satisfaction: 'ConsultationSatisfactionController',
  consult_patient_disease_info: 'ConsultPatientDiseaseInfoController',
  consult_doctor_list: 'ConsultDoctorListController',
  consult_doctor_main: 'ConsultDoctorMainController',
  consult_famous_doctor: 'ConsultFamousDoctorController',
  status_detail: { controller: 'StatusDetailController', params: { action: null } },
  new_actions: { controller: 'NewActionsController', params: { actions: null } },
  consult_doctor_list_search: 'ConsultDoctorListController',
  view_full_text: 'ViewFullTextController',
})
