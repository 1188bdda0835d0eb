import { VumoModule } from '@/vumo_framework/VumoModule'

/** Login of the phone-directory partner's user. */
export class HomeForQuillonService {
  FormQuillonToRegisterOrLogin(
    mobile?: string,
    userId?: string,
    email?: string,
    account?: string,
    password?: string,
    publicServiceType?: string,
    openId?: string,
  ) {}
  loginAutoForQuillon(record: Record<string, unknown>) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HomeForQuillonService: HomeForQuillonService
  }
}

VumoModule()
  .group('vumo.helvaran.homeforquillon.service')
  .type('service')
  .name('HomeForQuillonService')
  .action(() => new HomeForQuillonService())
  .build()
