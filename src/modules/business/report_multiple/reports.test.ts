import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { reportsOf } from '@demo/world/reports'
import { describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startAtHospital } from '../appointment/testing'
import type { ExamDetailMultipleController } from './ExamDetailMultipleController'
import type { LabDetailMultipleController } from './LabDetailMultipleController'
import type { ReportMultipleController } from './ReportMultipleController'
import type { ReportMultipleQueryByCardController } from './ReportMultipleQueryByCardController'
import type { ReportRecord } from './reports'

const people = () => accounts.value[0].patients
const idsOf = (rows: ReportRecord[]) => rows.map(({ EXAM_ID }) => EXAM_ID)
const idsFor = (at: number) => idsOf(reportsOf(people()[at]))

async function openReports(record: object = {}, hospital = '2101', patient = 0) {
  const app = await startAtHospital(hospital, patient)
  const screen = await app.go<ReportMultipleController>('report_multiple', { ...record })
  screen.reports.load()
  await app.pass()
  const change = (at: number) =>
    app
      .get('CustomPatientService')
      .makeCurrent(patientRow(people()[at], app.get('Current').hospital.id), 'chosen')
  const sent = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  const askedFor = (op: string) => sent.mock.calls.filter(([{ params }]) => params?.op === op)
  return { app, screen, change, askedFor, ids: () => idsOf(screen.reports.rows) }
}

describe('nobody sees the findings of another person', () => {
  it('a list that is kept behind another screen is empty as soon as the patient changes', async () => {
    const { app, screen, change, ids } = await openReports()
    expect(ids()).toEqual(idsFor(0).slice(0, 10))
    await app.go('price')
    change(1)
    expect([ids(), screen.tips, screen.emptyText]).toEqual([[], '', ''])
    app.router.back()
    await app.pass()
    expect(ids()).toEqual(idsFor(1))
  })

  it.each([
    ['the reports', 'load'],
    ['more reports', 'more'],
  ] as const)('a late reply with %s of the patient before is dropped', async (_, ask) => {
    const { app, screen, change, ids } = await openReports()
    const load = vi.spyOn(app.get('ReportMultipleService'), 'loadData')
    const answers: (() => void)[] = []
    load.mockImplementation((page, _, onReply) => {
      const rows = reportsOf(people()[answers.length]).slice((page - 1) * 10)
      const message = answers.length ? '' : 'REALNAME|'
      answers.push(() => onReply({ success: true, message, data: { rows } }))
    })
    screen.reports[ask]()
    change(1)
    answers[0]()
    expect(ids()).toEqual([])
    await app.pass()
    answers[0]()
    answers[1]()
    answers[0]()
    expect([ids(), screen.tips]).toEqual([idsFor(1), ''])
  })

  it.each([
    ['hospital', '2201'],
    ['account', undefined],
  ])('another %s starts the list afresh', async (_, hospital) => {
    const { app, screen, ids } = await openReports()
    const caches = app.get('CacheServiceBus')
    setFault('getAllReportRecord', 'hang')
    if (hospital) caches.getStorageCache().set('hospitalInfo', { id: hospital, name: '' })
    else caches.getMemoryCache().set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD, { USER_ID: '1' })
    await app.pass()
    expect([ids(), screen.reports.isLoading]).toEqual([[], true])
  })

  it('an open report closes with its patient, also after going back to it', async () => {
    const { app, screen, change } = await openReports()
    screen.clickItem(screen.reports.rows.find(({ EXAM_SUB_CLASS }) => EXAM_SUB_CLASS?.includes('血常规'))!)
    await app.pass()
    const detail = app.router.shown!.scope as LabDetailMultipleController
    expect([detail.isOwn, detail.report.data?.lines.length]).toEqual([true, 11])
    await app.go('price')
    change(1)
    app.router.clearKept()
    app.router.back()
    await app.pass()
    const again = app.router.shown!.scope as LabDetailMultipleController
    expect([again.isOwn, again.report.data]).toEqual([false, null])
  })

  it.each(['lab_detail', 'exam_detail'])(
    'the typed address of %s shows nothing and asks nothing',
    async (state) => {
      const { app, askedFor } = await openReports()
      const screen = await app.go<LabDetailMultipleController>(state)
      expect(screen.isOwn).toBe(false)
      expect([...askedFor('getLabDetailRecord'), ...askedFor('queryExamPicture')]).toEqual([])
    },
  )

  it('pictures are known by kind, hospital, patient and report, until the account changes', async () => {
    const { app } = await openReports()
    const service = app.get('ReportMultipleService')
    service.pictureOf('LAB', '2101', 'P1', 7).keep('https://pictures/7')
    service.pictureOf('LAB', '2101', 'P1').keep('https://pictures/none')
    const known = (...key: Parameters<typeof service.pictureOf>) => service.pictureOf(...key).known
    expect([
      known('LAB', '2101', 'P1', '7'),
      known('EXAM', '2101', 'P1', 7),
      known('LAB', '2201', 'P1', 7),
      known('LAB', '2101', 'P2', 7),
      known('LAB', '2101', 'P1'),
    ]).toEqual(['https://pictures/7', '', '', '', ''])
    app.get('LoginService').loginOff()
    expect(known('LAB', '2101', 'P1', 7)).toBe('')
  })
})

