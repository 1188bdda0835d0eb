/*
 * Collects component records through chained calls and hands them to `registerGroup` together. The
 * setters fill one unfinished record, `add` moves it to the list and starts an empty one, and
 * `build` adds the last before registering.
 */
import {
  registerGroup,
  type ComponentRecord,
  type ComponentType,
  type Injected,
  type InjectionName,
} from '@/screen_framework/injector'

/** Registers components under a module group; one builder for one group. */
class ModuleBuilder<P extends readonly InjectionName[]> {
  private groupName = ''
  private requireList: readonly string[] = []
  private readonly components: ComponentRecord[] = []
  private current: Partial<ComponentRecord> = {}

  group(name: string): this {
    this.groupName = name
    return this
  }

  require(groups: readonly string[]): this {
    this.requireList = groups
    return this
  }

  type(type: ComponentType): this {
    this.current.type = type
    return this
  }

  name(name: string): this {
    this.current.name = name
    return this
  }

  params<const N extends readonly InjectionName[]>(names: N): ModuleBuilder<N> {
    this.current.params = names
    // Still the same object, only retyped: the literal names decide the argument types of
    // `action`, so `params` has to come before it.
    return this as unknown as ModuleBuilder<N>
  }

  action(create: (...injected: Injected<P>) => unknown): this {
    this.current.action = create as ComponentRecord['action']
    return this
  }

  /** Closes the current component; another one of the same group may follow. */
  add(): ModuleBuilder<[]> {
    const { type, name, params = [], action } = this.current
    // An incomplete record is left out, so `build` directly after `add` registers nothing extra.
    if (type && name && action) this.components.push({ type, name, params, action })
    this.current = {}
    return this as unknown as ModuleBuilder<[]>
  }

  build() {
    this.add()
    registerGroup(this.groupName, this.requireList, this.components)
  }
}

export const VumoModule = () => new ModuleBuilder<[]>()
