import { ref, watch } from 'vue'
import { injector } from '@/screen_framework/injector'
import type { Scope } from '@/screen_framework/scope'
import './Current'

/**
 * For a screen that shows a person's records: `forget` runs in the very moment in which account, hospital or patient
 * become others, also while the screen is kept behind another one. `load` follows once it is on show.
 */
export function followPerson(screen: Scope, { forget, load }: { forget: () => void; load: () => void }) {
  const current = injector.get('Current')
  const isOutdated = ref(false)
  const stops = [
    watch(
      () => JSON.stringify([current.user.USER_ID, current.hospital.id, current.patient.USER_VS_ID]),
      () => {
        isOutdated.value = true
        forget()
      },
      { flush: 'sync' },
    ),
    watch(
      () => isOutdated.value && screen.$isShown,
      (isDue) => {
        if (!isDue) return
        isOutdated.value = false
        load()
      },
    ),
  ]
  screen.$onDestroy(() => stops.forEach((stop) => stop()))
}
