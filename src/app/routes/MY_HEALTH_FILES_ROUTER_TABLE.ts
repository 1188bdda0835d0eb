import { routes } from './entry'

export const MY_HEALTH_FILES_ROUTER_TABLE = routes('health_archive', {
  my_health_archive: { controller: 'MyHealthArchiveController', file: 'index' },
  my_personal_information: 'MyPersonalInformationController',
  my_health_information: 'MyHealthInformationController',
  clinic_hospital_detail: 'ClinicHospitalDetailController',
  medication_prescription_detail: 'MedicationPrescriptionDetailController',
  medical_information: 'MedicalInformationController',
  treatment_info_list: {
    controller: 'TreatmentInformationListController',
    file: 'views/treatment_information_list',
  },
  treatment_check_list: 'TreatmentCheckListController',
  treatment_check_detail: 'TreatmentCheckDetailController',
})
