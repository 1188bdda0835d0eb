import { expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { FindDoctorDeptInfoController } from './FindDoctorDeptInfoController'
import type { FindDoctorListController } from './FindDoctorListController'
import { startAtHospital } from './testing'

const ZHEJIANG = { PROVINCE_CODE: '330000', PROVINCE_NAME: '浙江省' }
const HANGZHOU = { ...ZHEJIANG, CITY_CODE: '330100', CITY_NAME: '杭州市' }
const ALL = { ...ZHEJIANG, CITY_CODE: '330000', CITY_NAME: '所有医院' }

async function find(area = HANGZHOU, selDateStr?: string) {
  const app = await startAtHospital()
  const storage = app.get('CacheServiceBus').getStorageCache()
  storage.set(CACHE_CONSTANTS.STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, area)
  const departments = await app.go<FindDoctorDeptInfoController>('find_doctor_dept_info', { selDateStr })
  const all = departments.groupDept.data!.flatMap(({ children = [] }) => children)
  const ask = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  const asked = () =>
    ask.mock.calls.map(([{ params }]) => params).filter((one) => one?.CLINIC_DATES !== undefined)
  departments.selectSmallSecondDept(all.find(({ DEPT_NAME }) => DEPT_NAME === '骨科')!)
  await app.pass()
  const screen = app.router.shown?.scope as FindDoctorListController
  screen.doctors.load()
  await app.pass()
  return { app, screen, asked }
}

it('doctors are looked for on the chosen days in the chosen hospital', async () => {
  const day = '2026/05/03'
  const { app, screen, asked } = await find(HANGZHOU, day)
  expect(asked()[0]).toMatchObject({
    CLINIC_DATES: `'${day}'`,
    CITY_CODE: '330100',
    HOSPITAL_ID: '',
    PAGE: 1,
  })
  screen.chooseDays([])
  await app.pass()
  expect(asked().at(-1)).toMatchObject({ CLINIC_DATES: '', PAGE: 1 })
  expect(screen.hospitalDataList.length).toBeGreaterThan(1)
  const hospital = screen.hospitalDataList[1]
  screen.chooseItemHospital(hospital)
  await app.pass()
  expect(new Set(screen.doctors.rows.map(({ HOSPITAL_ID }) => HOSPITAL_ID))).toEqual(
    new Set([hospital.HOSPITAL_ID]),
  )
  expect(screen.hospitalDataList.length).toBeGreaterThan(1)

  // Its hospital is current before the doctor opens, and the search stays in its city.
  const [doctor] = screen.doctors.rows
  screen.showDoctorInfo(doctor)
  await app.pass(1000)
  const opened = app.router.opened('doctor_info')
  expect(app.get('Current').hospital.id).toBe(hospital.HOSPITAL_ID)
  expect([opened.doctorInfo?.DOCTOR_CODE, opened.doctorInfo?.DOCTOR_SCHEDULE_LIST]).toEqual([
    doctor.DOCTOR_CODE,
    null,
  ])
  app.router.back(2)
  await app.pass()
  expect(app.router.opened('find_doctor_dept_info').selDateStr).toBeUndefined()
})

it('a whole province is searched without a city; another city begins anew', async () => {
  const { app, screen, asked } = await find(ALL)
  expect([screen.cityeName, asked()[0]?.CITY_CODE]).toEqual(['浙江省', ''])
  screen.chooseItemHospital(screen.hospitalDataList[0])
  screen.switchToProvince()
  await app.pass()
  app.router.opened('multiple_city_list').onChosen?.(HANGZHOU)
  await app.pass()
  expect([app.router.name, screen.cityeName, screen.hospital]).toEqual(['find_doctor_list', '杭州市', null])
  expect(asked().at(-1)).toMatchObject({ CITY_CODE: '330100', HOSPITAL_ID: '', PAGE: 1 })
})