it('stands in two groups by a date three months ago', async () => {
  const { screen } = await openReports()
  const [recent, earlier] = screen.groups
  expect([recent.heading, earlier.heading]).toEqual(['近三个月', '三个月以前'])
  expect(recent.rows.length + earlier.rows.length).toBe(screen.reports.rows.length)
  screen.reports.rows = [{ EXAM_ID: 1 }]
  expect(screen.groups.map(({ heading }) => heading)).toEqual(['三个月以前'])
})

it('takes away the report that was deleted, and says when it was not', async () => {
  const { app, screen, ids } = await openReports({}, '2101', 1)
  const [first, second] = screen.reports.rows
  const choose = () => app.get('Overlays').popup!.close(true)
  setFault('delReportItem', 'refuse')
  screen.delReportData(first)
  choose()
  await app.pass()
  expect([ids().length, app.get('Overlays').toast?.isRefusal]).toEqual([2, true])

  setFault('delReportItem', null)
  screen.clickItem(first)
  await app.pass()
  const detail = app.router.shown!.scope as LabDetailMultipleController
  detail.delLabItem()
  choose()
  await app.pass()
  expect([app.router.name, ids()]).toEqual(['report_multiple', [second.EXAM_ID]])
})

it('a typed card number fetches the reports anew, once, and so does a corrected patient', async () => {
  const { app, screen, askedFor } = await openReports()
  screen.goToQueryByCard()
  await app.pass()
  const query = app.router.shown!.scope as ReportMultipleQueryByCardController
  query.queryObj.card_no = '  '
  query.submit()
  expect(app.router.name).toBe('mulreport_query_by_card')
  query.queryObj.card_no = ' 0010026718 '
  query.submit()
  await app.pass()
  screen.reports.load()
  await app.pass()
  expect(app.router.name).toBe('report_multiple')
  expect(askedFor('getTerminalReport').map(([{ params }]) => params!.INPUT_CARD_NO)).toEqual([
    '0010026718',
    '',
  ])

  screen.goToSetPatientInfo()
  await app.pass()
  ;(app.router.shown!.scope as ReportMultipleQueryByCardController).editPatient()
  await app.pass()
  const { onSaved } = app.router.shown!.record as { onSaved: () => void }
  onSaved()
  await app.pass()
  expect([app.router.name, askedFor('getTerminalReport').length]).toEqual(['report_multiple', 3])
})

it.each([
  ['words without pictures', { IMPRESSION: '', RECOMMENDATION: '复查' }, '复查'],
  ['findings and advice', { IMPRESSION: '小结节', RECOMMENDATION: '复查' }, '小结节/复查'],
])('an exam shows %s', async (_, exam, words) => {
  const { app } = await openReports()
  app
    .get('ReportMultipleService')
    .open({ EXAM_CLASS: 'CT', EXAM_SUB_CLASS: '', PHOTO_URL: 'NULL', PICTURE_SOURCE: 1, ...exam })
  await app.pass()
  const detail = app.router.shown!.scope as ExamDetailMultipleController
  expect([detail.TITLE, detail.YXJY, detail.pictures.status.text]).toEqual([
    'CT',
    words,
    '暂无检查单图片信息',
  ])
  expect(detail.showDelBtn).toBe(false)
})
