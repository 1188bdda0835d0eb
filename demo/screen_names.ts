import { watch } from 'vue'
import { injector } from '@/screen_framework/injector'

// From what one sees to its code: the console names each screen that is entered, and what it is made of.
const router = injector.get('Router')
watch(
  () => [router.shown, router.current] as const,
  ([, state]) => {
    if (!state) return
    const parts = Object.values(state.views).map(
      ({ controller, templateUrl }) => `\n  ${controller ?? '–'}  ${location.origin}/src/${templateUrl}.vue`,
    )
    console.info(`${state.name}  #${state.address}${parts.join('')}`)
  },
  { immediate: true },
)
