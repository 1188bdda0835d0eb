import { setFault } from '@demo/core/operations'
import { SHOWCASE } from '@demo/world/booking_doctors'
import dayjs from 'dayjs'
import { describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { Opened } from '@/screen_framework/states'
import type { AppointmentDoctorInfoController } from './AppointmentDoctorInfoController'
import { type DoctorRecord, isSameDay, scheduleState, type SlotChoice } from './booking'
import { doctorOfCase, startAtHospital } from './testing'

type App = Awaited<ReturnType<typeof startAtHospital>>
const deptOf = ({ DEPT_CODE, DEPT_NAME }: DoctorRecord) => ({ DEPT_CODE, DEPT_NAME })

async function openDoctor(app: App, doctorInfo: DoctorRecord, more: Partial<Opened['doctor_info']> = {}) {
  return app.go<AppointmentDoctorInfoController>('doctor_info', {
    doctorInfo,
    SELECT_DEPTGROUPDATA: deptOf(doctorInfo),
    ...more,
  })
}
async function openCase(words: string) {
  const app = await startAtHospital()
  const screen = await openDoctor(app, await doctorOfCase(app, words))
  const days = [...screen.schedule.morningScheduleArray, ...screen.schedule.afternoonScheduleArray].flat()
  return {
    app,
    screen,
    tapped: (isToday: boolean) => days.find((day) => isSameDay(day) === isToday)!,
    toast: () => app.get('Overlays').toast?.content,
    async tap(isToday: boolean) {
      screen.schedule.appiontMent(this.tapped(isToday))
      await app.pass()
    },
    handedOn: () => [app.router.name, app.router.shown!.record as unknown as SlotChoice] as const,
  }
}

describe('what a tap on a day leads to', () => {
  it.each([
    ['只有一个时段', false, 'appoint_confirm'],
    ['只有一个时段', true, 'regist_confirm'],
    ['不分时段', false, 'appoint_confirm'],
  ])('%s, today: %s, goes straight to %s', async (words, isToday, state) => {
    const page = await openCase(words)
    await page.tap(isToday)
    const [name, choice] = page.handedOn()
    expect([name, choice.selSchedule.BUSSINESS_TYPE]).toEqual([state, isToday ? '1' : '0'])
    expect(choice.CLINIC_SOURCE).toEqual(isToday ? choice.CLINIC_DETAIL.rows![0] : undefined)
  })

  it.each([false, true])(
    'several times are offered, today: %s; the chosen one goes along',
    async (isToday) => {
      const page = await openCase('多个时段')
      await page.tap(isToday)
      const [, second] = page.screen.schedule.pickerItems!
      page.screen.schedule.selectItem(second)
      await page.app.pass()
      expect(page.handedOn()[1].CLINIC_SOURCE).toEqual(second)
    },
  )

  it('without numbers nobody registers for today', async () => {
    const page = await openCase('不分时段')
    await page.tap(true)
    expect([page.app.router.name, page.toast()]).toEqual(['doctor_info', '获取号源失败！'])
  })

  it.each([
    ['点选日期时号源已满', false, 'full'],
    ['点选日期时号源已满', true, 'full'],
    ['挂号提示原因', false, 'full'],
    ['挂号提示原因', true, 'bookable'],
    ['医院系统出错', false, 'bookable'],
  ])('refused: %s, today: %s, leaves the day %s', async (words, isToday, state) => {
    const page = await openCase(words)
    await page.tap(isToday)
    expect([page.app.router.name, scheduleState(page.tapped(isToday))]).toEqual(['doctor_info', state])
    if (state === 'bookable') expect(page.toast()).toBeTruthy()
  })

  it('of two taps only the last one counts', async () => {
    const page = await openCase('只有一个时段')
    page.screen.schedule.appiontMent(page.tapped(false))
    await page.tap(true)
    const [name, { selSchedule, CLINIC_DETAIL }] = page.handedOn()
    expect([name, selSchedule.BUSSINESS_TYPE]).toEqual(['regist_confirm', '1'])
    expect(CLINIC_DETAIL.rows![0].HID).toContain(selSchedule.HIS_SCHEDULE_ID)
    expect(page.app.router.behind).toBe('doctor_info')
  })

  it.each([
    [true, 'appoint_confirm'],
    [false, 'login'],
  ])('waits for a remembered login that is on its way; it works: %s', async (isLoggedIn, state) => {
    const page = await openCase('只有一个时段')
    const memory = page.app.get('CacheServiceBus').getMemoryCache()
    const login = page.app.get('LoginService')
    memory.set(CACHE_CONSTANTS.MEMORY_CACHE.IS_LOGIN, false)
    login.rememberUser('13800138000')
    login.silentLogin = 'running'
    await page.tap(false)
    expect(page.app.router.name).toBe('doctor_info')
    login.silentLogin = 'none'
    memory.set(CACHE_CONSTANTS.MEMORY_CACHE.IS_LOGIN, isLoggedIn)
    await page.app.pass()
    expect(page.handedOn()[0]).toBe(state)
  })

  it('who is not logged in makes an account first, with the choice at hand', async () => {
    const page = await openCase('只有一个时段')
    page.app.get('CacheServiceBus').getMemoryCache().set(CACHE_CONSTANTS.MEMORY_CACHE.IS_LOGIN, false)
    await page.tap(false)
    expect(page.handedOn()[0]).toBe('appointment_register')
    expect(page.handedOn()[1].selSchedule).toBe(page.tapped(false))
  })
})

describe('the page', () => {
  const dayIn = (days: number) => dayjs().add(days, 'day').format('YYYY/MM/DD')
  const schedule = (day: number, more = {}) => ({
    CLINIC_DATE: dayIn(day),
    CLINIC_DURATION: '上午',
    ISTIME: '1',
    BUSSINESS_TYPE: '0',
    ...more,
  })

  it.each([
    ['the first week that has something', [7, 15], undefined, 7],
    ['the week of a chosen day', [0, 7, 15], [15], 15],
    ['the first week when the chosen day has nothing', [0, 7], [14], 0],
  ])('opens on %s', async (_, days, chosen, expected) => {
    const app = await startAtHospital()
    const doctor = await doctorOfCase(app, '顺利预约')
    const DOCTOR_SCHEDULE_LIST = [...days].reverse().map((day) => schedule(day))
    const selectDate = chosen?.map(dayIn)
    const screen = await openDoctor(app, { ...doctor, DOCTOR_SCHEDULE_LIST }, { selectDate })
    const shown = screen.schedule.weeks[screen.schedule.schedulepage].days.map(({ date }) => date)
    expect(shown).toContain(dayIn(expected))
  })

  it('asks for a doctor who came without a schedule, and again on the way back', async () => {
    const app = await startAtHospital()
    const doctor = { ...(await doctorOfCase(app, '顺利预约')), DOCTOR_SCHEDULE_LIST: null }
    setFault('getDoctorListActionC', 'fail')
    const screen = await openDoctor(app, doctor)
    await app.pass(500)
    expect(screen.doctor?.status.state).toBe('failed')
    setFault('getDoctorListActionC', null)
    screen.doctor!.load()
    await app.pass()
    expect(screen.schedule.next?.BUSSINESS_TYPE).toBeTruthy()

    screen.schedule.next!.ISTIME = '0'
    app.router.go('login')
    await app.pass()
    app.router.back()
    await app.pass()
    expect(scheduleState(screen.schedule.next!)).toBe('bookable')
  })

  it('opens by an address, at the hospital that it names', async () => {
    const app = await startAtHospital('2201')
    const { DEPT_CODE, DOCTOR_CODE } = await doctorOfCase(app, '顺利预约')
    const launch = {
      wx_forward: 'doctor_info',
      hospitalID: SHOWCASE,
      deptCode: DEPT_CODE,
      doctorCode: DOCTOR_CODE,
    }
    app.get('CacheServiceBus').getMemoryCache().set(CACHE_CONSTANTS.MEMORY_CACHE.URL_INFO_HOSPITAL, launch)
    const screen = await app.go<AppointmentDoctorInfoController>('doctor_info')
    await app.pass(1000)
    expect(app.get('Current').hospital.id).toBe(SHOWCASE)
    expect(screen.pageData.HOSPITAL_ID).toBe(SHOWCASE)
    expect(screen.schedule.weeks).not.toEqual([])

    // Only the page itself remembers the address from then on.
    app.router.go('login')
    await app.pass()
    expect(app.get('Current').launch.wx_forward).toBeUndefined()
    app.router.back()
    await app.pass()
    expect(screen.pageData.DOCTOR_CODE).toBe(DOCTOR_CODE)
  })
})

it('the kind of clinic that was looked for holds after coming back, and the nearest chosen day comes first', async () => {
  const app = await startAtHospital()
  const doctor = await doctorOfCase(app, '顺利')
  const days = doctor.DOCTOR_SCHEDULE_LIST!.filter((day) => scheduleState(day) === 'bookable')
  const [first, second] = days
  first.CLINIC_TYPE = 'other'
  const wanted = days.filter(({ CLINIC_TYPE }) => CLINIC_TYPE !== 'other')
  const screen = await openDoctor(
    app,
    { ...doctor, DOCTOR_SCHEDULE_LIST_SHOW: wanted },
    { selectDate: [wanted.at(-1)!.CLINIC_DATE!] },
  )
  const shown = () => {
    const { morningScheduleArray, afternoonScheduleArray, next } = screen.schedule
    const dates = [...morningScheduleArray, ...afternoonScheduleArray].flat().map((day) => day.CLINIC_DATE)
    return [dates.length, next?.CLINIC_DATE]
  }
  const expected = [wanted.length, wanted.at(-1)!.CLINIC_DATE]
  expect([shown(), wanted.includes(second)]).toEqual([expected, true])

  // Coming back the page asks for the schedule anew.
  vi.spyOn(app.get('AppointmentDoctorService'), 'queryDoctorData').mockImplementation((_, onDone) =>
    onDone({}, { doctorListArr: [doctor], arrisschudleTime: {} }),
  )
  await app.go('set_up')
  app.router.back()
  await app.pass()
  expect(shown()).toEqual(expected)
})
