/*
 * Checks the hospital plan and the screens around it in a running test app, and the department
 * search by direct calls. The screen tests open a screen with `app.go` and call its controller's
 * methods in place of taps. Where such a call leads to another screen, `app.go` with that name
 * gives the controller to go on with. Expected names, areas and coordinates come from the demo
 * data, so they change together with it.
 */
import { setFault } from '@demo/core/operations'
import { describe, expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import { searchDepartments } from './department_search'
import type { HospitalNavigationController } from './HospitalNavigationController'
import type { PlacedDepartment } from './HospitalNavigationService'
import type { NavigationDepartmentInfoController } from './NavigationDepartmentInfoController'
import type { NavigationDeptInfoController } from './NavigationDeptInfoController'

/**
 * The stored hospital is the current one, which the plan falls back on when it is opened without
 * parameters.
 */
const start = () => startTestApp({ stored: { hospitalInfo: { id: '2101', name: '北京澄湖医院' } } })

describe('the plan', () => {
  it('opened without a department shows the current hospital, whatever was looked for before', async () => {
    const app = start()
    // This visit leaves a department of another hospital behind; opening the plan anew without
    // parameters must not bring it back.
    await app.go('hospital_navigation', { fixedPositionInfro: { HOSPITAL_ID: '2202', DEPT_NAME: '皮肤科' } })
    await app.go('home->MAIN_TAB')
    const screen = await app.go<HospitalNavigationController>('hospital_navigation')
    expect([screen.title, screen.area?.HOSPITAL_AREA, screen.place]).toEqual([
      '北京澄湖医院',
      '澄湖东路院区',
      undefined,
    ])
    // The buildings belong to the area shown, so switching the area replaces the whole list.
    expect(screen.buildings.map(({ NAME }) => NAME)).toEqual(['门诊楼', '急诊楼', '医技楼', '住院楼'])
    screen.areaSwitch(1)
    expect(screen.buildings.map(({ NAME }) => NAME)).toEqual(['综合楼', '康复楼'])
  })

  it('finds a department in its own hospital', async () => {
    const app = start()
    const screen = await app.go<HospitalNavigationController>('hospital_navigation', {
      fixedPositionInfro: { HOSPITAL_ID: '2202', DEPT_NAME: '皮肤科' },
    })
    expect(screen.title).toBe('杭州云麓医院（城北院区）')
    // Only hospital and name were given, so the coordinates show that the plan has looked the
    // department up.
    expect(screen.place).toMatchObject({ DEPT_NAME: '皮肤科', DEPT_COORD: '16,176,148,264' })
    expect(screen.isBubbleShown).toBe(true)
    await app.pass(7000)
    // The bubble closes with time, but the chosen place must outlast it.
    expect([screen.isBubbleShown, !!screen.place]).toEqual([false, true])
  })

  it('gets a department that is chosen on other screens; back leads to who opened it', async () => {
    const app = start()
    await app.go('price')
    let screen = await app.go<HospitalNavigationController>('hospital_navigation', {
      fixedPositionInfro: { HOSPITAL_ID: '2202', DEPT_NAME: '皮肤科' },
    })
    screen.words = '眼科'
    screen.goDeptInfo()
    const found = await app.go<NavigationDeptInfoController>('navigation_deptinfo')
    // The words are still the ones the screen was opened with, so these rows are the server's
    // answer and not suggestions.
    expect(found.rows.map(({ HOSPITAL_FLOOR_DEPT }) => HOSPITAL_FLOOR_DEPT)).toEqual(['眼科'])

    found.goDepartmentInfo()
    const list = await app.go<NavigationDepartmentInfoController>('navigation_departmentInfo')
    const rows = list.departments.data!.flatMap(({ items }) => items)
    // The name to mark has come through two screens: from the plan to the search, and from there
    // to this list.
    expect(rows.filter((row) => list.isChecked(row)).map(({ text }) => text)).toEqual(['皮肤科'])
    list.onClick(rows.find(({ text }) => text === '超声科')!)
    screen = await app.go<HospitalNavigationController>('hospital_navigation')
    // Choosing goes back to the plan that was open already; a second plan on top would have the
    // list or the first plan behind it, not 'price'.
    expect([screen.place?.DEPT_NAME, app.router.behind]).toEqual(['超声科', 'price'])
  })

  it('shows a hospital that is named without a department', async () => {
    const app = start()
    const fixedPositionInfro = { HOSPITAL_ID: '2202', DEPT_NAME: '' }
    const screen = await app.go<HospitalNavigationController>('hospital_navigation', { fixedPositionInfro })
    // An empty name asks for the hospital alone, so there must be no message about a missing
    // department.
    expect([screen.title, app.get('Overlays').toast]).toEqual(['杭州云麓医院（城北院区）', null])
  })

  it('says when a department is not on it', async () => {
    const app = start()
    const fixedPositionInfro = { HOSPITAL_ID: '2101', DEPT_NAME: '变态反应科' }
    const screen = await app.go<HospitalNavigationController>('hospital_navigation', { fixedPositionInfro })
    // A name that the plan lacks, unlike an empty one, leaves no place and has to be reported.
    expect([screen.place, app.get('Overlays').toast?.content]).toEqual([undefined, '暂未标注该科室的位置'])
  })
})

it('a hot spot opens the building of its own record', () => {
  const record = { HOSPITAL_AREA: '本部', HOSPITAL_FLOOR_PHOTO: 'a.png' }
  const [area] = start()
    .get('HospitalNavigationService')
    .formatData([
      { ...record, HEALTH_NAVIGATION_ID: 'without a place' },
      { ...record, HEALTH_NAVIGATION_ID: 'one', HOSPITAL_COORD: '30,40,90,100' },
      { ...record, HEALTH_NAVIGATION_ID: 'same place', HOSPITAL_COORD: '30,40,90,100' },
      { ...record, HEALTH_NAVIGATION_ID: 'two', HOSPITAL_COORD: '130,40,190,100' },
    ])
  // Records are grouped by coordinates and the first id of a group wins, so 'same place' gives way
  // to 'one'. The record without coordinates yields no hot spot.
  expect(area.CoordinateSet.map(({ navigationID }) => navigationID)).toEqual(['one', 'two'])
})

it('a department on a floor is shown in that building, not in another one that has it too', async () => {
  const app = start()
  const screen = await app.go<HospitalNavigationController>('hospital_navigation')
  screen.OpenNavigationDetail('1021')
  const building = await app.go<NavigationDeptInfoController>('navigation_deptinfo')
  expect(building.title).toBe('综合楼')
  // More than one building has this department. The floor handed over decides for its own
  // building, and the plan must switch to the area of that building.
  building.selectDeptJump('抽血室', building.floors!.data![0])
  const plan = await app.go<HospitalNavigationController>('hospital_navigation')
  expect([plan.place?.FLOOR_NAME, plan.area?.HOSPITAL_AREA]).toEqual(['综合楼', '望京院区'])
})

it('a building whose departments have no known place ignores taps on them', async () => {
  const app = start()
  // Set before the plan opens, so that its request for placed departments is refused. The floors
  // come from another operation and still load, which leaves names to tap but no places for them.
  setFault('getHospitalSerchResult', 'refuse')
  const screen = await app.go<HospitalNavigationController>('hospital_navigation')
  screen.OpenNavigationDetail('1011')
  const building = await app.go<NavigationDeptInfoController>('navigation_deptinfo')
  building.selectDeptJump('抽血室', building.floors!.data![0])
  expect([app.router.name, app.get('Overlays').toast?.content]).toEqual([
    'navigation_deptinfo',
    '暂未标注该科室的位置',
  ])
})

describe('search for departments', () => {
  // Each row gives the name, the initials and the full pinyin; the cast covers the required fields
  // that the search doesn't read.
  const departments = [
    ['内分泌科', 'NFMK', 'NEIFENMIKE'],
    ['神经内科', 'SJNK', 'SHENJINGNEIKE'],
    ['内科', 'NK', 'NEIKE'],
    ['ICU(重症)*', 'ICUZZ', 'ICUZHONGZHENG'],
    ['儿科', 'EK', 'ERKE'],
    ['奥沙利门诊', 'ASLMZ', 'AOSHALIMENZHEN'],
  ].map(
    ([HOSPITAL_FLOOR_DEPT, HOSPITAL_FLOOR_DEPT_SZM, HOSPITAL_FLOOR_DEPT_PINYIN]) =>
      ({ HOSPITAL_FLOOR_DEPT, HOSPITAL_FLOOR_DEPT_SZM, HOSPITAL_FLOOR_DEPT_PINYIN }) as PlacedDepartment,
  )

  // 'neik' ranks 3 for 内科, since NEIKE also has K at index 3, but -1 for 神经内科, where SHENJINGNEIKE
  // has N there. 'e' alone is sought only in the initials, or 内科 would match through NEIKE. 'ao'
  // begins with a small vowel that is turned away, while 'ICU' in capitals passes.
  it.each([
    ['nk', ['内科', '神经内科']],
    ['内科', ['内科', '神经内科']],
    ['neik', ['内科', '神经内科']],
    ['e', ['儿科']],
    ['(重症)*', ['ICU(重症)*']],
    ['ICU', ['ICU(重症)*']],
    ['ao', []],
    ['', []],
  ])('%s finds %j', (typed, names) => {
    const found = searchDepartments(departments, typed)
    // The order is compared too, as the best match has to come first.
    expect(found.map(({ HOSPITAL_FLOOR_DEPT }) => HOSPITAL_FLOOR_DEPT)).toEqual(names)
  })
})
