import { Current } from '@/common/Current'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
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
      url: '/precisionMarketing/action/PrecisionMarketingActionC.jspx',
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
