import { setFault } from '@demo/core/operations'
import { expect, it } from 'vitest'
import type { FeaturesDeptController } from './FeaturesDeptController'
import { startAtHospital } from './testing'

it('a doctor of a featured department opens once there is a schedule; a refusal is not an empty hospital', async () => {
  const app = await startAtHospital()
  setFault('getFeaturesDeptActionC', 'refuse')
  const screen = await app.go<FeaturesDeptController>('features_dept')
  expect(screen.allFeaturesData.status).toMatchObject({ state: 'refused', text: '服务器拒绝了请求' })
  setFault('getFeaturesDeptActionC', null)
  screen.allFeaturesData.load()
  await app.pass()
  const [department] = screen.allFeaturesData.data!

  screen.goDoctorPage(department, { DOCTOR_CODE: 'gone' })
  await app.pass()
  expect([app.router.name, app.get('Overlays').popup?.spec.content]).toEqual([
    'features_dept',
    '抱歉，该医生暂无排班！',
  ])
  app.get('Overlays').closePopup()
  const [doctor] = department.DOCTOR!
  screen.goDoctorPage(department, doctor)
  screen.goDoctorPage(department, department.DOCTOR![1])
  await app.pass()
  const { doctorInfo, SELECT_DEPTGROUPDATA } = app.router.opened('doctor_info')
  expect(doctorInfo?.DOCTOR_CODE).toBe(doctor.DOCTOR_CODE)
  expect(Object.keys(SELECT_DEPTGROUPDATA!)).toEqual(['DEPT_CODE', 'DEPT_NAME', 'IS_ONLINE'])
})
