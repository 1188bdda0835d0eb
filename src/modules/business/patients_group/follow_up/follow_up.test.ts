import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { handIn, relations } from '@demo/world/my_doctors'
import { describe, expect, it, vi } from 'vitest'
import type { Params } from '@/screen_framework/router'
import { startWithAccount } from '../testing'
import type { MyDoctorDetailsController } from '../doctors/MyDoctorDetailsController'
import type { QuestionnaireSearchController } from './QuestionnaireSearchController'
import type { QuestionnaireSurveyController } from './QuestionnaireSurveyController'
import type { SelectPatientListController } from './SelectPatientListController'

describe('a questionnaire', () => {
  async function open() {
    const start = await startWithAccount()
    const { app, shown } = start
    const { yxUser } = relations.value[1]
    const doctor = await app.go<MyDoctorDetailsController>('my_doctor_details', { doctorInfo: { yxUser } })
    const openForm = async () => {
      doctor.openQuestionnaire()
      await app.pass()
      return shown<QuestionnaireSurveyController>()
    }
    return { ...start, openForm, screen: await openForm() }
  }
  const ticked = (screen: QuestionnaireSurveyController) =>
    screen.topics.map(({ itemList }) =>
      (itemList ?? []).flatMap(({ isChecked }, place) => (isChecked ? place : [])),
    )

  it('keeps the answers until they have arrived, and shows them afterwards', async () => {
    const { app, answer, openForm, screen } = await open()
    const tap = (topic: number, item: number) =>
      screen.choose(screen.topics[topic], screen.topics[topic].itemList![item])
    tap(0, 2)
    tap(0, 1)
    for (const item of [0, 3, 0]) tap(1, item)
    screen.submit()
    expect(app.get('Overlays').popup!.spec.content).toContain('请完成全部问题后提交')
    await answer(true)

    tap(2, 0)
    setFault('backVisitFormForApp/save/saveBackVisitFormInfo', 'fail')
    screen.submit()
    await app.pass(1000)
    expect([app.router.name, ticked(screen)]).toEqual(['questionnaire_survey', [[1], [3], [0], []]])
    setFault('backVisitFormForApp/save/saveBackVisitFormInfo', null)
    // What was changed after the failure counts.
    tap(2, 1)
    screen.submit()
    await app.pass()

    expect(app.router.name).toBe('personal_chat')
    expect(app.router.behind).toBe('my_doctor_details')

    app.router.back()
    await app.pass()
    const later = await openForm()
    expect([later.isOpen, ticked(later)]).toEqual([false, [[1], [3], [1], []]])
    later.choose(later.topics[0], later.topics[0].itemList![0])
    expect(ticked(later)[0]).toEqual([1])
  })

  it('that was handed in goes on to the doctor, also when the answers about it are lost', async () => {
    const { app, screen } = await open()
    for (const { itemList } of screen.topics) if (itemList?.length) itemList[0].isChecked = true
    const [save, get] = [
      'backVisitFormForApp/save/saveBackVisitFormInfo',
      'backVisitFormForApp/get/BackVisitForm',
    ]
    setFault(save, 'lose')
    setFault(get, 'fail')
    screen.submit()
    await app.pass(1000)
    expect(app.router.name).toBe('questionnaire_survey')
    setFault(save, null)
    setFault(get, null)
    screen.submit()
    await app.pass(1000)
    expect(app.router.name).toBe('personal_chat')
  })

  it('has its answers again after the phone has ended the app, until they are given up', async () => {
    const { app, answer, openForm, screen } = await open()
    screen.choose(screen.topics[0], screen.topics[0].itemList![2])
    screen.write(screen.topics[3], '晚上还有点咳嗽')
    app.router.forgetHistory()
    const restart = async () => {
      await app.go('my_doctor_list')
      return openForm()
    }
    const later = await restart()
    expect(later).not.toBe(screen)
    expect([ticked(later)[0], later.topics[3].subjectAnswer]).toEqual([[2], '晚上还有点咳嗽'])

    app
      .get('VumoListenerRegister')
      .queryHandler('questionnaire_survey', 'HARDWARE_BACK')!
      .action({ stopAction() {} })
    await answer(false)
    expect(ticked(await restart())).toEqual([[], [], [], []])
  })

  it('that another device has handed in shows what the doctor has', async () => {
    const { app, screen } = await open()
    const { scRecordId, templateList } = screen.form.data!
    const topicList = templateList!.flatMap(({ topicList }) => topicList!)
    handIn(String(scRecordId), {
      templateList: [{ topicList: topicList.map((topic) => ({ ...topic, objectAnswer: '' })) }],
    })
    for (const { itemList } of screen.topics) if (itemList?.length) itemList[0].isChecked = true
    screen.submit()
    await app.pass()
    await app.pass()
    expect([app.router.name, screen.isOpen, ticked(screen)]).toEqual([
      'questionnaire_survey',
      false,
      [[], [], [], []],
    ])
  })

  it('of one patient gets no answers of another', async () => {
    const { app, openForm, screen } = await open()
    screen.choose(screen.topics[0], screen.topics[0].itemList![2])
    const { yxUser } = relations.value[0]
    const doctor = await app.go<MyDoctorDetailsController>('my_doctor_details', { doctorInfo: { yxUser } })
    doctor.openQuestionnaire()
    await app.pass()
    const other = app.router.shown!.scope as QuestionnaireSurveyController
    expect([other.form.data!.visitName, ...ticked(other)]).toEqual(['陈思远', [], [], [], []])

    // Nor does it take the place of them.
    other.choose(other.topics[0], other.topics[0].itemList![1])
    app.router.forgetHistory()
    await app.go('my_doctor_list')
    expect(ticked(await openForm())[0]).toEqual([2])
  })

  it('that arrives once somebody else has logged in opens no chat', async () => {
    const { app, screen } = await open()
    let arrive = () => {}
    vi.spyOn(app.get('QuestionnaireSurveyService'), 'submitAnswer').mockImplementation(
      (_, onDone) => (arrive = onDone),
    )
    for (const { itemList } of screen.topics) if (itemList?.length) itemList[0].isChecked = true
    screen.submit()
    app.get('LoginService').doLogin({ user: '13800138001', pwd: 'demo123' }, undefined)
    await app.pass()
    arrive()
    await app.pass()
    expect(app.router.entries.map(({ state }) => state.name)).not.toContain('personal_chat')
  })

  it('shows nothing to the next account', async () => {
    const { app, screen } = await open()
    expect(screen.isOwn()).toBe(true)
    app.get('LoginService').doLogin({ user: '13800138001', pwd: 'demo123' }, undefined)
    await app.pass()
    expect(screen.isOwn()).toBe(false)
  })
})

