/*
 * Checks how the injector builds services and controllers from registered groups, and how scopes
 * pass events down their tree. Each test registers small groups under made-up names, then asks a
 * fresh injector for them. The registrations belong to the module and outlast a test; only what
 * was built is forgotten with the old injector.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { watchEffect, nextTick } from 'vue'
import {
  Injector,
  registerGroup,
  type ComponentRecord,
  type ComponentType,
  type InjectionName,
} from './injector'
import { Live, Scope } from './scope'

class Part extends Live {
  count = 0
  constructor(readonly other?: Part) {
    super()
  }
  add() {
    return ++this.count
  }
}
class Screen extends Scope {}

/**
 * Without `params` the default action gets no argument, so `other` stays undefined.
 */
const component = (
  name: string,
  params: string[] = [],
  action: (...parts: never[]) => unknown = (other: Part) => new Part(other),
  type: ComponentType = 'service',
): ComponentRecord => ({ type, name, params, action })

let injector: Injector
const get = <T = Part>(name: string) => injector.get(name as InjectionName) as T

beforeEach(() => (injector = new Injector()))

describe('services', () => {
  it('may need each other in a circle', async () => {
    registerGroup('circle', [], [component('a', ['b']), component('b', ['c']), component('c', ['a'])])
    // "a" asks for "b", "b" for "c", and "c" for "a" again, which is still under way. So they are
    // finished in the order c, b, a, and `a.other.other` is the real "c".
    const [a, c] = [get('a'), get('c')]
    expect(a.other!.other).toBe(c)
    // "c" was built first and got a stand-in for "a".
    c.other!.add()
    c.other!.count += 10
    expect([a.count, c.other!.count, 'count' in c.other!]).toEqual([11, 11, true])
    const seen: number[] = []
    watchEffect(() => seen.push(c.other!.count))
    a.add()
    // The effect ran once at 11; its second run is queued until the tick.
    await nextTick()
    expect(seen).toEqual([11, 12])
  })

  it('of a group that is registered again come from the later registration', () => {
    registerGroup('twice', [], [component('old'), component('kept', [], () => 'first')])
    registerGroup('twice', [], [component('kept', [], () => 'second')])
    expect(get('kept')).toBe('second')
    expect(() => get('old')).toThrow('old')
  })
})

describe('scopes', () => {
  it('are built anew for each view, below the one around them', () => {
    registerGroup('screens', [], [component('Screen', ['a'], () => new Screen(), 'controller')])
    // Replaces the whole "circle" of the test above: its "b" and "c" go, and "a" is now a scope,
    // whose parent can be looked at.
    registerGroup('circle', [], [component('a', [], () => new Screen())])
    const root = new Screen()
    const screens = [1, 2].map(() => injector.createController('Screen', root))
    expect(screens[0]).not.toBe(screens[1])
    expect(screens.map((screen) => screen.$parent)).toEqual([root, root])
    // A service that a screen is the first to need does not end with it.
    expect(get<Scope>('a').$parent).toBeNull()
  })

  it('hear events from the root downwards until they end, each subscription once', () => {
    const heard: string[] = []
    const root = new Screen()
    const [first, second] = [1, 2].map(() => Scope.under(root, () => new Screen()))
    const inner = Scope.under(first, () => new Screen())
    const listen = (scope: Scope, name: string) => scope.$on<number>('event', (n) => heard.push(name + n))
    listen(inner, 'inner')
    // Subscribed out of order on purpose of the check: the expected order follows the tree, with
    // "inner" right after "first" and before "second".
    listen(second, 'second')
    listen(first, 'first')
    listen(first, 'first')
    listen(root, 'root')
    root.$broadcast('event', 1)
    // `splice(0)` also empties the list, so the last check sees event 2 alone.
    expect(heard.splice(0)).toEqual(['root1', 'first1', 'first1', 'inner1', 'second1'])
    // Takes "inner" along, which lies below it.
    first.$destroy()
    root.$broadcast('event', 2)
    expect(heard).toEqual(['root2', 'second2'])
  })
})
