/*
 * Checks how a hospital's rights become switches, a display order, queue screens and the home
 * grid. The first tests hand small made-up rights to plain functions. The grid tests start a test
 * app, select a demo hospital and tap entries through openModule, then look at the router and the
 * popup to see where the tap led. Waiting with app.pass() between the steps matters, because
 * selecting a hospital and opening a module finish later than the call.
 */
import { hospitalOf } from '@demo/world/hospitals'
import { describe, expect, it, test, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import { queueState } from '../queue/queue_state'
import type { SudokuEntry } from './HOSPITAL_DATA'
import { evaluateRights, inDisplayOrder, type ModuleRight } from './module_rights'

/**
 * Leaves out every field but the code, so a case shows just the fields that its result depends on.
 */
const right = (MODULE_CODE: string, more: Partial<ModuleRight> = {}): ModuleRight => ({
  MODULE_CODE,
  ...more,
})
/**
 * The flag is text here and a number in the next constant, so the rules meet both forms.
 */
const off = { IS_ENABLE: '0', DISABLEINFO: '停' }
const hidden = { IS_VISIBLE: 0, DISABLEINFO: '先' }

describe('the rights of a hospital', () => {
  // One booking right that is on keeps booking on. With one hidden and one off, the expected text
  // is 停 of the one that is off, not 先 of the hidden one. The video right is found by MODULE_ID
  // 41, since its code is X, and its text is not reported. An empty IS_ENABLE counts as on.
  it.each([
    ['the one booking right off', [right('APPOINT', off)], ['0', '1', '1', '停']],
    ['one of two booking rights off', [right('APPOINT', off), right('RIGIST')], ['1', '1', '1', undefined]],
    ['both off', [right('REGIST', hidden), right('APPOINT', off)], ['0', '0', '0', '停']],
    ['video off', [right('APPOINT'), right('X', { ...off, MODULE_ID: 41 })], ['1', '0', '1', undefined]],
    ['no rights', [], ['1', '1', '1', undefined]],
    ['a flag that says nothing', [right('APPOINT', { IS_ENABLE: '' })], ['1', '1', '1', undefined]],
  ])('decide on booking, video and purchase: %s', (_, rights, expected) => {
    const { switches, disableText } = evaluateRights(rights)
    // The switches are compared by position, so the order of the keys in evaluateRights is part of
    // what this expects.
    expect([...Object.values(switches), disableText]).toEqual(expected)
  })

  // The module named 网络门诊 stands later than its number says: N1 beside a1 and b2 comes second, and
  // N5 comes after e6.
  it.each([
    ['c3 a1 b2', 'a b c'],
    ['N1 a1 b2', 'a N b'],
    ['a1 b2 c3 d4 N5 e6', 'a b c d e N'],
    ['a1 b2 c3 d4 N5', 'a b c d N'],
  ])('stand in order: %s', (given, expected) => {
    // Destructuring a string takes its characters: c3 gives code c and order '3', so both must be
    // one character long.
    const rights = given.split(' ').map(([code, MODULE_ORDER]) => {
      const MODULE_NAME = code === 'N' ? '网络门诊' : code
      return right(code, { MODULE_ORDER, MODULE_NAME })
    })
    expect(inDisplayOrder(rights).map(({ MODULE_CODE }) => MODULE_CODE)).toEqual(expected.split(' '))
  })
})

// The same settings can lead to different screens from the grid and from home. Method 1 gives
// new_queue_clinic or new_queue depending on the last setting. Method 2 with own lists gives the
// grid waiting_queue_clinic, an empty method gives waiting_queue_dept even then, and home gets
// queue for both.
test.each([
  ['1', 'false', '1', 'new_queue_clinic', 'new_queue_clinic'],
  ['1', 'false', '0', 'new_queue', 'new_queue'],
  ['0', 'true', '0', 'queue_clinic', 'queue_clinic'],
  ['0', '', '', 'waiting_queue_dept', 'queue'],
  ['2', 'true', '0', 'waiting_queue_clinic', 'queue'],
  ['2', 'false', '0', 'waiting_queue_dept', 'queue'],
  ['', 'true', '0', 'waiting_queue_dept', 'queue'],
])('queues by method "%s", own "%s", only own "%s"', (method, hasOwn, onlyOwn, fromGrid, fromHome) => {
  const params = { QUEUE_METHOD_CHOOSE: method, HAS_USER_QUEUELIST: hasOwn, ONLY_USERQUEUE_INFO: onlyOwn }
  expect([queueState(params, 'hosp'), queueState(params, 'home')]).toEqual([fromGrid, fromHome])
})

describe('the grid', () => {
  // The entries returned are the shared table's own records, so a test that needs other values
  // must copy an entry.
  async function open(id: string) {
    const app = startTestApp()
    await app.pass()
    app.get('HospitalSelectorService').selectHospital(hospitalOf(id)!.row)
    await app.pass()
    const hospitals = app.get('HospitalService')
    return { app, hospitals, grid: hospitals.updateSudokuData() ?? [] }
  }
  const find = (grid: SudokuEntry[], name: string) => grid.find((entry) => entry.name === name)!

  it('has one booking button, which is off only when booking is closed', async () => {
    const { app, hospitals, grid } = await open('2301')
    // A filter instead of a find: toMatchObject also compares the length, so a second booking
    // button would fail here.
    const booking = grid.filter((entry) => entry.href === 'appointment')
    expect(booking).toMatchObject([
      { enable: '0', disableInfo: '本院暂未开通手机预约，请到门诊一楼窗口挂号' },
    ])
    const go = vi.spyOn(app.router, 'goTo')
    // Without the second argument a disabled entry does nothing at all; with it the reason is
    // shown.
    hospitals.openModule(booking[0], true)
    const said = () => app.get('Overlays').popup?.spec.content
    expect(said()).toBe(booking[0].disableInfo)
    // An entry without a reason of its own falls back to the general sentence.
    hospitals.openModule({ ...booking[0], disableInfo: '' }, true)
    expect(said()).toBe('此功能暂未开放，敬请期待！')
    expect(go).not.toHaveBeenCalled()
  })

  it('opens modules with what their screens need', async () => {
    const { app, hospitals, grid } = await open('2101')
    // The stub answers without changing the screen, so all five taps start from the same place.
    const go = vi.spyOn(app.router, 'goTo').mockReturnValue(true)
    for (const name of ['护士陪诊', '治疗陪护', '报告查询', '排队叫号', '医生排班']) {
      hospitals.openModule(find(grid, name))
      await app.pass()
    }
    const states = ['homeWeb', 'homeWeb', 'index_hosp', 'new_queue_clinic', 'schedule']
    expect(go.mock.calls.map(([state]) => state)).toEqual(states)
    // The second and third calls belong to 治疗陪护 and 报告查询; the first tap also leads to homeWeb, so
    // the record tells the two apart.
    expect(go.mock.calls.slice(1, 3).map(([, record]) => record)).toMatchObject([
      { withTheDiagnosis: 5 },
      { QUERY_TYPE: 1 },
    ])
  })

  // With no stored grid, loadSudokuData falls back to the table's entries marked as default.
  it('shows the usual modules and leads to the chooser before there is a hospital', async () => {
    const app = startTestApp()
    const hospitals = app.get('HospitalService')
    const go = vi.spyOn(app.router, 'goTo').mockReturnValue(true)
    const grid = hospitals.loadSudokuData()
    expect(grid).toHaveLength(22)
    hospitals.openModule(grid[0])
    expect(go).toHaveBeenCalledExactlyOnceWith('hospital_selector', expect.anything())
  })

  it.each([
    ['2101', 'appointment', undefined],
    ['2301', 'home->MAIN_TAB', '本院暂未开通手机预约，请到门诊一楼窗口挂号'],
  ])('goes on to what was tapped once a hospital is chosen: %s', async (id, state, reason) => {
    const app = startTestApp()
    const { row } = hospitalOf(id)!
    app.get('CacheServiceBus').getStorageCache().set('lastProvinceCityInfo', row)
    await app.go('home->MAIN_TAB')
    app.get('HospitalService').openModule(app.get('HospitalService').loadSudokuData()[0])
    await app.pass()
    // The test plays the chooser's part: it takes the callback handed to that screen and calls it
    // once the selection is done.
    const { onChosen } = app.router.opened('hospital_selector')
    app.get('HospitalSelectorService').selectHospital(row, { onDone: () => onChosen!(row) })
    await app.pass()
    expect([app.router.name, app.get('Overlays').popup?.spec.content]).toEqual([state, reason])
    // The callback leaves the chooser before it opens the module, so going back must not end
    // there.
    expect(app.router.behind).not.toBe('hospital_selector')
  })
})
