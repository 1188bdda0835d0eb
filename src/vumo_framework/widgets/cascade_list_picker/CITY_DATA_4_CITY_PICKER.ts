import { loadLate } from '@/screen_framework/late_code'
import type { PickerRow } from '../list_picker/VumoListPickerService'

export interface RegionTable {
  provinces: PickerRow[]
  /** By the province's code. */
  citys: Record<string, PickerRow[]>
  /** By the city's code. */
  areas: Record<string, PickerRow[]>
}

const rowsOf = (list: Record<string, string>) =>
  Object.entries(list).map(([value, text]): PickerRow => ({ value, text }))

/** A region's code begins with as many digits of the one it lies in. */
function under(digits: number, rows: PickerRow[]) {
  const groups: Record<string, PickerRow[]> = {}
  for (const row of rows) (groups[String(row.value).slice(0, digits).padEnd(6, '0')] ??= []).push(row)
  return groups
}

/** All provinces, cities and districts: a large table that comes when it is needed. */
export async function CITY_DATA_4_CITY_PICKER(): Promise<RegionTable> {
  const { areaList } = await loadLate(() => import('@vant/area-data'))
  return {
    provinces: rowsOf(areaList.province_list),
    citys: under(2, rowsOf(areaList.city_list)),
    areas: under(4, rowsOf(areaList.county_list)),
  }
}
