import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import RichText from './RichText.vue'

// Only a browser parses markup as browsers do.
const calls = JSON.stringify([['erase'], ['call', '120']])
vi.mock('./clean_html', () => ({ cleanHtml: () => `<button data-calls='${calls}'>电话</button>` }))

test('the words stand there before the code that cleans them, and taps call what the screen lists', async () => {
  const page = document.createElement('div')
  const call = vi.fn()
  const html = '<b>请假</b><br><i style="display:none">旧</i>电话'
  createApp(RichText, { html, operations: { call } }).mount(page)
  expect(page.textContent).toBe('请假\n电话')
  await vi.waitFor(() => page.querySelector('button')!.click())
  expect(call).toHaveBeenCalledExactlyOnceWith('120')
})
