/*
 * Types into a mounted `SearchBar` step by step and checks that `onClear` runs once, when the
 * field becomes empty.
 */
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { startTestApp } from '@/app/testing'
import SearchBar from './SearchBar.vue'

test('words that are deleted one by one are no longer searched for', async () => {
  startTestApp()
  const page = document.createElement('div')
  const words = ref('')
  const clear = vi.fn(() => words.value)
  const search = {
    placeholder: '住院编号',
    'onUpdate:modelValue': (typed: string) => (words.value = typed),
    onClear: clear,
  }
  createApp(() => h(SearchBar, { ...search, modelValue: words.value })).mount(page)
  const field = page.querySelector('input')!
  // Going from 12 back to 1 shortens the words but must not clear yet.
  for (const typed of ['1', '12', '1', '']) {
    field.value = typed
    field.dispatchEvent(new Event('input'))
    await nextTick()
    expect([words.value, clear.mock.calls.length]).toEqual([typed, typed ? 0 : 1])
  }
  // The handler returns the words it sees: the model was emptied before it ran.
  expect(clear).toHaveReturnedWith('')
})
