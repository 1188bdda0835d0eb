import type { UrlInfoParams } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Login of the user whom a partner client names in the launch address. */
export class UnionLoginService extends Live {
  client = ''
  credentials = ''
  phoneNumber = ''
  name = ''
  idCard = ''
  unionLogin(launch: UrlInfoParams) {}
  unionLoginForClient(client: string, credentials: string, phone: string) {}
  goAuthUser(phone: string, name: string, idNo: string) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    UnionLoginService: UnionLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.unionlogin.service')
  .type('service')
  .name('UnionLoginService')
  .action(() => new UnionLoginService())
  .build()
