/*
 * Flattens the area lists of Vant into one array of cities with their provinces, built once at
 * load, which placeOf then searches by code.
 */
import { areaList } from '@vant/area-data'

/** A city with its province; the districts of the four municipalities stand where others have cities. */
export interface Place {
  CITY_CODE: string
  CITY_NAME: string
  PROVINCE_CODE: string
  PROVINCE_NAME: string
}

const municipalities = ['110000', '120000', '310000', '500000']

/**
 * The first two digits of a code name its province, so 110000 collects the counties starting with
 * 11, while 330000 collects the cities starting with 33.
 */
const placesOf = ([PROVINCE_CODE, PROVINCE_NAME]: [string, string]): Place[] => {
  const rows = municipalities.includes(PROVINCE_CODE) ? areaList.county_list : areaList.city_list
  return Object.entries(rows)
    .filter(([code]) => code.startsWith(PROVINCE_CODE.slice(0, 2)))
    .map(([CITY_CODE, CITY_NAME]) => ({ CITY_CODE, CITY_NAME, PROVINCE_CODE, PROVINCE_NAME }))
}

export const places: Place[] = Object.entries(areaList.province_list).flatMap(placesOf)

/**
 * Throws on an unknown code instead of returning undefined.
 */
export function placeOf(code: string): Place {
  const found = places.find((place) => place.CITY_CODE === code)
  if (!found) throw new Error(`No city has the code ${code}`)
  return found
}
