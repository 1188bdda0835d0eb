import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { aesDecrypt, aesEncrypt } from './cipher'
import { VumoCacheService } from './VumoCacheService'
import { VumoModule } from './VumoModule'

const { USER, USERFLAG, PWD, PWDFLAG } = CACHE_CONSTANTS.STORAGE_CACHE
const isNothing = (text?: string | null) => !text || text === 'null' || text === 'undefined'

/** Reads the remembered login; what older installs kept readable is encrypted on the way. */
export class VumoUpdateCache {
  constructor(private readonly caches: VumoCacheService) {}

  /** The plain user name or password for the value kept under `USER` or `PWD`; a damaged one counts as none. */
  newGetCache(value: string | null | undefined, kind: 'user' | 'pwd'): string {
    if (!value || isNothing(value)) return ''
    const store = this.caches.getStorageCache()
    const [key, flag] = kind === 'user' ? [USER, USERFLAG] : [PWD, PWDFLAG]
    if (store.get(flag)) return this.read(value)
    const plain = kind === 'user' ? value : this.decrypt(value)
    store.set(key, aesEncrypt(plain))
    store.set(flag, true)
    return plain
  }

  /** Decodes the form of older installs: each character as a backslash and its octal code. */
  decrypt(text: string) {
    const codes = text
      .split('\\')
      .slice(1)
      .map((code) => parseInt(code, 8))
    return codes.some(Number.isNaN) ? '' : String.fromCharCode(...codes)
  }

  private read(value: string) {
    try {
      const text = aesDecrypt(value)
      return isNothing(text) ? '' : text
    } catch {
      return ''
    }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoUpdateCache: VumoUpdateCache
  }
}

VumoModule()
  .group('vumo.framework.service.VumoUpdateCache')
  .type('service')
  .name('VumoUpdateCache')
  .params(['VumoCacheService'])
  .action((caches) => new VumoUpdateCache(caches))
  .build()
