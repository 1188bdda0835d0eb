import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Makes the card of an order the patient's default card. */
export class QueryHisCardService extends Live {
  updateCardByUserVsId(
    _onDone: () => void,
    _userVsId: string,
    _cardNo: string,
    _hospitalId: string,
    _isQuiet = false,
  ) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QueryHisCardService: QueryHisCardService
  }
}

VumoModule()
  .group('vumo.helvaran.center.query_his_card.service')
  .type('service')
  .name('QueryHisCardService')
  .action(() => new QueryHisCardService())
  .build()
