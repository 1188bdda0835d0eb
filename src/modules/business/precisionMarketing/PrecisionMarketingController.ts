import { Current } from '@/common/Current'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { isOn } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { isWebAddress, openOutside } from '@/common/outside'
import { plugins } from '@/screen_framework/plugins'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoEnv } from '@/vumo_framework/VumoEnv'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  type Banner,
  type Goods,
  type MarketingPage,
  PrecisionMarketingService,
} from './PrecisionMarketingService'

const KEPT_ID = 'PM_BUSINESS_ID'
/** Without a business there is only a picture. */
const PICTURE = 'resource/images/precisionMarketing/p1.png'

/** The offers of one business. */
export class PrecisionMarketingController extends Scope {
  readonly page: LoadedRecord<MarketingPage> | null
  /** Whoever has come by a link has nothing behind it. */
  private readonly isLinked: boolean
  /** The place of the chosen tag. */
  tag = 0
  private readonly businessId: string

  constructor(
    current: Current,
    private readonly caches: CacheServiceBus,
    service: PrecisionMarketingService,
    private readonly env: VumoEnv,
    router: Router,
  ) {
    super()
    const { PM_BUSINESS_ID: tapped } = router.opened('precisionMarketing')
    const linked = current.launch.BUSINESS_ID
    // A reload knows the business that was shown last.
    const kept = caches.getStorageCache().get<string>(KEPT_ID)
    this.businessId = tapped || linked || kept || ''
    this.isLinked = !tapped && (!!linked || !kept)
    this.keep(this.businessId)
    this.page = this.businessId
      ? new LoadedRecord('everybody', (onReply, onError) =>
          service.loadPMAdv(this.businessId, onReply, onError),
        )
      : null
    onBack(() => {
      this.keep('')
      leaveScreen()
    })
  }

  /** Where there is nothing to see, a link leads home too. */
  get hasBack() {
    const isMissing = this.page && !this.page.data && this.page.status.state !== 'loading'
    return !this.isLinked || !!isMissing
  }
  get banners(): (Partial<Banner> & { url: string; adv_name?: string })[] {
    if (!this.page) return [{ url: PICTURE }]
    const banners = this.page.data?.BANNER_PICTURE ?? []
    return banners.map((banner) => ({ ...banner, url: banner.PICTURE, adv_name: banner.TITLE }))
  }
  get tags() {
    const { GRUOP_TAG, GRUOP_TAG_NAME } = this.page?.data ?? {}
    return isOn(GRUOP_TAG) ? (GRUOP_TAG_NAME ?? '').split(',').filter(Boolean) : []
  }
  get goods() {
    const { GRUOP_TAG, TRADES_TAG_BILL, TRADES_BILL } = this.page?.data ?? {}
    const group = TRADES_TAG_BILL?.find(({ TAG_NAME }) => TAG_NAME === this.tags[this.tag])
    const goods = (isOn(GRUOP_TAG) ? group?.TAG_GOODS : TRADES_BILL) ?? []
    return goods.map((item) => ({ ...item, name: item.NAME, price: item.PRICE, photo: item.PICTURE }))
  }
  get columns() {
    return Number(this.page?.data?.COLUMN_NUM) === 1 ? 1 : 2
  }

  openPicture({ PIC_GOTO_URL, TITLE }: Partial<Banner>) {
    // Most shops refuse to be shown in a frame.
    const inWindow = (url: string) => window.open(url, '_blank', 'location=yes,noopener=yes')
    openOutside(PIC_GOTO_URL, { title: TITLE, frame: plugins().device ? undefined : inWindow })
  }

  openGoods({ ID, GOTO_URL: url }: Goods) {
    if (ID) window.trailo?.customRecord({ id: `${ID}_${this.businessId}_CM`, delay: false })
    if (!isWebAddress(url)) return
    const { hostname, port, pathname } = location
    // The pages of the iOS shell come from its own server, which leads nowhere else.
    const isLocal =
      ['localhost', '127.0.0.1'].includes(hostname) && port === '8080' && /^\/var/.test(pathname)
    if (this.env.PLATFORM !== 'android' && isLocal)
      plugins().pubplugin?.precisionMarketForWKWebView?.([{ url }])
    else location.assign(url)
  }

  private keep(id: string) {
    this.caches.getStorageCache().set(KEPT_ID, id)
  }
}

VumoModule()
  .group('vumo.helvaran.precisionMarketing.controller')
  .type('controller')
  .name('PrecisionMarketingController')
  .params(['Current', 'CacheServiceBus', 'PrecisionMarketingService', 'VumoEnv', 'Router'])
  .action((...services) => new PrecisionMarketingController(...services))
  .build()
