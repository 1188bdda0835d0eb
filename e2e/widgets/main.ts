/*
 * Starts the page on which the widgets are tried, with just as much of the framework as they need.
 * The services go into the injector first, then the environment is set, and the page is mounted
 * last with the same root scope that the router has.
 */
import '@/polyfills'
import 'vant/es/icon/index.css'
import { createApp } from 'vue'
import { NoBrowserHistory } from '@/screen_framework/browser_history'
import { injector } from '@/screen_framework/injector'
import { pressByKey } from '@/screen_framework/keyboard'
import { Overlays } from '@/screen_framework/overlays'
import { plugins } from '@/screen_framework/plugins'
import { Router } from '@/screen_framework/router'
import { scopeKey } from '@/screen_framework/scope'
import { AppScope } from '@/vumo_framework/AppScope'
import WidgetsPage from './WidgetsPage.vue'

// The widgets of the client framework without the app's screens, for trials and tests.
import.meta.glob(['/src/vumo_framework/**/*.ts', '!**/*.test.ts'], { eager: true })

const rootScope = new AppScope()
/**
 * Stands in for the loading of screens: whatever is asked for, it gives an empty object.
 */
const load = () => ({})
injector.provide('AppScope', rootScope)
injector.provide('ScreenLoader', load)
injector.provide('Overlays', new Overlays())
injector.provide(
  'Router',
  new Router({
    injector,
    rootScope,
    load,
    history: new NoBrowserHistory(),
    isTab: () => false,
    home: '',
  }),
)
// Settled once at the start, so a shell that is added later is not noticed here.
injector.get('VumoEnv').IS_IN_DEVICE = !!plugins().device
addEventListener('keydown', pressByKey)
createApp(WidgetsPage).provide(scopeKey, rootScope).mount('#app')
