import type { PickerRow } from '@/vumo_framework/widgets/list_picker/VumoListPickerService'

/** A province, its city and its district, as the picker gives them. */
export type Region = PickerRow[]

/** Taiwan, Hong Kong and Macau stand by themselves. */
const WHOLE = ['710000', '810000', '820000']
export const regionText = (region: Region) =>
  (WHOLE.includes(String(region[0]?.value)) ? region.slice(0, 1) : region).map(({ text }) => text).join('-')
