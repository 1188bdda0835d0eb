import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { PageAnswer } from '@/common/PagedRows'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOOKING } from '../AppointmentDeptGroupService'
import type { RushRecord } from './rush_record'

export const LISTS = [
  'hidRemindProcessingList',
  'autoRushUnpaiedList',
  'autoRushProcessingList',
  'autoRushedList',
] as const
/** Reminders, then automatic grabs: those to be paid, those under way and those that are over. */
type RushListName = (typeof LISTS)[number]
export type ListedRush = RushRecord & { list: RushListName }

type Reply = Partial<Record<RushListName | 'morerRushClinicRecords', RushRecord[] | null>>

/** What an account waits for. */
export class RushClinicRecordListService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  getRushClinicList(page: number, answer: PageAnswer<ListedRush>) {
    this.ask(page, answer, (data) =>
      LISTS.flatMap((list) => (data[list] ?? []).map((row) => ({ ...row, list }))),
    )
  }
  /** All of them in one list. */
  getRushRecords(page: number, answer: PageAnswer<RushRecord>) {
    this.ask(page, answer, ({ morerRushClinicRecords }) => morerRushClinicRecords ?? [])
  }

  private ask<T>(page: number, answer: PageAnswer<T>, rowsOf: (data: Reply) => T[]) {
    const { user, patient, hospital } = this.current
    if (!patient.USER_VS_ID) return answer.rows([], true)
    this.http.connect<Reply | null>({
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
      onSuccess: ({ data }) => answer.rows(rowsOf(data ?? {})),
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }

  deleteRushRecord(RUSH_ID: string | undefined, onDone: () => void) {
    this.change({ op: 'deleteRushClinicRecordActionC', RUSH_ID }, onDone, onDone)
  }
  checkHasClearFailureRecord(onDone: () => void) {
    this.change({ op: 'checkHasClearFailureRecordActionC' }, onDone)
  }
  clearFailureRecord(onDone: () => void) {
    this.change({ op: 'clearRushFailureRecordActionC' }, onDone, onDone)
  }
  updateRushRecord(RUSH_ID: string | undefined, STATUS: 0 | 4, onDone: () => void) {
    this.change({ op: 'updateRushRecordStatusActionC', RUSH_ID, STATUS }, onDone, onDone)
  }

  getRushRecordStatus(RUSH_ID: string | undefined, onDone: (status: RushRecord['STATUS']) => void) {
    this.http.connect<Pick<RushRecord, 'STATUS'> | null>({
      url: BOOKING,
      params: { op: 'getRushStatusByRushIdActionC', RUSH_ID, USER_ID: this.current.user.USER_ID },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(data?.STATUS),
    })
  }

  /** `onLost`: nobody knows whether it was done. */
  private change(params: object, onSuccess: () => void, onLost?: () => void) {
    this.http.connect({
      url: BOOKING,
      params: { ...params, USE_ID: this.current.user.USER_ID },
      refusal: 'TOAST',
      onSuccess,
      onError: onLost,
    })
  }
}

/** Those that are not shown yet; none of them: the list is at its end. */
export function unseen<T extends RushRecord>(rows: T[] | null | undefined, shown: T[]) {
  const known = new Set(shown.map(({ RUSH_ID }) => RUSH_ID))
  return (rows ?? []).filter(({ RUSH_ID }) => !known.has(RUSH_ID) && known.add(RUSH_ID))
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
