import { shallowRef, watch } from 'vue'

/** What was there last, so that it can be read while it fades away. */
export function lastShown<T>(current: () => T | null) {
  const last = shallowRef<T | null>(null)
  watch(current, (value) => value && (last.value = value), { immediate: true, flush: 'sync' })
  return last
}
