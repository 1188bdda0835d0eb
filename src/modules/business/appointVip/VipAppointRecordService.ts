import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import { findOnPages, type PageAnswer } from '@/common/PagedRows'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { describeOrder, type VipOrderRecord } from './vip_order'

interface Whose {
  USER_ID?: string
  USER_VS_ID?: string
  HOSPITAL_ID: string
}
/** What an order that was sent is known by. */
export type SentOrder = Whose &
  Required<Pick<VipOrderRecord, 'REG_DATE_START' | 'REG_DATE_END'>> &
  Pick<VipOrderRecord, 'DEPT_CODE' | 'DOCTOR_CODE'>

/** What a patient has asked for. */
export class VipAppointRecordService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  private get whose(): Whose {
    const { user, patient, hospital } = this.current
    return { USER_ID: user.USER_ID, USER_VS_ID: patient.USER_VS_ID, HOSPITAL_ID: hospital.id }
  }

  getVipRecordList(
    CURRENT_PAGE: number,
    answer: PageAnswer<VipOrderRecord>,
    { USER_ID, USER_VS_ID, HOSPITAL_ID }: Whose = this.whose,
  ) {
    if (!USER_VS_ID) return answer.rows([], true)
    this.http.connect<VipOrderRecord[] | null>({
      url: 'appointVip/action/AppontVipActionC.jspx',
      params: { op: 'getAppointRecordsVipActionC', USER_ID, USER_VS_ID, HOSPITAL_ID, CURRENT_PAGE },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data }) => answer.rows(data, !data?.length),
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }

  /** The order that came of one whose answer got lost: null when there is none, undefined when nobody can say. */
  find(sent: SentOrder) {
    const isIt = (order: VipOrderRecord) => {
      const { start, end, isOver } = describeOrder(order)
      const isSameTime = start === sent.REG_DATE_START && end === sent.REG_DATE_END
      const { DEPT_CODE, DOCTOR_CODE } = order
      return (
        !isOver &&
        isSameTime &&
        isSameId(DEPT_CODE, sent.DEPT_CODE) &&
        isSameId(DOCTOR_CODE, sent.DOCTOR_CODE)
      )
    }
    return findOnPages<VipOrderRecord>(
      (page, answer) => this.getVipRecordList(page, answer, sent),
      (orders) => orders.find(isIt),
    )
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
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new VipAppointRecordService(...services))
  .build()
