import './polyfills'
import './screen_framework/device_store'
import { createApp } from 'vue'
import App from './app/App.vue'
import { setUp } from './app/environment'
import { helvaranAppBootstrap } from './app/helvaranAppBootstrap'
import { openToOthers } from './app/jsInterface'
import { loadLaunch } from './app/late_launch'
import { isOpenedByLink } from './app/launch_link'
import { followTextSize } from './app/text_size'
import { PageHistory } from './screen_framework/browser_history'
import { handleError } from './screen_framework/exception'
import { injector } from './screen_framework/injector'
import { pressByKey } from './screen_framework/keyboard'
import { loadLate } from './screen_framework/late_code'
import { scopeKey } from './screen_framework/scope'
import { vumoI18nDirective } from './vumo_framework/directives/vumoI18nDirective'
import { vumoOperationMonitorDirective } from './vumo_framework/directives/vumoOperationMonitorDirective'
import { vumoActionHolderDirective } from './vumo_framework/VumoActionHolderDelegate'

followTextSize()
setUp(new PageHistory())
const app = createApp(App)
app.config.errorHandler = handleError
addEventListener('keydown', pressByKey)
// Safari shows what is pressed only on pages that listen for touches.
addEventListener('touchstart', () => {}, { passive: true })
addEventListener('unhandledrejection', (event) => handleError(event.reason))
app.provide(scopeKey, injector.get('AppScope'))
app.directive('vumoActionHolderDirective', vumoActionHolderDirective)
app.directive('vumoI18nDirective', vumoI18nDirective)
app.directive('vumoOperationMonitorDirective', vumoOperationMonitorDirective)

function start() {
  helvaranAppBootstrap.build()
  app.mount('#app')
  openToOthers()
}
// Whatever comes of the link, the app starts.
if (isOpenedByLink()) void loadLate(loadLaunch).catch(handleError).then(start)
else start()
