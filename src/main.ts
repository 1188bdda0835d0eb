import './polyfills'
import './screen_framework/device_store'
import { createApp } from 'vue'
import App from './app/App.vue'
import { setUp } from './app/environment'
import { helvaranAppBootstrap } from './app/helvaranAppBootstrap'
// What the phone shell and the pages around the app call.
import './app/jsInterface'
import { followTextSize } from './app/text_size'
import './modules/business/launch/VarnelLoginService'
import './modules/business/launch/WebUrlParamsService'
import { PageHistory } from './screen_framework/browser_history'
import { handleError } from './screen_framework/exception'
import { injector } from './screen_framework/injector'
import { pressByKey } from './screen_framework/keyboard'
import { scopeKey } from './screen_framework/scope'
import { vumoI18nDirective } from './vumo_framework/directives/vumoI18nDirective'
import { vumoOperationMonitorDirective } from './vumo_framework/directives/vumoOperationMonitorDirective'
import { vumoActionHolderDirective } from './vumo_framework/VumoActionHolderDelegate'

followTextSize()
setUp(new PageHistory())
const app = createApp(App)
app.config.errorHandler = handleError
addEventListener('keydown', pressByKey)
addEventListener('unhandledrejection', (event) => handleError(event.reason))
app.provide(scopeKey, injector.get('AppScope'))
app.directive('vumoActionHolderDirective', vumoActionHolderDirective)
app.directive('vumoI18nDirective', vumoI18nDirective)
app.directive('vumoOperationMonitorDirective', vumoOperationMonitorDirective)
helvaranAppBootstrap.build()
app.mount('#app')
