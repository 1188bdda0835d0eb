/*
 * Mounts a bare component with an open panel over the login screen and sends the shell's back
 * event twice: the first may only close the panel, the second must leave the screen.
 */
import { expect, test } from 'vitest'
import { createApp, ref } from 'vue'
import { startTestApp } from '@/app/testing'
import { SHELL_EVENTS } from '@/screen_framework/plugins'
import { usePanel } from './panel'

test('the back key closes an open panel before it leaves the screen', async () => {
  const { router, go } = startTestApp()
  await go('login')
  const screen = router.name
  const isOpen = ref(true)
  const close = () => (isOpen.value = false)
  createApp({
    setup() {
      usePanel(() => isOpen.value, close)
      return () => null
    },
  }).mount(document.createElement('div'))

  const pressBack = () => document.dispatchEvent(new Event(SHELL_EVENTS.back))
  // Closing takes the panel off the list synchronously, so the second press needs no wait between.
  pressBack()
  expect(isOpen.value).toBe(false)
  expect(router.name).toBe(screen)
  pressBack()
  expect(router.name).not.toBe(screen)
})
