import { AppConfig } from '@/app/AppConfig'
import { HttpServiceBusService } from '@/app/HttpServiceBusService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'

/** Addresses of the server's own pay pages. */
export class WebPayService {
  constructor(
    private readonly bus: HttpServiceBusService,
    private readonly utils: VumoUtilsService,
  ) {}

  /** Signs a page's address as the app signs its requests; `owners`: whose order it is, and where. */
  setUrl(address: string, owners: object) {
    const params = { ...AppConfig.SERVICE_BUS.http.default_params, ...owners }
    const pairs = Object.entries(params).flatMap(([name, value]) => {
      const text = String((typeof value === 'function' ? value() : value) ?? '')
      return text ? [`${name}=${this.utils._encodeUriQuery(text, true)}`] : []
    })
    const full = `${address}${address.includes('?') ? '&' : '?'}${pairs.join('&')}`
    const urlParamsString = full.slice(full.indexOf('?') + 1)
    return `${full}&HV_CHECK_SUFFIX=${this.bus.generateFullCheckCode4GET({ urlParamsString })}`
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WebPayService: WebPayService
  }
}

VumoModule()
  .group('vumo.helvaran.webPay.service')
  .type('service')
  .name('WebPayService')
  .params(['HttpServiceBusService', 'VumoUtilsService'])
  .action((...services) => new WebPayService(...services))
  .build()
