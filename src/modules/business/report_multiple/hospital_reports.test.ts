/*
 * Runs the hospital's report screen against the demo server and checks which number is sent, what
 * is shown and what is dropped when the patient or the hospital changes. openReports starts the
 * app and gives access to the last query and to a change of patient. Most cases act, let the app
 * settle with pass and then look; checks made before pass see what the screen does without waiting
 * for an answer. Faults set by name stay until they are set to null.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { describe, expect, it, vi } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { AddInpatientNumberController } from './AddInpatientNumberController'
import { noticeParts, notOpened } from './hospital_reports'
import type { ReportMultipleHospController } from './ReportMultipleHospController'

async function openReports(hospital = '2101', record: object = {}, patient = 0) {
  const app = await startAtHospital(hospital, patient)
  // Put in place before the screen opens, so that its very first query is recorded too.
  const sent = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  // The record is copied because the controller writes its marks into the entry and clears addNo
  // there.
  const screen = await app.go<ReportMultipleHospController>('index_hosp', { ...record })
  screen.reports.load()
  await app.pass()
  return {
    app,
    screen,
    // Gives undefined when no report query was sent, which is how a case proves that a hospital
    // was left alone.
    lastQuery: () =>
      sent.mock.calls
        .map(([{ params }]) => params!)
        .filter(({ op }) => op === 'queryReportData')
        .pop(),
    names: () => screen.reports.rows.map(({ EXAM_SUB_CLASS }) => EXAM_SUB_CLASS),
    // Not awaited by itself, so a case can look at the screen before any new answer has arrived.
    change: (at: number) =>
      app
        .get('CustomPatientService')
        .makeCurrent(patientRow(accounts.value[0].patients[at], hospital), 'chosen'),
  }
}

// Each row gives the modes, then the tab that opens and whether both tabs are offered. A 0 for
// clinic reports has to open the inpatient tab.
it.each([
  ['both', { QUERY_TYPE: 1, QUERY_TYPE_INHOSPITAL: 6 }, ['门诊检查检验单', true]],
  ['clinic reports only', { QUERY_TYPE: 1, QUERY_TYPE_INHOSPITAL: 0 }, ['门诊检查检验单', false]],
  ['inpatient reports only', { QUERY_TYPE: 0, QUERY_TYPE_INHOSPITAL: 3 }, ['住院检查检验单', false]],
])('a hospital that offers %s opens on what it has', async (_, record, shown) => {
  const { screen } = await openReports('2101', record)
  expect([screen.reportSourceShow, screen.isQueryInhosOpen]).toEqual(shown)
})

it('a hospital without reports is not asked for any', async () => {
  // No modes are handed over, so the screen asks for them first and refuses after that answer.
  const { app, screen, lastQuery } = await openReports('2301')
  expect([lastQuery(), screen.reports.problem?.text]).toEqual([undefined, '此功能暂未开放，敬请期待！'])
  expect(app.get('Overlays').popup).not.toBeNull()
})

it('asks by the number that was chosen, and offers to add one', async () => {
  const { app, screen, lastQuery, names } = await openReports('2201')
  screen.switchPage(1)
  await app.pass()
  expect([screen.number, names()]).toEqual([{ label: '住院号：', number: '' }, []])
  screen.goAddInpatientNumberPage()
  await app.pass()
  const form = app.router.shown!.scope as AddInpatientNumberController
  // A number that is not found keeps the form open with a toast.
  form.INP_NO = 'x'
  form.submit()
  await app.pass()
  expect([app.router.name, app.get('Overlays').toast?.content]).toEqual([
    'add_inpatient_number',
    '没有找到该住院号，请核对住院证',
  ])
  // The spaces around it must be gone by the time it is sent as KEY_NO.
  form.INP_NO = ' ZY240902 '
  form.submit()
  await app.pass()
  expect([app.router.name, screen.number?.number, lastQuery()!.KEY_NO]).toEqual([
    'index_hosp',
    'ZY240902',
    'ZY240902',
  ])
  expect(names()).toEqual(['血常规（出院前）'])

  // A lost answer empties reply, yet the next load must still send the number, which mode and
  // selectedNumber keep.
  setFault('queryReportData', 'fail')
  screen.reports.load()
  await app.pass()
  setFault('queryReportData', null)
  screen.reports.load()
  await app.pass()
  expect([lastQuery()!.KEY_NO, names()]).toEqual(['ZY240902', ['血常规（出院前）']])

  setFault('queryReportData', 'fail')
  screen.selectItem({ CARD_NO: 'ZY240101' })
  // Checked before the answer: the old rows are gone at once, while the label already shows the
  // new number because findBy puts reply back.
  expect([names(), screen.number?.number]).toEqual([[], 'ZY240101'])
  await app.pass()
  expect(names()).toEqual([])
  setFault('queryReportData', null)
  // The retry has to ask for the number chosen last, not for the one that last brought rows.
  screen.reports.problem!.retry!()
  await app.pass()
  expect(lastQuery()!.KEY_NO).toBe('ZY240101')
})

describe('nobody sees the findings of another person', () => {
  it('numbers that came with a code are sent for that visit alone', async () => {
    const record = { QUERY_TYPE: 1, QUERY_TYPE_INHOSPITAL: 1, CLINIC_NUM: 'K1', INHOSPITAL_NUM: 'Z1' }
    const { app, screen, lastQuery, change } = await openReports('2101', record)
    expect(lastQuery()).toMatchObject({ CLINIC_NUM: 'K1', INHOSPITAL_NUM: 'Z1' })
    change(1)
    await app.pass()
    expect(lastQuery()).not.toHaveProperty('CLINIC_NUM')
    // forget has emptied the mode and the number, so the new patient's query starts with an empty
    // KEY_NO.
    expect(lastQuery()!.KEY_NO).toBe('')
    // The screen is built anew from the same entry.
    await app.go('price')
    // Drops the kept screen so that going back builds a new one; the check below that it is not
    // the same object makes sure of this.
    app.router.clearKept()
    app.router.back()
    await app.pass()
    ;(app.router.shown!.scope as ReportMultipleHospController).reports.load()
    await app.pass()
    expect(app.router.shown!.scope).not.toBe(screen)
    expect(lastQuery()).not.toHaveProperty('CLINIC_NUM')
  })

  it('the patient, their number and the daily query leave with them', async () => {
    const { app, screen, names, change } = await openReports()
    expect(names()).toContain('血常规（五分类）')
    // No answer comes for the new patient, so the empty values can only be the screen's own
    // clearing.
    setFault('queryReportData', 'hang')
    change(1)
    expect([names(), screen.number, screen.hasDailyQuery, screen.numbers]).toEqual([[], null, false, []])
    await app.pass()
    expect(names()).toEqual([])
  })

  it('a code proves the patient that it was sent for', async () => {
    const { app, screen, names, change } = await openReports('2202')
    expect([screen.check.isNeeded, names()]).toEqual([true, []])
    screen.check.getCheckAndCode()
    await app.pass()
    expect(screen.check.countdown.left).toBe(60)
    screen.check.checkCode = '123'
    // Three digits are not enough to commit, six are.
    expect(screen.check.canCommit).toBe(false)
    screen.check.checkCode = '123456'
    expect(screen.check.canCommit).toBe(true)
    change(1)
    expect([screen.check.canCommit, screen.check.countdown.isLocked]).toEqual([false, false])
    // Back with the first patient the code has to be requested again; the earlier one was given up
    // with the change.
    change(0)
    await app.pass()
    screen.check.getCheckAndCode()
    await app.pass()
    screen.check.checkCode = '123456'
    screen.check.toCommit()
    await app.pass()
    expect([screen.check.isNeeded, names()]).toEqual([false, ['糖化血红蛋白']])
  })

  it('an answer about the code of the patient before opens nothing', async () => {
    const { app, screen, change } = await openReports('2202')
    const { check } = screen
    const service = app.get('ReportMultipleService')
    // The replacement never answers, so the case can keep the callback and call it after the
    // patient has changed.
    const ask = vi.spyOn(service, 'getCheckAndCode').mockImplementation(() => {})
    check.getCheckAndCode()
    change(1)
    await app.pass()
    ask.mock.calls[0][0]({ success: true, data: 'for the one before' })
    check.checkCode = '123456'
    expect([check.canCommit, check.countdown.left]).toEqual([false, 0])

    check.getCheckAndCode()
    // The second request is the one made for the patient of now, so its answer may be used.
    ask.mock.calls[1][0]({ success: true, data: 'for this one' })
    const commit = vi.spyOn(service, 'toCommit').mockImplementation(() => {})
    check.toCommit()
    expect(commit).toHaveBeenCalledOnce()
    change(0)
    await app.pass()
    expect(check.isNeeded).toBe(true)
    // Watched from after the change on, so that only a load caused by the late answer would be
    // counted.
    const refresh = vi.spyOn(screen.reports, 'load')
    // The third argument of toCommit is its onReply.
    commit.mock.calls[0][2]({ success: true, data: null })
    expect([check.isNeeded, refresh.mock.calls]).toEqual([true, []])
  })
})

it('a number that comes with the real name is corrected there', async () => {
  const { app, screen } = await openReports('2101', { QUERY_TYPE: 3, QUERY_TYPE_INHOSPITAL: 0 })
  // Set by hand, so that the case does not depend on which mode the demo hospital answers with.
  screen.reply = { QUERY_TYPE: 3 }
  const open = vi.spyOn(app.get('AuthenticationService'), 'openFor').mockReturnValue()
  screen.showpatientCardNo()
  expect([open.mock.calls.length, screen.isChoosingNumber]).toEqual([1, false])
})

it('another hospital is asked how it finds reports', async () => {
  const { app, screen, lastQuery } = await openReports('2101', { QUERY_TYPE: 1, QUERY_TYPE_INHOSPITAL: 1 })
  // Leaves the clinic tab first; the 0 expected below then shows that the tab was chosen anew for
  // the other hospital.
  screen.switchPage(1)
  app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id: '2202', name: '' })
  await app.pass()
  expect([screen.reportSource, screen.isQueryInhosOpen]).toEqual([0, false])
  expect(lastQuery()).toMatchObject({ HOSPITAL_ID: '2202', REPORT_SOURCE: 0 })
})

it('the daily query is switched on, and only for a proved patient', async () => {
  const { app, screen, lastQuery, change } = await openReports()
  screen.twentyFour()
  await app.pass()
  expect([screen.isDailyQueryOn, lastQuery()!.IS_AGREE_HV_QUERY]).toEqual([true, 1])
  expect(screen.dailyState).toBe('已查询1次')
  // This patient has not passed the check, so the switch stays off and the server's message
  // appears as a toast.
  change(3)
  await app.pass()
  screen.twentyFour()
  expect([screen.isDailyQueryOn, app.get('Overlays').toast?.content]).toEqual([
    false,
    '完成实名认证后，才能开启自动查询。',
  ])
})

/**
 * Builds the nested form that is read: a JSON object whose REPORT_PROJECT is itself a JSON string
 * of items.
 */
