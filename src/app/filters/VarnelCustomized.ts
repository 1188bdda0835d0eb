/*
 * Holds up users whose source is "3" until they are logged in with an ID number on record, and
 * leaves the app for those who fail. As doFilter opens no screen and hands out no callback,
 * nothing here resumes the request.
 */
import type { CurrentUserRecord } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { CacheServiceBus } from '../CacheServiceBus'
import { Filter } from './Filter'

/** Users of the regional partner app have given it their ID number; the others are sent back there. */
export class VarnelCustomized extends Filter {
  protected readonly isStoppable = true

  constructor(
    caches: CacheServiceBus,
    router: Router,
    private readonly i18n: VumoI18nService,
    private readonly utils: VumoUtilsService,
  ) {
    super(caches, router)
  }

  getShortname() {
    return this.i18n.get('commonText.varnelTips', '在我家沐澜完善个人信息')
  }

  test() {
    // This holds the ID number itself or a falsy value, hence the conversion to a boolean below.
    const isKnown = this.memory('IS_LOGIN') && this.memory<CurrentUserRecord>('CURRENT_USER_RECORD')?.ID_NO
    // The comparison is strict and with a string: any other source, undefined included, passes
    // whatever the record says.
    return this.memory('CURRENT_USER_SOURCE') !== '3' || !!isKnown
  }

  doFilter() {
    this.utils.exitApp()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VarnelCustomized: VarnelCustomized
  }
}

VumoModule()
  .group('vumo.helvaran.filters.impl.VarnelCustomized')
  .type('service')
  .name('VarnelCustomized')
  .params(['CacheServiceBus', 'Router', 'VumoI18nService', 'VumoUtilsService'])
  .action((...services) => new VarnelCustomized(...services))
  .build()
