import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

export const MEASURES = '/healthManagement/action/HealthManagementActionC.jspx'

/** The latest measure of a kind; the last record of the list has the day of birth instead. */
export interface LatestMeasure {
  healthName?: string
  healthDate?: string
  healthKey1?: Code | null
  healthKey2?: Code | null
  healthKey3?: Code | null
  healthStatus?: string | null
}

/** The latest of what the user has measured; it belongs to the account, not to a patient. */
export class HealthManageService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  getAll(onReply: OnReply<LatestMeasure[]>, onError?: () => void) {
    const { USER_ID } = this.current.user
    this.http.connect<LatestMeasure[] | null>({
      url: MEASURES,
      params: { op: 'getAllFirstActionC', USER_ID },
      // Who has nothing yet begins here.
      onSuccess: (reply) => onReply({ ...reply, data: reply.data ?? [] }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HealthManageService: HealthManageService
  }
}

VumoModule()
  .group('vumo.helvaran.health.healthManage.service')
  .type('service')
  .name('HealthManageService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new HealthManageService(...services))
  .build()
