/*
 * Runs the price list screen, which moves between a start with hot items and a search, for either
 * of two kinds of items. Both paged lists take their kind, and the search its word too, from a
 * Question, so the fields are written first and load is called after. A settings reply decides
 * whether there is a hot list, and going back undoes one layer at a time.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isOn } from '@/common/flags'
import { leaveScreen, onBack } from '@/common/navigation'
import { Question } from '@/common/owner'
import { PagedRows } from '@/common/PagedRows'
import { SearchHistory } from '@/common/SearchHistory'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type HotItem, PAGE_SIZE, type PricedItem, type PriceKind, PriceService } from './PriceService'

const { MEDICAL_SEARCH_HISTORIES, PROJECT_SEARCH_HISTORIES } = CACHE_CONSTANTS.STORAGE_CACHE

/** The price list: what is often asked for, and a search. */
export class PriceController extends Scope {
  activityClass: PriceKind = 0
  /** The start, not the search. */
  front = true
  keyWordsValue = ''
  private readonly results: PagedRows<PricedItem>
  private readonly hot: PagedRows<HotItem>
  private readonly asked = new Question<{ kind: PriceKind; word: string }>({}, 'everybody')
  private readonly hotKind = new Question<{ kind: PriceKind }>({}, 'everybody')
  /** What others search for. */
  all: string[] = []
  /** The item shown over the list. */
  data: PricedItem | null = null
  private isQueryList = false
  /**
   * Indexed by PriceKind, so the order counts: 0 for drugs, 1 for service items.
   */
  private readonly histories = [MEDICAL_SEARCH_HISTORIES, PROJECT_SEARCH_HISTORIES].map(
    (key) => new SearchHistory(key, 8),
  )

  constructor(
    private readonly router: Router,
    private readonly service: PriceService,
  ) {
    super()
    this.results = new PagedRows(
      'hospital',
      (page, answer) => {
        const { kind = 0, word = '' } = this.asked.fields
        service.queryPrice(
          kind,
          word,
          page,
          ({ success, message, data }) => (success ? answer.rows(data) : answer.refuse(message)),
          answer.fail,
        )
      },
      { size: PAGE_SIZE, question: this.asked },
    )
    this.hot = new PagedRows(
      'hospital',
      (page, answer) =>
        service.queryPriceFront(
          this.hotKind.fields.kind ?? 0,
          page,
          ({ success, message, data }) => (success ? answer.rows(data) : answer.refuse(message)),
          answer.fail,
        ),
      { size: PAGE_SIZE, question: this.hotKind },
    )
    onBack(() => this.fallback())
    service.queryPriceBoardParams(({ success, data }) => {
      this.isQueryList = success && isOn(data?.IS_QUERY_LIST)
      // A user who is already searching when this reply comes gets no hot list loaded. Passing
      // activityClass keeps a kind that was chosen before the reply.
      if (this.isQueryList && this.front) this.selectStatus(this.activityClass)
    })
  }

  get searchHistorys() {
    return this.histories[this.activityClass].words
  }

  get searchResults() {
    return this.keyWordsValue.trim() ? this.results : null
  }
  /** Not every hospital has such a list. */
  get frntAll() {
    return this.isQueryList ? this.hot : null
  }

  selectStatus(kind: PriceKind) {
    this.activityClass = kind
    this.all = []
    // Must be set before load, since the loader reads the kind from here. Without a hot list
    // frntAll is null and nothing is asked.
    this.hotKind.fields = { kind }
    this.frntAll?.load()
  }

  /**
   * Leaves the start and fetches suggestions. Each word calls this, but the guard lets it through
   * only once until the start is shown again.
   */
  brokenMagic() {
    if (!this.front) return
    this.front = false
    const kind = this.activityClass
    this.service.queryHotspot(kind, ({ success, data }) => {
      // If kind 0 was asked and the user has switched to 1 since, the late answer is dropped.
      if (success && kind === this.activityClass)
        this.all = (data?.rows ?? []).map(({ INFO_NAME }) => INFO_NAME)
    })
  }
  /**
   * Takes one step per call: closes the item shown, else returns to the start, else leaves the
   * screen.
   */
  fallback() {
    if (this.data) this.data = null
    else if (this.front) leaveScreen()
    else {
      this.front = true
      // A blank word makes onKeyup return early, so front stays true and the history gets no empty
      // entry.
      this.choose('')
    }
  }

  /** Puts a word into the field, as if it had been typed. */
  choose(word: string) {
    this.keyWordsValue = word
    this.onKeyup()
  }
  onKeyup() {
    const word = this.keyWordsValue.trim()
    if (!word) return
    this.brokenMagic()
    this.histories[this.activityClass].add(word)
    this.asked.fields = { kind: this.activityClass, word }
    this.results.load()
  }
  onClearHistory() {
    this.histories[this.activityClass].clear()
  }

  onSearchResultClick(item: PricedItem) {
    // The mark sits on the item object itself, so a second click on the same row reports nothing.
    if (!item.flag) this.service.saveHotpot(this.activityClass, item.ITEM_NAME)
    item.flag = true
    // A missing NAME_LIST counts as 0 entries. With 0 or 1 the item opens over the list, with 2 or
    // more on its own screen.
    if ((item.NAME_LIST?.length ?? 0) < 2) return void (this.data = item)
    this.router.go('price_medical_detail', { item, kind: this.activityClass })
  }
}

VumoModule()
  .group('vumo.helvaran.price.controller')
  .type('controller')
  .name('PriceController')
  .params(['Router', 'PriceService'])
  .action((...services) => new PriceController(...services))
  .build()
