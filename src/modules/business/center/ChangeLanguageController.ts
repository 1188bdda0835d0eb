import { leaveScreen } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ChangeLanguageService } from './ChangeLanguageService'

interface Language {
  /** In the language itself. */
  text: string
  code: string
}

/** The languages that the app speaks. */
export class ChangeLanguageController extends Scope {
  readonly langData: Language[] = [
    { text: '简体中文', code: 'zh_CN' },
    { text: 'ئۇيغۇرچە', code: 'uyg' },
  ]
  /** The marked one, in use after `submit`. */
  currentLangType: string
  isSwitching = false

  constructor(
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly service: ChangeLanguageService,
  ) {
    super()
    this.currentLangType = i18n.getCurrLangName() ?? i18n.SIMPLE_CHINESE_KEY
  }

  changeLang({ code }: Language) {
    this.currentLangType = code
  }

  /** The texts may have to be fetched first. */
  async submit() {
    this.isSwitching = true
    await this.i18n.use(this.currentLangType, this.appScope)
    this.isSwitching = false
    this.service.updateRootScopeLangText()
    if (this.router.shown?.scope === this) leaveScreen()
  }
}

VumoModule()
  .group('vumo.helvaran.center.changeLanguage.controller')
  .type('controller')
  .name('ChangeLanguageController')
  .params(['VumoI18nService', 'Router', 'AppScope', 'ChangeLanguageService'])
  .action((...services) => new ChangeLanguageController(...services))
  .build()
