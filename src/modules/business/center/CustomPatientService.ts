import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code, CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The people an account acts for. */
export class CustomPatientService extends Live {
  /** The screen that `updateView` refreshes. */
  scope: { queryCustomPatient?: () => void } = {}

  /** Every reply, successful or not. */
  queryCustomPatient(_userId: string, _onReply: (reply: ServerResult<CustomPatient[]>) => void) {}
  /** Makes the patient the account's selected one on the server; `makeCurrent` follows on success. */
  updateSelectFlag(_patient: CustomPatient, _hospitalId: string, _onReply: (reply: ServerResult) => void) {}
  /** How many patients an account may have. */
  queryParamsystem(_onCount: (count: Code) => void) {}
  /** Stores the patient and the card that is used for them; null: nobody is selected. */
  makeCurrent(_patient: CustomPatient | null) {}
  updateView() {}
  goOut() {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CustomPatientService: CustomPatientService
  }
}

VumoModule()
  .group('vumo.helvaran.center.custom_patient.service')
  .type('service')
  .name('CustomPatientService')
  .action(() => new CustomPatientService())
  .build()
