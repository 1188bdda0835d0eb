import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { PageAnswer } from '@/common/PagedRows'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import '@/vumo_framework/VumoMessageService'
import { BOOKING } from '../AppointmentDeptGroupService'
import type { RushRecord } from './rush_record'

export const LISTS = [
  'hidRemindProcessingList',
  'autoRushUnpaiedList',
  'autoRushProcessingList',
  'autoRushedList',
] as const
/** Reminders, then automatic grabs: those to be paid, those under way and those that are over. */
export type RushListName = (typeof LISTS)[number]
export type ListedRush = RushRecord & { list: RushListName }

/** What an account waits for. */
export class RushClinicRecordListService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  getRushClinicList(page: number, answer: PageAnswer<ListedRush>) {
    const { user, patient, hospital } = this.current
    if (!patient.USER_VS_ID) return answer.rows([], true)
    this.http.connect<Partial<Record<RushListName, RushRecord[] | null>> | null>({
      url: BOOKING,
      params: {
        op: 'getRushClinicAppointMoreRecsActionC',
        USER_ID: user.USER_ID,
        USER_VS_ID: patient.USER_VS_ID,
        HOSPITAL_ID: hospital.id,
        CURRENT_PAGE: page,
      },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data }) =>
        answer.rows(LISTS.flatMap((list) => (data?.[list] ?? []).map((row) => ({ ...row, list })))),
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }

  deleteRushRecord(RUSH_ID: string | undefined, onDone: () => void) {
    this.change({ op: 'deleteRushClinicRecordActionC', RUSH_ID }, onDone)
  }
  checkHasClearFailureRecord(onDone: () => void) {
    this.change({ op: 'checkHasClearFailureRecordActionC' }, onDone)
  }
  clearFailureRecord(onDone: () => void) {
    this.change({ op: 'clearRushFailureRecordActionC' }, onDone)
  }
  updateRushRecord(RUSH_ID: string | undefined, STATUS: 0 | 4, onDone: () => void) {
    this.change({ op: 'updateRushRecordStatusActionC', RUSH_ID, STATUS }, onDone)
  }

  getRushRecordStatus(RUSH_ID: string | undefined, onDone: (status: RushRecord['STATUS']) => void) {
    this.http.connect<Pick<RushRecord, 'STATUS'> | null>({
      url: BOOKING,
      params: { op: 'getRushStatusByRushIdActionC', RUSH_ID, USER_ID: this.current.user.USER_ID },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(data?.STATUS),
    })
  }

  private change(params: object, onSuccess: () => void) {
    this.http.connect({
      url: BOOKING,
      params: { ...params, USE_ID: this.current.user.USER_ID },
      refusal: 'TOAST',
      onSuccess,
    })
  }
}

/** What a question about a watch is about. */
export const nameOf = ({ DOCTOR_NAME, DEPT_NAME }: RushRecord) =>
  [DOCTOR_NAME, DEPT_NAME].filter(Boolean).join(' · ')

/** Nobody watches the doctor any more. */
export function deleteWatch(record: RushRecord, onDone: () => void) {
  const text = textsOf('rush_clinic_record_list_new')
  injector.get('VumoMessageService').confirm({
    title: text('messageTitle', '温馨提示'),
    about: nameOf(record),
    content: text('deleteTips', '删除后将不再为您监控余号情况，请问是否删除?'),
    cancelText: text('cancel', '取消'),
    okText: text('delete', '删除'),
    isLoss: true,
    onSelect: (isOk) =>
      isOk && injector.get('RushClinicRecordListService').deleteRushRecord(record.RUSH_ID, onDone),
  })
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RushClinicRecordListService: RushClinicRecordListService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.rush.cliic.record.service')
  .type('service')
  .name('RushClinicRecordListService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new RushClinicRecordListService(...services))
  .build()
