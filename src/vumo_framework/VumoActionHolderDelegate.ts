import { watchEffect, type ObjectDirective } from 'vue'
import { injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from './AppScope'
import { VumoCacheService } from './VumoCacheService'
import { VumoI18nService } from './VumoI18nService'
import { VumoMessageService } from './VumoMessageService'
import { VumoModule } from './VumoModule'

export interface ElementAction {
  type: 'HIDDEN' | 'DISABLE' | 'ALERT' | 'CONFIRM' | string
  message?: string
  content?: string
}

/** What a hospital wants of single elements, by screen ("#" stands for "->" in its name). */
export type ActionHolderConfig = { id: string; items?: ({ id: string; action: ElementAction } | null)[] }[]

const BOOKING_SHORTCUTS = /^helvaran\$(hospital|home)->MAIN_TAB\$shortcuts_to_(appoint|regist)$/

/** Lets the current hospital hide, dim or guard single elements of the screens. */
export class VumoActionHolderDelegate extends Live {
  private cacheKey: string | null = null
  private data: ActionHolderConfig = []
  /** Taps that have been agreed to and must not be asked about again. */
  private readonly agreed = new WeakSet<EventTarget>()

  constructor(
    private readonly caches: VumoCacheService,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly appScope: AppScope,
    private readonly router: Router,
  ) {
    super()
  }

  init({ cacheKey }: { cacheKey: string }) {
    this.cacheKey = cacheKey
    this.refreshData()
  }

  /** Takes over what is stored for the current hospital; nothing stored means no rules. */
  refreshData() {
    const stored = this.cacheKey && this.caches.getStorageCache().get<ActionHolderConfig>(this.cacheKey)
    this.data = Array.isArray(stored) ? stored.filter((page) => typeof page?.id === 'string') : []
  }

  findElementConfig(element: string, state = this.router.name): ElementAction | null {
    const pages = this.data.filter((page) => page.id.replace('#', '->') === state)
    const items = pages.flatMap((page) => page.items ?? [])
    return items.find((item) => item?.id === element)?.action ?? null
  }

  /** True when the holder has dealt with the tap and the element's own action must not run. */
  invokeAction(event: Event): boolean {
    const element = event.currentTarget as HTMLElement | null
    if (!element || this.agreed.has(element)) return false
    const [, state, id] = /^helvaran\$(.*)\$(.*)$/.exec(element.id) ?? []
    const action = id ? this.findElementConfig(id, state) : null
    switch (action?.type) {
      case 'DISABLE':
        this.message.message({ content: action.message })
        return true
      case 'ALERT':
        // The action may lead to another screen, which would close the notice before anybody has read it.
        this.message.message({ content: action.content, onOk: () => this.tapAgain(element) })
        return true
      case 'CONFIRM':
        this.appScope.vumo_action_holder_confirm_message = action.content ?? ''
        if (BOOKING_SHORTCUTS.test(element.id)) this.tapAgain(element)
        else this.askAgreement(element, action.content)
        return true
      default:
        return false
    }
  }

  private askAgreement(element: HTMLElement, content?: string) {
    this.message.confirm({
      title: this.i18n.get('commonText.agreementTitle', '协议条款'),
      content,
      okText: this.i18n.get('commonText.ensureMsg', '确定'),
      onSelect: (isOk) => isOk && this.tapAgain(element),
    })
  }

  private tapAgain(element: HTMLElement) {
    const state = this.router.name
    setTimeout(() => {
      if (this.router.name !== state) return
      this.agreed.add(element)
      element.click()
      this.agreed.delete(element)
    }, 10)
  }
}

const stops = new WeakMap<HTMLElement, () => void>()

/** Puts an element under the hospital's rules; the value is its id within the screen. */
export const vumoActionHolderDirective: ObjectDirective<HTMLElement, string> = {
  created(element, { value, instance }) {
    const holder = injector.get('VumoActionHolderDelegate')
    const state = injector.get('Router').stateAround(instance)
    element.id = `helvaran$${state}$${value}`
    // Registered before the element's own handlers, so that a tap can be kept from them.
    const guard = (event: Event) => {
      if (!holder.invokeAction(event)) return
      event.stopImmediatePropagation()
      event.preventDefault()
    }
    element.addEventListener('click', guard, true)
    const stop = watchEffect(() => {
      const type = holder.findElementConfig(value, state)?.type
      element.style.display = type === 'HIDDEN' ? 'none' : ''
      element.style.opacity = type === 'DISABLE' ? '0.5' : ''
    })
    stops.set(element, stop)
  },
  beforeUnmount: (element) => stops.get(element)?.(),
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoActionHolderDelegate: VumoActionHolderDelegate
  }
}

VumoModule()
  .group('vumo.framework.directive.action_holder.delegate')
  .type('service')
  .name('VumoActionHolderDelegate')
  .params(['VumoCacheService', 'VumoMessageService', 'VumoI18nService', 'AppScope', 'Router'])
  .action((...services) => new VumoActionHolderDelegate(...services))
  .build()
