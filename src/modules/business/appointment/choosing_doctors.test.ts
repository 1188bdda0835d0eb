/*
 * Walks from the departments to the doctors and their details, and checks what is handed on, what
 * survives a return or reload, and which hospital is current. Screens are driven through their
 * controllers and not through a page, with `app.pass()` letting requests and navigation finish.
 * `findDoctors` and `feeText` are tested on plain data without an app. Server trouble is brought
 * about by `setFault`, set after a screen has opened, so that only the step under test meets it.
 */
import { setFault } from '@demo/core/operations'
import { hospitalOf } from '@demo/world/hospitals'
import { describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { DeptRecord } from '@/common/records'
import type { AppointmentDeptGroupController } from './AppointmentDeptGroupController'
import type { AppointmentDoctorController } from './AppointmentDoctorController'
import type { ScheduleRecord } from './booking'
import { feeText, findDoctors } from './found_doctors'
import { startAtHospital } from './testing'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const [WITHOUT_BOOKING, HANGZHOU] = ['2301', '2201']
type App = Awaited<ReturnType<typeof startAtHospital>>

/**
 * Needs departments that are loaded; before that, or for a name that is not listed, it throws.
 */
function departmentOf(screen: AppointmentDeptGroupController, name: string): DeptRecord {
  const all = screen.departments!.data!.data.flatMap(({ items }) => items)
  return all.find(({ text }) => text === name)!.deptData
}
const openDepartments = (app: App, record = {}) =>
  app.go<AppointmentDeptGroupController>('appointment', record)

/**
 * Suits departments that open without a question. For one that shows a popup first, or with
 * `onChosen` in `record`, the department screen would still be shown and the cast would be wrong.
 * The doctors are not loaded here; tests call `doctors.load()` themselves.
 */
async function openDoctors(app: App, name = '心血管内科', record = {}) {
  const departments = await openDepartments(app, record)
  departments.selectDept(departmentOf(departments, name))
  await app.pass()
  return app.router.shown?.scope as AppointmentDoctorController
}
const popup = (app: App) => app.get('Overlays').popup

describe('the departments', () => {
  it('lead to the doctors, past what has to be known before', async () => {
    const app = await startAtHospital()
    const screen = await openDepartments(app)
    const children = departmentOf(screen, '儿科')
    screen.selectDept(children)
    expect(popup(app)?.spec.content).toBe('儿科只接诊14周岁以下的患者。')
    // Closing without an answer counts as not going on, so the screen stays and the same
    // department can be chosen again.
    app.get('Overlays').closePopup()
    await app.pass()
    expect(app.router.name).toBe('appointment')

    screen.selectDept(children)
    // true is the answer that goes on to the doctors.
    popup(app)?.close(true)
    await app.pass()
    expect(app.router.opened('appointment_doctor').SELECT_DEPTGROUPDATA?.DEPT_NAME).toBe('儿科')
  })

  it('are chosen for something else by whoever asks', async () => {
    const app = await startAtHospital()
    const onChosen = vi.fn()
    const screen = await openDepartments(app, { onChosen })
    screen.selectDept(departmentOf(screen, '儿科'))
    expect(onChosen).toHaveBeenCalledWith(expect.objectContaining({ DEPT_NAME: '儿科' }))
    // With `onChosen` given there is neither navigation nor the notice about age: the caller gets
    // the department and decides.
    expect([app.router.name, popup(app)]).toEqual(['appointment', null])
  })

  it('are those of a hospital chosen here; one without bookings leads home', async () => {
    const app = await startAtHospital()
    const screen = await openDepartments(app)
    const choose = async (id: string) => {
      app.router.goTo('hospital_selector')
      screen.changeHospital()
      await app.pass()
      // `onChosen` is called from `onDone`, so the department screen hears of the hospital only
      // when the selection is through.
      app.get('HospitalSelectorService').selectHospital(hospitalOf(id)!.row, {
        onDone: () => {
          app.router.opened('hospital_selector').onChosen?.(hospitalOf(id)!.row)
        },
      })
      await app.pass()
    }
    app
      .get('CacheServiceBus')
      .getStorageCache()
      .set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, { CITY_NAME: '北京' })
    // Kept as text, so that the comparison holds even if the same object is filled anew.
    const before = JSON.stringify(screen.departments?.data)
    await choose(HANGZHOU)
    expect(app.router.name).toBe('appointment')
    expect(screen.departments?.data).toBeTruthy()
    expect(JSON.stringify(screen.departments?.data)).not.toBe(before)
    await choose(WITHOUT_BOOKING)
    expect(app.router.name).toBe('home->MAIN_TAB')
  })

  it.each([null, 'refuse', 'fail'] as const)(
    'who was sent here and goes back gets the earlier hospital first (%s)',
    async (fault) => {
      const app = await startAtHospital(HANGZHOU)
      app.router.goTo('tiered_medical')
      // The referral names the hospital to return to, 2101, while the app is at another one.
      // Meanwhile no other hospital can be selected.
      const screen = await openDepartments(app, { referral: { HOSPITAL_ID_HISTORY: '2101' } })
      expect(screen.canBeSelect).toBe(false)
      setFault('queryRegistJumpInfo', fault)
      const back = app.get('VumoListenerRegister').queryHandler('appointment', 'HARDWARE_BACK')!
      const stopAction = vi.fn()
      // Pressed twice on purpose: the first press is still switching hospitals, and the second
      // must not lead back one screen too many.
      back.action({ stopAction })
      back.action({ stopAction })
      expect(app.router.name).toBe('appointment')
      await app.pass(1000)
      expect(app.router.name).toBe('tiered_medical')
      // Trouble with the switch does not keep the patient on the screen; they go back all the
      // same, but the hospital stays the one from before.
      expect(app.get('Current').hospital.id).toBe(fault ? HANGZHOU : '2101')
    },
  )
})

