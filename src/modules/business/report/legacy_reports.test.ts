import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { CheckController } from './CheckController'
import type { InspectionController } from './InspectionController'
import type { InspectionDetailController } from './InspectionDetailController'
import { isWithin } from './legacy_reports'

async function openList<S extends CheckController | InspectionController>(state: string) {
  const app = await startAtHospital()
  const screen = await app.go<S>(state)
  screen.reports.load()
  await app.pass()
  return { app, screen }
}

it('a week goes from Monday to Sunday, a month from its first to its last day', () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  // A Sunday.
  vi.setSystemTime(new Date(2026, 10, 1, 12))
  const week = ['2026-10-25 23:59', '2026-10-26', '2026-11-01 20:00', '2026-11-02']
  expect(week.map((date) => isWithin('1', date))).toEqual([false, true, true, false])
  expect(
    ['2026-10-31', '2026-11-01', '2026-11-30 08:00', undefined].map((date) => isWithin('2', date)),
  ).toEqual([false, true, true, true])
  vi.useRealTimers()
})

it.each([
  ['0|今天不能查询', undefined, '今天不能查询', false],
  ['|今天不能查询', undefined, '今天不能查询', false],
  ['FAILURE|请重新认证', undefined, '请重新认证', true],
  ['CARD|请选择就诊卡', undefined, '请选择就诊卡', true],
  ['系统维护', 'ALERT', '系统维护', false],
  ['系统维护', undefined, '当前网络不太给力', false],
])('a refusal "%s" (%s) says what is to be done', async (message, alertType, text, isOffered) => {
  const { app, screen } = await openList<CheckController>('notice_check')
  const load = vi.spyOn(app.get('CheckService'), 'loadData')
  load.mockImplementation((_, onReply) => onReply({ success: false, message, alertType, data: null }))
  screen.reports.load()
  expect([screen.reports.problem?.text, !!app.get('Overlays').popup]).toEqual([text, isOffered])
})

it('after another card was chosen the list is asked for again', async () => {
  const { app, screen } = await openList<CheckController>('notice_check')
  const load = vi.spyOn(app.get('CheckService'), 'loadData')
  load.mockImplementationOnce((_, onReply) => onReply({ success: false, message: 'CARD|请选择', data: null }))
  screen.reports.load()
  app.get('Overlays').popup!.close(true)
  await app.pass()
  expect(app.router.name).toBe('patient_card_select')
  app.router.opened('patient_card_select').onChosen!({})
  await app.pass()
  expect([app.router.name, screen.reports.problem, screen.reports.rows.length]).toEqual([
    'notice_check',
    null,
    3,
  ])
})

it('a report is found by its number; blanks list all again', async () => {
  const { app, screen } = await openList<InspectionController>('notice_inspection')
  const all = screen.reports.rows.length
  expect(screen.canSearch).toBe(true)
  screen.words = ` ${screen.reports.rows[1].TEST_NO} `
  screen.search()
  await app.pass()
  expect(screen.reports.rows.length).toBe(1)
  screen.words = '0'
  screen.search()
  await app.pass()
  expect([screen.reports.rows.length, screen.emptyText]).toEqual([0, '没有找到该检验单号'])
  screen.words = '  '
  screen.search()
  await app.pass()
  expect(screen.reports.rows.length).toBe(all)
})

it('opens what has something to show, for its patient alone', async () => {
  const { app, screen } = await openList<InspectionController>('notice_inspection')
  screen.open({ LABDETAIL: '[]', PHOTO_URL: '' })
  await app.pass()
  expect(app.router.name).toBe('notice_inspection')
  screen.open({ LABDETAIL: '[]', PHOTO_URL: 'https://pictures/1' })
  await app.pass()
  const detail = app.router.shown!.scope as InspectionDetailController
  expect([detail.picture, detail.opened.isOwn!()]).toEqual(['https://pictures/1', true])
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  expect([detail.opened.isOwn!(), screen.reports.rows]).toEqual([false, []])
})
