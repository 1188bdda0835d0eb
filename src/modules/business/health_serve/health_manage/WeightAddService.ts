/*
 * Sends one new measure to the address that `HealthManageService` names; the `op` among the
 * parameters tells the server which kind it is.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MEASURES } from './HealthManageService'

/** Keeps what somebody has measured. */
export class WeightAddService {
  constructor(private readonly http: HttpServiceBus) {}

  /** With its `op`; a refusal is shown here. */
  addHealthInfo(params: { op: string } & Record<string, unknown>, onSaved: () => void) {
    // `onSaved` is tied to success alone, so after a refusal the caller does not move on and the
    // form stays open.
    this.http.connect({ url: MEASURES, params, refusal: 'TOAST', onSuccess: onSaved })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WeightAddService: WeightAddService
  }
}

VumoModule()
  .group('vumo.helvaran.health.weight.add.service')
  .type('service')
  .name('WeightAddService')
  .params(['HttpServiceBus'])
  .action((...services) => new WeightAddService(...services))
  .build()
