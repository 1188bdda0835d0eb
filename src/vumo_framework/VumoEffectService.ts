/*
 * Draws a fading circle wherever the user clicks, for as long as one set of settings is active.
 * Adding settings starts a listener on the document; each click asks onBefore, animates an
 * element, and removes it when the time is up.
 */
import { VumoModule } from './VumoModule'

interface CircleEffect {
  /** false for a tap draws nothing there. */
  onBefore?: (tap: { left: number; top: number }) => boolean
  onFinish?: () => void
}

const SIZE = 60
const DURATION = 500

/** Shows where the user taps. */
class ClickEffect {
  private settings: CircleEffect = {}

  /**
   * A second call replaces the settings but does not draw twice, because the document keeps the
   * same listener only once.
   */
  addCircleEffect(settings: CircleEffect) {
    this.settings = settings
    document.addEventListener('click', this.draw)
  }
  /** Also for taps whose circle has not faded yet. */
  removeCircleEffect() {
    this.settings = {}
    document.removeEventListener('click', this.draw)
  }

  /**
   * An arrow function in a field, so that adding and removing pass the same function with `this`
   * bound.
   */
  private readonly draw = ({ clientX: left, clientY: top }: MouseEvent) => {
    const { settings } = this
    if (settings.onBefore && !settings.onBefore({ left, top })) return
    const circle = document.createElement('div')
    circle.className = 'vumo-circle-effect-animate'
    circle.id = `id_${Date.now()}`
    // Half the size is subtracted to centre the circle: a click at 100 gives a left edge of 70px.
    // Without `pointerEvents: 'none'` the circle would catch the next tap.
    Object.assign(circle.style, {
      position: 'fixed',
      left: `${left - SIZE / 2}px`,
      top: `${top - SIZE / 2}px`,
      width: `${SIZE}px`,
      height: `${SIZE}px`,
      zIndex: 9999,
      borderRadius: '50%',
      background: 'var(--van-primary-color)',
      opacity: 0,
      pointerEvents: 'none',
    })
    document.body.append(circle)
    circle.animate(
      [
        { opacity: 0.4, transform: 'scale(0.2)' },
        { opacity: 0, transform: 'scale(1)' },
      ],
      DURATION,
    )
    setTimeout(() => {
      circle.remove()
      // Settings replaced or removed meanwhile are a different object, so the old onFinish stays
      // silent.
      if (settings === this.settings) settings.onFinish?.()
    }, DURATION)
  }
}

export class VumoEffectService {
  readonly ClickEffect = new ClickEffect()
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoEffectService: VumoEffectService
  }
}

VumoModule()
  .group('vumo.framework.service.view.effect')
  .type('service')
  .name('VumoEffectService')
  .action(() => new VumoEffectService())
  .build()
