import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { keepHospital } from '../../hospital/keep_hospital'

/** Whose paid bills are shown. */
export class ClinicPaidService extends Live {
  /** The hospital picked in the list of hospitals. */
  popupHospitalId?: string

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
  ) {
    super()
  }

  /** Goes on unless the hospital is closed. */
  getHospitalClose(hospitalID: string, onDone: () => void) {
    this.http.connect({
      url: '/hospitalInform/action/HospitalinforActionC.jspx',
      params: { op: 'queryHospitalParam', hospitalID, paramName: 'showCard' },
      onSuccess: onDone,
      onError: keepHospital(this.caches, hospitalID),
    })
  }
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
  .params(['HttpServiceBus', 'CacheServiceBus'])
  .action((...services) => new ClinicPaidService(...services))
  .build()
