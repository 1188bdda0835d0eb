import type { UrlInfoParams } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the address that opened the page says of the channel the user comes from. */
export class WebUrlParamsService {
  dealWithUrlParams(launch: UrlInfoParams) {}
  setCacheValue(launch: UrlInfoParams) {}
  getWxCode() {}
  isNullObj(record: object) {
    return !Object.keys(record).length
  }
  decodeUrlParam(text: string, channel: string) {
    return text
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WebUrlParamsService: WebUrlParamsService
  }
}

VumoModule()
  .group('vumo.helvaran.weburlparams.service')
  .type('service')
  .name('WebUrlParamsService')
  .action(() => new WebUrlParamsService())
  .build()
