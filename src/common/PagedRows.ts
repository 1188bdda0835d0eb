import { Live } from '@/screen_framework/scope'
import { awaitRequests, withoutGaps } from './requests'

/** How the request for a page ended; only the first call counts, and none when a newer request has left. */
export interface PageAnswer<T> {
  /** `isLast` when the server says so; else a page that is not full is the last. */
  rows(rows: T[] | null | undefined, isLast?: boolean): void
  refuse(message?: string): void
  fail(): void
}

type LoadPage<T> = (page: number, answer: PageAnswer<T>) => void

/** A list that grows page by page. */
export class PagedRows<T> extends Live {
  rows: T[] = []
  isLoading = false
  isFinished = false
  /** Why there is nothing to show, or nothing more. */
  problem: { state: 'refused' | 'failed'; text?: string } | null = null
  private request = 0
  private nextPage: number
  private readonly firstPage: number
  private readonly size: number

  constructor(
    private readonly load: LoadPage<T>,
    { firstPage = 1, size = 10 } = {},
  ) {
    super()
    this.firstPage = firstPage
    this.nextPage = firstPage
    this.size = size
  }

  /** Nobody has asked for rows yet. */
  get isNew() {
    return !this.request
  }

  /** Starts again with the first page; the rows stay until it has come. */
  refresh() {
    this.ask(this.firstPage)
  }
  /** Nothing of it may be seen any more, nor what is still on its way; the next `refresh` fills it again. */
  clear() {
    this.request++
    this.rows = []
    this.problem = null
    this.isFinished = false
    this.isLoading = true
  }
  /** Something was deleted. What follows has moved up, so the server's next page would leave a row out. */
  remove(isGone: (row: T) => boolean) {
    this.rows = this.rows.filter((row) => !isGone(row))
    if (!this.isFinished) this.refresh()
  }
  more() {
    if (!this.isLoading && !this.isFinished) this.ask(this.nextPage)
  }

  private ask(page: number) {
    const request = ++this.request
    this.isLoading = true
    this.problem = null
    let isAnswered = false
    const once =
      <A extends unknown[]>(take: (...values: A) => void) =>
      (...values: A) => {
        if (request !== this.request || isAnswered) return
        isAnswered = true
        this.isLoading = false
        this.problem = null
        take(...values)
      }
    const fail = () => (this.problem = { state: 'failed' })
    const answer: PageAnswer<T> = {
      rows: once((rows, isLast) => {
        // Something else than a list does not say that there are none.
        if (rows && !Array.isArray(rows)) return void fail()
        const added = withoutGaps(rows ?? [])
        this.rows = page === this.firstPage ? added : [...this.rows, ...added]
        this.nextPage = page + 1
        this.isFinished = isLast ?? (rows?.length ?? 0) < this.size
      }),
      refuse: once((text) => (this.problem = { state: 'refused', text })),
      fail: once(fail),
    }
    awaitRequests(
      () => this.load(page, answer),
      () => {
        // Nobody has answered; what still does is welcome.
        if (request !== this.request || isAnswered) return
        this.isLoading = false
        fail()
      },
    )
  }
}
