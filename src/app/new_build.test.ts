import { afterEach, expect, it, vi } from 'vitest'
import { NoBrowserHistory } from '@/screen_framework/browser_history'
import { injector } from '@/screen_framework/injector'
import { setUp } from './environment'
import { startTestApp } from './testing'

const startScript = (name: string) => `<script id="vite-legacy-entry" data-src="${name}.js"></script>`
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  document.body.innerHTML = ''
})

it.each([
  ['once', '', 1],
  ['never from a form that somebody fills in', '<div data-state="form"><input value="张小满" /></div>', 0],
  ['never for who has gone elsewhere', 'elsewhere', 0],
])('a screen that is gone with its build has the page loaded anew %s', async (_, place, times) => {
  startTestApp().end()
  document.body.innerHTML = startScript('old') + place
  vi.stubGlobal('fetch', () => Promise.resolve(new Response(startScript('new'))))
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  const settle = () => new Promise((done) => setTimeout(done, 10))
  // A stale copy of the page comes back with the old build.
  for (let round = 0; round < 2; round++) {
    injector.reset()
    setUp(new NoBrowserHistory(), ({ templateUrl }) =>
      templateUrl === 'lost' ? Promise.reject(new Error('No script')) : { render: () => null },
    )
    const router = injector.get('Router')
    const names = ['form', 'lost', 'other']
    const table = names.map((name) => [
      name,
      { url: `/${name}`, views: { main_view: { templateUrl: name } } },
    ])
    router.states.register([Object.fromEntries(table)])
    for (const name of ['form', 'lost', ...(place === 'elsewhere' ? ['other'] : [])]) router.goTo(name)
    await settle()
  }
  expect(reload).toHaveBeenCalledTimes(times)
})
