import { routes } from './entry'

export const DOCTOR_ROLE_ROUTER_TABLE = {
  ...routes('doctor_role/login', {
    doctor_login: { controller: 'DoctorLoginController', file: 'index', cache: false },
    doctor_pwd_init: { controller: 'DoctorPwdInitController', cache: false },
  }),
  ...routes('doctor_role/home', {
    change_doctor_pwd: 'DoctorChangePwdController',
    'doctorHome->MAIN_TAB': { controller: 'DoctorHomeController', file: 'index' },
    'doctorCenter->MAIN_TAB': { controller: 'DoctorCenterController', file: 'views/doctor_center' },
  }),
  ...routes('doctor_role', {
    patientScreening: { controller: 'patientScreeningController', file: 'patient_screening/index' },
    care_me: { controller: 'CareMeController', file: 'care_me/index' },
    evaluation_record: { controller: 'EvaluationRecordController', file: 'evaluation_record/index' },
  }),
  ...routes('doctor_role/interaction', {
    patientInfo: { controller: 'DoctorInteractionController', file: 'index' },
    doctorUnreadMessage: {
      controller: 'DoctorUnreadMessageController',
      file: 'views/message_board/unread_message',
    },
    doctorUnreadMessageDetail: {
      controller: 'DoctorUnreadMessageDetailController',
      file: 'views/message_board/unread_message_detail',
    },
  }),
  ...routes(
    { feature: 'doctor_role/interaction', view: 'doctor_patient_view' },
    {
      'patientInfo.doctorMessageBoard': {
        controller: 'MessageBoardController',
        file: 'views/doctor_patient_chat',
      },
      'patientInfo.visitRecords': { controller: 'visitRecordsController', file: 'views/visit_records' },
    },
  ),
}
