import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The account's delivery addresses. */
export class AddressmanageService extends Live {
  /** Who opens the address book: the server is told. */
  ROUTER = ''
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddressmanageService: AddressmanageService
  }
}

VumoModule()
  .group('vumo.helvaran.address_manage.service')
  .type('service')
  .name('AddressmanageService')
  .action(() => new AddressmanageService())
  .build()
