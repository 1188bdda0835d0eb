import { Sending } from '@/common/Sending'

/** In ms: so soon after the first comes the second tap of somebody who taps twice. */
const TWICE = 500

/** Opens one notice at a time; what stands in the place of a row that has just gone was not meant. */
export class NoticeTaps {
  private readonly opening = new Sending()
  private movedAt = 0

  /** A row has gone: the others have moved. */
  move() {
    this.movedAt = Date.now()
  }
  take(open: () => void) {
    if (Date.now() - this.movedAt < TWICE) return
    this.move()
    this.opening.start(open)
  }
}
