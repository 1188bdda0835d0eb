import { toRaw } from 'vue'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { PagedRows } from '@/common/PagedRows'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'

const PAGE_SIZE = 20

/** A step in which the patient ticks what belongs to the claim, or says that there is none of it. */
export abstract class ClaimList<T extends object> extends Scope {
  readonly items: PagedRows<T>
  chosen: T[] = []
  isNone = false
  /** All that the server has sent; they are shown bit by bit. */
  private all: T[] = []

  constructor(
    private readonly current: Current,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.items = new PagedRows<T>(
      'person',
      (page, answer) => {
        const show = () => {
          const end = page * PAGE_SIZE
          answer.rows(this.all.slice(end - PAGE_SIZE, end), end >= this.all.length)
        }
        if (page > 1) return show()
        const isSame = this.current.mark('user', 'patient', 'hospital')
        this.load(
          ({ success, message, data }) => {
            if (!isSame()) return
            this.take(success ? (data ?? []) : [])
            if (success) show()
            else answer.refuse(message)
          },
          () => {
            if (isSame()) this.take([])
            answer.fail()
          },
        )
      },
      { size: PAGE_SIZE, onClear: () => this.take([]) },
    )
  }

  protected abstract load(onReply: OnReply<T[]>, onError: () => void): void
  /** What is said to who chooses nothing. */
  protected abstract readonly nothingChosen: string
  protected abstract goOn(count: number): void

  /** What was ticked stays so when the list comes once more. */
  private take(items: T[]) {
    const ticked = this.chosen.map((item) => JSON.stringify(toRaw(item)))
    this.all = items
    this.chosen = this.all.filter((item) => ticked.includes(JSON.stringify(toRaw(item))))
    this.isNone = !items.length
  }

  chooseNone() {
    this.isNone = !this.isNone
    if (this.isNone) this.chosen = []
  }
  choose(item: T) {
    this.isNone = false
    this.chosen = this.chosen.includes(item)
      ? this.chosen.filter((other) => other !== item)
      : [...this.chosen, item]
  }

  next() {
    if (this.isNone || this.chosen.length) this.goOn(this.chosen.length)
    else this.message.broadcast({ content: this.nothingChosen })
  }
}
