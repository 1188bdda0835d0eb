import type { ChangeEvent, Router } from '@/screen_framework/router'
import type { AppScope } from '@/vumo_framework/AppScope'
import type { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { VumoViewService } from '@/vumo_framework/VumoViewService'
import { FilterConfig } from './FilterConfig'

/** Prepares the app at its start and guards every change of state. */
export class BootstrapService {
  constructor(
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly views: VumoViewService,
  ) {}

  prepareAppConfigOnInit() {}
  prepareAppConfigOnFinash() {}
  prepareAppData() {}
  prepareRootScope() {}

  /** Selects the tab of a tab state. */
  initTabMenu(state: string) {
    const isFixed = String(this.appScope.ROLE_CODE) === '5'
    const tabs = [
      'home->MAIN_TAB',
      'health->MAIN_TAB',
      'message->MAIN_TAB',
      'zerede->MAIN_TAB.medicalGuide',
      'center->MAIN_TAB',
    ].filter((tab) => !isFixed || tab !== 'health->MAIN_TAB')
    const at = tabs.indexOf(state)
    if (at >= 0) this.views.selectTabView('tabbar', at)
  }

  /** Stops a change whose preconditions fail and leads the user through them. */
  initFilter(state: string, event: ChangeEvent, invoker: FilterChainInvoker) {
    const entry = FilterConfig.viewFilter[state]
    if (!entry || invoker.isPass({ id: entry.chainId })) return
    invoker.invokeChain({
      id: entry.chainId,
      token: state,
      event,
      onFinash: () =>
        entry.needCustomFinishFn ? this.customFinishFn(entry.returnView) : this.router.go(entry.returnView),
    })
  }

  customFinishFn(returnView: string) {
    this.router.go(returnView)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    BootstrapService: BootstrapService
  }
}

VumoModule()
  .group('vumo.helvaran.bootstrap.service')
  .type('service')
  .name('BootstrapService')
  .params(['Router', 'AppScope', 'VumoViewService'])
  .action((...services) => new BootstrapService(...services))
  .build()
