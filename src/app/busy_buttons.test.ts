import { Button } from 'vant'
import { createApp, h, nextTick, ref } from 'vue'
import { expect, it } from 'vitest'
import { markBusyButtons } from './busy_buttons'

it('a button says that it takes no taps for as long as it turns', async () => {
  markBusyButtons()
  const loading = ref(false)
  const root = document.createElement('div')
  createApp(() => h(Button, { loading: loading.value, loadingText: '请稍候' })).mount(root)
  const button = root.querySelector('button')!
  const marks = () => ['aria-busy', 'aria-disabled'].map((name) => button.getAttribute(name))
  expect(marks()).toEqual([null, null])
  loading.value = true
  await nextTick()
  expect(marks()).toEqual(['true', 'true'])
  loading.value = false
  await nextTick()
  expect(marks()).toEqual([null, null])
})
