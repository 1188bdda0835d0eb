/*
 * Works out the length of a month for date pickers and registers the service that does so.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'

export class VumoDatePickerService {
  /** `month` from 1. */
  getDayCount(year: number, month: number) {
    // Date counts months from 0, so `month` means the following one, and day 0 steps back: (2024,
    // 2) gives 29.
    return new Date(year, month, 0).getDate()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoDatePickerService: VumoDatePickerService
  }
}

VumoModule()
  .group('vumo.framework.directive.picker.cascade_list_picker.impl.date_picker.service')
  .type('service')
  .name('VumoDatePickerService')
  .action(() => new VumoDatePickerService())
  .build()
