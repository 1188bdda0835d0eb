import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'

export class Md5UtilService {
  constructor(private readonly utils: VumoUtilsService) {}

  /** 32 hexadecimal digits. */
  md5(text: string) {
    return this.utils.SecurityUtils.md5(text)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    Md5UtilService: Md5UtilService
  }
}

VumoModule()
  .group('vumo.helvaran.login.md5util.service')
  .type('service')
  .name('Md5UtilService')
  .params(['VumoUtilsService'])
  .action((utils) => new Md5UtilService(utils))
  .build()
