import { accounts } from '@demo/world/accounts'
import { relations } from '@demo/world/my_doctors'
import { expect, it } from 'vitest'
import { startWithAccount } from '../testing'
import type { AttendingDoctorController } from './AttendingDoctorController'
import type { MyDoctorDetailsController } from './MyDoctorDetailsController'
import type { MyDoctorListController } from './MyDoctorListController'
import type { SelectHospitalListController } from './SelectHospitalListController'
import type { SelectPatientsController } from './SelectPatientsController'

const doctorInfo = { yxUser: 'hvdr2101083' }

/** The page of a doctor who has taken on nobody, once the account has so many patients. */
async function openDoctor(patients: number) {
  const start = await startWithAccount()
  accounts.value[0].patients.splice(patients)
  const screen = await start.app.go<MyDoctorDetailsController>('my_doctor_details', { doctorInfo })
  screen.report()
  await start.app.pass()
  return { ...start, screen, popup: () => start.app.get('Overlays').popup!.spec }
}

it('asks a doctor for the patient who was chosen, never for one who only tries the app', async () => {
  const { app, answer, shown, screen, toast } = await openDoctor(5)
  const choice = shown<SelectPatientsController>()
  expect(choice.patients.map(({ OFTEN_NAME }) => OFTEN_NAME)).not.toContain('体验者')
  choice.chosen = choice.patients[1].USER_VS_ID
  expect(choice.greeting).toBe('医生您好，我是李桂兰')
  choice.submit()
  await app.pass()
  await answer(true)
  expect([app.router.name, relations.value.at(-1)!.visitName]).toEqual(['my_doctor_details', '李桂兰'])
  expect(screen.isWaiting).toBe(true)
  screen.report()
  await app.pass()
  expect(toast()).toBe('医生已收到您的报到请求,请勿重复申请')
})

it('lets the only patient say who they are, and offers to add one where there is none', async () => {
  const { app, screen, popup, toast } = await openDoctor(1)
  expect(screen.remark).toBe('我是陈思远')
  const send = async (remark: string) => {
    screen.remark = remark
    popup().buttons[0].click!()
    await app.pass()
  }
  const before = relations.value.length
  await send('您好！')
  expect([toast(), relations.value.length]).toEqual(['请勿输入中文、英文、数字和空格之外的内容！', before])
  await send('')
  expect(relations.value.length).toBe(before + 1)

  expect((await openDoctor(0)).popup().content).toBe('您目前还没有就诊者信息，是否立即添加')
})

it('shows the doctors of one account to nobody else', async () => {
  const { app } = await startWithAccount()
  const { doctors } = await app.go<MyDoctorListController>('my_doctor_list')
  expect(doctors.data).toHaveLength(3)
  app.get('LoginService').doLogin({ user: '13800138001', pwd: 'demo123' }, undefined)
  await app.pass()
  expect(doctors.data ?? []).toEqual([])
})

it('looks for hospitals in the whole province when no city of it was chosen', async () => {
  const { app } = await startWithAccount()
  await app.go('select_hospital_list')
  expect([app.router.name, app.router.behind]).toEqual(['multiple_city_list', 'home->MAIN_TAB'])
  const city = { PROVINCE_CODE: '330000', PROVINCE_NAME: '浙江省', CITY_CODE: '330100', CITY_NAME: '杭州市' }
  const open = async (more: object) => {
    app
      .get('CacheServiceBus')
      .getStorageCache()
      .set('lastProvinceCityInfo', { ...city, ...more })
    await app.go('home->MAIN_TAB')
    const screen = await app.go<SelectHospitalListController>('select_hospital_list')
    return [screen.cityName, screen.lists.open[0]?.hospitals.length]
  }
  const [, inCity] = await open({})
  const [name, inProvince] = await open({ CITY_NAME: '所有医院' })
  expect(name).toBe('浙江省')
  expect(inProvince).toBeGreaterThan(Number(inCity))
})

it('follows the doctor who treats the patient and opens their page at their hospital', async () => {
  const { app } = await startWithAccount()
  const record = { hospitalId: '2201', deptCode: '220101' }
  const screen = await app.go<AttendingDoctorController>('attending_doctor', record)
  const [, woman] = screen.department.data!.doctorList!
  screen.chosen = woman.scDoctorId
  screen.submit()
  await app.pass(1000)
  await app.pass(1000)
  expect([app.router.name, app.get('Current').hospital.id]).toEqual(['doctor_info', '2201'])
  expect(app.router.opened('doctor_info').doctorInfo!.DOCTOR_NAME).toBe(woman.name)
})
