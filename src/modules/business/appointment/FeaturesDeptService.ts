import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { DeptRecord } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOOKING } from './AppointmentDeptGroupService'
import type { DoctorRecord } from './booking'

/** A department that the hospital is known for. */
export interface FeaturedDeptRecord extends DeptRecord {
  DOCTOR?: DoctorRecord[]
}

export class FeaturesDeptService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** Every reply, a refusal included. */
  queryAllFeaturesDeptData(hospitalID: string, onReply: OnReply<FeaturedDeptRecord[]>, onError?: () => void) {
    type Rows = { rows?: FeaturedDeptRecord[] }
    this.http.connect<Rows | null, Rows>({
      url: BOOKING,
      params: { op: 'getFeaturesDeptActionC', hospitalID },
      cache: { by: 'TIME', value: 180 },
      showLoading: false,
      onSuccess: ({ success, message, data, rows = data?.rows }) =>
        onReply({ success, message, data: rows?.length ? rows : null }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    FeaturesDeptService: FeaturesDeptService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.features_dept.service')
  .type('service')
  .name('FeaturesDeptService')
  .params(['HttpServiceBus'])
  .action((...services) => new FeaturesDeptService(...services))
  .build()
