/*
 * Gives the detail screen its item and a heading, both taken once from what the price list passed
 * to the router.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { PricedItem, PriceKind } from './PriceService'

/**
 * Ties the screen's name to its payload, so that the price list's call of go and the call of
 * opened here are checked against the same type.
 */
declare module '@/screen_framework/states' {
  interface Opened {
    price_medical_detail: { item: PricedItem; kind: PriceKind }
  }
}

/** The prices of an item that has several. */
export class PriceMedicalDetailController extends Scope {
  readonly detail: string
  readonly item?: PricedItem

  constructor(router: Router, i18n: VumoI18nService) {
    super()
    const { item, kind } = router.opened('price_medical_detail')
    this.item = item
    // Kind 1 is truthy and takes the service item heading; kind 0 is falsy and takes the drug
    // heading.
    this.detail = kind
      ? i18n.get('price_medical_detail.projectDetail', '项目详情')
      : i18n.get('price_medical_detail.mediclDetail', '药品详情')
  }
}

VumoModule()
  .group('vumo.helvaran.price.detail.controller')
  .type('controller')
  .name('PriceMedicalDetailController')
  .params(['Router', 'VumoI18nService'])
  .action((...services) => new PriceMedicalDetailController(...services))
  .build()
