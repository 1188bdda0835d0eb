import { Live } from '@/screen_framework/scope'
import { awaitRequests } from './requests'

/** Locked from the tap until its requests are over, whatever their end: nothing is sent twice. */
export class Sending extends Live {
  private open = 0

  /** For `:loading` of the button that sends. */
  get isBusy() {
    return this.open > 0
  }

  /** Runs `send` unless something is still on its way. The lock holds for the requests that its replies lead to, too. */
  start(send: () => void) {
    if (this.isBusy) return
    const release = this.hold()
    try {
      if (!awaitRequests(send, release, { isMute: true })) release()
    } catch (error) {
      release()
      throw error
    }
  }

  /** For what takes its time and is no request, such as the upload of a picture: locked until the result is called. */
  hold() {
    let isOpen = true
    this.open++
    return () => {
      if (isOpen) this.open--
      isOpen = false
    }
  }
}
