/*
 * Checks when `ScreenState` shows waiting, when it offers to load again, and how it affects the
 * app's spinner. The props stay as mounted, so a change from waiting to failed has to come from
 * how the request ended, not from the screen.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import OverlayHost from '@/app/OverlayHost.vue'
import { startTestApp } from '@/app/testing'
import ScreenState from './ScreenState.vue'

afterEach(() => void vi.restoreAllMocks())

function show(props: { state: 'loading' | 'ready'; text?: string; retry: () => void }) {
  const page = document.createElement('div')
  createApp(ScreenState, props).mount(page)
  return page
}

// Two ways for a screen to be left without data: a reply without success, and a successful one
// whose handler throws.
test.each([
  ['the app dealt with itself', () => {}, { success: false, next: false }],
  [
    'the screen failed on',
    () => {
      throw new Error('no list')
    },
    { success: true, data: {} },
  ],
])('a screen that waits for an answer that %s offers to load again', async (_, onSuccess, answer) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const app = startTestApp()
  await app.go('login')
  // A new `Response` for each request, because a body can be read only once and the retry asks
  // again.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(JSON.stringify(answer)))
  const retry = vi.fn()
  const page = show({ state: 'loading', text: '正在查找', retry })
  const ask = () => app.get('HttpServiceBus').connect({ url: 'a', showLoading: false, onSuccess })
  ask()
  await nextTick()
  expect(page.textContent).toContain('正在查找')
  await app.pass()
  expect(page.textContent).toContain('加载失败')

  // From here on a retry really sends the request, so the tap must bring the waiting text back.
  retry.mockImplementation(ask)
  page.querySelector('button')!.click()
  await nextTick()
  expect(retry).toHaveBeenCalledOnce()
  expect(page.textContent).toContain('正在查找')
})

// No request is made here: `ready` with nothing to show is enough for the failure text.
test('an answer of which the screen can show nothing is asked for once more', async () => {
  await startTestApp().go('login')
  const retry = vi.fn()
  const page = show({ state: 'ready', retry })
  expect(page.textContent).toContain('加载失败')
  page.querySelector('button')!.click()
  expect(retry).toHaveBeenCalledOnce()
})

test('while a screen shows that it waits, the page has no spinner beside it', async () => {
  const app = startTestApp()
  await app.go('login')
  const host = document.createElement('div')
  createApp(OverlayHost).mount(host)
  const hasSpinner = () => !!host.querySelector('.van-loading')
  const message = app.get('VumoMessageService')
  message.loading()
  await nextTick()
  expect(hasSpinner()).toBe(true)

  const screen = createApp(ScreenState, { state: 'loading' })
  screen.mount(document.createElement('div'))
  await nextTick()
  expect(hasSpinner()).toBe(false)
  // A loading message with words of its own is shown even beside a waiting screen.
  message.loading({ content: '正在读取照片' })
  await nextTick()
  expect(hasSpinner()).toBe(true)
  // Back to the message without words, so that the last check depends on the unmounting alone.
  message.loading()
  screen.unmount()
  await nextTick()
  expect(hasSpinner()).toBe(true)
})
