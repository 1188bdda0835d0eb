/*
 * Mounts `RichText` on a detached element and checks its text before cleaning, then what taps on
 * the cleaned markup do. The button and link come from the replaced `cleanHtml`, whatever `html` a
 * test passes.
 */
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { startTestApp } from '@/app/testing'
import RichText from './RichText.vue'

// Only a browser parses markup as browsers do.
const calls = JSON.stringify([['erase'], ['call', '120']])
const link = '<a href="https://partner.test/">报名</a>'
// Vitest lifts this above the imports; `calls` and `link` are read only once `cleanHtml` runs,
// when they are set.
vi.mock('./clean_html', () => ({ cleanHtml: () => `<button data-calls='${calls}'>电话</button>${link}` }))

function show(props: object) {
  const page = document.createElement('div')
  createApp(RichText, { ...props }).mount(page)
  return page
}

test('the words stand there before the code that cleans them, and taps call what the screen lists', async () => {
  const call = vi.fn()
  const html = '<b>请假</b><br><i style="display:none">旧</i>电话'
  const page = show({ html, operations: { call } })
  expect(page.textContent).toBe('请假\n电话')
  // Until the button is there, `click` on null throws and `waitFor` tries again.
  await vi.waitFor(() => page.querySelector('button')!.click())
  expect(call).toHaveBeenCalledExactlyOnceWith('120')
})

test.each([
  [true, 'patient_group_web'],
  [false, 'homeWeb'],
])('a page whose link another user may have written (%s) opens in %s', async (isOfUser, state) => {
  const { router, pass } = startTestApp()
  await pass()
  const page = show({ html: '<a>', isOfUser })
  await pass()
  page.querySelector('a')!.click()
  await pass()
  expect(router.name).toBe(state)
})