describe('the follow-up page', () => {
  async function search(record: Params) {
    const start = await startWithAccount()
    const { USER_VS_ID } = accounts.value[0].patients[1]
    start.app.get('CustomPatientService').selectAdded(
      USER_VS_ID,
      () => {},
      () => {},
    )
    await start.app.pass()
    const screen = await start.app.go<QuestionnaireSearchController>('questionnaire_search', record)
    return { ...start, screen }
  }

  it('is the one that a notice names, without a look-up', async () => {
    const { screen } = await search({ URL: 'https://example.com/plan', zenthMsgType: '3' })
    expect([screen.title, screen.kind, screen.address]).toEqual([
      '治疗计划',
      'instant_follow',
      'https://example.com/plan',
    ])
  })

  it('is waited for while it is in the making', async () => {
    const { app, screen } = await search({})
    await app.pass(2000)
    await app.pass()
    expect([screen.sex, screen.kind]).toEqual(['女', 'instant_follow'])
  })

  it('is not looked for with the numbers of another patient', async () => {
    const { screen } = await search({ clinicNo: '1', isOwn: () => false })
    expect(screen.kind).not.toBe('no_moxen_user')
    expect((await search({ hospitalizationNo: '1' })).screen.kind).toBe('no_moxen_user')
  })

  it('is never that of the patient before, however late the answers are', async () => {
    const { app, screen } = await search({})
    await app.pass(2000)
    const service = app.get('AttendingDoctorService')
    const known: Parameters<typeof service.getMoxenUserInf>[1][] = []
    const pages: Parameters<typeof service.getMoxenFollowTab>[1][] = []
    vi.spyOn(service, 'getMoxenUserInf').mockImplementation((_, onReply) => void known.push(onReply))
    vi.spyOn(service, 'getMoxenFollowTab').mockImplementation((_, onReply) => void pages.push(onReply))
    const change = async (place: number) => {
      const { USER_VS_ID } = accounts.value[0].patients[place]
      const nothing = () => {}
      app.get('CustomPatientService').selectAdded(USER_VS_ID, nothing, nothing)
      await app.pass()
    }
    const yes = { success: true }
    await change(0)
    known[0]({ ...yes, data: { followCode: '000' } })
    await change(2)
    await change(0)
    pages[0]({ ...yes, data: { followCode: '001', followMessage: 'https://example.com/of-somebody' } })
    known[1]({ ...yes, data: { followCode: '002' } })
    expect([screen.kind, known.length]).toEqual(['searching', 3])
  })

  it('follows the choice of a patient', async () => {
    const { app } = await startWithAccount()
    const choice = await app.go<SelectPatientListController>('select_patient_list', { deptType: 1 })
    choice.choosePatient(choice.allPatients[1])
    await app.pass()
    expect(app.router.name).toBe('questionnaire_search')
    expect(app.get('Current').patient.OFTEN_NAME).toBe('李桂兰')
  })
})
