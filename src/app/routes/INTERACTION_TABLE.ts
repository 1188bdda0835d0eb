import { routes } from './entry'

export const INTERACTION_TABLE = routes('interaction', {
  interaction: { controller: 'DoctorSelectController', file: 'index' },
  doctorMessageBoard: { controller: 'DoctorMessageBoardController', file: 'views/doctor_message_board' },
  patientUnreadMessage: { controller: 'UnreadMessageController', file: 'views/message_board/unread_message' },
  patientUnreadMessageDetail: {
    controller: 'UnreadMessageDetailController',
    file: 'views/message_board/unread_message_detail',
  },
})
