/*
 * Narrows picker rows to those whose codes are in an allowed list, keeping their order, and
 * registers the service under its name.
 */
import type { PickerRow } from '../list_picker/VumoListPickerService'
import { VumoModule } from '@/vumo_framework/VumoModule'

export class VumoAreaPickerService {
  /** The regions whose codes are allowed. */
  filter<Row extends PickerRow>(rows: readonly Row[], allowed: readonly PickerRow['value'][]): Row[] {
    // Both sides become text, so an allowed 110000 keeps a row with '110000'; an empty list keeps
    // none.
    const codes = new Set(allowed.map(String))
    return rows.filter((row) => codes.has(String(row.value)))
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoAreaPickerService: VumoAreaPickerService
  }
}

VumoModule()
  .group('vumo.framework.directive.picker.cascade_list_picker.impl.area_picker.service')
  .type('service')
  .name('VumoAreaPickerService')
  .action(() => new VumoAreaPickerService())
  .build()
