import { inject, markRaw, reactive, type InjectionKey } from 'vue'
import { attempt } from './exception'
import type { Router } from './router'

/** `this` is reactive from the constructor on: timers and callbacks may assign fields, the page follows. */
export abstract class Live {
  constructor() {
    return reactive(this) as this
  }
}

type Listener = (data: never) => void

let parentOfNext: Scope | null = null
let screens: Pick<Router, 'owner' | 'shown'> | null = null

/** The screen that is being built, else the one on show. */
export function screenNow() {
  const view = screens?.owner
  return {
    isShown: () => view === screens?.shown,
    /** Without a view there is no end, as in a service. */
    onEnd: (action: () => void) => view?.scope?.$onDestroy(action),
  }
}

/** Whom scopes ask which screen they belong to, and which one is on show. */
export const followScreens = (router: typeof screens) => (screens = router)

/** The model behind a view. Scopes form a tree, along which events travel from the root downwards. */
export abstract class Scope extends Live {
  $parent = parentOfNext
  $destroyed = false
  private readonly $screen = screens?.owner
  private readonly $children = markRaw(new Set<Scope>())
  private readonly $listeners = markRaw(new Map<string, Set<Listener>>())
  private readonly $endings = markRaw(new Set<() => void>())

  constructor() {
    super()
    // Scopes made while this one is being built are its equals, not its children.
    this.$parent?.$children.add(this)
  }

  /** Builds a scope that belongs under `parent`. */
  static under<S>(parent: Scope | null, create: () => S): S {
    const outer = parentOfNext
    parentOfNext = parent
    try {
      return create()
    } finally {
      parentOfNext = outer
    }
  }

  /** Subscribes until the returned function is called or this scope ends. */
  $on<T = unknown>(name: string, listener: (data: T) => void): () => void {
    const entry = listener as Listener
    // Two subscriptions of one function are two calls.
    const own: Listener = (data) => entry(data)
    const listeners = this.$listeners.get(name) ?? new Set()
    this.$listeners.set(name, listeners.add(own))
    return () => listeners.delete(own)
  }

  /** Delivers at once to this scope and everything below it; a listener that fails keeps nobody from hearing. */
  $broadcast(name: string, data?: unknown) {
    for (const listener of [...(this.$listeners.get(name) ?? [])]) attempt(() => listener(data as never))
    for (const child of [...this.$children]) child.$broadcast(name, data)
  }

  /** Nobody has left the screen that this belongs to. */
  get $isShown() {
    return !this.$destroyed && this.$screen === screens?.shown
  }

  /**
   * For what opens a popup or leads to another screen when a reply has come: `action` runs only while this screen is
   * still the one on show.
   */
  whileShown<A extends unknown[]>(action: (...values: A) => void) {
    return (...values: A) => {
      if (this.$isShown) action(...values)
    }
  }

  $onDestroy(action: () => void) {
    this.$endings.add(action)
  }

  $destroy() {
    if (this.$destroyed) return
    this.$destroyed = true
    for (const child of [...this.$children]) child.$destroy()
    for (const action of [...this.$endings]) attempt(action)
    this.$endings.clear()
    this.$listeners.clear()
    this.$parent?.$children.delete(this)
  }
}

export const scopeKey: InjectionKey<Scope> = Symbol('scope')

/** The model of the view that a template belongs to. */
export const useScope = <S extends Scope>() => inject(scopeKey) as S
