/*
 * Collects the description of an app through chained setters, then build() wires the framework's
 * services to it and starts the router. The setters only store values, so they have to be called
 * before build(), which reads most of them just once. Services come from the injector by name and
 * go to the app's listeners as one shared context object. Each state change passes the screen
 * being left first and the app's own listener second, and either can stop it. View events go to
 * the handlers that screens registered, and back presses go to the back key logic.
 */
import { injector, isRegistered, type Injectables, type InjectionName } from '@/screen_framework/injector'
import { attempt } from '@/screen_framework/exception'
import { plugins, SHELL_EVENTS } from '@/screen_framework/plugins'
import type { ChangeEvent, Params, Router } from '@/screen_framework/router'
import type { RouteTable } from '@/screen_framework/states'
import { backKey, closeAtStart } from './back_key'
import { FilterChainInvoker } from './FilterChainInvoker'
import type { I18nSettings } from './VumoI18nService'
import './VumoEnv'
import './VumoMessageService'
import './VumoActionHolderDelegate'
import './VumoUtilsService'
import './VumoViewService'
import './VumoI18nService'
import { VumoListenerRegister, type When } from './VumoListenerRegister'

/** What every listener of the app receives: the services by their names, and the query of the app's own address. */
type AppContext = Pick<Injectables, InjectionName> & { urlParams: Record<string, string> }

/**
 * `state` is the router itself, while `toState` and `fromState` are state names; `params` is the
 * shared context, not the parameters of a state.
 */
interface StateChange {
  event: ChangeEvent
  toState: string
  toParams: Params
  fromState: string | null
  fromParams: Params
  state: Router
  filterChainInvoker: FilterChainInvoker
  params: AppContext
}

interface AppListeners {
  /** Before the platform is ready and before the first screen. */
  onInit?: (context: AppContext) => void
  /**
   * Skipped when the screen being left has already stopped the change. It can stop the change
   * itself through `event.preventDefault()`.
   */
  onStateChangeStart?: (change: StateChange) => void
  /** When the platform is ready. */
  onFinash?: (context: AppContext) => void
  onMenubutton?: (context: AppContext) => void
  /** Asked by the back key; false ends the press. */
  onBeforeBackbutton?: (context: AppContext) => unknown
}

/**
 * The key whose absence from localStorage makes build() empty the storage.
 */
export const VERSION_FLAG = 'VUMO_SAME_VERSION_FLAG'

/**
 * Fetched for every app and put into the context under these names; names given to params() are
 * added to them.
 */
const FRAMEWORK_SERVICES = [
  'AppScope',
  'VumoEnv',
  'Router',
  'VumoListenerRegister',
  'FilterChainInvoker',
  'VumoMessageService',
  'VumoActionHolderDelegate',
  'VumoUtilsService',
  'VumoViewService',
  'VumoI18nService',
] as const satisfies readonly InjectionName[]

/** Describes the app and starts it. */
export class VumoApp {
  appName = ''
  rounterName = ''
  homeUrl: string[] = []
  homePartnerList: Record<string, string[]> = {}
  requireList: string[] = []
  hasSplashscreenVal = true
  i18nConfig: I18nSettings | null = null
  listenersCfg: AppListeners = {}
  exitConfirm = true
  paramList: readonly InjectionName[] = []

  name(name: string) {
    this.appName = name
    return this
  }
  rounter(name: string) {
    this.rounterName = name
    return this
  }
  home(states: string[]) {
    this.homeUrl = states
    return this
  }
  homePartners(partners: Record<string, string[]>) {
    this.homePartnerList = partners
    return this
  }
  require(groups: string[]) {
    this.requireList = groups
    return this
  }
  hasSplashscreen(has: boolean) {
    this.hasSplashscreenVal = has
    return this
  }
  params(names: readonly InjectionName[]) {
    this.paramList = names
    return this
  }
  i18n(settings: I18nSettings) {
    this.i18nConfig = settings
    return this
  }
  listeners(listeners: AppListeners) {
    this.listenersCfg = listeners
    return this
  }

  /** The home state that a tab belongs to; the one listed last when there are two. */
  getHomeUrlByPartner(state: string) {
    // With { a: ['x'], b: ['x'] }, 'x' matches both homes and 'b' is returned. A state that no
    // home lists gives undefined.
    const homes = Object.keys(this.homePartnerList)
    return homes.filter((home) => this.homePartnerList[home].includes(state)).pop()
  }

  /** Configures the framework, then runs the app up to its first screen. */
  build() {
    // Without the flag everything in localStorage goes, the remembered language included, so this
    // has to come before the language is read below. The flag is set after clear(), which would
    // otherwise remove it again, and later starts keep their data.
    if (localStorage.getItem(VERSION_FLAG) === null) {
      localStorage.clear()
      localStorage.setItem(VERSION_FLAG, 'true')
    }
    const router = injector.get('Router')
    const name = this.rounterName as InjectionName
    // The service is looked up at each call, so it may be registered after build(); until then the
    // answer is null. The name itself is fixed here.
    router.states.later = () =>
      isRegistered(name) ? (injector.get(name) as unknown as { getTables(): RouteTable[] }).getTables() : null
    // Loading the texts begins here without being waited for. Without i18n settings the result is
    // null, and run() then applies no look and feel.
    const language = this.i18nConfig && injector.get('VumoI18nService').start(this.i18nConfig)
    this.run(router, language)
    return this
  }

