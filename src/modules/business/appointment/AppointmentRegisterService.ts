import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOOKING } from './AppointmentDeptGroupService'
import type { SlotChoice } from './booking'

/** Somebody who books without an account: it is made for them, with them as its first patient. */
export interface RegisterInfo {
  phoneNum: string
  idCardNum: string
  userName: string
  validateCode: string
  guideNum: string
  remark: string
  /** "1" the guide number was typed, "2" it came with the address that opened the app. */
  isAutoInput?: string
  /** "1": a child, with its birth date, "YYYY-MM-DD", and 1 male or 2 female. */
  isChildReg?: '1'
  BIRTH_DATE?: string
  sex?: Code
}

/** Whom a department takes without an account. */
export interface ChildLimit {
  /** "1": children too. */
  HOS_CHILD_REG?: Code
  /** "01": it is for children, "10": it is not. */
  APPOINT_LIMIT_CODE?: Code
}

export class AppointmentRegisterService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getHosChildRegLimit(
    hospitalId: string,
    DEPT_CODE: string | undefined,
    onData: (limit: ChildLimit) => void,
  ) {
    this.http.connect<ChildLimit | null>({
      url: BOOKING,
      params: { op: 'getHosChildRegLimitActionC', hospitalId, DEPT_CODE },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onData(data ?? {}),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentRegisterService: AppointmentRegisterService
  }
}
declare module '@/screen_framework/states' {
  interface Opened {
    appointmentRegisterPassword: { registerInfo: RegisterInfo; booking: SlotChoice }
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.register.service')
  .type('service')
  .name('AppointmentRegisterService')
  .params(['HttpServiceBus'])
  .action((http) => new AppointmentRegisterService(http))
  .build()
