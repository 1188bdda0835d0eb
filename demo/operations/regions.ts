/*
 * Answers area and hospital lookups. The city and province tables are built once, when the module
 * loads, from the places that have a hospital, so later changes to the hospitals do not reach
 * them. queryCityByName searches all places, even those without a hospital.
 */
import { operation, reply } from '../core/operations'
import { hospitals } from '../world/hospitals'
import { places, type Place } from '../world/regions'

const AREA = 'area/action/AreaHospitalActionImplC.jspx'

/** "1" as soon as one hospital there is open to everybody. */
const statusOf = (field: 'CITY_CODE' | 'PROVINCE_CODE', code: string) =>
  hospitals.some(({ row }) => row[field] === code && row.STATUS === '1') ? '1' : '2'

const served = places.filter(({ CITY_CODE }) => hospitals.some(({ row }) => row.CITY_CODE === CITY_CODE))
const cities = served.map((place: Place, index) => ({
  ...place,
  CITY_ID: place.CITY_CODE,
  PROVINCE_ID: place.PROVINCE_CODE,
  STATUS: statusOf('CITY_CODE', place.CITY_CODE),
  HOSPITAL_ACCOUNT: hospitals.filter(({ row }) => row.CITY_CODE === place.CITY_CODE).length,
  SORT_CODE: index + 1,
}))

/**
 * The search's isIn reads a code of nothing but zeros as every city.
 */
const wholeCountry = { PROVINCE_ID: '0', PROVINCE_CODE: '0000000', PROVINCE_NAME: '全国', STATUS: '1' }
/**
 * The Map keeps one entry per province code, in order of first appearance.
 */
const provinces = [...new Map(served.map((place) => [place.PROVINCE_CODE, place.PROVINCE_NAME]))].map(
  ([PROVINCE_CODE, PROVINCE_NAME]) => ({
    PROVINCE_ID: PROVINCE_CODE,
    PROVINCE_CODE,
    PROVINCE_NAME,
    STATUS: statusOf('PROVINCE_CODE', PROVINCE_CODE),
  }),
)

operation(AREA, 'queryProvince', () => reply([wholeCountry, ...provinces]))
operation(AREA, 'queryCity', () => reply([...cities]))

operation(AREA, 'queryCityByName', ({ params }) =>
  reply({ rows: places.filter(({ CITY_NAME }) => CITY_NAME === params.cityName) }),
)

operation(AREA, 'queryHospitalName', ({ params }) => {
  const only = params.individual_Hospital
  // Without individual_Hospital the list holds every hospital, whatever its STATUS.
  return { rows: hospitals.map(({ row }) => row).filter((row) => !only || row.HOSPITAL_ID === only) }
})
