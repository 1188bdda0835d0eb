import type { ServerResult } from '@/app/HttpServiceBusService'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Removes patients from an account. */
export class AddPatientInfoService extends Live {
  /** `postdata`: the patient as JSON text, with `STATUS` 0. */
  deleteCustomPatient(_postdata: string, _onReply: (reply: ServerResult) => void) {}
  remind(_text: string) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddPatientInfoService: AddPatientInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.center.add_patient_info.service')
  .type('service')
  .name('AddPatientInfoService')
  .action(() => new AddPatientInfoService())
  .build()
