import { isCode } from '@/common/flags'
import { onBack } from '@/common/navigation'
import { PagedRows } from '@/common/PagedRows'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../../hospital/HospitalSwitchService'
import { RegistConfirmService } from '../../regist/RegistConfirmService'
import { AppointmentDoctorService, type OnSlots } from '../AppointmentDoctorService'
import { isSameDay, type ScheduleRecord, type SlotChoice } from '../booking'
import { agreeTo } from '../doctor_info/terms'
import { watchOneMore } from './one_more_watch'
import type { RushDetail } from './rush_record'
import { RushClinicRecordListService, unseen } from './RushClinicRecordListService'
import { deleteWatch } from './watched_doctor'

const STATE = 'rush_clinic_record_list'

/** A watch; once there is a number, its schedule as well. */
type Row = RushDetail & ScheduleRecord

/** All that the account waits for in one list, from which a released number is booked at once. */
export class RushClinicRecordListController extends Scope {
  readonly records: PagedRows<Row>

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly service: RushClinicRecordListService,
    private readonly hospitals: HospitalSwitchService,
    private readonly doctors: AppointmentDoctorService,
    private readonly registrations: RegistConfirmService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.records = new PagedRows('person', (page, answer) =>
      service.getRushRecords(page, {
        ...answer,
        rows: (rows) => {
          const added = unseen(rows, page > 1 ? this.records.rows : [])
          answer.rows(added, !added.length)
        },
      }),
    )
    onBack(() => this.router.go('center->MAIN_TAB'))
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.records.load() })
  }

  delete(row: Row) {
    deleteWatch(row, () => this.records.load())
  }
  openBooking({ HOSPITAL_ID, REG_ID }: Row) {
    this.router.go('appointment_regist_detil', { RECORD: { HOSPITAL_ID, REG_ID }, ROUTE_STATE: STATE })
  }
  openDetail(row: Row) {
    this.router.go('rush_clinic_detail', { DOCTOR_INFO: { ...row, ADD_CLINIC_TYPE: row.TYPE } })
  }
  againRush(row: Row) {
    watchOneMore(this, { ...row, RUSH_ID: undefined, ADD_CLINIC_TYPE: row.TYPE })
  }

  /** There was a number: it may be gone by now. */
  book(row: Row) {
    const answer = (status: Row['STATUS']) => {
      if (isCode(status, 4)) this.close(row, 4, textsOf(STATE)('over', '该记录已过期！'))
      if (isCode(status, 1)) this.hospitals.openIn(row.HOSPITAL_ID, () => this.takeNumber(row))
    }
    this.service.getRushRecordStatus(row.RUSH_ID, answer)
  }

  private close({ RUSH_ID }: Row, status: 0 | 4, content: string) {
    this.message.message({
      title: textsOf(STATE)('message', '消息'),
      content,
      onOk: (isTapped) =>
        isTapped && this.service.updateRushRecord(RUSH_ID, status, () => this.records.load()),
    })
  }

  private takeNumber(row: Row) {
    const { HOSPITAL_ID: hospitalId, DEPT_CODE, DEPT_NAME, DOCTOR_CODE: doctorCode, IS_ONLINE } = row
    const request = { hospitalId, deptCode: DEPT_CODE, doctorCode, schedule: row }
    const gone = textsOf(STATE)('gone', '暂无可用号源！')
    const isToday = isSameDay(row)
    const take: OnSlots = ({ success, data }) => {
      if (!success) return this.close(row, 0, gone)
      const last = data?.rows?.at(-1)
      if (isToday && !last) return this.message.broadcast({ content: gone, duration: 3000 })
      const choice: SlotChoice = {
        SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME, IS_ONLINE },
        doctorInfo: row,
        selSchedule: row,
        CLINIC_DETAIL: data ?? {},
        CLINIC_SOURCE: isToday ? last : undefined,
      }
      agreeTo(isToday ? row.REGISTER_NOTIFICATION : row.APPOINT_NOTIFICATION, () =>
        this.router.go(isToday ? 'regist_confirm' : 'appoint_confirm', choice),
      )
    }
    if (isToday) this.registrations.queryClinicData(request, take)
    else this.doctors.queryAppointSource(request, take)
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.rush_clinic_record_list.controller')
  .type('controller')
  .name('RushClinicRecordListController')
  .params([
    'Router',
    'VumoMessageService',
    'RushClinicRecordListService',
    'HospitalSwitchService',
    'AppointmentDoctorService',
    'RegistConfirmService',
    'VumoListenerRegister',
  ])
  .action((...services) => new RushClinicRecordListController(...services))
  .build()
