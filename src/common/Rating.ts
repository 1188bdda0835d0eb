import { Live } from '@/screen_framework/scope'
import type { Code } from './records'

/** Something to be rated with one to five stars. */
export interface RatedItem {
  SCORE_VALUE?: Code | null
}

/** Stars for some items and a comment, as `RatingFields` asks for them. */
export class Rating<Item extends RatedItem = RatedItem> extends Live {
  comment = ''
  /** Counts how often the comment was asked for: it gets the cursor. */
  asked = 0

  constructor(public items: Item[] = []) {
    super()
  }

  get isComplete() {
    return this.items.every(({ SCORE_VALUE }) => SCORE_VALUE)
  }
  /** Gives these stars to whatever has none. */
  complete(stars: number) {
    for (const item of this.items) item.SCORE_VALUE ||= stars
  }
  askForComment() {
    this.asked++
  }
}
