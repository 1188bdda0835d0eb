/*
 * Ends the tie between an account and a doctor, on the server for a real doctor and locally for
 * one in trial mode. Both ways meet in one inner function, which drops the role when FLAG is 1 and
 * then tells the caller. The cached role itself belongs to DoctorLoginService.
 */
import { isCode } from '@/common/flags'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DoctorLoginService, DOCTORS } from '../login/DoctorLoginService'

interface Binding {
  /** 1: it has ended. */
  FLAG?: Code
}

/** Ends the doctor's role of an account. */
export class DoctorCenterService {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly doctors: DoctorLoginService,
  ) {}

  /** Nobody is bound to a doctor who does not exist. */
  unDoctorBinding(onEnd: (result: Binding) => void) {
    const { code, hospitalId, isVirtual } = this.doctors.doctor
    // The role is cleared before onEnd, so a caller that moves on to another page finds it gone
    // already.
    const end = (result: Binding) => {
      if (isCode(result.FLAG, 1)) this.clearDoctorCacheInfo()
      onEnd(result)
    }
    // No request is made here: the callback runs at once, before unDoctorBinding returns.
    if (isVirtual) return end({ FLAG: 1 })
    // A successful reply without data becomes an empty result. It carries no FLAG, so the role is
    // kept and onEnd still hears of it.
    this.http.connect<Binding | null>({
      url: DOCTORS,
      params: {
        op: 'updateStatus',
        HOSPITAL_ID: hospitalId,
        DOCTOR_CODE: code,
        USER_ID: this.current.user.USER_ID,
      },
      refusal: 'TOAST',
      refusalText: textsOf('doctorCenter->MAIN_TAB')('exitFailed', '退出医生账号失败！'),
      onSuccess: this.current.whileSame(({ data }) => end(data ?? {}), 'user'),
    })
  }

  clearDoctorCacheInfo() {
    this.doctors.leaveRole()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorCenterService: DoctorCenterService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.center.service')
  .type('service')
  .name('DoctorCenterService')
  .params(['Current', 'HttpServiceBus', 'DoctorLoginService'])
  .action((...services) => new DoctorCenterService(...services))
  .build()
