/*
 * Defines the row shape that the pickers share and a service that finds the row for a chosen
 * value.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface PickerRow {
  text: string | number
  value: string | number
}

export class VumoListPickerService {
  /** Numbers and their texts are the same value. */
  getItemByValue<Row extends PickerRow>(rows: readonly Row[], value: unknown): Row | null {
    // The first match wins: 3 finds '3' but not '03'. Null is compared as the text 'null'.
    return rows.find((row) => String(row.value) === String(value)) ?? null
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoListPickerService: VumoListPickerService
  }
}

VumoModule()
  .group('vumo.framework.directive.picker.list_picker.service')
  .type('service')
  .name('VumoListPickerService')
  .action(() => new VumoListPickerService())
  .build()
