import { markRaw, type Component } from 'vue'
import { answerNow } from './answers'
import { attempt, handleError } from './exception'
import type { View } from './router'
import { Live, type Scope } from './scope'

export interface PopupButton {
  text: string
  /** Class names that the caller wants on the button. */
  style?: string
  isMain?: boolean
  /** What it does cannot be taken back: it is red. */
  isLoss?: boolean
  /** Closes the popup with this value; a button without one only runs its `click`. */
  value?: unknown
  click?: () => void
}

export interface PopupSpec {
  title?: string
  /** The person, card or booking that it is about. */
  about?: string
  /** Markup; it is cleaned before it is shown. */
  content?: string
  /** Or a template, whose code may come with its first use. */
  load?: () => Component | Promise<Component> | null
  scope?: Scope | null
  buttons: PopupButton[]
  isVertical?: boolean
  cssClass?: string
  /** A text field whose content the popup hands over. */
  input?: { type: string; placeholder: string }
  /** A tap beside the popup closes it. */
  tapBgToClose?: boolean
  onClose?: (value?: unknown) => void
}

export class Popup extends Live {
  isOpen = true
  text = ''
  template: Component | null = null
  /** Nobody sees the buttons before what they answer. */
  state: 'ready' | 'loading' | 'failed' = 'ready'
  readonly openedAt = Date.now()
  constructor(readonly spec: PopupSpec) {
    super()
    markRaw(spec)
    this.fill()
  }

  fill() {
    const show = (template: Component | null) => {
      this.template = template && markRaw(template)
      this.state = 'ready'
    }
    const found = this.spec.load?.() ?? null
    if (!(found instanceof Promise)) return show(found)
    this.state = 'loading'
    found.then(show, (error) => {
      this.state = 'failed'
      handleError(error)
    })
  }

  /** Gives the result once; no value when nobody chose one. */
  close(value?: unknown) {
    if (!this.isOpen) return
    this.isOpen = false
    attempt(() => this.spec.onClose?.(value))
  }
}

interface Sheet {
  title?: string
  buttons: { text: string }[]
  cancelText?: string
  /** Index of the button, -1 for cancel, null when it closed without a choice. */
  onClose: (index: number | null) => void
}

export interface FloatMenu {
  items: unknown[]
  width?: number
  height?: number
  /** What it was asked for with, in the window. */
  at: DOMRect
  onSelect: (item: unknown) => void
}

interface ContextMenu {
  title: string
  items: { text: string; value: unknown; icon?: string }[]
  onSelect: (value: unknown) => void
}

export interface Modal {
  id: string
  url: string
  /** null while its code is on the way. */
  template: Component | null
  isBroken: boolean
  scope: Scope | null
  opener: Scope
  animation: string
  /** The screen it lies over; it is out of sight while another one is shown. */
  view: View | null
  isShown: boolean
}

/** A picker, sheet or panel that a screen has open. */
export interface Panel {
  view: View | null
  /** Id of the modal it was opened in. */
  modal?: string
  close: () => void
}

/** Knows everything that lies over the page, so that the back key and a new popup close the right one. */
export class Overlays extends Live {
  popup: Popup | null = null
  sheet: Sheet | null = null
  floatMenu: FloatMenu | null = null
  contextMenu: ContextMenu | null = null
  sideMenu: 'LEFT' | 'RIGHT' | null = null
  modals: Modal[] = []
  /** The last one lies on top. */
  readonly panels: Panel[] = []
  /** `field` names the row of a form that a complaint is about; `isRefusal`: a server says no. */
  toast: { content: string; icon?: string; field?: string; isRefusal?: boolean; isLost?: boolean } | null =
    null
  spinner: { content?: string; hasMask: boolean } | null = null

  get isPopupShown() {
    return !!this.popup?.isOpen
  }

  /** What lies over the page and must be answered or closed first. */
  private get cover() {
    const popup = this.isPopupShown ? this.popup : null
    return this.sideMenu ?? this.floatMenu ?? popup ?? this.sheet ?? this.contextMenu
  }
  get coversPage() {
    return !!this.cover
  }

  /** Closes what lies over the page without a choice. */
  closeAll() {
    this.closePopup()
    this.closeMenus()
    this.sideMenu = null
  }

  /** What was tapped for them lies on the screen, so they go with it. */
  closeMenus() {
    this.closeSheet(null)
    this.contextMenu = this.floatMenu = null
  }

  /** The modals that lie over this view, the top one last. */
  modalsOver(view: View | null) {
    return this.modals.filter((modal) => modal.isShown && (!modal.view || modal.view === view))
  }
  topModal(view: View | null): Modal | undefined {
    return this.modalsOver(view).pop()
  }
  /** The panel that lies over this view, or over its top modal. */
  topPanel(view: View | null): Panel | undefined {
    const modal = this.topModal(view)?.id
    return this.panels.filter((one) => one.view === view && one.modal === modal).pop()
  }
  /** What back closes before it leaves this view. */
  top(view: View | null) {
    return this.cover ?? this.topPanel(view) ?? this.topModal(view)
  }

  /** One popup at a time: the open one closes first, and its callback may open yet another. */
  open(spec: PopupSpec): Popup {
    if (answerNow().hasLeft) {
      const unseen = new Popup(spec)
      unseen.close()
      return unseen
    }
    // A notice that asks for itself again when it closes must not keep the new one out for ever.
    for (let tries = 0; this.isPopupShown && tries < 5; tries++) this.closePopup()
    return (this.popup = new Popup(spec))
  }

  closePopup(value?: unknown) {
    const popup = this.popup
    this.popup = null
    popup?.close(value)
  }

  openSheet(sheet: Sheet) {
    if (answerNow().hasLeft) {
      attempt(() => sheet.onClose(null))
      return () => {}
    }
    this.closeSheet(null)
    this.sheet = markRaw(sheet)
    return () => {
      if (this.sheet === sheet) this.closeSheet(null)
    }
  }

  closeSheet(index: number | null) {
    const sheet = this.sheet
    this.sheet = null
    attempt(() => sheet?.onClose(index))
  }
}

declare module './injector' {
  interface Injectables {
    Overlays: Overlays
  }
}
