/*
 * Rates a visit and a stay in the running test app, from the list to what the demo hospital has
 * kept. A list controller opens a record, the menu then shows one side's survey, and the test
 * fills it, submits it and answers the popups. Faults set by operation name make the demo server
 * refuse, fail or lose an answer. Requests are answered while `app.pass()` runs, so what is
 * checked before it is the state in between.
 */
import { operation, reply, setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { answerOf } from '@demo/world/surveys'
import { describe, expect, it, vi } from 'vitest'
import type { Scope } from '@/screen_framework/scope'
import { startAtHospital } from '../appointment/testing'
import type { HospitalListController } from './HospitalListController'
import type { SatisfactionClinicController } from './SatisfactionClinicController'
import type { SurveyMenu } from './SurveyMenu'

/**
 * The helpers are functions because the shown screen changes once a record is opened: each call
 * reads the router or the overlays anew.
 */
async function start<List extends Scope>(state: string, hospital = '2101') {
  const app = await startAtHospital(hospital)
  const list = await app.go<List>(state)
  return {
    app,
    list,
    // Holds once a record is open. Before that the shown scope is the list, and the cast would
    // hide it.
    menu: () => app.router.shown!.scope as SurveyMenu<object>,
    survey: () => {
      const menu = app.router.shown!.scope as SurveyMenu<object>
      return menu.show(menu.side)!
    },
    // Undefined while no popup is open, which is how the tests tell that nothing was asked.
    question: () => app.get('Overlays').popup?.spec.content,
    // Needs an open popup. What follows from the choice, such as the sending, runs in the `pass`
    // after it.
    answer: async (isOk: boolean) => {
      app.get('Overlays').popup!.close(isOk)
      await app.pass()
    },
  }
}

describe('a visit', () => {
  async function open() {
    const page = await start<SatisfactionClinicController>('satisfaction_clinic')
    const [record] = page.list.records.data!
    page.list.open(record)
    await page.app.pass()
    // Goes by position: `give(4)` scores the first question and leaves the other two as they were.
    const give = (...stars: number[]) =>
      stars.forEach((star, index) => (page.survey().rating.items[index].SCORE_VALUE = star))
    // Looked up by the registration number, and undefined until the hospital has an answer, so
    // `!said()` means that nothing was saved.
    return { ...page, record, give, said: () => answerOf('doctor', String(record.REG_ID)) }
  }

  it('gets five stars for what was left out, after one question', async () => {
    const { app, survey, give, question, answer, said, record } = await open()
    give(4)
    survey().submit()
    expect(question()).toBe('您有未评价项，未评价项将默认为5颗星，确定要提交？')
    await answer(true)
    // Of three questions one was given 4 stars. After the confirmation the other two are sent with
    // 5, the default of a visit.
    expect(said()!.items.map(({ SCORE_VALUE }) => SCORE_VALUE)).toEqual([4, 5, 5])
    expect(question()).toBe('您已成功完成对医生的评价！')
    await answer(true)
    app.router.back()
    // The record is the object taken from the list, so the mark that the save put on it shows here
    // without another request.
    expect(record.IS_SUGGEST).toBe(1)
  })

  // The border lies right below 3: three times 3 passes, while 3, 3, 2 is asked about, unless a
  // comment already gives the reason.
  it.each([
    ['a score of 3', [3, 3, 3], '', false],
    ['a lower one', [3, 3, 2], '', true],
    ['a lower one with its reason', [3, 3, 2], '等了很久', false],
  ])('%s', async (_, stars, comment, isAsked) => {
    const { app, survey, give, question, answer, said } = await open()
    give(...stars)
    survey().rating.comment = comment
    survey().submit()
    await app.pass()
    expect(question()).toContain(isAsked ? '就医体验不满意？' : '您已成功完成')
    // While the question about a poor score stands, nothing may have reached the hospital yet.
    expect(!said()).toBe(isAsked)
    // Declining to give a reason still sends the rating, with an empty comment. In the other two
    // cases this closes the thanks, so the last check fits all three.
    await answer(false)
    expect(said()!.text).toBe(comment)
  })

  it('is rated once, however often the button is tapped', async () => {
    const { app, survey, give } = await open()
    const save = vi.spyOn(app.get('SatisfactionDoctorService'), 'save')
    give(5, 5, 5)
    survey().submit()
    // Comes before `pass`, so the first request is still under way.
    survey().submit()
    await app.pass()
    expect(save).toHaveBeenCalledOnce()
  })

  it('whose answer got lost is not rated once more: what the hospital has is shown', async () => {
    const { app, survey, give, question, said, record } = await open()
    // Counts at the bus, from before the first attempt, so that a second save request would show
    // whichever service sent it.
    const send = vi.spyOn(app.get('HttpServiceBus'), 'connect')
    give(5, 4, 4)
    // The save reaches the hospital but its answer does not come back, and looking it up fails
    // too. The survey must then stay unrated although the hospital has the rating.
    setFault('saveDoctorSatisfiedData', 'lose')
    setFault('getDoctorSuggestedData', 'fail')
    survey().submit()
    await app.pass(10_000)
    expect([survey().isRated, !!said()]).toEqual([false, true])
    setFault('saveDoctorSatisfiedData', null)
    setFault('getDoctorSuggestedData', null)
    // Now the lookup works and finds the rating, so the count of save requests stays at 1 and the
    // record is marked.
    survey().submit()
    await app.pass(10_000)
    const sent = send.mock.calls.filter(([{ params }]) => params?.op === 'saveDoctorSatisfiedData')
    expect([sent.length, record.IS_SUGGEST, question()]).toEqual([1, 1, '您已成功完成对医生的评价！'])
    // `Number` evens out scores that come back from the server as text.
    expect(survey().content.data?.items.map(({ SCORE_VALUE }) => Number(SCORE_VALUE))).toEqual([5, 4, 4])
  })

  it('asks nothing of who looks at the other side while it is sent', async () => {
    const { app, menu, survey, give, question, said } = await open()
    give(5, 4, 4)
    survey().submit()
    // Chosen while the request is under way: the side changes at once, without the question
    // whether to submit what was filled in.
    menu().choose('hospital')
    expect(question()).toBeUndefined()
    await app.pass()
    expect([menu().side, question()]).toEqual(['hospital', '您已成功完成对医生的评价！'])
    expect(said()!.items.map(({ SCORE_VALUE }) => Number(SCORE_VALUE))).toEqual([5, 4, 4])
  })

  it('tells nobody on another screen that it has been rated', async () => {
    const { app, survey, give, question, said } = await open()
    give(5, 4, 4)
    survey().submit()
    // Leaving does not cancel the sending: the rating arrives, but its thanks would be out of
    // place on the price screen.
    app.router.go('price')
    await app.pass()
    expect([!!said(), question()]).toEqual([true, undefined])
  })

  it('keeps what was typed when an answer comes that was overtaken', async () => {
    const { app, list } = await start<SatisfactionClinicController>('satisfaction_clinic')
    const load = vi.spyOn(app.get('SatisfactionDoctorService'), 'load')
    list.open(list.records.data![0])
    await app.pass()
    const menu = app.router.shown!.scope as SurveyMenu<object>
    const survey = menu.show('doctor')!
    // A second load, which overtakes the first. Its answer is the one that counts.
    survey.content.load()
    await app.pass()
    survey.rating.comment = '很耐心'
    // Calls the reply callback of the first load by hand, as a late answer would. If it were
    // taken, the three questions would give way to none and the comment would be lost.
    load.mock.calls[0][1]({ success: true, data: { items: [] } })
    expect([survey.rating.comment, survey.rating.items.length]).toEqual(['很耐心', 3])
  })

  it('keeps what was given when the server refuses, and while the other side is rated', async () => {
    const { app, menu, survey, give, question, answer, said } = await open()
    give(5, 4, 4)
    survey().rating.comment = '很仔细'
    setFault('saveDoctorSatisfiedData', 'refuse')
    // The rating is complete but unsent, so changing sides asks first. A yes that the server
    // refuses must keep the user on the doctor's side, with the reason in a toast.
    menu().choose('hospital')
    expect(question()).toContain('是否提交已填写的医生评价')
    await answer(true)
    expect([menu().side, said(), app.get('Overlays').toast?.content]).toEqual([
      'doctor',
      undefined,
      '服务器拒绝了请求',
    ])
    // A no changes sides without sending, and what was filled in is still there on the way back.
    menu().choose('hospital')
    await answer(false)
    expect(menu().side).toBe('hospital')
    menu().choose('doctor')
    await app.pass()
    expect(survey().rating).toMatchObject({ comment: '很仔细', isComplete: true })
    setFault('saveDoctorSatisfiedData', null)
    // With the fault gone the same yes saves first and then changes sides.
    menu().choose('hospital')
    await answer(true)
    expect([menu().side, said()!.text]).toEqual(['hospital', '很仔细'])
  })
})

describe('a stay', () => {
  it('needs its choices, of which "no" is one, and gets three stars for the rest', async () => {
    const { app, list, survey, question, answer } = await start<HospitalListController>(
      'satisfaction_hospital_list',
    )
    const [stay] = list.records.data!
    list.open('doctor', stay)
    await app.pass()
    survey().submit()
    // The second question is a choice without a default, so submitting stops there and names it by
    // its position, counted from 1.
    expect(question()).toBe('请选择第2项！')
    await answer(true)
    // 0 is the answer "no". A check that took 0 for missing would ask again, and the result would
    // not be 3, 0, 3, 3.
    survey().rating.items[1].SCORE_VALUE = 0
    survey().submit()
    await answer(true)
    const said = answerOf('doctor', String(stay.INHOSPITAL_NO))!
    expect(said.items.map(({ SCORE_VALUE }) => SCORE_VALUE)).toEqual([3, 0, 3, 3])
    expect(list.isRated('doctor', stay)).toBe(true)
  })

  it('is confirmed also on the way to the other side, and found again after a lost answer', async () => {
    const { app, list, menu, survey, question, answer } = await start<HospitalListController>(
      'satisfaction_hospital_list',
    )
    const [stay] = list.records.data!
    list.open('doctor', stay)
    await app.pass()
    survey().rating.items[1].SCORE_VALUE = 1
    setFault('saveInHospitalSuggest', 'lose')
    // Starts the saving through the change of sides instead of the button. The lost answer is then
    // made up for by looking the rating up, which counts as success.
    menu().choose('hospital')
    await answer(true)
    await app.pass(10_000)
    expect([question(), list.isRated('doctor', stay)]).toEqual(['您已成功完成对医生的评价！', true])
    await answer(true)
    expect(menu().side).toBe('hospital')
  })

  it('is found by its number where the hospital says so; a survey that is refused does not open', async () => {
    const { app, list, question } = await start<HospitalListController>('satisfaction_hospital_list', '2201')
    expect(list.canSearch).toBe(true)
    // A number that matches no stay brings the message, yet one record is still listed and can be
    // opened below.
    list.number = '999'
    list.records.load()
    await app.pass()
    expect([question(), list.records.data!.length, list.canSearch]).toEqual([
      '没有找到可评价的住院记录',
      1,
      true,
    ])
    // Without its questions the survey has nothing to show, so the list stays the current screen
    // and tells the server's reason.
    setFault('getSurveyItem', 'refuse')
    list.open('hospital', list.records.data![0])
    await app.pass()
    expect([question(), app.router.name]).toEqual(['服务器拒绝了请求', 'satisfaction_hospital_list'])
  })
})

it.each(['satisfaction_clinic', 'satisfaction_hospital_list'])(
  '%s shows nothing of the patient before',
  async (state) => {
    const { app, list } = await start<SatisfactionClinicController | HospitalListController>(state)
    const before = list.records.data![0]
    app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
    // Checked before `pass`: the records must be gone at once, not when the new patient's answer
    // arrives.
    expect(list.records.data).toBeNull()
    await app.pass()
    expect(list.records.status.state).not.toBe('loading')
    // The new patient may have no records at all, hence the empty list as a fallback.
    expect(list.records.data ?? []).not.toContainEqual(before)
  },
)

it('does not ask for a rating without its questions, which could be given only once', async () => {
  // Rows that are no list, in a reply that otherwise succeeds, must be turned into a refusal
  // instead of an empty survey.
  operation('satisfaction/action/HospitalSurveyActionC.jspx', 'getSurveyItem', () => reply({ rows: {} }))
  const { app, list, survey } = await start<SatisfactionClinicController>('satisfaction_clinic')
  list.open(list.records.data![0])
  await app.pass()
  expect(survey().content).toMatchObject({ data: null, status: { state: 'refused' } })
})
