import type { Component } from 'vue'
import '@/common/Current'
import type { BrowserHistory } from '@/screen_framework/browser_history'
import { injector } from '@/screen_framework/injector'
import { screenLoader } from '@/screen_framework/loader'
import { Overlays } from '@/screen_framework/overlays'
import { Router } from '@/screen_framework/router'
import { followScreens } from '@/screen_framework/scope'
import { AppScope } from '@/vumo_framework/AppScope'

type Template = { default: Component }

// A component's file imports what it injects, so every screen brings its services along. The home tab, which
// nearly every start shows, comes with the app.
import.meta.glob('/src/modules/business/hospital/HospitalController.ts', { eager: true })
const home = import.meta.glob<Template>('/src/modules/business/hospital/index.vue', { eager: true })
const controllers = import.meta.glob([
  '/src/modules/**/{*Controller,*ControllerNew,AdministratorLogin}.ts',
  '!**/{Tabs,Hospital}Controller.ts',
])
// Screens are named in small letters, the components in them with a capital.
const templates = import.meta.glob<Template>([
  '/src/{modules,include}/**/[a-z]*.vue',
  '!**/hospital/index.vue',
])
export const loadScreen = screenLoader(controllers, templates, '/src/', home)

/** Puts what everything else stands on into the injector. */
export function setUp(history: BrowserHistory, load = loadScreen) {
  followScreens(null)
  const rootScope = new AppScope()
  const router = new Router({
    injector,
    rootScope,
    load,
    history,
    isTab: (state) => state.includes('MAIN_TAB'),
    home: 'home->MAIN_TAB',
  })
  followScreens(router)
  injector.provide('Injector', injector)
  injector.provide('AppScope', rootScope)
  injector.provide('Router', router)
  injector.provide('ScreenLoader', load)
  injector.provide('Overlays', new Overlays())
}
