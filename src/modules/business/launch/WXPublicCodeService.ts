import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The open id that WeChat payments need. */
export class WXPublicCodeService extends Live {
  /** Why there is no open id, as the server put it. */
  openIdNullTip = ''
  getWxOpenId(query: { code: string; hospitalId?: string }) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WXPublicCodeService: WXPublicCodeService
  }
}

VumoModule()
  .group('vumo.helvaran.wxpubliccode.service')
  .type('service')
  .name('WXPublicCodeService')
  .action(() => new WXPublicCodeService())
  .build()
