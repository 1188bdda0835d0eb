import { onBeforeUnmount } from 'vue'

const HOLD = 500
const MOVED = 10

/**
 * Listeners for a part of the page in which something is held, or clicked with the other mouse button: `action` gets what
 * is there.
 */
export function useLongPress(action: (target: Element) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let start = { x: 0, y: 0 }
  let hasFired = false
  const stop = () => clearTimeout(timer)
  const fire = (target: Element) => {
    stop()
    if (!hasFired) action(target)
    hasFired = true
  }
  onBeforeUnmount(stop)
  return {
    pointerdown({ clientX: x, clientY: y, button, target }: PointerEvent) {
      stop()
      hasFired = false
      start = { x, y }
      if (!button) timer = setTimeout(() => fire(target as Element), HOLD)
    },
    pointermove({ clientX, clientY }: PointerEvent) {
      if (Math.hypot(clientX - start.x, clientY - start.y) > MOVED) stop()
    },
    pointerup: stop,
    pointercancel: stop,
    /** Phones ask for a menu too when something is held. */
    contextmenu(event: Event) {
      event.preventDefault()
      fire(event.target as Element)
    },
    /** Letting go is no tap any more. */
    clickCapture(event: Event) {
      if (!hasFired) return
      hasFired = false
      event.preventDefault()
      event.stopPropagation()
    },
  }
}
