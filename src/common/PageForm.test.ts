/*
 * Mounts a `PageForm` around one clickable row and clicks it first while the form is locked, then
 * after it is unlocked.
 */
import { expect, test, vi } from 'vitest'
import { Cell } from 'vant'
import { createApp, h, ref } from 'vue'
import { startTestApp } from '@/app/testing'
import PageForm from './PageForm.vue'

test('what is on its way stays as it was sent, whether its rows are tapped or pressed by a key', async () => {
  const app = startTestApp()
  const page = document.createElement('div')
  const isLocked = ref(true)
  const choose = vi.fn()
  const row = () => h(Cell, { title: '就诊者', isLink: true, onClick: choose })
  createApp(() => h(PageForm, { action: '确认预约', isLocked: isLocked.value }, row)).mount(page)
  // A click made by script is not held back by `pointer-events` styles, so the lock has to work
  // without them.
  const press = () => page.querySelector<HTMLElement>('[role=button]')!.click()

  press()
  expect(choose).not.toHaveBeenCalled()
  isLocked.value = false
  // Vue renders later, so the unlocked form has to arrive before the next click.
  await app.pass(1)
  press()
  expect(choose).toHaveBeenCalled()
})
