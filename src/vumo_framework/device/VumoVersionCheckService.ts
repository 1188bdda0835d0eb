import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { CurrentUserRecord } from '@/common/records'
import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoCacheService } from '../VumoCacheService'
import { VumoModule } from '../VumoModule'

const { IS_LOGIN, CURRENT_USER_RECORD } = CACHE_CONSTANTS.MEMORY_CACHE

/** Newer versions of the shell. */
export class VumoVersionCheckService {
  constructor(private readonly caches: VumoCacheService) {}

  /** The shell looks for one and offers it. */
  checkVersion(onOk: OnDone, onFail: OnFail) {
    plugins().versionCheck?.checkVersion(onOk, onFail, this.getUserId())
  }
  checkVersionOnly() {
    this.checkVersion(
      () => {},
      () => {},
    )
  }
  /** Gives 1 when there is one. */
  getShellVersionState(onOk: OnDone<number | string>, onFail: OnFail) {
    plugins().versionCheck?.getNewVersionState(onOk, onFail, this.getUserId())
  }

  getUserId() {
    const memory = this.caches.getMemoryCache()
    const user = memory.get<boolean>(IS_LOGIN) && memory.get<CurrentUserRecord>(CURRENT_USER_RECORD)
    return (user && user.USER_ID) || ''
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoVersionCheckService: VumoVersionCheckService
  }
}

VumoModule()
  .group('vumo.framework.service.versioncheck')
  .type('service')
  .name('VumoVersionCheckService')
  .params(['VumoCacheService'])
  .action((...services) => new VumoVersionCheckService(...services))
  .build()
