import { attempt } from '@/screen_framework/exception'
import { VumoApp } from '@/vumo_framework/VumoApp'
import './BootstrapService'
import './filters/FilterChainRegister'

/** The app: its tabs, its services and what happens at its start and with every change of state. */
export const helvaranAppBootstrap = new VumoApp()
  .name('vumo.framework.bootstrap')
  .rounter('RouterConfig')
  .home(['home->MAIN_TAB', 'doctorHome->MAIN_TAB'])
  .homePartners({
    'home->MAIN_TAB': [
      'health->MAIN_TAB',
      'message->MAIN_TAB',
      'zerede->MAIN_TAB.medicalGuide',
      'center->MAIN_TAB',
    ],
    'doctorHome->MAIN_TAB': ['doctorCenter->MAIN_TAB'],
  })
  .params(['BootstrapService', 'CacheServiceBus'])
  .i18n({
    path: { prefix: 'resource/locale/lang-', suffix: '.json' },
    lang: { default: 'zh_CN', cache: true },
    lookAndFeel: { uyg: 'uygLookAndFeel' },
  })
  .listeners({
    onInit({ BootstrapService }) {
      helvaranAppBootstrap.exitConfirm = false
      BootstrapService.prepareAppConfigOnInit()
    },
    onFinash({ BootstrapService }) {
      attempt(() => BootstrapService.prepareAppConfigOnFinash())
      attempt(() => BootstrapService.prepareAppData())
      attempt(() => BootstrapService.prepareRootScope())
    },
    onStateChangeStart({ toState, event, filterChainInvoker, params }) {
      if (!params.VumoEnv.IS_IN_DEVICE && !event.isTidying) params.VumoMessageService.beforePopupShownAction()
      params.BootstrapService.initFilter(toState, event, filterChainInvoker)
      if (!event.defaultPrevented) params.BootstrapService.initTabMenu(toState)
    },
    onMenubutton({ VumoViewService: views, AppScope }) {
      if (views.isSideMenuOpened()) views.toggleSideMenu({ direction: 'RIGHT', status: false })
      else if (Number(AppScope.ROLE_CODE) !== 3) AppScope.openRightMenu()
    },
  })
