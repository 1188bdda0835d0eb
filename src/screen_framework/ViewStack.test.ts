/*
 * Mounts the view stack on a real router without browser history and checks what is left on the
 * page when a screen fails to draw. A test pushes a null into the shown screen's names, which
 * makes the list throw at its next drawing, then waits with `drawn` and reads the visible views.
 */
import { createApp, defineComponent, h, type Component } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { NoBrowserHistory } from './browser_history'
import { Injector, registerGroup } from './injector'
import { Router } from './router'
import { Scope, useScope } from './scope'
import ViewStack from './ViewStack.vue'

class Screen extends Scope {
  names: (string | null)[] = ['张三']
}

const list = defineComponent(() => {
  const screen = useScope<Screen>()
  // `trim` on a null throws here, inside the render function; this is the failure that the tests
  // provoke.
  return () => h('ul', screen.names.map((name) => name!.trim()).join())
})
const framed = defineComponent(() => () => [h('h1', '标题'), h(list)])

let router: Router
let page: HTMLElement
/**
 * Looked up anew at each call, since navigation and `retry` can put another `Screen` in place.
 */
const names = () => (router.shown!.scope as Screen).names
/**
 * Vue updates the page in a microtask, so a timer fires after the pending drawing.
 */
const drawn = () => new Promise((resolve) => setTimeout(resolve))
const text = () => {
  const views = [...page.querySelectorAll<HTMLElement>('.view')]
  return views.filter((view) => view.style.display !== 'none').map((view) => view.textContent)
}

beforeEach(async () => {
  registerGroup('test', [], [{ type: 'controller', name: 'Screen', params: [], action: () => new Screen() }])
  router = new Router({
    injector: new Injector(),
    rootScope: new Screen(),
    load: ({ templateUrl }) => (templateUrl === 'list' ? list : framed),
    history: new NoBrowserHistory(),
    isTab: () => false,
    home: 'list',
  })
  const state = (name: string) => ({
    [name]: { url: `/${name}`, views: { main_view: { templateUrl: name, controller: 'Screen' } } },
  })
  router.states.register([state('list'), state('framed')])
  router.start()
  page = document.createElement('div')
  const status = (shown?: { status: string }) => shown?.status
  const app = createApp(() => h(ViewStack as Component, { router }, status))
  // With a handler set, Vue hands it the provoked errors instead of logging or rethrowing them.
  app.config.errorHandler = vi.fn()
  app.mount(page)
  await drawn()
})

it('a screen that cannot be drawn says so, leaves the others alone and can be built again', async () => {
  expect(text()).toEqual(['张三'])
  names().push(null)
  await drawn()
  expect(text()).toEqual(['failed'])
  router.retry()
  await drawn()
  expect(text()).toEqual(['张三'])
  // No wait follows, so the list is left before the null has been drawn.
  names().push(null)
  router.goTo('framed')
  await drawn()
  expect(text()).toEqual(['标题张三'])
  router.back()
  await drawn()
  expect(text()).toEqual(['张三'])
})

// Here the heading is drawn by the outer component and only the list inside it throws, so the
// heading stays and no status takes its place.
it('a screen of which only a part cannot be drawn keeps the rest', async () => {
  router.goTo('framed')
  await drawn()
  names().push(null)
  await drawn()
  expect(text()).toEqual(['标题'])
})
