import { ref, shallowRef } from 'vue'

/** Why something that the patient has asked for does not come; `reload` mends it. */
interface FrameNotice {
  text: string
  reload: () => void
}

/** Stands below the screen until another one opens: nothing is covered, and what was typed stays. */
export const frameNotice = shallowRef<FrameNotice | null>(null)

/** What a tapped notification is about is still on its way. */
export const isOpening = ref(false)