/**
 * A morning with three numbers that can be booked, unless `more` says otherwise.
 */
const part = (CLINIC_DATE: string, more: ScheduleRecord = {}): ScheduleRecord => ({
  CLINIC_DATE,
  CLINIC_DURATION: '上午',
  ISTIME: '1',
  BUSSINESS_TYPE: '0',
  APPOINT_COUNT: 3,
  CLINIC_TYPE: '普通门诊',
  ...more,
})
const [FIRST, SECOND] = ['2026/05/03', '2026/05/04']

it.each([
  ['nothing', [], [], ['A 有号 5月3日上午、5月3日下午', 'B 有号 5月4日上午', 'C 无号 ']],
  ['a day', [FIRST], [], ['A 有号 5月3日上午、5月3日下午', 'B 无号 ']],
  ['two days', [FIRST, SECOND], [], ['B 有号 5月4日上午', 'A 有号 5月3日上午、5月3日下午']],
  ['a kind of clinic', [], ['专家门诊'], ['B 有号 5月4日上午']],
  ['a day and a kind', [FIRST], ['专家门诊'], []],
])('doctors looked for by %s', (_, days, clinicTypes, expected) => {
  // For the first day B has a count of '0', so B reads 无号 although the statuses passed in say 有号.
  // C has no schedule on that day and drops out. A's afternoon counts as free through its
  // REG_COUNT of 1, in spite of an APPOINT_COUNT of 0. Day and kind must fit the same schedule:
  // B's 专家门诊 is on the second day, so asking for it on the first finds nobody.
  const doctors = [
    // Full on the first day: last among those who see patients then.
    {
      DOCTOR_CODE: 'B',
      DOCTOR_SCHEDULE_LIST: [
        part(FIRST, { APPOINT_COUNT: '0', ISTIME: '5' }),
        part(SECOND, { CLINIC_TYPE: '专家门诊' }),
      ],
    },
    {
      DOCTOR_CODE: 'A',
      DOCTOR_SCHEDULE_LIST: [
        part(FIRST),
        part(FIRST, { CLINIC_DURATION: '下午', BUSSINESS_TYPE: '1', REG_COUNT: 1, APPOINT_COUNT: 0 }),
      ],
    },
    { DOCTOR_CODE: 'C', DOCTOR_SCHEDULE_LIST: [] },
  ]
  const found = findDoctors(doctors, { A: '有号', B: '有号', C: '无号' }, { days, clinicTypes })
  const lines = found.map(({ doctor, status, freeDays }) => `${doctor.DOCTOR_CODE} ${status} ${freeDays}`)
  // The order is checked only when days are given; otherwise the lines are sorted first, so any
  // order passes.
  expect(days.length ? lines : lines.sort()).toEqual(expected)
})

