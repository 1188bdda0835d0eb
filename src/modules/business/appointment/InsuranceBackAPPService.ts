import { VumoModule } from '@/vumo_framework/VumoModule'

/** Who came back from an insurance page, and where the server sends them. */
export class InsuranceBackAPPService {
  insuranceBackAPP(identity: object, onDone: (reply: object) => void) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    InsuranceBackAPPService: InsuranceBackAPPService
  }
}

VumoModule()
  .group('vumo.helvaran.insurancebackapp.service')
  .type('service')
  .name('InsuranceBackAPPService')
  .action(() => new InsuranceBackAPPService())
  .build()
