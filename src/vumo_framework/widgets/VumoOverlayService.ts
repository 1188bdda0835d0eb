import { VumoModule } from '../VumoModule'

type Size = string | number | null | undefined
export type Location = 'center' | 'left' | 'right' | 'top' | 'bottom'
export interface Placement {
  width?: Size
  height?: Size
  top?: Size
  left?: Size
}

export class VumoOverlayService {
  /** In px; what is given stands, the rest follows from the side and the window. */
  calcSizeAndPosition(
    location: Location,
    given: Placement,
    screen = { width: innerWidth, height: innerHeight },
  ) {
    const isSide = location === 'left' || location === 'right'
    const margin = isSide ? 50 : location === 'center' ? 100 : 0
    const width = Number(given.width ?? screen.width - margin)
    const height = Number(given.height ?? (isSide ? screen.height : screen.height / 2))
    const free = { x: screen.width - width, y: screen.height - height }
    const top = location === 'top' ? 0 : location === 'bottom' ? free.y : free.y / 2
    const left = location === 'left' ? 0 : location === 'right' ? free.x : free.x / 2
    return { width, height, top: Number(given.top ?? top), left: Number(given.left ?? left) }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoOverlayService: VumoOverlayService
  }
}

VumoModule()
  .group('vumo.framework.directive.view.overlay.service')
  .type('service')
  .name('VumoOverlayService')
  .action(() => new VumoOverlayService())
  .build()