it.each([
  [['50', '50.00', ''], '¥50.00'],
  [['50.00', '9.5'], '¥9.50起'],
  [[], ''],
])('fees of %j read %s', (fees, text) => {
  // '50' and '50.00' are one price and the empty fee is left out, so no 起 is added. With 50.00 and
  // 9.5 the lowest is shown, with two decimals and 起. No fees give an empty text, not ¥0.00.
  const schedules = fees.map((SUM_FEE) => ({ SUM_FEE }))
  expect(feeText({ doctor: {}, status: '', freeDays: '', schedules })).toBe(text)
})

describe('the doctors of a department', () => {
  it('hand on what was looked for, and how many follow them', async () => {
    const app = await startAtHospital()
    const day = app.get('VumoUtilsService').DateUtils.getNow('YYYY/MM/DD')
    const screen = await openDoctors(app, '全院联合门诊', { selDateStr: day })
    screen.doctors.load()
    await app.pass()
    // The day given to the departments has travelled on to the filter of the doctors.
    expect(screen.list.filter.days).toEqual([day])

    screen.filterBy({ days: [], clinicTypes: ['专家门诊'] })
    const [row] = screen.doctors.rows
    expect([screen.doctors.rows.length, screen.doctors.isFinished]).toEqual([7, false])
    // The count may come as text; adding 1 to '5' would give '51'.
    const followers = Number(row.doctor.CARE_COUNT)
    screen.showDoctorInfo(row)
    await app.pass()
    const opened = app.router.opened('doctor_info')
    expect(opened.doctorInfo).toMatchObject({
      DOCTOR_CODE: row.doctor.DOCTOR_CODE,
      DEPT_NAME: '全院联合门诊',
    })
    // The details get only the schedules that fit the filter, not all that the doctor has.
    const types = opened.doctorInfo!.DOCTOR_SCHEDULE_LIST!.map(({ CLINIC_TYPE }) => CLINIC_TYPE)
    expect([...new Set(types)]).toEqual(['专家门诊'])
    opened.onCare?.(1)
    // The list raises its own count when the details report a new follower, without loading again.
    expect(screen.doctors.rows[0].doctor.CARE_COUNT).toBe(followers + 1)

    // The day holds until another one is chosen.
    app.router.back(2)
    await app.pass()
    expect(app.router.opened('appointment').selDateStr).toBeUndefined()
  })

  it('of a joint department bear the name of their own', async () => {
    const app = await startAtHospital()
    const screen = await openDoctors(app, '胸痛中心')
    screen.doctors.load()
    await app.pass()
    const names = screen.doctors.rows.map(({ doctor }) => screen.deptNameOf(doctor))
    // As sets, since the order of the doctors and how often a department occurs do not matter.
    expect(new Set(names)).toEqual(new Set(['心血管内科', '呼吸与危重症医学科']))
  })

  it.each([
    ['refuse', 'refused'],
    ['fail', 'failed'],
  ] as const)('can be asked for again (%s)', async (fault, state) => {
    const app = await startAtHospital()
    const screen = await openDoctors(app)
    // Set once the screen is open, so that only the request for the doctors is hit. A refusal by
    // the server and a failed request must end in different states.
    setFault('getDoctorListActionC', fault)
    screen.doctors.load()
    await app.pass(1000)
    expect(screen.doctors.problem?.state).toBe(state)
    setFault('getDoctorListActionC', null)
    screen.doctors.load()
    await app.pass()
    // A successful load also has to clear the problem left by the one before.
    expect([screen.doctors.rows.length > 0, screen.doctors.problem]).toEqual([true, null])
  })

  it('of a link are those of its hospital; after a reload the last ones are shown', async () => {
    const app = await startAtHospital(HANGZHOU)
    const { get } = app
    // The app starts at another hospital than the link names, so that the switch to 2101 can be
    // seen. The department name is encoded, as it would be in a link.
    get('CacheServiceBus')
      .getMemoryCache()
      .set(MEMORY_CACHE.URL_INFO_HOSPITAL, {
        wx_forward: 'appointment_doctor',
        hospitalID: '2101',
        deptCode: '210101',
        deptName: encodeURIComponent('心血管内科'),
      })
    let screen = await app.go<AppointmentDoctorController>('appointment_doctor')
    screen.doctors.load()
    await app.pass()
    expect(get('Current').hospital.id).toBe('2101')
    expect(screen.doctors.rows[0].doctor).toMatchObject({ HOSPITAL_ID: '2101', DEPT_CODE: '210101' })

    // With the link emptied, the department after the reload can come only from what was kept.
    get('CacheServiceBus').getMemoryCache().set(MEMORY_CACHE.URL_INFO_HOSPITAL, {})
    app.router.goTo('appointment_doctor', {}, { reload: true })
    await app.pass()
    // The reload makes a new controller; the old `screen` would tell nothing about what was
    // restored.
    screen = app.router.shown?.scope as AppointmentDoctorController
    expect(screen.department?.DEPT_CODE).toBe('210101')
  })

  it('tell when there are new numbers, as the server has noted it', async () => {
    const app = await startAtHospital()
    const screen = await openDoctors(app)
    setFault('hidRemindActionC', 'refuse')
    screen.list.hidRemind(screen.department!)
    await app.pass()
    // A refusal leaves the mark as it was and tells the patient why.
    expect([screen.list.isReminded, app.get('Overlays').toast?.content]).toEqual([false, '服务器拒绝了请求'])
    setFault('hidRemindActionC', null)
    // The same call switches the reminder on and, the next time, off again.
    for (const expected of [true, false]) {
      screen.list.hidRemind(screen.department!)
      await app.pass()
      expect(screen.list.isReminded).toBe(expected)
    }
  })
})

