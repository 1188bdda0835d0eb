import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The open id that WeChat payments need. */
export class WXPublicCodeService extends Live {
  /** Why there is no open id, as the server put it. */
  openIdNullTip?: string = ''

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
  ) {
    super()
  }

  getWxOpenId({ code, hospitalId }: { code: string; hospitalId?: string }) {
    this.http.connect<{ openId?: string } | null>({
      url: '/apppay/action/PayActionC.jspx',
      params: { op: 'queryWxOpenIdByCode', hospitalId, wx_code: code },
      onSuccess: ({ success, message, data }) => {
        this.openIdNullTip = message
        if (success) this.caches.getMemoryCache().set(CACHE_CONSTANTS.MEMORY_CACHE.WX_OPEN_ID, data?.openId)
      },
    })
  }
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
  .params(['HttpServiceBus', 'CacheServiceBus'])
  .action((...services) => new WXPublicCodeService(...services))
  .build()
