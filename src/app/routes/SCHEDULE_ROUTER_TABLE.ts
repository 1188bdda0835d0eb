import { routes } from './entry'

export const SCHEDULE_ROUTER_TABLE = routes('schedule', {
  schedule: { controller: 'ScheduleDeptController', file: 'index' },
  schedule_bydoctor: 'ScheduleByDoctorController',
})
