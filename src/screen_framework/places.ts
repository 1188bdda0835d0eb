import { getCurrentInstance, onBeforeUnmount, toRaw } from 'vue'
import type { Scope } from './scope'

const places = new WeakMap<Scope, () => Element | null>()

/** Where the page of a model stands; none while it is not drawn. */
export const placeOf = (scope: Scope) => places.get(toRaw(scope))?.() ?? null

/** For the component that draws the page of `scope`. A dialog may show more of the same model elsewhere. */
export function standHere(scope: Scope) {
  const model = toRaw(scope)
  if (places.has(model)) return
  const frame = getCurrentInstance()!
  places.set(model, () => (frame.subTree.el as Node | null)?.parentElement ?? null)
  onBeforeUnmount(() => places.delete(model))
}
