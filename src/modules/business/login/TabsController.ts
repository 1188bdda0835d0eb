/*
 * Keeps the bottom tab bar in step with the router and gives other screens the ways to move
 * between tabs. The constructor publishes the instance as `appScope.tabBar`, marks the tab of the
 * current route and plans a silent login. The tab list is computed on each read from the app
 * scope, the translations and the unread counters, so nothing has to refresh it. Taps on a tab run
 * its `open`, which for the patient tabs goes through the private `open` that records the
 * operation before the view changes.
 */
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { tabStates, type TabState } from '@/app/tabs'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoBroadcastService } from '@/vumo_framework/VumoBroadcastService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { VumoViewService } from '@/vumo_framework/VumoViewService'
import { login } from './late_login'

/**
 * `count` is optional: of the tabs built below, the message tab alone sets it, and the others
 * leave it undefined rather than 0.
 */
export interface Tab {
  state: TabState
  text: string
  open: () => void
  /** Unread notices and chats. */
  count?: number
}

/** The tab bar; it lives as long as the app. */
export class TabsController extends Scope {
  /** Index of the marked tab. */
  selected = 0
  /** Written by the login. */
  loginState: string

  /**
   * The services come by position, so the order here must stay that of the names in `params` at
   * the end of the file.
   */
  constructor(
    private readonly current: Current,
    private readonly appScope: AppScope,
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    private readonly i18n: VumoI18nService,
    private readonly views: VumoViewService,
    private readonly monitor: OperationMonitor,
    utils: VumoUtilsService,
    broadcasts: VumoBroadcastService,
  ) {
    super()
    this.loginState = i18n.get('login.noLogin', '未登录')
    // From here on the view service reports a change of tab by its index, which is why `selected`
    // is a position in `tabs` and not a state name.
    views.registerTabs('tabbar', (index) => (this.selected = index))
    // `findIndex` gives -1 when the app starts on a screen that is no tab, for example `login`;
    // `Math.max(0, -1)` then marks the first tab.
    this.selected = Math.max(
      0,
      this.tabs.findIndex((tab) => tab.state === router.name),
    )
    appScope.tabBar = this
    // The chat count arrives by broadcast and is kept on the app scope, where `tabs` adds it to
    // the notices: 2 notices and 3 chats show as 5.
    broadcasts.doRegister<number>(this, 'unreadImMessage', (count) => (appScope.unreadImMessageCount = count))
    // The hospital list starts the silent login; nobody waits for a list that does not come.
    const timer = utils.delay({ action: () => this.loginUnlessStarted(), time: 2000 })
    // Without this a destroyed scope would still start the login when its 2000 ms are over.
    this.$onDestroy(() => utils.cancelDelay(timer))
  }

  /** The bar belongs to the tabs' own screens. */
  get isShown() {
    // A substring test: `MAIN_TAB` may stand anywhere in the address, also with a nested state
    // behind it.
    return this.router.address.includes('MAIN_TAB')
  }

  /**
   * The record is typed by `TabState`, so a new state without a text and an `open` does not
   * compile. It describes patient and doctor tabs together; which of them are shown, and in which
   * order, is decided by `tabStates` below.
   */
  get tabs(): Tab[] {
    const tabs: Record<TabState, Omit<Tab, 'state'>> = {
      'home->MAIN_TAB': { text: this.homeText, open: () => this.gotoHome() },
      'health->MAIN_TAB': { text: this.serviceText, open: () => this.gotoHospitalTab() },
      'message->MAIN_TAB': {
        text: this.messageText,
        open: () => this.goMessageTab(),
        count: this.appScope.unreadMessageCount + this.appScope.unreadImMessageCount,
      },
      'zerede->MAIN_TAB.medicalGuide': { text: this.recordText, open: () => this.goMedicalrecord() },
      'center->MAIN_TAB': { text: this.centerText, open: () => this.goMyWallet() },
      'doctorHome->MAIN_TAB': {
        text: this.doctorHomeText,
        open: () => this.views.go('doctorHome->MAIN_TAB'),
      },
      'doctorCenter->MAIN_TAB': {
        text: this.centerText,
        open: () => this.views.go('doctorCenter->MAIN_TAB'),
      },
    }
    return tabStates(this.appScope).map((state) => ({ state, ...tabs[state] }))
  }

  get homeText() {
    return this.i18n.get('commonText.homeText', '就医')
  }
  get serviceText() {
    return this.i18n.get('commonText.serviceText', '服务')
  }
  get recordText() {
    return this.i18n.get('commonText.recordText', '病史')
  }
  get walletText() {
    return this.i18n.get('commonText.walletText', '我的钱包')
  }
  get centerText() {
    return this.i18n.get('commonText.centerText', '个人中心')
  }
  get messageText() {
    return this.i18n.get('commonText.msgTitle', '消息')
  }
  get doctorHomeText() {
    return this.i18n.get('commonText.doctorHomeText', '首页')
  }

  gotoHome() {
    this.open('homeTab', 'home->MAIN_TAB')
  }
  gotoHospitalTab() {
    this.open('healthServeTab', 'health->MAIN_TAB')
  }
  goMedicalrecord() {
    // The third argument animates the change for those who are not logged in; `goMyWallet` does
    // the same, the other tabs pass false.
    this.open('medicalrecordTab', 'zerede->MAIN_TAB.medicalGuide', !this.current.isLoggedIn)
  }
  goMessageTab() {
    // The switch is read at the tap, not at the start, so a change in storage takes effect with
    // the next tap.
    const hasGroups = this.caches.getStorageCache().get(CACHE_CONSTANTS.STORAGE_CACHE.PATIENTS_GROUP_SWITCH)
    this.open('messageTab', hasGroups ? 'message->MAIN_TAB' : 'messagecenter')
  }
  goMyWallet() {
    this.open('centerTab', 'center->MAIN_TAB', !this.current.isLoggedIn)
  }

  loginOrToPersonalCenter() {
    // Unlike `goMyWallet` this uses the router directly and records no operation. Going back from
    // the login leads to the home tab instead of the screen before.
    if (this.current.isLoggedIn) this.router.go('center->MAIN_TAB')
    else this.router.go('login', { onBack: () => void this.router.go('home->MAIN_TAB') })
  }

  openModal(id: string, address: string) {
    this.views.openModalFromUrl({ id, url: address, scope: this })
  }

  private open(element: string, state: string, animate = false) {
    this.monitor.record(element, 'home->MAIN_TAB')
    this.views.go(state, animate)
  }

  private loginUnlessStarted() {
    // `login` loads its service on demand, so the callback may run later than the call; the flag
    // is therefore tested inside it.
    login((service) => {
      if (service.autoLoginFlag) return
      // Set before `autoLoad`, so that another caller who tests the flag sees a login under way.
      service.autoLoginFlag = 2
      service.autoLoad()
    })
  }
}

VumoModule()
  .group('vumo.helvaran.login.tabs.controller')
  .type('controller')
  .name('TabsController')
  .params([
    'Current',
    'AppScope',
    'Router',
    'CacheServiceBus',
    'VumoI18nService',
    'VumoViewService',
    'OperationMonitor',
    'VumoUtilsService',
    'VumoBroadcastService',
  ])
  .action((...services) => new TabsController(...services))
  .build()
