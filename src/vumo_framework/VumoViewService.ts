import { markRaw } from 'vue'
import type { Injector } from '@/screen_framework/injector'
import type { Modal, Overlays } from '@/screen_framework/overlays'
import type { Router, ScreenLoader } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { handleError } from '@/screen_framework/exception'
import { VumoModule } from './VumoModule'

/** The scope of a modal without a model of its own. */
class ModalScope extends Scope {}

let opened = 0

export class VumoViewService {
  private readonly tabSets = new Map<string, (index: number) => void>()

  constructor(
    private readonly router: Router,
    private readonly overlays: Overlays,
    private readonly load: ScreenLoader,
    private readonly injector: Injector,
  ) {}

  /** Enters a state, without animation unless it is asked for. */
  go(state: string, animate?: boolean) {
    this.router.goTo(state, {}, { animate: animate !== undefined && animate })
  }

  /**
   * Opens a template as a full page over the screen of `scope`. Its place on the scope's stack is taken at
   * once, so that closing right after opening closes this one. A template names its model by the component
   * option `controller`; that model is a child of the opener's.
   */
  openModalFromUrl({
    url,
    scope,
    animation = 'slide-in-right',
    id = `modal-${++opened}`,
  }: ModalOptions): Modal {
    scope._vumo_framwwork_modal ??= []
    const view = this.router.views.find((known) => isBelow(scope, known.scope)) ?? null
    const place = { id, url, animation, view, opener: scope, isShown: true }
    scope._vumo_framwwork_modal.push({ ...place, template: null, isBroken: false, scope: null })
    const modal = scope._vumo_framwwork_modal[scope._vumo_framwwork_modal.length - 1]
    this.overlays.modals.push(modal)
    scope.$onDestroy(() => this.destroy(modal))
    this.fill(modal).catch((error) => {
      modal.isBroken = true
      handleError(error)
    })
    return modal
  }

  private async fill(modal: Modal) {
    const { url, opener } = modal
    const template = await this.load({ templateUrl: url })
    const { controller } = template as { controller?: string }
    if (controller) await this.load({ templateUrl: url, controller })
    if (!this.overlays.modals.includes(modal)) return
    modal.scope = controller
      ? this.injector.createController(controller, opener)
      : Scope.under(opener, () => new ModalScope())
    modal.template = markRaw(template)
  }

  /** Takes the top modal off the scope's stack and hides it. */
  hideModal({ scope }: { scope: Scope }) {
    const modal = this.take(scope)
    if (modal) modal.isShown = false
  }

  /** Takes the top modal, or the one with this id, off the stack and ends it. */
  removeModal({ scope, id }: { scope: Scope; id?: string }) {
    const modal = this.take(scope, id)
    if (modal) this.destroy(modal)
  }

  /** A modal's own model closes it too: the stack may be that of a scope above. */
  private take(scope: Scope, id?: string) {
    const isWanted = (modal: Modal) => !id || modal.id === id
    let owner: Scope | null = scope
    while (owner && !owner._vumo_framwwork_modal?.some(isWanted)) owner = owner.$parent
    const stack = owner?._vumo_framwwork_modal ?? []
    const modal = stack.filter(isWanted).pop()
    if (modal) stack.splice(stack.indexOf(modal), 1)
    return modal
  }

  private destroy(modal: Modal) {
    this.overlays.modals = this.overlays.modals.filter((one) => one.id !== modal.id)
    // As with a change of state, nobody waits any more for what the page was doing.
    this.overlays.spinner = null
    modal.scope?.$destroy()
  }

  toggleSideMenu({ direction, status }: { direction: string; status: boolean }) {
    if (direction === 'LEFT' || direction === 'RIGHT') this.overlays.sideMenu = status ? direction : null
  }
  isSideMenuOpened() {
    return this.overlays.sideMenu !== null
  }

  /** A tab set makes itself known under a handle. */
  registerTabs(handle: string, select: (index: number) => void) {
    this.tabSets.set(handle, select)
  }
  selectTabView(handle: string, index: number) {
    this.tabSets.get(handle)?.(index)
  }
}

function isBelow(scope: Scope | null, top: Scope | null) {
  if (!top) return false
  while (scope && scope !== top) scope = scope.$parent
  return scope === top
}

interface ModalOptions {
  url: string
  scope: Scope
  animation?: string
  id?: string
}

declare module '@/screen_framework/scope' {
  interface Scope {
    /** The modals opened on this scope, oldest first. */
    _vumo_framwwork_modal?: Modal[]
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoViewService: VumoViewService
    Injector: Injector
  }
}

VumoModule()
  .group('vumo.framework.service.view')
  .type('service')
  .name('VumoViewService')
  .params(['Router', 'Overlays', 'ScreenLoader', 'Injector'])
  .action((...services) => new VumoViewService(...services))
  .build()
