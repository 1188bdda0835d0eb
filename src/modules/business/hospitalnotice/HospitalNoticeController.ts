/*
 * Pages through the news of one hospital and lets the user switch between types. A switch replaces
 * `news` with a fresh list whose loader passes hospital, type and page to the service and turns
 * the reply into rows or a refusal. The same loader fetches the types as long as there are none,
 * so no separate start-up request is needed. A tap on a row hands its head to the detail page
 * through the router.
 */
import { Current } from '@/common/Current'
import { PagedRows } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalNoticeService, type News, type NewsType } from './HospitalNoticeService'

/**
 * Goes into the request and into the list's `size`; both must agree on what a full page is.
 */
const PAGE_SIZE = 7
/** Stands for the newest of all types. */
const NEWEST = -1

/** The current hospital's news, type by type. */
export class HospitalNoticeController extends Scope {
  /**
   * Being empty is the sign that the types still have to be fetched.
   */
  ANNOUNCEMENT_TYPE: NewsType[] = []
  check_typeID: Code = NEWEST
  news: PagedRows<News>
  private readonly hospitalId: string

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly i18n: VumoI18nService,
    private readonly service: HospitalNoticeService,
  ) {
    super()
    // Taken once: a later change of the current hospital does not reach this page's requests.
    this.hospitalId = this.current.hospital.id
    this.news = this.newsOf(NEWEST)
  }

  chooseNoticeType(type: Code) {
    // Another tap on the chosen type asks for the next page instead of starting over.
    if (type === this.check_typeID) return this.news.more()
    this.check_typeID = type
    this.news = this.newsOf(type)
    this.news.load()
  }

  openNoticeDetail({ ID, C_TYPE, TITLE, ADDTIME }: News) {
    this.router.go('hospitalNoticeDetail', { ID, C_TYPE, TITLE, ADDTIME })
  }

  private loadTypes() {
    this.service.queryHospitalNoticeType(({ success, data }) => {
      // A refusal leaves the types empty, so the next page that is loaded asks for them again.
      if (!success) return
      // The entry for -1 is made here and put in front: three types from the server give four to
      // choose from.
      const newest = { TYPEID: NEWEST, C_TYPE: this.i18n.get('hospitalNotice.newNews', '最新资讯') }
      this.ANNOUNCEMENT_TYPE = [newest, ...(data?.ANNOUNCEMENT_TYPE ?? [])]
    }, this.hospitalId)
  }

  /** Each type has a list of its own: what arrives late for another one is not seen. */
  private newsOf(type: Code) {
    return new PagedRows<News>(
      'opened',
      (page, answer) => {
        // Whoever refreshes the list gets what is missing above it, too.
        if (!this.ANNOUNCEMENT_TYPE.length) this.loadTypes()
        this.service.queryHospitalNoticeInfro(
          ({ success, message, data }) => (success ? answer.rows(data ?? []) : answer.refuse(message)),
          this.hospitalId,
          type,
          page,
          PAGE_SIZE,
          answer.fail,
        )
      },
      { size: PAGE_SIZE },
    )
  }
}

VumoModule()
  .group('vumo.helvaran.hospitalnotice.controller')
  .type('controller')
  .name('HospitalNoticeController')
  .params(['Current', 'Router', 'VumoI18nService', 'HospitalNoticeService'])
  .action((...services) => new HospitalNoticeController(...services))
  .build()
