import { nextTick } from 'vue'
import { placeOf } from '@/screen_framework/places'
import type { Scope } from '@/screen_framework/scope'

interface Place {
  top?: number
  left?: number
}

/** What a header or a button at the edge may cover. */
const EDGE = 64

/**
 * A part of a screen that scrolls, for the controller: the one that the template calls `data-scroll="name"`, or
 * without a name the screen as a whole. It moves once the page shows the data of now.
 */
export class ScrollArea {
  constructor(
    private readonly scope: Scope,
    private readonly name?: string,
  ) {}

  private get element() {
    const place = placeOf(this.scope)
    return this.name ? place?.querySelector(`[data-scroll="${this.name}"]`) : place?.closest('.fill, .view')
  }

  /** How far it is scrolled, in px; give it to `to` to come back here. */
  get place(): Required<Place> {
    const { scrollTop = 0, scrollLeft = 0 } = this.element ?? {}
    return { top: scrollTop, left: scrollLeft }
  }

  to(place: Place, isAnimated = false) {
    this.move(() => place, isAnimated)
  }
  toTop(isAnimated = false) {
    this.to({ top: 0 }, isAnimated)
  }
  toBottom(isAnimated = false) {
    this.move(({ scrollHeight }) => ({ top: scrollHeight }), isAnimated)
  }
  /** Shows the first element that the selector finds in the middle, or from its start when it is too large. */
  toElement(selector: string, isAnimated = false) {
    this.move((area) => {
      const part = area.querySelector(selector)?.getBoundingClientRect()
      if (!part) return {}
      const box = area.getBoundingClientRect()
      return {
        top: area.scrollTop + part.top - box.top - Math.max((box.height - part.height) / 2, EDGE),
        left: area.scrollLeft + part.left - box.left - Math.max((box.width - part.width) / 2, 0),
      }
    }, isAnimated)
  }

  private move(find: (area: Element) => Place, isAnimated: boolean) {
    void nextTick(() => {
      const area = this.element
      if (!area) return
      const { top = area.scrollTop, left = area.scrollLeft } = find(area)
      // Older web views know only the plain form, and jump.
      const canGlide = isAnimated && 'scrollBehavior' in document.documentElement.style
      if (canGlide && !matchMedia('(prefers-reduced-motion: reduce)').matches)
        area.scrollTo({ top, left, behavior: 'smooth' })
      else Object.assign(area, { scrollTop: top, scrollLeft: left })
    })
  }
}
