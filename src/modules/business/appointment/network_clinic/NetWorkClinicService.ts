/*
 * Asks the consultation server for the doctors of network clinics and unwraps the list from its
 * envelope, so that callers get a plain array in `data`.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { ConsultDoctorRow } from '@/modules/business/consultation/consult_doctor'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Who sees patients in the network clinics. */
export class NetWorkClinicService {
  constructor(private readonly http: HttpServiceBus) {}

  /** Of all hospitals unless one is named. */
  getDoctorListByClinic(
    hospitalId: string | undefined,
    onReply: OnReply<ConsultDoctorRow[]>,
    onError: () => void,
  ) {
    // Showing that the list is loading is left to the caller, as showLoading is off.
    this.http.connect<{ onlineDoctorListVos?: ConsultDoctorRow[] } | null>({
      url: 'third:pay_consult/doctor/online/query',
      params: { hospitalId },
      showLoading: false,
      // The list must come after the spread to replace the envelope under `data`; the other fields
      // of the reply stay. Null data gives undefined, not an empty list.
      onSuccess: (reply) => onReply({ ...reply, data: reply.data?.onlineDoctorListVos }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NetWorkClinicService: NetWorkClinicService
  }
}

VumoModule()
  .group('vumo.helvaran.my.convenience.networkclinicDL.service')
  .type('service')
  .name('NetWorkClinicService')
  .params(['HttpServiceBus'])
  .action((...services) => new NetWorkClinicService(...services))
  .build()
