import type { PickerResult } from '@/vumo_framework/widgets/cascade_list_picker/VumoCascadeListPickerDirective.vue'
import type { PickerRow } from '@/vumo_framework/widgets/list_picker/VumoListPickerService'

/** A province, its city and its district, as the picker gives them. */
export type Region = PickerRow[]
export const regionOf = (result: PickerResult): Region =>
  [result[0], result[1], result[2]].filter((row): row is PickerRow => !!row?.value)

/** Taiwan, Hong Kong and Macau stand by themselves. */
const WHOLE = ['710000', '810000', '820000']
/** As servers keep it: "北京市-北京市-朝阳区". */
export const regionText = (region: Region) =>
  (WHOLE.includes(String(region[0]?.value)) ? region.slice(0, 1) : region).map(({ text }) => text).join('-')

const LISTED = /^[\u4e00-\u9fa5]+[省市区](-[\u4e00-\u9fa5]+)+/
/** What stands between a province and a county that belongs to no city. */
const NO_CITY = /^(县|(省|自治区)直辖县.*)$/
/** As people write it: "北京市朝阳区"; the rest of an address stays as it is. */
export const placeText = (address?: string | null) =>
  (address ?? '').replace(LISTED, (places) => {
    const names = places.split('-')
    return names.filter((name, level) => name !== names[level - 1] && !NO_CITY.test(name)).join('')
  })
