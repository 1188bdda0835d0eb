import { VumoModule } from '@/vumo_framework/VumoModule'
import { rsaEncrypt } from './rsa'

/** Hides a value from the wire: only the server can read the result. */
export class RsaUtilService {
  getRsaResult(text: string) {
    return rsaEncrypt(String(text ?? ''), {
      exponent: import.meta.env.HV_RSA_EXPONENT ?? '',
      modulus: import.meta.env.HV_RSA_MODULUS ?? '',
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RsaUtilService: RsaUtilService
  }
}

VumoModule()
  .group('vumo.helvaran.login.rsautil.service')
  .type('service')
  .name('RsaUtilService')
  .action(() => new RsaUtilService())
  .build()
