/*
 * Lists the hospitals and clinics around a place, recommends a few from elsewhere, and gives the
 * coordinates of one hospital. The area is matched by province or city name; the coordinates sent
 * along serve only to measure distances and order the matches.
 */
import type { HospitalRow } from '../../src/common/records'
import { operation } from '../core/operations'
import { departmentsOf } from '../world/clinic_doctors'
import { clinics, EXPERIENCE_HOSPITAL, hospitals } from '../world/hospitals'
import { distanceOf, pointOfHospital } from '../world/surroundings'

const AREA = 'area/action/AreaHospitalActionImplC.jspx'

const services = '预约挂号/我的费用/我的排队/我的报告单/体检单/医院导航/满意度/住院费用'
const clinicServices = '预约挂号/我的费用'
const treated = '心血管内科/呼吸与危重症医学科/消化内科/普外科/骨科/妇产科/儿科/眼科/口腔科/中医科'

/**
 * A clinic shows its own departments and a short list of services, while a hospital shows the
 * fixed lists above.
 */
const describe = ({ HOSPITAL_ID, HOSPITAL_NAME, MAILING_ADDRESS, ...place }: HospitalRow) => {
  const { PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME } = place
  const isClinic = clinics.some(({ row }) => row.HOSPITAL_ID === HOSPITAL_ID)
  const departments = departmentsOf(HOSPITAL_ID).rows.map(({ DEPT_NAME }) => DEPT_NAME)
  return {
    HOSPITAL_ID,
    HOSPITAL_NAME,
    MAILING_ADDRESS,
    PROVINCE_CODE,
    PROVINCE_NAME,
    CITY_CODE,
    CITY_NAME,
    HOSPITAL_TYPE: isClinic ? '0' : '1',
    DEPT_NAME: isClinic ? departments.join('/') : treated,
    ELEMENT_NAMES: isClinic ? clinicServices : services,
  }
}

operation(AREA, 'querySurroundingHospital', ({ params }) => {
  const here = { latitude: Number(params.latitude), longitude: Number(params.longitude) }
  // A province name wins over a city name and matches by its beginning, so 广东 finds 广东省. A city
  // has to match exactly.
  const isNear = ({ PROVINCE_NAME, CITY_NAME }: HospitalRow) =>
    params.provinceName ? PROVINCE_NAME.startsWith(params.provinceName) : CITY_NAME === params.cityName
  const open = [...hospitals, ...clinics]
    .map(({ row }) => row)
    .filter(({ STATUS, HOSPITAL_ID }) => STATUS === '1' && HOSPITAL_ID !== EXPERIENCE_HOSPITAL)
  // A place without a known point keeps its row but has no distance. The sort below treats that as
  // infinite and puts it last.
  const near = open.filter(isNear).map((row) => {
    const point = pointOfHospital(row.HOSPITAL_ID)
    const { latitude: LATITUDE, longitude: LONGITUDE } = point ?? {}
    return { ...describe(row), LATITUDE, LONGITUDE, DISTANCE: point ? distanceOf(here, point) : undefined }
  })
  // Of the hospitals outside the area, `slice(1, 4)` below passes over the first and takes at most
  // three.
  const elsewhere = hospitals.filter(({ row }) => !isNear(row) && row.GENERAL_HOSPITALS_ID === 0)
  return {
    NEARBY: near.sort((a, b) => (a.DISTANCE ?? Infinity) - (b.DISTANCE ?? Infinity)),
    RECOMMEND: elsewhere.slice(1, 4).map(({ row }) => describe(row)),
  }
})

operation(AREA, 'updateHospitalVistCount', () => null)

operation(AREA, 'queryHospitalCoordinatesById', ({ params }) => {
  const point = pointOfHospital(params.hospitalID)
  return point ? [{ LONGITUDE: String(point.longitude), LATITUDE: String(point.latitude) }] : []
})
