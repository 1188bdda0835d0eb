import { LoadedRecord } from '@/common/LoadedRecord'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type AdvertDetail, HospitalDetailService } from '../hospital/HospitalDetailService'
import { HomeService } from './HomeService'

/** The text of an advert that has no page. */
export class HomeHtmlController extends Scope {
  readonly advName: string
  readonly advert: LoadedRecord<AdvertDetail>

  constructor({ ADV_DATA: { ADV_NAME = '', ADV_ID } }: HomeService, service: HospitalDetailService) {
    super()
    this.advName = ADV_NAME
    this.advert = new LoadedRecord((onReply, onError) =>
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
  .params(['HomeService', 'HospitalDetailService'])
  .action((...services) => new HomeHtmlController(...services))
  .build()
