import type { PickerResult } from '@/vumo_framework/widgets/cascade_list_picker/VumoCascadeListPickerDirective.vue'
import type { PickerRow } from '@/vumo_framework/widgets/list_picker/VumoListPickerService'

/** A province, its city and its district, as the picker gives them. */
export type Region = PickerRow[]
export const regionOf = (result: PickerResult): Region =>
  [result[0], result[1], result[2]].filter((row): row is PickerRow => !!row?.value)

/** Taiwan, Hong Kong and Macau stand by themselves. */
const WHOLE = ['710000', '810000', '820000']
export const regionText = (region: Region) =>
  (WHOLE.includes(String(region[0]?.value)) ? region.slice(0, 1) : region).map(({ text }) => text).join('-')
