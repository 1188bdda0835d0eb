/*
 * Lets a request pass once a patient is current or the launch needs none. Otherwise the user is
 * asked, except right after registration, and agreeing starts Filter.run, which stores the request
 * and calls doFilter to open a fitting screen. Both possible screens get goOn as their callback. A
 * refusal stores nothing and may move the user to a tab.
 */
import type { CustomPatient } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import type { FilterRequest } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CacheServiceBus } from '../CacheServiceBus'
import { Filter } from './Filter'

/** A patient is chosen. */
export class SelectCustomPatientDef extends Filter {
  constructor(
    caches: CacheServiceBus,
    router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {
    super(caches, router)
  }

  getShortname() {
    return this.i18n.get('commonText.selectPatientTips', '选择常用就诊者')
  }

  test() {
    return this.needsNobody || !!this.memory<CustomPatient>('CURRENT_CUSTOM_PATIENT')?.USER_VS_ID
  }

  run(request: FilterRequest) {
    // Who has just registered names himself: that is the first patient.
    if (this.router.name === 'regist_user') super.run(request)
    else this.whenKnown(request, () => this.ask(request))
  }

  private ask(request: FilterRequest) {
    this.message.confirm({
      title: this.i18n.get('commonText.warmTipMsg', '温馨提示'),
      content: this.i18n.get('commonText.selectPatientMsg', '该项业务需要您先添加就诊者信息'),
      okText: this.i18n.get('commonText.selectOk', '前往添加'),
      cancelText: this.i18n.get('commonText.selectCancel', '以后再说'),
      // Three outcomes: true opens the screen, false goes through leave, and undefined, from a
      // question closed without an answer, changes nothing.
      onSelect: (isOk) => {
        if (isOk) super.run(request)
        else if (isOk === false) this.leave()
      },
    })
  }

  /**
   * The router still names the screen the user came from here, so a new user on regist_user is led
   * to account_authentication and others to custom_patient.
   */
  doFilter() {
    const goOn = () => this.goOn()
    if (this.router.name === 'regist_user')
      this.router.go('account_authentication', { isNew: true, onSaved: goOn })
    else this.router.go('custom_patient', { onChosen: goOn })
  }

  /** Some screens lead nowhere without a patient. */
  private leave() {
    // The selector is checked first, so it leads to the center tab even when the launch has a
    // wx_forward. From any screen other than these two, a refusal without wx_forward leaves the
    // user where he is.
    if (this.router.name === 'hospital_selector') this.router.go('center->MAIN_TAB')
    else if (this.router.name === 'login' || this.launch.wx_forward) this.router.go('home->MAIN_TAB')
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SelectCustomPatientDef: SelectCustomPatientDef
  }
}

VumoModule()
  .group('vumo.helvaran.filters.impl.selectCustomPatient')
  .type('service')
  .name('SelectCustomPatientDef')
  .params(['CacheServiceBus', 'Router', 'VumoMessageService', 'VumoI18nService'])
  .action((...services) => new SelectCustomPatientDef(...services))
  .build()
