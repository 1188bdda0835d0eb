/*
 * Mounts the page with a scope that holds nothing but an address, and checks that an outside https
 * address is framed with a fixed set of rights.
 */
import { createApp } from 'vue'
import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import { scopeKey } from '@/screen_framework/scope'
import Page from './views/patients_group_web.vue'

it.each([
  ['https://example.com/a', 'allow-scripts allow-same-origin allow-forms allow-popups'],
  // The app itself would have the rights of the user.
  ['http://localhost:3000/', undefined],
  ['javascript:alert(1)', undefined],
])('frames a page that somebody has sent, %s, only in a sandbox', (webUrl, sandbox) => {
  startTestApp()
  const root = document.createElement('div')
  const page = createApp(Page).provide(scopeKey, { webUrl } as never)
  page.mount(root)
  expect(root.querySelector('iframe')?.getAttribute('sandbox') ?? undefined).toBe(sandbox)
  // A frame without the attribute would pass the line above too, so the refused addresses must
  // also leave no frame.
  expect(!!root.querySelector('iframe')).toBe(!!sandbox)
  page.unmount()
})
