import { Live } from '@/screen_framework/scope'
import type { Code } from './records'

/** Characters of a comment, unless its form says otherwise. */
export const LONGEST_COMMENT = 200

/** Something to be rated with one to five stars. */
export interface RatedItem {
  SCORE_VALUE?: Code | null
}

/** Stars for some items and a comment, as `RatingFields` asks for them. */
export class Rating<Item extends RatedItem = RatedItem> extends Live {
  comment = ''
  /** Counts how often the comment was asked for: it gets the cursor. */
  asked = 0

  constructor(
    public items: Item[] = [],
    /** 0 is an answer, too: some items offer choices instead of stars. */
    private readonly hasZero = false,
  ) {
    super()
  }

  isAnswered({ SCORE_VALUE }: Item) {
    return this.hasZero ? String(SCORE_VALUE ?? '') !== '' : !!Number(SCORE_VALUE)
  }
  get isComplete() {
    return this.items.every((item) => this.isAnswered(item))
  }
  /** Somebody has begun. */
  get hasInput() {
    return !!this.comment || this.items.some((item) => this.isAnswered(item))
  }
  /** Gives these stars to whatever has none. */
  complete(stars: number) {
    for (const item of this.items) if (!this.isAnswered(item)) item.SCORE_VALUE = stars
  }
  askForComment() {
    this.asked++
  }
}
