import '@/common/Current'
import { lateForUser } from '@/common/late'
import type { BrowserHistory } from '@/screen_framework/browser_history'
import { injector } from '@/screen_framework/injector'
import { screenLoader, type Template } from '@/screen_framework/loader'
import { Overlays } from '@/screen_framework/overlays'
import { Router } from '@/screen_framework/router'
import { followScreens } from '@/screen_framework/scope'
import { followLosses, loadLate } from '@/screen_framework/late_code'
import { AppScope } from '@/vumo_framework/AppScope'
import { followVisibility } from './after_reload'
import { findNewBuild, loadAnewOnce, offerNewBuild } from './new_build'
import { HOSPITAL_ROUTER_TABLE } from './routes/HOSPITAL_ROUTER_TABLE'

// A component's file imports what it injects, so every screen brings its services along. The home tab, which
// nearly every start shows, comes with the app.
import.meta.glob('/src/modules/business/hospital/HospitalController.ts', { eager: true })
const home = import.meta.glob<Template>('/src/modules/business/hospital/index.vue', { eager: true })
export const fetchScreens = async () => (await import('./screens')).screens
const statesForUser = lateForUser('RouterConfig', fetchScreens)
export const loadScreen = screenLoader(fetchScreens, '/src/', home)

/** Puts what everything else stands on into the injector. */
export function setUp(history: BrowserHistory, load = loadScreen) {
  followScreens(null)
  const rootScope = new AppScope()
  const router: Router = new Router({
    injector,
    rootScope,
    load: (view) => {
      const found = load(view)
      if (!(found instanceof Promise)) return found
      const { shown } = router
      return found.catch(async (error) => {
        const build = await findNewBuild()
        // Who has gone elsewhere meanwhile may be writing there.
        const isDone = build && router.shown === shown && loadAnewOnce(router, build)
        return isDone ? new Promise<never>(() => {}) : Promise.reject(error)
      })
    },
    loadStates: (done) => {
      if (router.shown) return statesForUser(done)
      void loadLate(fetchScreens).then(done, () => {
        // The home tab came with the start: there one reads what is wrong, and can go on.
        router.go('home->MAIN_TAB')
        statesForUser(() => {})
      })
    },
    history,
    isTab: (state) => state.includes('MAIN_TAB'),
    home: 'home->MAIN_TAB',
  })
  router.states.register([HOSPITAL_ROUTER_TABLE])
  followScreens(router)
  followVisibility(router)
  followLosses(() => void offerNewBuild(router))
  injector.provide('Injector', injector)
  injector.provide('AppScope', rootScope)
  injector.provide('Router', router)
  injector.provide('ScreenLoader', load)
  injector.provide('Overlays', new Overlays())
}
