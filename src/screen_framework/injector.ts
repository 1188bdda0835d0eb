import { effectScope, markRaw } from 'vue'
import { Scope } from './scope'

/** Injection name to component; the file of each component adds its own line. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface Injectables {}

export type InjectionName = keyof Injectables & string
export type Injected<N extends readonly InjectionName[]> = { -readonly [I in keyof N]: Injectables[N[I]] }

export type ComponentType = 'controller' | 'service' | 'provider' | 'filter'

export interface ComponentRecord {
  type: ComponentType
  name: string
  params: readonly string[]
  action: (...injected: never[]) => unknown
}

interface Group {
  requires: readonly string[]
  components: ComponentRecord[]
}

const groups = new Map<string, Group>()
const byName = new Map<string, ComponentRecord>()

/** A group that is registered again replaces the earlier one with everything in it. */
export function registerGroup(name: string, requires: readonly string[], components: ComponentRecord[]) {
  for (const old of groups.get(name)?.components ?? []) {
    if (byName.get(old.name) === old) byName.delete(old.name)
  }
  groups.set(name, { requires, components })
  for (const component of components) byName.set(component.name, component)
}

export const isRegistered = (name: string) => byName.has(name)

export class Injector {
  private readonly built = new Map<string, unknown>()
  private readonly underWay = new Set<string>()

  /** Puts a ready object under a name, such as the app-wide scope. */
  provide<N extends InjectionName>(name: N, value: Injectables[N]) {
    this.built.set(name, value)
  }

  get<N extends InjectionName>(name: N): Injectables[N] {
    return this.resolve(name) as Injectables[N]
  }

  /** Everything that was built so far, and what was put in ready. */
  get services(): unknown[] {
    return [...this.built.values()]
  }

  /** Forgets every component that was built, so that a test can start the app afresh. */
  reset() {
    this.built.clear()
  }

  /** A controller, built anew for each view, with its scope below `parent`. */
  createController(name: string, parent: Scope | null): Scope {
    const record = byName.get(name)
    if (record?.type !== 'controller') throw new Error(`No controller is registered as ${name}`)
    const injected = record.params.map((param) => this.resolve(param))
    // What it watches ends with it.
    const effects = effectScope(true)
    const controller = Scope.under(
      parent,
      () => effects.run(() => record.action(...(injected as never[]))) as Scope,
    )
    controller.$onDestroy(() => effects.stop())
    return controller
  }

  private resolve(name: string): unknown {
    if (this.built.has(name)) return this.built.get(name)
    const record = byName.get(name)
    if (!record || record.type === 'controller') throw new Error(`Nothing to inject is registered as ${name}`)
    if (this.underWay.has(name)) return this.standIn(name)
    this.underWay.add(name)
    try {
      const injected = record.params.map((param) => this.resolve(param))
      // A service outlives the screen that asked for it first, and so does what it watches.
      const component = Scope.under(null, () =>
        effectScope(true).run(() => record.action(...(injected as never[]))),
      )
      this.built.set(name, component)
      return component
    } finally {
      this.underWay.delete(name)
    }
  }

  /** Services may need each other in a circle: the one still being built forwards to itself once it exists. */
  private standIn(name: string) {
    const real = () => (this.built.get(name) ?? {}) as object
    return new Proxy(markRaw({}) as object, {
      get: (own, key) => Reflect.get(key in own ? own : real(), key),
      set: (_, key, value) => Reflect.set(real(), key, value),
      has: (_, key) => key in real(),
    })
  }
}

/** The app's own injector. */
export const injector = new Injector()
