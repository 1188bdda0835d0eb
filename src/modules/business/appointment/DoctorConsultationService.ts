import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A doctor as the consultation server knows them. */
export interface ConsultDoctor {
  doctorName?: string
  doctorPhoto?: string
  deptName?: string
  doctorSex?: Code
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
