/*
 * Rebuilds the app-wide captions on the app scope from the translations, and puts the app back
 * into Chinese when a server parameter says the second language is off. The check asks the server,
 * switches the translation service, then rebuilds the captions through the same method that can
 * also be called on its own. The captions are plain copies in `appScope.lang`, so a language
 * switch does not reach them until they are built again.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { HospitalService } from '../hospital/HospitalService'

/** Keeps the app-wide texts in the current language. */
export class ChangeLanguageService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly i18n: VumoI18nService,
    private readonly utils: VumoUtilsService,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly hospitals: HospitalService,
  ) {
    super()
  }

  updateRootScopeLangText() {
    this.appScope.lang = {}
    // Captions are built only once the language has a name. Until then the empty object above lets
    // a read such as `lang.homeText` give undefined instead of throwing.
    this.utils.conditionInterval({
      time: 100,
      conditionFunc: () => !!this.i18n.getCurrLangName(),
      doFunc: () => {
        const text = (key: string, chinese: string) => this.i18n.get(`commonText.${key}`, chinese)
        this.appScope.lang = {
          homeText: text('homeText', '就医'),
          serviceText: text('serviceText', '服务'),
          recordText: text('recordText', '病史'),
          walletText: text('walletText', '我的'),
          centerText: text('centerText', '个人中心'),
          messageText: text('msgTitle', '消息'),
          pullingText: text('pullingText', '释放即可刷新'),
          refreshingText: text('refreshingText', '努力加载中...'),
        }
        // The grid's entries are renamed where they stand.
        if (this.router.name === 'home->MAIN_TAB') this.hospitals.updateSudokuData()
      },
    })
  }

  /** 1: a second language may be chosen. Not called after a refusal. */
  queryLanguageSwitch(onValue: (value?: Code) => void) {
    this.http.connect<{ I18N_SWITCH_F?: Code } | undefined>({
      url: '/config/action/ParamsystemActionC.jspx',
      params: { op: 'querySysParams', PARA_CODE: 'I18N_SWITCH_F' },
      cache: { by: 'ONCE' },
      showLoading: false,
      // A refused or empty reply ends here and the caller hears nothing. A successful reply
      // without the parameter does call back, with undefined.
      onSuccess: ({ success, data }) => success && data && onValue(data.I18N_SWITCH_F),
    })
  }

  /** Returns to Chinese when the server has turned the second language off. */
  checkLanguageSwitch() {
    this.queryLanguageSwitch((value) => {
      // An empty text is off as well; a missing value says nothing.
      const isOff = value !== undefined && value !== null && Number(value) === 0
      // `Number(null)` is 0, so without the null test above a missing value would count as off.
      // "0", 0 and "" are off, "1" is not.
      if (!isOff || this.i18n.getCurrLangName() === this.i18n.SIMPLE_CHINESE_KEY) return
      void this.i18n.use(this.i18n.SIMPLE_CHINESE_KEY, this.appScope)
      // The switch is not awaited. The captions follow a second after it was started.
      this.utils.delay({ action: () => this.updateRootScopeLangText(), time: 1000 })
    })
  }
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
  .params(['HttpServiceBus', 'VumoI18nService', 'VumoUtilsService', 'Router', 'AppScope', 'HospitalService'])
  .action((...services) => new ChangeLanguageService(...services))
  .build()
