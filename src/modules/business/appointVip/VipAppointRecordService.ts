import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { PageAnswer } from '@/common/PagedRows'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { VipOrderRecord } from './vip_order'

interface Whose {
  USER_ID?: string
  USER_VS_ID?: string
  HOSPITAL_ID: string
}

/** What a patient has asked for. */
export class VipAppointRecordService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getVipRecordList(whose: Whose, CURRENT_PAGE: number, answer: PageAnswer<VipOrderRecord>) {
    this.http.connect<VipOrderRecord[] | null>({
      url: 'appointVip/action/AppontVipActionC.jspx',
      params: { op: 'getAppointRecordsVipActionC', ...whose, CURRENT_PAGE },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data }) => answer.rows(data, !data?.length),
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VipAppointRecordService: VipAppointRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.vip.appoint.record.service')
  .type('service')
  .name('VipAppointRecordService')
  .params(['HttpServiceBus'])
  .action((...services) => new VipAppointRecordService(...services))
  .build()
