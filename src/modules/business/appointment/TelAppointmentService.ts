import { VumoModule } from '@/vumo_framework/VumoModule'

/** Who came by the telephone-appointment channel, and where the server sends them. */
export class TelAppointmentService {
  telAppointRedict(identity: object, onDone: (reply: object) => void) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    TelAppointmentService: TelAppointmentService
  }
}

VumoModule()
  .group('vumo.helvaran.telappointment.service')
  .type('service')
  .name('TelAppointmentService')
  .action(() => new TelAppointmentService())
  .build()
