import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface SecondVisitRequest {
  userId?: string
  userVsId?: string
  hospitalId?: string
  deptCode?: string
  doctorCode?: string
  idCardNo?: string
  patientName?: string
  phone?: string
  patientId?: string
}

/** The doctors of a department. */
export class AppointmentDoctorService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  /** Whether the doctor knows the patient from an earlier visit; a refusal is shown here. */
  queryIsSecondVisit(request: SecondVisitRequest, onAnswer: (answer: { isSecondVisit?: boolean }) => void) {
    this.http.connect<{ isSecondVisit?: boolean } | null>({
      url: 'third:pay_consult/queryIsSecondVisitInfo',
      params: { ...request },
      onSuccess: ({ success, data, message }) => {
        if (success) onAnswer(data ?? {})
        else this.message.broadcast({ content: message, duration: 3000 })
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDoctorService: AppointmentDoctorService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.appointment_doctor.service')
  .type('service')
  .name('AppointmentDoctorService')
  .params(['HttpServiceBus', 'VumoMessageService'])
  .action((...services) => new AppointmentDoctorService(...services))
  .build()
