import { routes } from './entry'

/** Shown by every screen that changes one name. */
const NAME_EDITOR = 'views/name_editor'

export const PATIENTS_GROUP_ROUTER_TABLE = {
  ...routes('patients_group/reminder', {
    medical_orders_reminder: 'MedicalOrdersReminderController',
    medical_record_reminder: 'MedicalRecordReminderController',
    report_reminder: 'ReportReminderController',
    patients_group_message: 'PatientsGroupMessageController',
    disable_send_message: 'DisableSendMessageController',
    medication_push: 'MedicationPushController',
    unified_push: 'UnifiedPushController',
    treatment_plan_push: { controller: 'TreatmentPlanController', file: 'views/treatment_plan' },
  }),
  ...routes('patients_group/chat', {
    conversation: 'ConversationController',
    choose_at_members: 'ChooseAtMembersController',
    personal_chat: 'PersonalChatController',
  }),
  ...routes('patients_group', {
    'message->MAIN_TAB': { controller: 'MessageController', file: 'index' },
    modify_group_card: { controller: 'ModifyGroupCardController', file: NAME_EDITOR },
    patient_group_web: { controller: 'patientsGroupWebController', file: 'views/patients_group_web' },
    patient_group_upgrade: 'upgradeController',
    modify_personal_name: { controller: 'ModifyPersonalNameController', file: NAME_EDITOR },
    set_remark: { controller: 'SetRemarkController', file: NAME_EDITOR },
  }),
  ...routes('patients_group/groups', {
    group_list: 'GroupListController',
    recommend_group: 'RecommendGroupController',
    search_group_list: 'SearchGroupListController',
    group_details: 'GroupDetailsController',
    group_search: 'GroupSearcherController',
    group_announcement: 'GroupAnnouncementController',
    group_members: 'GroupMembersController',
  }),
  ...routes('patients_group/people', {
    personal_setting: 'PersonalSettingController',
    new_friends: 'NewFriendsController',
    personal_home: 'PersonalHomeController',
    add_friends: 'AddFriendsController',
    query_friends: 'QueryFriendsController',
    patients_report: 'PatientsReportController',
  }),
  ...routes('patients_group/doctors', {
    select_patients: 'SelectPatientsController',
    select_hospital_list: 'SelectHospitalListController',
    my_doctor_list: 'MyDoctorListController',
    my_doctor_details: 'MyDoctorDetailsController',
    dept_doctor_list: 'DeptDoctorListController',
    hospital_dept_list: 'HospitalDeptListController',
    attending_doctor: 'AttendingDoctorController',
  }),
  ...routes('center', {
    select_patient_list: {
      controller: 'SelectPatientListController',
      file: 'views/custom_patient/custom_patient',
    },
  }),
  ...routes('patients_group/follow_up', {
    questionnaire_survey: 'QuestionnaireSurveyController',
    questionnaire_search: 'QuestionnaireSearchController',
  }),
}
