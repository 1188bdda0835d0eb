import type { Component } from 'vue'
import type { BrowserHistory } from '@/screen_framework/browser_history'
import { injector } from '@/screen_framework/injector'
import { screenLoader } from '@/screen_framework/loader'
import { Overlays } from '@/screen_framework/overlays'
import { Router } from '@/screen_framework/router'
import { AppScope } from '@/vumo_framework/AppScope'

// Services start with the app, and the home tab, which nearly every start shows; other screens come with their
// first use.
import.meta.glob(
  [
    '/src/vumo_framework/**/*.ts',
    '/src/app/{AppConfig,BootstrapService,CacheServiceBus,HttpServiceBus,HttpServiceBusService,RouterConfig,jsInterface}.ts',
    '/src/app/{filters,services}/*.ts',
    '/src/modules/**/*{Service,Dispatch}.ts',
    '/src/modules/business/login/TabsController.ts',
    '/src/modules/business/hospital/{HospitalController.ts,index.vue}',
    '!**/*.test.ts',
  ],
  { eager: true },
)
const controllers = import.meta.glob(['/src/modules/**/*Controller.ts', '!**/{Tabs,Hospital}Controller.ts'])
const templates = import.meta.glob<{ default: Component }>(['/src/modules/**/*.vue', '/src/include/**/*.vue'])
export const loadScreen = screenLoader(controllers, templates, '/src/')

/** Puts what everything else stands on into the injector. */
export function setUp(history: BrowserHistory, load = loadScreen) {
  const rootScope = new AppScope()
  const router = new Router({
    injector,
    rootScope,
    load,
    history,
    isTab: (state) => state.includes('MAIN_TAB'),
    home: 'home->MAIN_TAB',
  })
  injector.provide('Injector', injector)
  injector.provide('AppScope', rootScope)
  injector.provide('Router', router)
  injector.provide('ScreenLoader', load)
  injector.provide('Overlays', new Overlays())
}
