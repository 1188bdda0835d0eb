/*
 * Works like the card filter but accepts no virtual card, and opens the card screen without asking
 * first. Filter.run stores the request, and the screen gets goOn to resume it.
 */
import type { CardInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import type { FilterRequest } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CacheServiceBus } from '../CacheServiceBus'
import { Filter } from './Filter'

/** A visit card is chosen that is not the patient's virtual one. */
export class SelectPhysicalCardDef extends Filter {
  constructor(
    caches: CacheServiceBus,
    router: Router,
    private readonly i18n: VumoI18nService,
  ) {
    super(caches, router)
  }

  getShortname() {
    return this.i18n.get('commonText.selectCardTips', '选择就诊卡')
  }

  test() {
    const card = this.memory<CardInfo>('CURRENT_CARD_INFO')
    // With CARD_NO "A1" and VCARD_NO "A1" the card is the virtual one and fails; with VCARD_NO
    // "B2" or none it passes. If both numbers are undefined they are equal, so the card fails too.
    return !!card?.USER_VS_ID && card.CARD_NO !== card.VCARD_NO
  }

  run(request: FilterRequest) {
    this.whenKnown(request, () => super.run(request))
  }

  doFilter() {
    // The flag goes along because a virtual card chosen there would fail the test again in goOn.
    this.router.go('patient_card_select', { isFilteringVirtual: true, onChosen: () => this.goOn() })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SelectPhysicalCardDef: SelectPhysicalCardDef
  }
}

VumoModule()
  .group('vumo.helvaran.filters.impl.selectPhysicalCard')
  .type('service')
  .name('SelectPhysicalCardDef')
  .params(['CacheServiceBus', 'Router', 'VumoI18nService'])
  .action((...services) => new SelectPhysicalCardDef(...services))
  .build()
