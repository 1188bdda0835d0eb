import { routes } from './entry'

export const NOTICE_ROUTER_TABLE = routes('clinic_stop_notice', {
  clinicStopNotice: { controller: 'NoticeController', file: 'index' },
})
