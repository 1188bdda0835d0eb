import { shallowRef, watchEffect, type ObjectDirective, type ShallowRef } from 'vue'
import { injector } from '@/screen_framework/injector'

interface TranslatedText {
  /** Of the present screen's texts, or "all:" and the whole key of a shared one. */
  code: string
  default: string
  params?: Record<string, unknown>
}

const shown = new WeakMap<HTMLElement, { text: ShallowRef<TranslatedText | undefined>; stop: () => void }>()

/** Shows a text in the present language and its look; without a text the element only takes the look. */
export const vumoI18nDirective: ObjectDirective<HTMLElement, TranslatedText | undefined> = {
  created(element, { value, instance }) {
    const translations = injector.get('VumoI18nService')
    const appScope = injector.get('AppScope')
    const screen = injector.get('Router').stateAround(instance)
    const text = shallowRef(value)
    let look: string | null = null
    const stop = watchEffect(() => {
      if (look) element.classList.remove(look)
      look = appScope.lookAndFeel
      if (look) element.classList.add(look)
      if (!text.value) return
      const { code, default: defaultText, params } = text.value
      const key = code.includes('all:') ? code.replace('all:', '') : `${screen}.${code}`
      element.textContent = translations.translate(key, defaultText, params)
    })
    shown.set(element, { text, stop })
  },
  updated(element, { value }) {
    shown.get(element)!.text.value = value
  },
  beforeUnmount: (element) => shown.get(element)?.stop(),
}
