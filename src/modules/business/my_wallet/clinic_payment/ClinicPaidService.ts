import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Whose paid bills are shown. */
export class ClinicPaidService extends Live {
  /** The hospital chosen for the next query. */
  hospitalId?: string
  hospitalName?: string
  /** The page has the real-name modal open. */
  authFlag = false
  /** A visit's hospital, from the records. */
  hospitalIdTree?: string
  hospitalIdTreeName?: string
  /** A notice's hospital. */
  fromMsgHospitalId?: string
  fromMsgHospitalName?: string
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicPaidService: ClinicPaidService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaid.service')
  .type('service')
  .name('ClinicPaidService')
  .action(() => new ClinicPaidService())
  .build()
