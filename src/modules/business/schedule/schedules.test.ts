/*
 * Walks from the departments of a hospital to the doctors of one of them in the test app. The
 * hospital is put into storage before the start, and a department is chosen by name as a user
 * would. Covered are the order of the departments, a change of hospital, pages and cells of the
 * doctors, and a query that is repeated after it went wrong.
 */
import { setFault } from '@demo/core/operations'
import { describe, expect, it } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { ScheduleByDoctorController } from './ScheduleByDoctorController'
import type { ScheduleDeptController } from './ScheduleDeptController'

const { STORAGE_CACHE } = CACHE_CONSTANTS
const HANGZHOU = '2201'
const IN_GROUPS = '2202'

async function open(id = HANGZHOU) {
  const app = startTestApp({ stored: { hospitalInfo: { id, name: '杭州' } } })
  await app.pass()
  const screen = await app.go<ScheduleDeptController>('schedule')
  // Looks in both forms in which departments come, by letter and in groups. The name must exist
  // there, or `selectDept` gets undefined.
  const choose = async (name: string) => {
    const { data, groupDept } = screen.departments!.data!
    const all = [
      ...data.flatMap(({ items }) => items.map(({ deptData }) => deptData)),
      ...groupDept.flatMap(({ children = [] }) => children),
    ]
    screen.selectDept(all.find(({ DEPT_NAME }) => DEPT_NAME === name)!)
    return app.go<ScheduleByDoctorController>('schedule_bydoctor')
  }
  return { app, screen, choose }
}

it('the departments stand by letter, those of a hospital chosen afterwards in its groups', async () => {
  const { app, screen } = await open()
  expect(screen.departments?.data?.data.slice(0, 3).map(({ group }) => group)).toEqual(['C', 'E', 'F'])

  // Any index but 0 would do: it shows at the end that a change of hospital sets it back.
  screen.dksIndex = 9
  const storage = app.get('CacheServiceBus').getStorageCache()
  storage.set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, null)
  screen.changeHospital()
  await app.pass()
  expect(app.router.current?.name).toBe('multiple_city_list')
  // Stands for the user's choice in the city list. Going back then loads the departments of the
  // new hospital.
  storage.set(STORAGE_CACHE.HOSPITAL_INFO, { id: IN_GROUPS })
  app.router.back()
  await app.pass()
  const { data, groupDept } = screen.departments!.data!
  // A hospital with groups leaves the list by letter empty.
  expect(data).toEqual([])
  expect(groupDept[1].children?.map(({ DEPT_NAME }) => DEPT_NAME)).toContain('骨科')
  expect(screen.dksIndex).toBe(0)
})

describe('the doctors of a department', () => {
  it('stand in pages of eight, each with mornings and afternoons', async () => {
    const { choose } = await open()
    const screen = await choose('心血管内科')
    // 18 doctors in pages of eight.
    expect(screen.doctorSchedule.data?.map(({ length }) => length)).toEqual([8, 8, 2])
    expect(screen.doctor).toEqual(screen.doctorSchedule.data?.[0][0])

    // The five entries fall on days 0, 1, 1, 2 and 3, so '上午' and '下午' share the second day. '停诊'
    // belongs to neither half and leaves its day blank.
    screen.chooseDoctor({
      DOCTOR_CODE: '1',
      DOCTOR_NAME: '许清和',
      DOCTOR_SCHEDULE_LIST: ['昼夜', '上午', '下午', '白天', '停诊'].map((CLINIC_DURATION, day) => ({
        CLINIC_DATE: screen.weeks[0].days[Math.min(day, 1) + Math.max(day - 2, 0)].date,
        CLINIC_DURATION,
      })),
    })
    expect(screen.amScheduleArr).toEqual(['昼夜', '上午', '白天', ' ', ' ', ' ', ' '])
    expect(screen.pmScheduleArr).toEqual(['昼夜', '下午', ' ', ' ', ' ', ' ', ' '])

    // A doctor without schedules must clear the weeks and cells of the one before.
    screen.chooseDoctor({ DOCTOR_CODE: '2', DOCTOR_NAME: '傅若兰', DOCTOR_SCHEDULE_LIST: null })
    expect([screen.weeks, screen.amScheduleArr]).toEqual([[], []])
  })

  it.each([
    ['refuse', { state: 'refused', text: '服务器拒绝了请求' }],
    ['fail', { state: 'failed' }],
  ] as const)('can be asked for again (%s)', async (how, status) => {
    const { app, choose } = await open()
    setFault('getScheduleLabelDictActionC', how)
    const screen = await choose('骨科')
    expect(screen.doctorSchedule.status).toMatchObject(status)
    setFault('getScheduleLabelDictActionC', null)
    // The same list asks again, and its success also chooses a doctor, which the failed attempt
    // had left null.
    screen.doctorSchedule.status.retry?.()
    await app.pass()
    expect(screen.doctor).not.toBeNull()
  })
})
