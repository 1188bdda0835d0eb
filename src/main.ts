/*
 * Starts the app: it prepares the page, creates the Vue app with its error handling, scope and
 * directives, and then mounts it. The polyfills and the device store are imported first, because
 * modules run in the order of their imports. A page opened by a link or loaded anew mounts only
 * after the launch code has arrived; if that fails, the app starts all the same, with a notice
 * that offers to load the first address again.
 */
import './polyfills'
import './screen_framework/device_store'
import { createApp } from 'vue'
import App from './app/App.vue'
import { OF_PAGE } from './app/CACHE_CONSTANTS'
import { markBusyButtons } from './app/busy_buttons'
import { setUp } from './app/environment'
import { helvaranAppBootstrap } from './app/helvaranAppBootstrap'
import { openToOthers } from './app/jsInterface'
import { loadLaunch } from './app/late_launch'
import { frameNotice } from './app/frame_notice'
import { isOpenedByLink } from './app/launch_link'
import { isLoadedAnew } from './app/after_reload'
import { followTextSize } from './app/text_size'
import { PageHistory } from './screen_framework/browser_history'
import { handleError } from './screen_framework/exception'
import { injector } from './screen_framework/injector'
import { pressByKey } from './screen_framework/keyboard'
import { loadLate } from './screen_framework/late_code'
import { keepForPage } from './screen_framework/page_store'
import { scopeKey } from './screen_framework/scope'
import { vumoI18nDirective } from './vumo_framework/directives/vumoI18nDirective'
import { vumoOperationMonitorDirective } from './vumo_framework/directives/vumoOperationMonitorDirective'
import { vumoActionHolderDirective } from './vumo_framework/VumoActionHolderDelegate'

keepForPage(OF_PAGE)
followTextSize()
markBusyButtons()
setUp(new PageHistory())
const app = createApp(App)
app.config.errorHandler = handleError
addEventListener('keydown', pressByKey)
// Safari shows what is pressed only on pages that listen for touches.
addEventListener('touchstart', () => {}, { passive: true })
// Vue's handler does not see promises that fail outside its components; these reach the same
// `handleError` from here.
addEventListener('unhandledrejection', (event) => handleError(event.reason))
// Scope and directives must be there before `start` mounts the app, since components look them up
// as they are set up.
app.provide(scopeKey, injector.get('AppScope'))
app.directive('vumoActionHolderDirective', vumoActionHolderDirective)
app.directive('vumoI18nDirective', vumoI18nDirective)
app.directive('vumoOperationMonitorDirective', vumoOperationMonitorDirective)

function start() {
  helvaranAppBootstrap.build()
  app.mount('#app')
  openToOthers()
}
/**
 * Kept as text, because `location.href` may have changed by the time somebody asks for the reload.
 */
const address = location.href
/** The link stays in the address until then: the next try finds all of it. */
function startWithoutLink(error: unknown) {
  handleError(error)
  start()
  const text = injector
    .get('VumoI18nService')
    .get('commonText.linkLostTips', '链接未能打开，请检查网络后重试')
  const reload = () => {
    // Puts the first address back without a new history entry; `reload` alone would load whatever
    // address stands there by then.
    history.replaceState(history.state, '', address)
    location.reload()
  }
  frameNotice.value = { text, reload }
}
// Both outcomes go to one `then`: with a separate `catch`, an error inside `start` would lead to
// `startWithoutLink` and start the app twice.
if (isOpenedByLink() || isLoadedAnew()) void loadLate(loadLaunch).then(start, startWithoutLink)
else start()
