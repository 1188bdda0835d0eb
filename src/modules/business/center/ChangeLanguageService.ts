import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Keeps the app-wide texts in the current language. */
export class ChangeLanguageService extends Live {
  updateRootScopeLangText() {}
  /** 1: a second language may be chosen. */
  queryLanguageSwitch(_onValue: (value?: Code) => void) {}
  /** Returns to Chinese when the server has turned the second language off. */
  checkLanguageSwitch() {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ChangeLanguageService: ChangeLanguageService
  }
}

VumoModule()
  .group('vumo.helvaran.center.changeLanguage.service')
  .type('service')
  .name('ChangeLanguageService')
  .action(() => new ChangeLanguageService())
  .build()
