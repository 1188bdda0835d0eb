/*
 * Holds the name and the loaded detail of the advert handed over in `ADV_DATA` when `homeHtml` was
 * opened.
 */
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type AdvertDetail, HospitalDetailService } from '../hospital/HospitalDetailService'

/** The text of an advert that has no page. */
export class HomeHtmlController extends Scope {
  readonly advName: string
  readonly advert: LoadedRecord<AdvertDetail>

  constructor(router: Router, service: HospitalDetailService) {
    super()
    // Opened without an advert, the screen gets an empty name and no id instead of throwing.
    const { ADV_NAME = '', ADV_ID } = router.opened('homeHtml').ADV_DATA ?? {}
    this.advName = ADV_NAME
    // Without an id there is nothing to ask the server for, so the record settles at once as a
    // success with null, not as a failure.
    this.advert = new LoadedRecord('opened', (onReply, onError) =>
      ADV_ID
        ? service.loadHospitalDetail('-1', ADV_ID, onReply, onError)
        : onReply({ success: true, data: null }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.home.homeHtml.controller')
  .type('controller')
  .name('HomeHtmlController')
  .params(['Router', 'HospitalDetailService'])
  .action((...services) => new HomeHtmlController(...services))
  .build()
