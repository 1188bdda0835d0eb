import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorRecord } from '../appointment/booking'
import { QUEUING } from './WaitingQueueClinicService'

export interface WaitingDoctorRow extends DoctorRecord {
  CURRENT_CALL_NUMBER?: Code | null
  /** -1: the doctor's page cannot be opened. */
  DOCTOR_STATUS?: Code
}
export interface WaitingDeptRow {
  DEPT_CODE?: string
  DEPT_NAME?: string
  FULL_UPPER_SPELL?: string
  QUEUE_CURRENT_CALL_NUMBER_EXT_LIST?: WaitingDoctorRow[] | null
}

const escape = (character: string) => character.replace(/[\\^$.*+?()[\]{}|]/, '\\$&')

/** The first four letters stand together; from then on letters may be left out after every third. */
const spellingOf = (keyword: string) =>
  new RegExp(
    [...keyword].map((character, at) => escape(character) + (at > 2 && at % 3 === 0 ? '.*' : '')).join(''),
    'i',
  )

/** Departments that are meant, with all their doctors, and those of the doctors who are meant, with these alone. */
export function searchQueues(departments: WaitingDeptRow[], typed: string): WaitingDeptRow[] {
  const keyword = typed.trim()
  if (!keyword) return departments
  const spelling = spellingOf(keyword)
  const isMeant = (name = '', letters = '') => spelling.test(letters) || name.includes(keyword)
  const found = new Set<string | undefined>()
  return departments.flatMap((department) => {
    const doctors = department.QUEUE_CURRENT_CALL_NUMBER_EXT_LIST ?? []
    const shown = isMeant(department.DEPT_NAME, department.FULL_UPPER_SPELL)
      ? doctors
      : doctors.filter(({ DOCTOR_NAME, FULL_UPPER_SPELL }) => isMeant(DOCTOR_NAME, FULL_UPPER_SPELL))
    if (!shown.length || found.has(department.DEPT_NAME)) return []
    found.add(department.DEPT_NAME)
    return { ...department, QUEUE_CURRENT_CALL_NUMBER_EXT_LIST: shown }
  })
}

/** Every department with the numbers that its doctors call now. */
export class WaitingQueueDeptService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getDeptInfoData(onReply: OnReply<WaitingDeptRow[]>, onError: () => void) {
    this.http.connect<WaitingDeptRow[] | null>({
      url: QUEUING,
      params: { op: 'getQueuingDeptActionC' },
      showLoading: false,
      onError,
      onSuccess: onReply,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WaitingQueueDeptService: WaitingQueueDeptService
  }
}

VumoModule()
  .group('vumo.helvaran.waitingqueue.dept.service')
  .type('service')
  .name('WaitingQueueDeptService')
  .params(['HttpServiceBus'])
  .action((http) => new WaitingQueueDeptService(http))
  .build()
