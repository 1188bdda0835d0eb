import { VumoMessagerService } from '../VumoMessagerService'
import { VumoModule } from '../VumoModule'

/** Fetches markup before it is needed. */
export class VumoTemplateCacheService {
  private addresses: readonly string[] = []
  private readonly texts = new Map<string, string>()

  constructor(private readonly messager: VumoMessagerService) {}

  setTemplates(addresses: readonly string[]) {
    this.addresses = addresses
    return this
  }
  build() {
    for (const url of this.addresses) {
      this.messager.send<string>({ url, type: 'GET', onSuccess: (text) => this.texts.set(url, text) })
    }
    return this
  }
  get(address: string) {
    return this.texts.get(address) ?? null
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoTemplateCacheService: VumoTemplateCacheService
  }
}

VumoModule()
  .group('vumo.framework.service.utils.cache.template_cache')
  .type('service')
  .name('VumoTemplateCacheService')
  .params(['VumoMessagerService'])
  .action((...services) => new VumoTemplateCacheService(...services))
  .build()
