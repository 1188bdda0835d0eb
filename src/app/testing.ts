import { installDemo } from '@demo/core/in_process'
import { vi } from 'vitest'
import { NoBrowserHistory } from '@/screen_framework/browser_history'
import { injector, type InjectionName } from '@/screen_framework/injector'
import type { Params, ScreenLoader } from '@/screen_framework/router'
import type { Scope } from '@/screen_framework/scope'
import { VERSION_FLAG } from '@/vumo_framework/VumoApp'
import { memoryStore } from '@/vumo_framework/VumoCacheService'
import { AppConfig } from './AppConfig'
import { loadScreen, setUp } from './environment'
import { helvaranAppBootstrap } from './helvaranAppBootstrap'
import { endings } from './testing_end'

// A test may ask for any service, whether or not a screen has brought it.
import.meta.glob(
  [
    '/src/**/*{Service,Dispatch}.ts',
    '/src/app/jsInterface.ts',
    '/src/modules/business/login/TabsController.ts',
  ],
  { eager: true },
)

const realTimeout = globalThis.setTimeout
const soon = () => new Promise((resolve) => realTimeout(resolve, 1))
const servers = { ...AppConfig.SERVER_URL_REGISTRY }
let endLast = () => {}

// What an app still asks for after its end is answered by nobody.
const realFetch = globalThis.fetch
globalThis.fetch = (input, init) =>
  String(input).startsWith('data:') ? realFetch(input, init) : new Promise(() => {})

endings.add(async () => {
  endLast()
  await vi.dynamicImportSettled()
})

interface Start {
  /** The address that opens the app: "?wx_forward=appointment#/login". */
  path?: string
  /** What the device has kept from earlier runs, as the persistent cache holds it. */
  stored?: Record<string, unknown>
  /** What the tab has kept over a reload. */
  session?: Record<string, string>
  /** The page of the last app is loaded anew: the address bar and the device are as it has left them. */
  isReload?: boolean
}

/**
 * Starts the whole app without a page, the demo hospital behind it. Time stands still until `pass` or `go`
 * lets it run. The next start ends the app of the last one.
 */
export function startTestApp({ path = '', stored = {}, session = {}, isReload = false }: Start = {}) {
  endLast()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  const uninstall = [installDemo(), trackListeners(document), trackListeners(window)]

  memoryStore.entries = {}
  if (isReload) {
    history.replaceState({ at: 0 }, '')
  } else {
    location.href = 'http://localhost:3000/' + path
    localStorage.clear()
    sessionStorage.clear()
    for (const [key, value] of Object.entries(session)) sessionStorage.setItem(key, value)
    history.replaceState(Object.keys(session).length ? { at: 0 } : null, '')
  }
  localStorage.setItem(VERSION_FLAG, 'true')
  for (const [key, value] of Object.entries(stored))
    localStorage.setItem(key, JSON.stringify({ value, timestamp: Date.now() }))
  Object.assign(AppConfig.SERVER_URL_REGISTRY, servers)

  let isOver = false
  /** Code that arrives after the end builds no screen any more. */
  const load: ScreenLoader = (view) => {
    const found = loadScreen(view)
    if (!(found instanceof Promise)) return found
    return new Promise((resolve, reject) =>
      found.then(
        (template) => isOver || resolve(template),
        (error) => isOver || reject(error),
      ),
    )
  }
  injector.reset()
  setUp(new NoBrowserHistory(location.hash.slice(1)), load)
  helvaranAppBootstrap.build()
  const router = injector.get('Router')
  const tabs = injector.createController('TabsController', injector.get('AppScope'))

  /** Lets time run, and everything that waited for it, for the demo hospital or for code to arrive. */
  async function pass(milliseconds = 0) {
    await vi.advanceTimersByTimeAsync(milliseconds)
    await soon()
    await vi.dynamicImportSettled()
    await vi.advanceTimersByTimeAsync(0)
  }

  return {
    injector,
    router,
    tabs,
    get: <N extends InjectionName>(name: N) => injector.get(name),
    pass,
    /** Enters a state and gives the model of the screen that is shown then. */
    async go<S extends Scope>(state: string, params?: Params): Promise<S> {
      router.goTo(state, params)
      await pass()
      return router.shown?.scope as S
    },
    end: (endLast = () => {
      endLast = () => {}
      isOver = true
      vi.useRealTimers()
      for (const undo of uninstall) undo()
    }),
  }
}

/** The app listens to the page for as long as it lives; this ends its listeners with it. */
function trackListeners(target: EventTarget) {
  const added: Parameters<EventTarget['addEventListener']>[] = []
  const add = target.addEventListener
  target.addEventListener = function (...listener: (typeof added)[number]) {
    added.push(listener)
    add.apply(this, listener)
  }
  return () => {
    target.addEventListener = add
    for (const [name, listener, options] of added) target.removeEventListener(name, listener, options)
  }
}
