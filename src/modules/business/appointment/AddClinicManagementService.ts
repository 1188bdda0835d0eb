import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOOKING } from './AppointmentDeptGroupService'
import type { DoctorRecord } from './booking'

/** 0: the patient is told when numbers are given out; 1: the server books one by itself. */
export type WatchKind = 0 | 1

/** Whether an account may watch one more doctor. */
export interface RushAllowance {
  AUTHENTICATION_SUCCESS?: boolean
  /** How far the account's real name is proved, and what to say about that. */
  FLAG?: Code
  AUTHENTICATION_MESSAGE?: string
  /** There is such a watch already. */
  IS_EXIT?: boolean
  MESSAGE?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    add_clinic_management_new: { DOCTOR_INFO: DoctorRecord & { ADD_CLINIC_TYPE: WatchKind } }
  }
}

/** Waits for numbers of doctors who have none left. */
export class AddClinicManagementService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** A refusal is shown here. */
  getUserRushNumber(USER_ID: string | undefined, TYPE: WatchKind, onDone: (answer: RushAllowance) => void) {
    this.http.connect<RushAllowance | null>({
      url: BOOKING,
      params: { op: 'getUserRushNumberActionC', USER_ID, TYPE },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(data ?? {}),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddClinicManagementService: AddClinicManagementService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.add.clinic.management.service')
  .type('service')
  .name('AddClinicManagementService')
  .params(['HttpServiceBus'])
  .action((...services) => new AddClinicManagementService(...services))
  .build()