it('who has been at another hospital comes back to the one of the doctors shown', async () => {
  const app = await startAtHospital()
  const list = await openDoctors(app)
  const isAt = () => app.get('Current').hospital.id
  // Writes the hospital straight into the storage, as if another screen had changed it, without
  // the steps of a real switch.
  const become = (id: string) =>
    app
      .get('CacheServiceBus')
      .getStorageCache()
      .set(STORAGE_CACHE.HOSPITAL_INFO, { ...app.get('Current').hospital, id })
  // Some servers leave the hospital out of its doctors.
  list.doctors.load()
  await app.pass()
  const [{ doctor, ...row }] = list.doctors.rows
  // Without a HOSPITAL_ID on the doctor, the details must get 2101 from elsewhere to be able to
  // return to it.
  list.showDoctorInfo({ ...row, doctor: { ...doctor, HOSPITAL_ID: undefined } })
  await app.pass()
  app.router.goTo('schedule')
  become(HANGZHOU)
  app.router.back()
  await app.pass()
  expect([app.router.name, isAt()]).toEqual(['doctor_info', '2101'])

  // Changed once more, because the details have just restored 2101; otherwise the list would have
  // nothing to put right.
  become(HANGZHOU)
  app.router.back()
  await app.pass()
  expect([app.router.name, isAt()]).toEqual(['appointment_doctor', '2101'])
})
