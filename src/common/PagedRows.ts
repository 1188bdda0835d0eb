import { attempt } from '@/screen_framework/exception'
import { Loaded, type LoadedOptions, type Status } from './Loaded'
import type { Owner } from './owner'
import { awaitRequests, listOf } from './requests'

/** How the request for a page ended; only the first call counts, and none when a newer request has left. */
export interface PageAnswer<T> {
  /** `isLast` when the server says so; else a page that is not full is the last. */
  rows(rows: T[] | null | undefined, isLast?: boolean): void
  refuse(message?: string): void
  fail(): void
}

type AskForPage<T> = (page: number, answer: PageAnswer<T>) => void

/** Some servers answer every page with the first. */
const MOST_PAGES = 50

/** Looks on all pages for the row that `pick` finds: null when there is none, undefined when nobody can say. */
export async function findOnPages<T>(ask: AskForPage<T>, pick: (rows: T[]) => T | undefined) {
  for (let page = 1; page <= MOST_PAGES; page++) {
    const rows = await new Promise<T[] | undefined>((resolve) => {
      const fail = () => resolve(undefined)
      const take = (list: T[] | null | undefined) => resolve(listOf(list))
      awaitRequests(() => ask(page, { rows: take, refuse: fail, fail }), fail)
    })
    const found = rows && pick(rows)
    if (found || !rows) return found
    if (!rows.length) return null
  }
  return undefined
}

/** A list that grows page by page; it begins once it is in sight. */
export class PagedRows<T> extends Loaded {
  rows: T[] = []
  isLoading = false
  isFinished = false
  private nextPage: number
  private readonly firstPage: number
  private readonly size: number

  constructor(
    owner: Owner,
    private readonly ask: AskForPage<T>,
    { firstPage = 1, size = 10, ...options }: LoadedOptions & { firstPage?: number; size?: number } = {},
  ) {
    super(owner, options)
    this.firstPage = firstPage
    this.nextPage = firstPage
    this.size = size
  }

  /** Nobody has asked for rows yet. */
  get isNew() {
    return !this.request
  }
  /** Why there is nothing to show, or nothing more; its `retry` asks for what was lost. */
  get problem() {
    const { state } = this.status
    return state === 'refused' || state === 'failed' ? this.status : null
  }
  protected get isEmpty() {
    return !this.rows.length
  }
  protected empty() {
    this.rows = []
    this.nextPage = this.firstPage
    this.isFinished = false
    this.isLoading = true
  }

  /** Starts again with the first page; the rows stay until it has come. */
  load() {
    if (this.isAsked) return
    this.loadPage(this.firstPage)
  }
  /** Something was deleted. What follows has moved up, so the server's next page would leave a row out. */
  remove(isGone: (row: T) => boolean) {
    this.rows = this.rows.filter((row) => !isGone(row))
    if (!this.isFinished) this.load()
  }
  more() {
    if (this.isLoading || this.isFinished) return
    if (this.problem?.retry) this.problem.retry()
    else this.loadPage(this.nextPage)
  }

  private loadPage(wanted: number) {
    const isNewest = this.begin()
    // Of another question the first page is due.
    const page = Math.min(wanted, this.nextPage)
    const tell = this.teller()
    this.isLoading = true
    this.status = { state: 'loading' }
    let isAnswered = false
    const show = (status: Status) => {
      this.status = status
      // What is lost at the end of the list is told there.
      if (page === this.firstPage) tell(status)
    }
    const once =
      <A extends unknown[]>(take: (...values: A) => void) =>
      (...values: A) => {
        if (!isNewest() || isAnswered) return
        isAnswered = true
        this.isLoading = false
        take(...values)
      }
    const retry = () => this.loadPage(page)
    const fail = () => show({ state: 'failed', retry })
    const answer: PageAnswer<T> = {
      rows: once((rows, isLast) => {
        let added: T[] | undefined
        attempt(() => (added = listOf(rows)))
        // Something else than a list does not say that there are none.
        if (!added) return fail()
        this.rows = page === this.firstPage ? added : [...this.rows, ...added]
        this.nextPage = page + 1
        this.isFinished = isLast ?? added.length < this.size
        show({ state: this.isEmpty ? 'empty' : 'ready' })
      }),
      refuse: once((text) => show({ state: 'refused', text, retry })),
      fail: once(fail),
    }
    awaitRequests(
      () => this.ask(page, answer),
      () => {
        // Nobody has answered; what still does is welcome.
        if (!isNewest() || isAnswered) return
        this.isLoading = false
        fail()
      },
    )
  }
}
