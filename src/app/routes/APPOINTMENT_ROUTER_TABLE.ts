import { routes } from './entry'

export const APPOINTMENT_ROUTER_TABLE = {
  ...routes('appointment', {
    appointment: { controller: 'AppointmentDeptGroupController', file: 'index' },
    doctor_info: 'AppointmentDoctorInfoController',
    doctor_action: 'AppointmentDoctorActionController',
    appointment_doctor: { controller: 'AppointmentDoctorController', file: 'views/doctor_list' },
    appointment_regist_list: 'AppointmentRegistListController',
    appointment_regist_detil: 'AppointmentRegistDetilController',
    create_card_info: 'AppointmentCreateCardController',
    appointment_register: 'AppointmentRegisterController',
    appointmentRegisterPassword: {
      controller: 'AppointmentRegisterPasswordController',
      file: 'views/appointment_register_password',
      url: '/appointment_register_password',
    },
    appointment_result: 'AppointmentResultController',
    features_dept: 'FeaturesDeptController',
    appointment_notice: 'AppointmentNoticeController',
    tel_appointment: { controller: 'TelAppointmentController', acts: 'login' },
    insurance_back_app: { controller: 'InsuranceBackAPPController', acts: 'login' },
    clound_his_message: 'CloundHisMessageController',
  }),
  ...routes(
    { feature: 'appointment', templates: 'views/find_doctor' },
    {
      find_doctor_list: 'FindDoctorListController',
      find_doctor_dept_info: 'FindDoctorDeptInfoController',
    },
  ),
  ...routes(
    { feature: 'appointment', templates: 'views/clinic_reminder_management' },
    {
      rush_clinic_record_list: 'RushClinicRecordListController',
      rush_clinic_record_list_new: 'RushClinicRecordListControllerNew',
      rush_clinic_detail: 'RushClinicDetailController',
      add_clinic_management_new: 'AddClinicManagementControllerNew',
      rush_clinic_success: 'RushClinicResultSuccessController',
      waiting_for_payment_detail: 'WaitingForPaymentDetailController',
    },
  ),
  ...routes(
    { feature: 'appointment', templates: 'views/convenience_clinic' },
    {
      my_convenience_clinic: 'MyConvenienceClinicController',
      video_interrogation: 'VideoInterrogationController',
      purchase_medince: 'PurchaseMedicineController',
      network_clinic_dl: 'NetworkClinicDLController',
    },
  ),
}
