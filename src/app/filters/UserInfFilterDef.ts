/*
 * Lets a request pass once the current user record has a name and an ID number, and otherwise
 * opens account_authentication with goOn as the callback for saving.
 */
import type { CurrentUserRecord } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CacheServiceBus } from '../CacheServiceBus'
import { Filter } from './Filter'

/** The account has a name and an ID number. */
export class UserInfFilterDef extends Filter {
  /**
   * With true, a stopAction call from onBefore takes effect in doFinashIfNeed, and the request
   * ends without its onFinash.
   */
  protected readonly isStoppable = true

  constructor(
    caches: CacheServiceBus,
    router: Router,
    private readonly i18n: VumoI18nService,
  ) {
    super(caches, router)
  }

  getShortname() {
    return this.i18n.get('commonText.userInformationTips', '账号实名信息完善')
  }

  test() {
    const user = this.memory<CurrentUserRecord>('CURRENT_USER_RECORD')
    // Without a record the filter passes, so it does not stand in for a login check; the chains
    // put the user filter before it.
    return !user || !!(user.ID_NO && user.NAME)
  }

  doFilter() {
    this.router.go('account_authentication', { onSaved: () => this.goOn() })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    UserInfFilterDef: UserInfFilterDef
  }
}

VumoModule()
  .group('vumo.helvaran.filters.impl.userInformation')
  .type('service')
  .name('UserInfFilterDef')
  .params(['CacheServiceBus', 'Router', 'VumoI18nService'])
  .action((...services) => new UserInfFilterDef(...services))
  .build()
