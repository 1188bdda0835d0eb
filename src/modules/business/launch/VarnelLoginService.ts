import type { UrlInfoParams } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Login of the card-bank partner app's user. */
export class VarnelLoginService extends Live {
  phoneNumber?: string = ''
  idCard?: string = ''
  name?: string = ''
  objectid?: string = ''
  receiveVarnelParams(record: UrlInfoParams) {}
  loginForVarnelWeb(phone: string, idNo: string | undefined, name: string, objectId?: string) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VarnelLoginService: VarnelLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.varnelLogin.service')
  .type('service')
  .name('VarnelLoginService')
  .action(() => new VarnelLoginService())
  .build()
