import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The goods window. */
export class GoodsService extends Live {
  /** Key of the category to show. */
  goodsInfo = ''
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    GoodsService: GoodsService
  }
}

VumoModule()
  .group('vumo.helvaran.goods.service')
  .type('service')
  .name('GoodsService')
  .action(() => new GoodsService())
  .build()
