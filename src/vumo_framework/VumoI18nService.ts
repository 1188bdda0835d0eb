import { loadLate } from '@/screen_framework/late_code'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from './AppScope'
import { VumoModule } from './VumoModule'

export interface I18nSettings {
  path: { prefix: string; suffix: string }
  lang: { default: string; cache: boolean }
  /** Language to class name. */
  lookAndFeel: Record<string, string>
}

export const LANGUAGE_KEY = 'VUMO_LATEST_LANG_VALUE'

// Part of the build: the phone shell's pages may not fetch files of their own.
const files = import.meta.glob<Record<string, string>>('/src/resource/locale/*.json', { import: 'default' })

const fill = (text: string, params: Record<string, unknown> = {}) =>
  Object.entries(params).reduce(
    (filled, [name, value]) => filled.split(`{{${name}}}`).join(String(value)),
    text,
  )

/** Every text for the user: Chinese stands at the call, other languages in files. */
export class VumoI18nService extends Live {
  readonly SIMPLE_CHINESE_KEY = 'zh_CN'
  settings: I18nSettings | null = null
  private current: string | undefined
  private chosen = ''
  private texts: Record<string, Record<string, string>> = {}

  /** The language used now; none until it has settled at start. */
  getCurrLangName() {
    return this.current
  }

  get(key: string, defaultText: string, params?: Record<string, unknown>): string {
    const translated = this.current === this.SIMPLE_CHINESE_KEY ? undefined : this.look(key)
    return fill(translated ?? defaultText, params)
  }

  /** The text of the language's file, Chinese included. */
  translate(key: string, defaultText: string, params?: Record<string, unknown>) {
    return fill(this.look(key) ?? defaultText, params)
  }

  use(language: string, scope: AppScope) {
    localStorage.setItem(LANGUAGE_KEY, language)
    this.applyLookAndFeel(language, scope)
    return this.load(language)
  }

  applyLookAndFeel(language: string, scope: AppScope) {
    scope.lookAndFeel = this.settings?.lookAndFeel[language] ?? null
  }

  /** Settles on the remembered language or the default; returns it. */
  start(settings: I18nSettings) {
    this.settings = settings
    const language = (settings.lang.cache && localStorage.getItem(LANGUAGE_KEY)) || settings.lang.default
    void this.load(language)
    return language
  }

  private look(key: string): string | undefined {
    return this.texts[this.current ?? '']?.[key]
  }

  private async load(language: string) {
    this.chosen = language
    // Chinese needs no file for its own texts: nobody waits for it.
    if (language === this.SIMPLE_CHINESE_KEY) this.current = language
    const { prefix, suffix } = this.settings!.path
    const file = files[`/src/${prefix}${language}${suffix}`]
    const texts = this.texts[language] ?? (file && (await loadLate(file).catch(() => null)))
    if (texts) this.texts[language] = texts
    // The user may have chosen another one meanwhile.
    if (this.chosen === language) this.current = language
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoI18nService: VumoI18nService
  }
}

VumoModule()
  .group('vumo.framework.directive.i18n.service')
  .type('service')
  .name('VumoI18nService')
  .action(() => new VumoI18nService())
  .build()
