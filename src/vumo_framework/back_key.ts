import { watch } from 'vue'
import type { Overlays } from '@/screen_framework/overlays'
import { plugins } from '@/screen_framework/plugins'
import type { Router } from '@/screen_framework/router'
import type { VumoI18nService } from './VumoI18nService'
import type { VumoListenerRegister } from './VumoListenerRegister'
import type { VumoMessageService } from './VumoMessageService'
import type { VumoUtilsService } from './VumoUtilsService'
import type { VumoViewService } from './VumoViewService'

interface Needs {
  router: Router
  overlays: Overlays
  listeners: VumoListenerRegister
  message: VumoMessageService
  views: VumoViewService
  utils: VumoUtilsService
  i18n: VumoI18nService
}

interface AppPart {
  homeUrl: string[]
  exitConfirm: boolean
  getHomeUrlByPartner(state: string): string | undefined
}

/** What a press of the back key does: the first step that ends it wins. */
export function backKey(
  app: AppPart,
  /** false ends the press. */
  askApp: () => unknown,
  { router, overlays, listeners, message, views, utils, i18n }: Needs,
) {
  let isPressed = false

  /** Closes what lies over the screen, or lets the screen itself answer. */
  function closeTop(): boolean {
    if (views.isSideMenuOpened()) views.toggleSideMenu({ direction: 'RIGHT', status: false })
    else if (message.isFloatmenuShown()) message.hideFloatmenu()
    else if (message.isPopupShown()) message.closePopup()
    else if (message.isActionsheetShown()) message.hideActionsheet()
    else if (overlays.contextMenu) overlays.contextMenu = null
    else return false
    return true
  }

  function oneShotStops(): boolean {
    const once = listeners.queryOnceHandler('HARDWARE_BACK')
    if (!once) return false
    listeners.uninstallOnce('HARDWARE_BACK')
    return isStopped(once.action)
  }

  /** A panel or modal nobody takes care of closes, so that the screen under it does not change. */
  function closesModal(): boolean {
    const modal = overlays.topModal(router.shown)
    const panel = overlays.topPanel(router.shown)
    if (panel) panel.close()
    if (panel || !modal) return !!panel
    views.removeModal({ scope: modal.opener, id: modal.id })
    return true
  }

  function screenStops(): boolean {
    const handler = listeners.queryHandler(router.name, 'HARDWARE_BACK')
    if (handler && isStopped(handler.action)) return true
    const { wayBack } = router
    wayBack?.()
    return !!wayBack
  }

  function onHome() {
    if (!app.exitConfirm) return plugins().pubplugin?.goHome()
    if (isPressed) return plugins().app?.exitApp()
    isPressed = true
    message.broadcast({ content: i18n.get('commonText.logoutTips', '再按一次退出'), duration: 2000 })
    utils.delay({ action: () => (isPressed = false), time: 2000 })
  }

  return {
    /** The phone's back key. */
    press() {
      if (closeTop() || askApp() === false || oneShotStops() || closesModal()) return
      if (app.homeUrl.includes(router.name)) return onHome()
      if (screenStops()) return
      const home = app.getHomeUrlByPartner(router.name)
      if (home) router.goTo(home)
      else router.back()
    },
    /** A browser's back button: true when the screen stays. */
    browserBack: () => closeTop() || oneShotStops() || closesModal() || screenStops(),
  }
}

interface CloseWatcher {
  onclose: () => void
  destroy(): void
}

/**
 * Where the back button would leave the page, newer browsers let it close what lies over the screen instead. A watcher
 * hears one press only.
 */
export function closeAtStart(router: Router, overlays: Overlays, browserBack: () => void) {
  const { CloseWatcher } = window as { CloseWatcher?: new () => CloseWatcher }
  // A shell tells of its back key itself.
  if (!CloseWatcher || plugins().nativeShell) return
  watch(
    () => router.isAtStart && overlays.top(router.shown),
    (top, _, onCleanup) => {
      if (!top) return
      const watcher = new CloseWatcher()
      watcher.onclose = browserBack
      onCleanup(() => watcher.destroy())
    },
  )
  // To a browser Escape is the back button: a slip of the key must not take what is written on a modal's page.
  addEventListener('keydown', (event) => {
    const modal = overlays.topModal(router.shown)
    if (event.key === 'Escape' && modal && overlays.top(router.shown) === modal) event.preventDefault()
  })
}

function isStopped(action: (record: never) => void) {
  let stopped = false
  action({ stopAction: () => (stopped = true) } as never)
  return stopped
}
