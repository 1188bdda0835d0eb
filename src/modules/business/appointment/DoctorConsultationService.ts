import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** By text, by phone or by video. */
export type ConsultKind = 'im' | 'phone' | 'video'

/** A doctor as the consultation server knows them, with what they offer: `imState`, `phonePrice` and so on. */
export interface ConsultDoctor extends Partial<
  Record<`${ConsultKind}State` | `${ConsultKind}Price` | `${ConsultKind}PreferentialPrice`, Code> &
    Record<`${ConsultKind}IsFree` | `${ConsultKind}IsFull`, Code | boolean>
> {
  doctorName?: string
  doctorPhoto?: string
  deptName?: string
  doctorSex?: Code
  /** Seconds after which a talk by text ends; 0 or absent: never. */
  imAutoFinishTime?: Code
  isOpenShare?: Code
  shareReminder?: string
}

/** When a doctor takes calls. */
export interface ConsultDuration {
  week?: string
  time?: string
}
export interface DoctorKey {
  hospitalId?: string
  doctorCode?: string
  deptCode?: string
}

/** What a doctor offers online. */
export class DoctorConsultationService {
  constructor(private readonly http: HttpServiceBus) {}

  /** Every reply, successful or not. */
  getDoctorConsultationData(
    doctor: DoctorKey,
    onReply: (reply: ServerResult<{ doctorVo?: ConsultDoctor } | null>) => void,
    onFail?: () => void,
  ) {
    const { hospitalId, doctorCode, deptCode } = doctor
    this.http.connect<{ doctorVo?: ConsultDoctor } | null>({
      url: 'third:pay_consult/getConsultDoctorInf',
      params: { hospitalId, doctorCode, deptCode },
      showLoading: false,
      onSuccess: onReply,
      onError: () => onFail?.(),
    })
  }

  /** When the doctor can be reached: 2 by phone, 3 by video. A refusal is shown here. */
  getPhoneOrVideoSchedule(
    { hospitalId, doctorCode, deptCode }: DoctorKey,
    consultType: 2 | 3,
    onDone: (durations: ConsultDuration[]) => void,
  ) {
    this.http.connect<{ durationList?: ConsultDuration[] } | null>({
      url: 'third:pay_consult/doctor/duration/query',
      params: { hospitalId, doctorCode, deptCode, consultType },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(data?.durationList ?? []),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorConsultationService: DoctorConsultationService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_consultation.service')
  .type('service')
  .name('DoctorConsultationService')
  .params(['HttpServiceBus'])
  .action((...services) => new DoctorConsultationService(...services))
  .build()
