import { Button } from 'vant'
import { cloneVNode, type VNode } from 'vue'

/** A button that turns takes no taps: whoever does not see it turn is told so too. */
export function markBusyButtons() {
  const { setup } = Button
  Button.setup = (props, context) => {
    const render = setup?.(props, context) as () => VNode
    return () => {
      const isBusy = props.loading || undefined
      return cloneVNode(render(), { 'aria-busy': isBusy, 'aria-disabled': isBusy })
    }
  }
}
