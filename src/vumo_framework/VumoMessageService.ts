import type { FieldName } from '@/common/field_names'
import type { Overlays, Popup, PopupButton, PopupSpec } from '@/screen_framework/overlays'
import type { ScreenLoader } from '@/screen_framework/router'
import type { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from './VumoI18nService'
import { VumoModule } from './VumoModule'
import { type Timer, VumoUtilsService } from './VumoUtilsService'

interface PopupOptions {
  title?: string
  /** Markup; it is cleaned before it is shown. */
  content?: string
  tapBgToClose?: boolean | 'true'
  cancelButtonClass?: string
  okButtonClass?: string
}

type DialogButton = Omit<PopupButton, 'value'>

/** How screens talk to the user outside their own template. */
export class VumoMessageService {
  private broadcastTimer: Timer | null = null
  private spinnerTimers: Timer[] = []

  constructor(
    private readonly overlays: Overlays,
    private readonly i18n: VumoI18nService,
    private readonly utils: VumoUtilsService,
    private readonly load: ScreenLoader,
  ) {}

  /**
   * A toast; a later one takes its place. Without a text there is none. A complaint about a form's `field` stays
   * below that field as well.
   */
  broadcast(options: {
    content?: string
    icon?: string
    duration?: number
    delay?: number
    field?: FieldName
    isRefusal?: boolean
    /** The line broke, and the words are the usual ones. */
    isLost?: boolean
  }) {
    const { content, icon, field, isRefusal, isLost } = options
    if (!content) return
    const show = () => {
      this.utils.cancelDelay(this.broadcastTimer)
      this.overlays.toast = { content, icon, field, isRefusal, isLost }
      this.broadcastTimer = this.utils.delay({
        action: () => (this.overlays.toast = null),
        time: options.duration ?? 5000,
      })
    }
    if (options.delay) this.utils.delay({ action: show, time: options.delay })
    else show()
  }

  /** Says why a server refused; it may do so without a word, and then `text` says it. */
  refused(
    reply: { message?: string } | null,
    text = this.i18n.get('commonText.refusedTips', '暂时无法办理，请稍后再试'),
    duration?: number,
  ) {
    this.broadcast({ content: reply?.message || text, duration, isRefusal: true })
  }

  /** What the server says to what was sent: a success may go without a word. */
  outcome(reply: { success: boolean; message?: string }) {
    if (reply.success) this.broadcast({ content: reply.message })
    else this.refused(reply)
  }

  /** The page's one spinner; it goes by itself, and with any change of state. */
  loading({ content, mask, duration = 30000, delay = 0 }: LoadingOptions = {}) {
    this.hideLoading()
    const show = () => {
      this.overlays.spinner = { content, hasMask: mask !== false }
      this.spinnerTimers.push(this.utils.delay({ action: () => this.hideLoading(), time: duration }))
    }
    if (delay) this.spinnerTimers.push(this.utils.delay({ action: show, time: delay }))
    else show()
  }
  hideLoading() {
    for (const timer of this.spinnerTimers.splice(0)) this.utils.cancelDelay(timer)
    this.overlays.spinner = null
  }

  /**
   * `onSelect` gets true for OK, false for cancel and no value when nobody chose. `okText` names the deed, `isLoss`
   * makes it red, and `about` says above the question whom or what it concerns.
   */
  confirm(
    options: PopupOptions & {
      about?: string
      isLoss?: boolean
      template?: string
      cancelText?: string
      okText?: string
      cssClass?: string
      onSelect?: (isOk?: boolean) => void
    },
  ) {
    this.open({
      ...this.basics(options),
      title: options.title ?? this.i18n.get('commonText.tipMsg', '提示'),
      about: options.about,
      load: options.content ? undefined : this.loaderOf(options.template),
      cssClass: options.cssClass,
      buttons: [
        { text: options.cancelText ?? this.cancelText(), style: options.cancelButtonClass, value: false },
        {
          text: options.okText ?? this.okText(),
          style: options.okButtonClass,
          value: true,
          isMain: true,
          isLoss: options.isLoss,
        },
      ],
      onClose: (value) => options.onSelect?.(value as boolean | undefined),
    })
  }

  /** A notice with one button; `onOk` runs however it closes, with true after a tap on the button. */
  message(
    options: PopupOptions & { about?: string; okText?: string; onOk?: (isTapped: boolean) => void },
  ): Popup {
    return this.open({
      ...this.basics(options),
      title: options.title ?? this.i18n.get('commonText.tipMsg', '提示'),
      about: options.about,
      buttons: [
        { text: options.okText ?? this.okText(), style: options.okButtonClass, value: true, isMain: true },
      ],
      onClose: (value) => options.onOk?.(value === true),
    })
  }

  /** Asks for a text; `onFinash` gets it on OK only. */
  input(options: PopupOptions & { type?: string; placeholder?: string; onFinash?: (text: string) => void }) {
    const popup = this.open({
      ...this.basics(options),
      title: options.title ?? this.i18n.get('commonText.pleaseInputTips', '请输入'),
      input: { type: options.type ?? 'text', placeholder: options.placeholder ?? '' },
      buttons: [
        { text: this.cancelText(), style: options.cancelButtonClass },
        { text: this.okText(), style: options.okButtonClass, value: true, isMain: true },
      ].map((button) => ({ value: false, ...button })),
      onClose: (value) => value && options.onFinash?.(popup.text),
    })
  }

  /** A dialog of the caller's own; its buttons run their `click` and do not close it. */
  dialog(options: {
    title?: string
    template: string
    scope: Scope
    buttons: DialogButton[]
    /** "|" stacks the buttons. */
    direction?: string
    tapBgToClose?: boolean | 'true'
    onClose?: () => void
  }): Popup {
    const isVertical = options.direction === '|'
    if (options.buttons.length > 3 && !isVertical) throw new Error('按钮不能超过三个')
    const popup = this.open({
      ...this.basics(options),
      title: options.title,
      load: this.loaderOf(options.template),
      scope: options.scope,
      isVertical,
      buttons: options.buttons,
      onClose: options.onClose,
    })
    options.scope.$onDestroy(() => {
      if (this.overlays.popup === popup) this.closePopup()
    })
    return popup
  }

  isPopupShown() {
    return this.overlays.isPopupShown
  }
  closePopup() {
    this.overlays.closePopup()
  }
  beforePopupShownAction() {
    if (this.isPopupShown()) this.closePopup()
  }

  /** `onClick` gets the button's index from 0, or -1 for cancel. Returns what hides the sheet. */
  actionsheet(options: {
    buttons: { text: string }[]
    title?: string
    cancelButton?: boolean
    onClick?: (index: number) => void
  }) {
    return this.overlays.openSheet({
      title: options.title,
      buttons: options.buttons,
      cancelText: options.cancelButton ? this.i18n.get('commonText.cancelMs', '取消') : undefined,
      onClose: (index) => index !== null && options.onClick?.(index),
    })
  }
  isActionsheetShown() {
    return !!this.overlays.sheet
  }
  hideActionsheet() {
    this.overlays.closeSheet(null)
  }

  /** A menu in the middle of the page; `onSelect` gets the item's value, "CANCEL" for the cancel item. */
  contextmenu(options: {
    title?: string
    menus: { text: string; value: unknown; icon?: string }[]
    cancelButton?: { text: string; icon?: string }
    onSelect?: (value: unknown) => void
  }) {
    const items = [...options.menus]
    if (options.cancelButton) items.push({ ...options.cancelButton, value: 'CANCEL' })
    this.overlays.contextMenu = {
      title: options.title ?? this.i18n.get('commonText.menuText', '菜单'),
      items,
      onSelect: (value) => options.onSelect?.(value),
    }
  }

  /** A small menu beside the button that was tapped. */
  floatmenu<T>(options: {
    data: T[]
    width?: number
    height?: number
    event: { clientX: number; clientY: number; currentTarget?: EventTarget | null }
    onClick?: (item: T) => void
  }) {
    const { currentTarget: button, clientX, clientY } = options.event
    this.overlays.floatMenu = {
      items: options.data,
      width: options.width,
      height: options.height,
      at: button instanceof Element ? button.getBoundingClientRect() : new DOMRect(clientX, clientY),
      onSelect: (item: unknown) => options.onClick?.(item as T),
    }
  }
  isFloatmenuShown() {
    return !!this.overlays.floatMenu
  }
  hideFloatmenu() {
    this.overlays.floatMenu = null
  }

  private open(spec: PopupSpec) {
    return this.overlays.open(spec)
  }
  private basics(options: PopupOptions) {
    return { content: options.content, tapBgToClose: String(options.tapBgToClose) === 'true' }
  }
  private loaderOf(templateUrl?: string) {
    return templateUrl ? () => this.load({ templateUrl }) : undefined
  }
  private okText() {
    return this.i18n.get('commonText.ensureMsg', '确定')
  }
  private cancelText() {
    return this.i18n.get('commonText.cancelMsg', '取消')
  }
}

interface LoadingOptions {
  content?: string
  /** false: no backdrop. */
  mask?: boolean
  duration?: number
  delay?: number
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoMessageService: VumoMessageService
    ScreenLoader: ScreenLoader
  }
}

VumoModule()
  .group('vumo.framework.service.message')
  .type('service')
  .name('VumoMessageService')
  .params(['Overlays', 'VumoI18nService', 'VumoUtilsService', 'ScreenLoader'])
  .action((...services) => new VumoMessageService(...services))
  .build()