const items = (...all: [string, number][]) =>
  JSON.stringify({
    REPORT_PROJECT: JSON.stringify(all.map(([REPORT_ITEM_NAME, STATUS]) => ({ REPORT_ITEM_NAME, STATUS }))),
  })
// In the second row the item list has nothing with status 0, and the notice is empty although
// EXAM_STATUS is 0: the list goes before the two status fields. These decide in the last two rows,
// where a 0 counts as a number or as text.
it.each([
  [{ REPORT_PROJECT: items(['A', 0], ['B', 1], ['CDEF', 0], ['G', 0]) }, 'A、CDEF'],
  [{ REPORT_PROJECT: items(['A', 1]), EXAM_STATUS: 0 }, ''],
  [{ EXAM_STATUS: 0, LAB_STATUS: '0' }, '暂未开通住院检查检验单功能'],
  [{ EXAM_STATUS: 1, LAB_STATUS: 0 }, '暂未开通住院检验单功能'],
])('says what a hospital does not let be looked up: %j', (reply, notice) => {
  expect(notOpened(reply, true)).toBe(notice)
})

// The click text is cut off the end of the message. Where the message does not end with it, as in
// the last row, the first part is expected to be empty and the click text stands alone.
it.each([
  ['已查3次，点击查看', '点击查看', ['已查3次，', '点击查看']],
  ['已查3次', '', ['已查3次', '']],
  ['已查3次', '别的', ['', '别的']],
])('the end of a notice stands apart: %s', (MESSAGE, CLICK_MESSAGE, parts) => {
  expect(noticeParts({ MESSAGE, CLICK_MESSAGE })).toEqual(parts)
})
