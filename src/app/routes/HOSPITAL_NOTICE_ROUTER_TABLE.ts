import { routes } from './entry'

export const HOSPITAL_NOTICE_ROUTER_TABLE = routes('hospitalnotice', {
  hospitalNotice: { controller: 'HospitalNoticeController', file: 'index' },
  hospitalNoticeDetail: 'HospitalNoticeDetailController',
})
