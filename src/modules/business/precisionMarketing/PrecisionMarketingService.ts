import { Current } from '@/common/Current'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A picture that leads to the goods of one business. */
export interface MarketingPicture {
  /** Its address. */
  PICTURE: string
  BUSINESS_ID: string
  COMMODITY_MODE?: Code
  ADV_ID?: string
  TITLE?: string
}

export interface MarketingSlot {
  /** 1: the page shows the picture. */
  IS_OPEN: Code
  PICTURE?: MarketingPicture
}

/** A picture at the top of a business's page. */
export interface Banner {
  ID?: string
  PICTURE: string
  /** The page that it leads to. */
  PIC_GOTO_URL?: string
  TITLE?: string
}
export interface Goods {
  ID?: string
  NAME?: string
  PRICE?: string
  PICTURE?: string
  GOTO_URL?: string
}
export interface MarketingPage {
  COLUMN_NUM?: Code
  COMMODITY_MODE?: Code
  /** The goods are sorted under tags: their names, joined by ",". */
  GRUOP_TAG?: Code
  GRUOP_TAG_NAME?: string
  BANNER_PICTURE?: Banner[]
  FIXED_PICTURE?: Banner[]
  TRADES_TAG_BILL?: { TAG_NAME?: string; TAG_GOODS?: Goods[] }[]
  TRADES_BILL?: Goods[]
}

const MARKETING = '/precisionMarketing/action/PrecisionMarketingActionC.jspx'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The business whose goods are shown. */
    precisionMarketing: { PM_BUSINESS_ID: string; COMMODITY_MODE?: Code }
  }
}

/** The marketing pictures of the pages, and the page that they open. */
export class PrecisionMarketingService extends Live {
  /** A junior department of triage and a department: each narrows the next picture only. */
  juniorId = ''
  deptCode = ''

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
  ) {
    super()
  }

  queryPMPicture(
    businessType: number,
    isOfCurrentHospital: 0 | 1,
    pictureType: number,
    onReply: (reply: ServerResult<MarketingSlot | undefined>) => void,
  ) {
    const isLoggedIn = this.current.isLoggedIn
    this.http.connect<MarketingSlot | undefined>({
      url: MARKETING,
      params: {
        op: 'queryPMPicture',
        BUSINESS_TYPE: businessType,
        MODEL_TYPE: businessType === 6 || isLoggedIn ? 1 : 0,
        IS_QUERY_CURRENT_HOS: isOfCurrentHospital,
        PIC_TYPE: pictureType,
        JUNIOR_ID: this.juniorId,
        DEPT_CODE: this.deptCode,
      },
      showLoading: false,
      onSuccess: onReply,
    })
    this.juniorId = ''
    this.deptCode = ''
  }

  /** What a business offers. */
  loadPMAdv(BUSINESS_ID: string, onReply: OnReply<MarketingPage>, onError: () => void) {
    this.http.connect<MarketingPage | null>({
      url: MARKETING,
      params: { op: 'queryPMbyType', BUSINESS_ID },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /** The picture that a page shows, if any. */
  pictureOf({ success, data }: ServerResult<MarketingSlot | undefined>): MarketingPicture | null {
    const isShown = success && Number(data?.IS_OPEN) === 1 && data?.PICTURE?.PICTURE
    return isShown ? data!.PICTURE! : null
  }

  /** Opens what a page's picture leads to. */
  openPicture(businessType: number, { BUSINESS_ID, COMMODITY_MODE }: MarketingPicture) {
    this.caches.getStorageCache().set('PM_BUSINESS_ID', '')
    window.trailo?.customRecord({ id: `${businessType}_${BUSINESS_ID}_PM`, delay: false })
    this.router.go('precisionMarketing', { PM_BUSINESS_ID: BUSINESS_ID, COMMODITY_MODE })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PrecisionMarketingService: PrecisionMarketingService
  }
}

VumoModule()
  .group('vumo.helvaran.precisionMarketing.service')
  .type('service')
  .name('PrecisionMarketingService')
  .params(['Current', 'HttpServiceBus', 'CacheServiceBus', 'Router'])
  .action((...services) => new PrecisionMarketingService(...services))
  .build()
