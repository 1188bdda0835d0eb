import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type PricedItem, PriceService } from './PriceService'

/** The prices of an item that has several. */
export class PriceMedicalDetailController extends Scope {
  readonly detail: string
  readonly item: PricedItem | null

  constructor(service: PriceService, i18n: VumoI18nService) {
    super()
    this.item = service.data
    this.detail = service.fromPage
      ? i18n.get('price_medical_detail.projectDetail', '项目详情')
      : i18n.get('price_medical_detail.mediclDetail', '药品详情')
  }
}

VumoModule()
  .group('vumo.helvaran.price.detail.controller')
  .type('controller')
  .name('PriceMedicalDetailController')
  .params(['PriceService', 'VumoI18nService'])
  .action((...services) => new PriceMedicalDetailController(...services))
  .build()
