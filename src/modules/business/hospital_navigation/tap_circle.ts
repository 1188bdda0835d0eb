import type { VumoEffectService } from '@/vumo_framework/VumoEffectService'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'

const HEADER = 90

/** Taps below the header draw a circle while the screen of this state is shown. */
export function circleTaps(
  { ClickEffect }: VumoEffectService,
  listeners: VumoListenerRegister,
  focus: string,
) {
  listeners.regist({
    focus,
    when: 'BEFORE_ENTER',
    direction: 'both',
    action: () => ClickEffect.addCircleEffect({ onBefore: ({ top }) => top > HEADER && top < innerHeight }),
  })
  listeners.regist({
    focus,
    when: 'BEFORE_LEAVE',
    action: () => ClickEffect.removeCircleEffect(),
  })
}