  /**
   * The order matters: services, view handlers, onInit, change listeners, back handling, and the
   * router's start after them, so that the first screen finds everything in place.
   */
  private run(router: Router, language: string | null) {
    const names = [...FRAMEWORK_SERVICES, ...this.paramList]
    // `urlParams` is not in the object yet, although the cast says so; the assignment below adds
    // it before any listener gets the context.
    const context = Object.fromEntries(
      names.map((name) => [name, injector.get(name)]),
    ) as unknown as AppContext
    const { AppScope, VumoEnv } = context
    // A start path 'home?a=1' passes on 'a=1'; one without a query passes undefined.
    context.urlParams = context.VumoUtilsService.parseUrlParams(router.startPath.split('?')[1])
    const { onInit, onStateChangeStart, onFinash, onMenubutton, onBeforeBackbutton } = this.listenersCfg

    // Connected before onInit, so that a state entered there already reaches the handlers of its
    // screen.
    listenToViews(router, context.VumoListenerRegister)
    // It may enter the first state, unasked by the listeners below. Whatever fails here, the app starts.
    attempt(() => onInit?.(context))

    // Registered ahead of the app's listener, which gives way when it finds the event prevented.
    router.onChangeStart((event) => askScreen(event, context.VumoListenerRegister))
    router.onChangeStart((event) => {
      if (event.defaultPrevented) return
      const { toState, toParams, fromState, fromParams } = event
      const filterChainInvoker = context.FilterChainInvoker
      onStateChangeStart?.({
        ...{ event, toState, toParams, fromState, fromParams },
        ...{ state: router, filterChainInvoker, params: context },
      })
      // Asked again because the app's listener may just have stopped the change; in that case the
      // user stays and the loading sign is left alone.
      if (!event.defaultPrevented) context.VumoMessageService.hideLoading()
    })
    AppScope.VAH = (event) => context.VumoActionHolderDelegate.invokeAction(event)

    // The plugins are looked up here and not earlier because the shell may add them late. onFinash
    // comes last, so it finds VumoEnv filled in; the splash screen goes one second later.
    const ready = () => {
      VumoEnv.IS_IN_DEVICE = !!plugins().device
      VumoEnv.initScopeEnv(AppScope)
      const splash = plugins().splashscreen
      if (this.hasSplashscreenVal && splash) setTimeout(() => splash.hide(), 1000)
      onFinash?.(context)
    }
    if (onMenubutton) document.addEventListener(SHELL_EVENTS.menu, () => onMenubutton(context))
    const key = backKey(this, () => onBeforeBackbutton?.(context), {
      router,
      overlays: injector.get('Overlays'),
      listeners: context.VumoListenerRegister,
      message: context.VumoMessageService,
      views: context.VumoViewService,
      utils: context.VumoUtilsService,
      i18n: context.VumoI18nService,
    })
    // A press in the shell goes to press(), while a step back in the browser reaches browserBack
    // through the router.
    document.addEventListener(SHELL_EVENTS.back, (event) => {
      event.preventDefault()
      key.press()
    })
    router.onUserBack = key.browserBack
    closeAtStart(router, injector.get('Overlays'), key.browserBack)
    // Menus are closed with the view they were opened on, so none stays over the next screen.
    router.onView(({ name }) => {
      if (name === 'LEAVE') injector.get('Overlays').closeMenus()
    })
    // Done before the first screen and without waiting for the language's texts, since the class
    // name comes from the settings alone.
    if (language) context.VumoI18nService.applyLookAndFeel(language, AppScope)

    router.start()
    whenPlatformReady(ready)
  }
}

/** The screen that is about to be left may stop the change. */
function askScreen(event: ChangeEvent, listeners: VumoListenerRegister) {
  // Without a handler the change goes ahead. Before the first screen there is no state to leave,
  // and '' stands in for its name.
  listeners.queryHandler(event.fromState ?? '', 'BEFORE_LEAVE')?.action({
    to: event.toState,
    record: event.toParams,
    targetScope: event.targetScope,
    stopAction: () => event.preventDefault(),
  })
}

/** Hands each view event to the handler that the view's screen registered for it. */
function listenToViews(router: Router, listeners: VumoListenerRegister) {
  router.onView(({ name, state, direction, view }) => {
    // The event's own view is passed because it need not be the one shown now, and one state can
    // stand in the history twice with different handlers.
    const handler = listeners.queryHandler(state, name as When, view)
    if (!handler) return
    const isEntering = name === 'BEFORE_ENTER' || name === 'ENTER' || name === 'AFTER_ENTER'
    // Only the opposite direction is filtered out: a handler without a direction is skipped on the
    // way back, one with 'back' on the way forward, and 'both' passes each time.
    const wanted = handler.direction ?? 'forward'
    if (isEntering && wanted === 'forward' && direction === 'back') return
    if (isEntering && wanted === 'back' && direction === 'forward') return
    const isLeaving = name === 'LEAVE' || name === 'AFTER_LEAVE'
    // Enter events tell where a back press would lead, leave events which state is present now;
    // LOADED and UNLOADED carry an empty object.
    handler.action((isEntering ? { from: router.behind } : isLeaving ? { to: router.present } : {}) as never)
  })
}

/** The shell tells when its plugins are there; a browser is ready with the page. */
function whenPlatformReady(action: () => void) {
  // A shell without its device plugin is still starting, so its event is awaited. Otherwise the
  // timeout still defers the action until the running code, router.start() included, has finished.
  const { nativeShell, device } = plugins()
  if (nativeShell && !device) document.addEventListener(SHELL_EVENTS.ready, action, { once: true })
  else setTimeout(action)
}
