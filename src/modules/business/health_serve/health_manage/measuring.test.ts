/*
 * Tests measuring from the single field up to whole screens. The first table runs `limit` and
 * `complaintOf` on typed texts; the others start the demo app and work with its controllers, with
 * operations that are refused or replaced. After each action `app.pass()` lets pending work finish
 * before anything is checked.
 */
import { operation, setFault } from '@demo/core/operations'
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../../appointment/testing'
import type { HealthManageHomeController } from './HealthManageHomeController'
import { MEASURES } from './HealthManageService'
import { complaintOf, FORMS, limit } from './measure_forms'
import { pages } from './trends'
import type { WeightAddController } from './WeightAddController'
import type { WeightManageController } from './WeightManageController'

/**
 * Taken by position, so a new order of fields in `FORMS` changes what the table below tests.
 */
const [height, weight] = FORMS.weight.fields
const [systolic] = FORMS.pressure.fields
const [sugar] = FORMS.sugar.fields
const [minutes] = FORMS.sport.fields

// Each row has the field, the typed text, what `limit` keeps and the complaint about that. Minutes
// keep "30.5" while typing but must be whole, so the complaint comes later. Height "0.0" is no
// valid number either, yet its range is judged first.
it.each([
  [weight, '72.56', '72.5', ''],
  [weight, '250', null, ''],
  [systolic, '120.7', '120', ''],
  [systolic, '25', '25', '血压输入范围为：30～300mmHg'],
  [sugar, '0.5', '0.5', '血糖输入范围为：0.6～33.8mmol/L'],
  [sugar, '33.9', null, ''],
  [minutes, '30.5', '30.5', '运动时长输入有误，请重新输入'],
  [height, '0.0', '0.0', '身高输入范围为：20.0cm～300.0cm'],
  [weight, '5.', '5.', '体重输入有误，请重新输入'],
])('$0.label: %s', (field, typed, kept, complaint) => {
  expect(limit(field, typed)).toBe(kept)
  // A null means the text was not taken at all, so there is nothing left to complain about.
  if (kept) expect(complaintOf(field, kept)).toBe(complaint)
})

it('a measure is asked for in full, kept in the form when it is refused, and leads to its trend', async () => {
  const app = await startAtHospital('2101')
  const home = await app.go<HealthManageHomeController>('health_manage')
  home.add('sugar')
  await app.pass()
  const form = app.router.shown!.scope as WeightAddController
  const toast = async () => {
    form.submit()
    await app.pass()
    return app.get('Overlays').toast?.content
  }
  // One mistake is mended at a time, which also pins the order of the checks: date, time of
  // measuring, then the number.
  form.date = '2999/01/01'
  expect(await toast()).toBe('请选择今天或之前的日期')
  form.date = form.today
  expect(await toast()).toBe('请选择类型')
  form.choice = 3
  expect(await toast()).toBe('请输入血糖值')
  form.values.BLOOD_SUGAR = '7.2'
  setFault('recordBloodSugarActionC', 'refuse')
  expect(await toast()).toBe('服务器拒绝了请求')
  expect([app.router.name, form.values.BLOOD_SUGAR]).toEqual(['weight_add', '7.2'])
  setFault('recordBloodSugarActionC', null)
  await toast()

  const trend = app.router.shown!.scope as WeightManageController
  // Choice 3 has travelled through `sugarItem` 4 back to tab 3, so the chart on show already has
  // the new value.
  expect([app.router.name, trend.tab, trend.chart!.lines]).toEqual(['weight_manage', 3, [[7.2]]])
  trend.add()
  await app.pass()
  const next = app.router.shown!.scope as WeightAddController
  Object.assign(next, { choice: 3, values: { BLOOD_SUGAR: '6.8' } })
  const save = vi.spyOn(app.get('WeightAddService'), 'addHealthInfo')
  // Both taps come before any waiting, so the second meets a sending that is still under way.
  for (let tap = 0; tap < 2; tap++) next.submit()
  await app.pass()
  expect(save).toHaveBeenCalledTimes(1)
  // The trend that was opened first has loaded again on return, and the newer value stands last.
  expect(trend.chart!.lines).toEqual([[7.2, 6.8]])
  // One step back reaches the overview, so neither the form nor a second trend is left in between.
  app.router.back()
  await app.pass()
  expect(app.router.name).toBe('health_manage')
  expect(home.cards[2]).toMatchObject({ value: '6.8', note: '午餐后', level: { text: '正常' } })
})

it('measures leave with their account, also those still on their way', async () => {
  const app = await startAtHospital('2101')
  const home = await app.go<HealthManageHomeController>('health_manage')
  await app.pass()
  expect(home.cards[0].value).toBeTruthy()
  // This load is still under way at logoff; its reply must not bring the old values back.
  home.latest.load()
  app.get('LoginService').loginOff()
  expect(home.cards[0].value).toBeUndefined()
  await app.pass()
  expect(home.cards[0].value).toBeUndefined()
})

it.each([
  [null, null],
  ['', ''],
  ['null-null', 'null'],
  [undefined, undefined],
])('a measure whose codes are %s is judged by nobody', async (status, code) => {
  const measured = { healthDate: '2026-01-02', healthKey1: '5.7', healthKey2: code, healthStatus: status }
  // Weight is left out, so its card stays empty. The record at the end has only a date, as the
  // list closes with the day of birth.
  operation(MEASURES, 'getAllFirstActionC', () => [
    { ...measured, healthName: '血压管理', healthKey2: '81' },
    { ...measured, healthName: '血糖管理' },
    { ...measured, healthName: '运动管理', healthKey1: code, healthKey2: '30' },
    { healthDate: '1986-04-12' },
  ])
  const app = await startAtHospital('2101')
  const home = await app.go<HealthManageHomeController>('health_manage')
  expect(home.cards.map(({ value, level, note }) => [value, level, note || undefined])).toEqual([
    [undefined, undefined, undefined],
    ['5.7/81', undefined, undefined],
    ['5.7', undefined, undefined],
    ['30', undefined, undefined],
  ])
  const latest = {
    BLOOD_SUGAR_DATE: '2026-01-02',
    BLOOD_SUGAR: 5.7,
    MEASURE_TIME: code,
    BLOOD_SUGAR_TYPE: status,
  }
  const trend = pages.sugar([latest, []])!
  // `Number(null)` and `Number('')` are both 0, which would name the first time of the day; a
  // missing code must give an empty text instead.
  expect([trend.standing, trend.latest.at(-1)]).toEqual([null, ['时间', '']])
})
