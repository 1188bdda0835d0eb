import { inject, watchEffect } from 'vue'
import { injector } from '@/screen_framework/injector'
import { shownView } from '@/screen_framework/view_keys'

/** Browsers of other apps show the document's title above the page: it is that of the screen on show. */
export function usePageTitle(title: () => string) {
  const router = injector.get('Router')
  const view = inject(shownView, null)
  watchEffect(() => {
    if (title() && view && view === router.shown) document.title = title()
  })
}
