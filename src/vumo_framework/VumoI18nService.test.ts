/*
 * Checks which text the user gets and which language wins when several are chosen. Each test
 * starts with an empty localStorage and a service settled on Chinese.
 */
import { beforeEach, expect, it } from 'vitest'
import { AppScope } from './AppScope'
import { LANGUAGE_KEY, VumoI18nService } from './VumoI18nService'

const settings = {
  path: { prefix: 'resource/locale/lang-', suffix: '.json' },
  lang: { default: 'zh_CN', cache: true },
  lookAndFeel: { uyg: 'uygLookAndFeel' },
}
let translations: VumoI18nService
beforeEach(() => {
  localStorage.clear()
  translations = new VumoI18nService()
  translations.start(settings)
})

it('shows the text at the call in Chinese, and where another language has none', async () => {
  Object.assign(translations, { texts: { zh_CN: { known: 'Z' }, uyg: { known: 'U {{name}}' } } })
  // '$&' would be a pattern for String.replace; here it must appear literally, at both places.
  const texts = () =>
    ['known', 'unknown'].map((key) => translations.get(key, '{{name}}您好，{{name}}', { name: '$&' }))
  expect(texts()).toEqual(['$&您好，$&', '$&您好，$&'])
  await translations.use('uyg', new AppScope())
  expect(texts()).toEqual(['U $&', '$&您好，$&'])
})

it('keeps the language chosen last, whichever arrives first, and for the next start', async () => {
  const scope = new AppScope()
  // Both loads overlap, and only the language chosen last may become current. Chinese has no
  // lookAndFeel entry, hence null.
  await Promise.all([translations.use('uyg', scope), translations.use('zh_CN', scope)])
  expect([translations.getCurrLangName(), scope.lookAndFeel]).toEqual(['zh_CN', null])
  localStorage.setItem(LANGUAGE_KEY, 'uyg')
  expect(translations.start(settings)).toBe('uyg')
})
