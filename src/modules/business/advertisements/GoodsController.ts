/*
 * Lists the goods of the category that the page was opened with and leads to the shop for a chosen
 * one. The list is looked up once, at construction, and stays empty for a missing category.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type GoodsItem, goodsOf } from './goods_catalogue'
import { openShop } from './shop_link'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The category to show. */
    goods: { goodsInfo?: string }
  }
}

/** The window of an outside shop. */
export class GoodsController extends Scope {
  readonly items: GoodsItem[]

  constructor(router: Router) {
    super()
    this.items = goodsOf(router.opened('goods').goodsInfo ?? '')
  }

  buy(link: string) {
    // Used only in a plain browser, where the shop replaces the app's page.
    openShop(link, (address) => location.assign(address))
  }
}

VumoModule()
  .group('vumo.helvaran.goods.controller')
  .type('controller')
  .name('GoodsController')
  .params(['Router'])
  .action((router) => new GoodsController(router))
  .build()
