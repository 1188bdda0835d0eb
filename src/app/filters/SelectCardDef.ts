/*
 * Lets a request pass once the memory cache holds a visit card with a USER_VS_ID. Otherwise the
 * user is asked first, and agreeing starts Filter.run, which stores the request and opens the card
 * screen through doFilter. That screen gets goOn as its callback to resume the request.
 */
import type { CardInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import type { FilterRequest } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CacheServiceBus } from '../CacheServiceBus'
import { Filter } from './Filter'

/** A visit card is chosen. */
export class SelectCardDef extends Filter {
  constructor(
    caches: CacheServiceBus,
    router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {
    super(caches, router)
  }

  getShortname() {
    return this.i18n.get('commonText.selectCardTips', '选择就诊卡')
  }

  test() {
    return !!this.memory<CardInfo>('CURRENT_CARD_INFO')?.USER_VS_ID
  }

  run(request: FilterRequest) {
    // When the test succeeds by the time whenKnown calls back, the request finishes at once,
    // without a question and without being stored in this filter.
    this.whenKnown(request, () => this.ask(request))
  }

  private ask(request: FilterRequest) {
    this.message.confirm({
      title: this.i18n.get('commonText.warmTipMsg', '温馨提示'),
      content: this.i18n.get('commonText.selectCardMsg', '该项业务需要您先添加就诊卡信息'),
      okText: this.i18n.get('commonText.selectOk', '前往添加'),
      cancelText: this.i18n.get('commonText.selectCancel', '以后再说'),
      // Filter.run is reached on agreement only. After a refusal or a closed question this request
      // was never stored, so a card chosen later does not resume it.
      onSelect: (isOk) => isOk && super.run(request),
    })
  }

  doFilter() {
    this.router.go('patient_card_select', { onChosen: () => this.goOn() })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SelectCardDef: SelectCardDef
  }
}

VumoModule()
  .group('vumo.helvaran.filters.impl.selectCard')
  .type('service')
  .name('SelectCardDef')
  .params(['CacheServiceBus', 'Router', 'VumoMessageService', 'VumoI18nService'])
  .action((...services) => new SelectCardDef(...services))
  .build()
