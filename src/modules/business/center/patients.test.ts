/*
 * Follows patients through choosing, adding, editing and deleting, with the demo accounts as the
 * server and the memory cache as what the app believes. A choice runs from the list controller to
 * the server and comes back as the current patient and card, and the tests compare both sides.
 * Answers are held back, refused or lost on purpose, to show that a late one does not undo a newer
 * choice and that an unanswered request is settled by what the server really holds. The gates
 * before other pages and the resulting router history are covered as well.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { hospitalOf } from '@demo/world/hospitals'
import { beforeEach, describe, expect, it } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { CardInfo, CustomPatient } from '@/common/records'
import type { PatientCardSelectController } from '../frequent_info/PatientCardSelectController'
import type { ConsultParam } from '../consultation/AddInformationService'
import { priceFor } from '../consultation/consult_price'
import type { AddCustomPatientController } from './AddCustomPatientController'
import type { CommPatientDetailController } from './CommPatientDetailController'
import type { CustomPatientController } from './CustomPatientController'

const { MEMORY_CACHE } = CACHE_CONSTANTS
const [BEIJING, EXPERIENCE] = ['2101', '1001']
const [ME, MOTHER, CHILD, UNVERIFIED] = ['陈思远', '李桂兰', '陈一诺', '周建平']

let app: ReturnType<typeof startTestApp>
/**
 * These helpers are functions because app is replaced before each test; a value taken once would
 * belong to an earlier app.
 */
const memory = () => app.get('CacheServiceBus').getMemoryCache()
const current = () => memory().get<CustomPatient>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)
const card = () => memory().get<CardInfo>(MEMORY_CACHE.CURRENT_CARD_INFO)
const popup = () => app.get('Overlays').popup
const toast = () => app.get('Overlays').toast?.content
const names = (list: CustomPatientController) => list.allPatients.map(({ OFTEN_NAME }) => OFTEN_NAME)

async function answer(isOk: boolean) {
  // Without an open popup this only lets time pass, so a test that depends on the question has to
  // check the popup itself.
  popup()?.close(isOk)
  await app.pass()
}

/** Logs an account in as the server knows it. */
async function logIn(account = accounts.value[0]) {
  memory().set(MEMORY_CACHE.CURRENT_USER_RECORD, { ...account.record })
  memory().set(MEMORY_CACHE.IS_LOGIN, true)
  // The patient is emptied before renew asks the server, so that one left from the account before
  // cannot pass for the new answer.
  memory().set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, {})
  app.get('CustomPatientService').renew()
  await app.pass()
}

beforeEach(async () => {
  app = startTestApp({ stored: { hospitalInfo: { id: BEIJING } } })
  await app.pass()
  await logIn()
})

const openList = () => app.go<CustomPatientController>('custom_patient')
/**
 * The name must be in the list already, so the list has to be opened and loaded first; otherwise
 * the result is undefined despite the type.
 */
const patientIn = (list: CustomPatientController, name: string) =>
  list.allPatients.find(({ OFTEN_NAME }) => OFTEN_NAME === name)!

/**
 * Goes through the list as a user would, so that the list lies behind the detail page when a save
 * or a step back leaves it.
 */
async function edit(name: string) {
  const list = await openList()
  list.editPatient(patientIn(list, name))
  return app.go<CommPatientDetailController>('comm_patient_detail')
}

/** Requests that name `part` are answered once the returned function is called. */
function hold(part: string) {
  // Keeps whatever fetch is in place now, so a second hold wraps the first and a request that
  // matches both waits for both.
  const send = globalThis.fetch
  let release = () => {}
  const gate = new Promise<void>((resolve) => (release = resolve))
  globalThis.fetch = async (input, init) => {
    // The request goes out at once and only its answer waits. What is released later is therefore
    // the state from the time of asking, which is how an outdated answer is produced.
    const reply = await send(input, init)
    if (String(input).includes(part)) await gate
    return reply
  }
  // The Promise constructor runs its function immediately, so release is already the real resolve
  // here and not the empty function it began as.
  return release
}

describe('the list', () => {
  it('drops the patients of the account before when they come late', async () => {
    const list = await openList()
    const [first, second] = accounts.value
    // Only the URL with the first account's USER_ID is held. The second account's answer therefore
    // overtakes it, and the first one arrives when the list belongs to somebody else.
    const release = hold(`USER_ID=${first.record.USER_ID}`)
    list.queryCustomPatient()
    memory().set(MEMORY_CACHE.CURRENT_USER_RECORD, { ...second.record })
    list.queryCustomPatient()
    await app.pass()
    expect(names(list)).not.toContain(MOTHER)
    release()
    await app.pass()
    expect(names(list)).not.toContain(MOTHER)
  })

  it('a late answer about the selected patient does not bring the one before back', async () => {
    const release = hold('queryCustomPatient')
    app.get('CustomPatientService').renew()
    // The query of renew is still open when the patient changes. Its answer names the patient
    // selected before and must be dropped.
    memory().set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, { USER_VS_ID: 'another' })
    release()
    await app.pass()
    expect(current()?.USER_VS_ID).toBe('another')
  })

  it('shows experience patients in their hospital only, and who is acted for', async () => {
    const list = await openList()
    expect(names(list)).toEqual([ME, MOTHER, CHILD, UNVERIFIED])
    // The second argument of filter supplies this for isCurrent, which is passed without its
    // object.
    expect(list.allPatients.filter(list.isCurrent, list)).toHaveLength(1)
    expect([list.canAddPatientCount, list.NotShowWhenSuperType]).toEqual([4, true])
  })

  it('lets nobody act for the experience patient elsewhere', async () => {
    // The server now has the experience patient as the only selected one. In a real hospital that
    // must end as nobody, with an empty patient and an empty card, instead of somebody from the
    // wrong kind of hospital.
    for (const person of accounts.value[0].patients) person.IS_SELECTED = person.PATIENT_TYPE === 0 ? 1 : 0
    sessionStorage.clear()
    await logIn()
    expect([current(), card()]).toEqual([{}, {}])
  })

  it('makes the chosen patient the current one, with a card that passes the card gate', async () => {
    app.router.go('center->MAIN_TAB')
    const list = await openList()
    list.choosePatient(patientIn(list, MOTHER))
    // No time passes between the two choices, so the first is still under way. The second is
    // ignored: the cache and the server both end with MOTHER, and the server has just one patient
    // selected.
    list.choosePatient(patientIn(list, CHILD))
    await app.pass()
    expect([current()?.OFTEN_NAME, card()?.CARD_NO]).toEqual([MOTHER, '0010031905'])
    const selected = accounts.value[0].patients.filter(({ IS_SELECTED }) => IS_SELECTED)
    expect(selected.map(({ OFTEN_NAME }) => OFTEN_NAME)).toEqual([MOTHER])
    expect(app.get('SelectCardDef').test()).toBe(true)
    expect(app.router.name).toBe('center->MAIN_TAB')
  })

  it('keeps the patient after a refusal, and offers the proof that is missing', async () => {
    const list = await openList()
    list.choosePatient(patientIn(list, UNVERIFIED))
    await app.pass()
    await answer(true)
    // Agreeing to the question hands the unverified patient to the authentication service, while
    // the current patient stays who it was.
    expect(app.get('AuthenticationService').HOSPITAL_SM?.OFTEN_NAME).toBe(UNVERIFIED)
    expect(current()?.OFTEN_NAME).toBe(ME)

    setFault('updateSelectFlag', 'refuse')
    list.choosePatient(patientIn(list, MOTHER))
    await app.pass()
    expect(popup()?.spec.content).toBe('服务器拒绝了请求')
    expect(current()?.OFTEN_NAME).toBe(ME)
  })

  it('is not followed by an answer from before the choice', async () => {
    const list = await openList()
    const release = hold('queryCustomPatient')
    // This query is asked while ME is still selected and answered after MOTHER was chosen, so
    // following it would silently undo the choice.
    list.queryCustomPatient()
    list.choosePatient(patientIn(list, MOTHER))
    await app.pass()
    release()
    await app.pass()
    expect(current()?.OFTEN_NAME).toBe(MOTHER)
  })

  it('forgets the current patient and card with the deletion, and everybody with the last one', async () => {
    const list = await openList()
    list.removePatient(patientIn(list, ME))
    // The fault is set while the question is still open, because the deletion is sent only once
    // the user agrees.
    setFault('deleteCustomPatient', 'refuse')
    await answer(true)
    expect(current()?.OFTEN_NAME).toBe(ME)
    setFault('deleteCustomPatient', null)
    // names builds its array once, so the loop is not disturbed by the shrinking list. ME comes
    // first, hence patient and card are empty from the first round on, and nobody else may move up
    // in later rounds.
    for (const name of names(list)) {
      list.removePatient(patientIn(list, name!))
      await answer(true)
      expect([current(), card()]).toEqual([{}, {}])
    }
    // An empty list is a valid result and counts as ready, unlike a query that failed.
    expect([list.patientsCount, list.state]).toEqual([0, 'ready'])
  })

  it('shows the next account nothing of the last one', async () => {
    const list = await openList()
    await logIn(accounts.value[1])
    setFault('queryCustomPatient', 'fail')
    list.queryCustomPatient()
    await app.pass(500)
    // The failed query must leave an empty list. Keeping the old entries would show one account
    // the patients of another.
    expect([names(list), list.state]).toEqual([[], 'failed'])
  })

  it('refuses real patients in the experience hospital and goes back', async () => {
    app.router.go('center->MAIN_TAB')
    const list = await openList()
    // Writes the hospital straight into the storage cache, then gives the app time to notice and
    // load the patient that fits.
    const be = (id: string) => {
      app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id })
      return app.pass()
    }
    await be(EXPERIENCE)
    list.choosePatient(patientIn(list, MOTHER))
    await answer(true)
    expect([app.router.name, current()?.PATIENT_TYPE]).toEqual(['center->MAIN_TAB', 0])
    await be(BEIJING)
    await openList()
    // The patient of the real hospital comes back after the visit, although an experience patient
    // was current in between.
    expect(current()?.OFTEN_NAME).toBe(ME)
  })

  it.each([
    ['agrees', true, ['consult_pay', MOTHER, 50]],
    ['keeps the price', false, ['custom_patient', ME, undefined]],
  ])('asks before a consultation costs another patient more: the user %s', async (_, isOk, expected) => {
    // As a regular patient's order this one has a reduced amount of 10. MOTHER is no returning
    // patient, so agreeing brings the price to 50, while declining leaves agreed undefined and the
    // choice unmade.
    const order = { hospitalId: '2201', isRegular: true, beforeConsultAmount: 50, afterConsultAmount: 10 }
    let agreed: ConsultParam | undefined
    const list = await app.go<CustomPatientController>('custom_patient', {
      // The choice goes ahead only when choose is called. Since confirmPrice calls back on
      // agreement alone, declining leaves both the patient and the page as they were.
      beforeChoice: (patient: CustomPatient, choose: () => void) =>
        app.get('AddInformationService').confirmPrice(order, patient, (consultParam) => {
          agreed = consultParam
          choose()
        }),
      onChosen: () => app.router.go('consult_pay'),
    })
    list.choosePatient(patientIn(list, MOTHER))
    await app.pass()
    expect(popup()?.spec.content).toBe('该就诊者非复诊患者，切换就诊者将无法享受优惠的价格。')
    await answer(isOk)
    expect([app.router.name, current()?.OFTEN_NAME, agreed && priceFor(agreed)]).toEqual(expected)
  })
})

describe('two phones of one account', () => {
  /** Somebody on the other phone chooses a patient there. */
  const choosesElsewhere = (name: string) => {
    // Changes the server only. The app under test hears of it with its next answer, which is the
    // moment these tests are about.
    for (const person of accounts.value[0].patients) person.IS_SELECTED = person.OFTEN_NAME === name ? 1 : 0
  }
  const open = async (id: string) => {
    app.get('HospitalSelectorService').selectHospital(hospitalOf(id)!.row)
    await answer(true)
  }

  it.each<[string, () => unknown]>([
    ['adds a card', () => app.get('PatientCardService').refreshCache(current()!.USER_VS_ID)],
    ['books with a card', () => order()],
    ['opens the list of patients', () => openList()],
    ['goes to another hospital', () => open('2301')],
    ['tries the experience hospital and comes back', () => visitExperience()],
    ['does so while another tab is at a real one', () => visitExperience(forgetBefore)],
    ['is logged in once more', () => app.get('LoginService').getSelectCustomInfo()],
  ])('act each for their own patient: this one %s', async (_, act) => {
    choosesElsewhere(MOTHER)
    await act()
    // The answer to one request may set off another, so time is passed twice before the outcome is
    // read.
    await app.pass()
    await app.pass()
    expect(current()?.OFTEN_NAME).toBe(ME)
    // An empty card is let through, as its owner falls back to the current patient. A card that is
    // there must belong to that patient.
    expect(card()?.USER_VS_ID ?? current()?.USER_VS_ID).toBe(current()?.USER_VS_ID)
  })
  // localStorage is shared by all tabs of a site, so removing the key plays another tab that has
  // already used up the remembered patient.
  const forgetBefore = () => localStorage.removeItem('USER_VS_ID_BEFORE_1001')
  async function visitExperience(meanwhile?: () => void) {
    await open(EXPERIENCE)
    expect(current()?.PATIENT_TYPE).toBe(0)
    meanwhile?.()
    await open(BEIJING)
  }
  const order = () => {
    const { USER_VS_ID } = current()!
    app.get('QueryHisCardService').updateCardByUserVsId(() => {}, USER_VS_ID!, 'Q210100431', BEIJING, true)
  }

  it('a patient who was deleted on the other one makes room for the one selected there', async () => {
    choosesElsewhere(MOTHER)
    const { patients } = accounts.value[0]
    // Removing ME on the server while MOTHER is selected there is the one case in this group where
    // the app has to follow the other phone, and the user is told so.
    patients.splice(
      patients.findIndex(({ OFTEN_NAME }) => OFTEN_NAME === ME),
      1,
    )
    await openList()
    expect([current()?.OFTEN_NAME, card()?.CARD_NO]).toEqual([MOTHER, '0010031905'])
    expect(toast()).toBe('就诊者已变为李桂兰，请核对后再提交')
  })

  it.each([
    ['heard of it', 'lose', MOTHER],
    ['never heard of it', 'fail', ME],
  ] as const)('a choice without an answer counts where the server %s', async (_, fault, name) => {
    choosesElsewhere(CHILD)
    const list = await openList()
    // With lose the server carries out the choice and only the answer disappears; with fail
    // nothing is carried out. As CHILD is selected on the server beforehand, ending with MOTHER or
    // ME shows that the app did not simply adopt the other phone's patient.
    setFault('updateSelectFlag', fault)
    list.choosePatient(patientIn(list, MOTHER))
    await app.pass(500)
    await app.pass(500)
    expect(current()?.OFTEN_NAME).toBe(name)
  })

  it('nobody goes on acting for somebody whose deletion was not answered', async () => {
    const list = await openList()
    setFault('deleteCustomPatient', 'lose')
    list.removePatient(patientIn(list, ME))
    await answer(true)
    await app.pass(500)
    await app.pass(500)
    // The deletion did happen on the server, so the app must find out by itself and stop acting
    // for ME although no confirmation came.
    expect([current(), names(list).includes(ME)]).toEqual([{}, false])
  })
})

describe('a gate', () => {
  it.each<[string, () => unknown]>([
    ['got lost', () => setFault('selectedCustomPatient', 'fail')],
    ['is still on its way', () => hold('selectedCustomPatient')],
  ])('does not ask for a patient whose answer %s', async (_, disturb) => {
    const { record } = accounts.value[0]
    // The tab of the visits may be there already, and asks too.
    const release = hold('queryCustomPatient')
    // Removing the entry leaves undefined, meaning not known yet, whereas an empty object means
    // that there is nobody. Only the latter may make a gate ask for a patient.
    memory().remove(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)
    disturb()
    app.get('LoginService').getSelectCustomInfo()
    await app.pass(500)
    app.router.go('appointment_regist_list')
    await app.pass()
    expect([popup(), current()?.USER_VS_ID]).toEqual([null, undefined])
    release()
    await app.pass()
    // Once the answer is in, the page that was wanted opens by itself, without a second click.
    expect([app.router.name, current()?.USER_ID]).toEqual(['appointment_regist_list', record.USER_ID])
  })

  it('for a patient leads over a correction to what was wanted, and the list is gone', async () => {
    // With nobody current, the second page cannot open directly. The gate has to remember it
    // through the list, the detail page and the way back, and then put it right on top of queue,
    // with no list left in between.
    app.get('CustomPatientService').makeCurrent(null, 'gone')
    app.router.go('queue')
    app.router.go('appointment_regist_list')
    await answer(true)
    const list = await openList()
    list.editPatient(patientIn(list, MOTHER))
    await app.go('comm_patient_detail')
    app.router.back()
    await app.pass()
    list.choosePatient(patientIn(list, MOTHER))
    await app.pass()
    expect([app.router.name, app.router.behind]).toEqual(['appointment_regist_list', 'queue'])
  })

  it('for a card shows the cards of the current patient, whoever was looked at before', async () => {
    const detail = await edit(MOTHER)
    detail.toSelectCard()
    const other = await app.go<PatientCardSelectController>('patient_card_select')
    expect(other.cards.map(({ CARD_NO }) => CARD_NO)).toEqual(['0010031905'])
    other.selectCard(other.cards[0])
    await answer(true)
    // Picking a card for MOTHER must not change the card in use, which belongs to the current
    // patient.
    expect([app.router.name, card()?.CARD_NO]).toEqual(['comm_patient_detail', '0010026718'])

    // An empty card makes the gate of the next page ask for one. It must offer the two cards of ME
    // and not the one of MOTHER seen last.
    memory().set(MEMORY_CACHE.CURRENT_CARD_INFO, {})
    app.router.go('medicineOrder')
    await answer(true)
    const own = await app.go<PatientCardSelectController>('patient_card_select')
    expect(own.cards.map(({ CARD_NO }) => CARD_NO)).toEqual(['0010026718', 'Q210100431'])
    own.selectCard(own.cards[1])
    await answer(true)
    expect([card()?.CARD_NO, current()?.CARD_NO]).toEqual(['Q210100431', 'Q210100431'])
    expect([app.router.name, app.router.behind]).toEqual(['medicineOrder', 'comm_patient_detail'])
  })
})

describe('a new patient', () => {
  /** Opens the form over the list. */
  async function openForm() {
    const list = await openList()
    list.addPatient()
    // The modal is there before its controller is, so time is passed until scope is filled.
    while (!app.get('Overlays').modals[0]?.scope) await app.pass()
    return app.get('Overlays').modals[0].scope as AddCustomPatientController
  }
  const adult = { OFTEN_NAME: '王建国', ID_NO: '999001199003070026' }
  // A new patient is appended, so the last entry tells whether something was added. Before that it
  // is the experience patient, which the refused forms below rely on.
  const added = () => accounts.value[0].patients.at(-1)

  // The check character makes the difference between the two long numbers: the weighted sum of the
  // first 17 digits is 369, which leaves 6 modulo 11 and calls for a final 6, so the ending 5 is
  // wrong. The 15-digit number has no such character but names a month 13.
  it.each([
    [{}, '姓名不能为空！'],
    [{ OFTEN_NAME: '王建国' }, '请输入您的身份证！'],
    [{ ...adult, ID_NO: '999001199003070025' }, '身份证格式错误！'],
    // Old numbers have no check character, but a date they have.
    [{ ...adult, ID_NO: '999001901307002' }, '身份证格式错误！'],
    [{ ...adult, PHONE: '1390013900' }, '手机号格式或长度错误！'],
    [{ ...adult, PHONE: '13900139000' }, '验证码不能为空！'],
    [{ OFTEN_NAME: '小宝', IS_CHILD: true }, '尚未选择性别！'],
    [{ OFTEN_NAME: '小宝', IS_CHILD: true, sexView: 2 }, '请选择出生日期！'],
  ])('%j is not sent: %s', async (typed, message) => {
    const form = await openForm()
    Object.assign(form.userInfo, typed)
    form.submit()
    await app.pass()
    expect(toast()).toBe(message)
    expect(added()?.OFTEN_NAME).toBe('体验者')
  })

  it('with the own phone needs no code; sex and birth date come from the number', async () => {
    const form = await openForm()
    Object.assign(form.userInfo, adult)
    form.submit()
    await app.pass()
    // The next-to-last digit of the number is 2, and an even one means female, hence SEX 2. The
    // phone was not typed and is the account's own, so no code is asked for.
    expect(added()).toMatchObject({ ...adult, SEX: 2, DATE_OF_BIRTH: '1990-03-07', PHONE: '13800138000' })
    expect(names(app.router.shown?.scope as CustomPatientController)).toContain('王建国')
    expect(app.get('Overlays').modals).toHaveLength(0)
  })

  it('may be a child without a number, born on a day that has come', async () => {
    const form = await openForm()
    const service = app.get('AddCustomPatientService')
    Object.assign(form.userInfo, { OFTEN_NAME: '小宝', IS_CHILD: true, sexView: 1 })
    // A day in the future is refused by the return value. The accepted one is given with slashes
    // and must reach the server with hyphens.
    expect(service.chooseBirthDate(form.userInfo, '2999/01/01')).toBe(false)
    expect(service.chooseBirthDate(form.userInfo, '2020/03/05')).toBe(true)
    form.submit()
    await app.pass()
    expect(added()).toMatchObject({ OFTEN_NAME: '小宝', DATE_OF_BIRTH: '2020-03-05', IS_CHILD: 1 })
  })

  it('is there once although the first answer got lost', async () => {
    const form = await openForm()
    Object.assign(form.userInfo, {
      OFTEN_NAME: '小宝',
      IS_CHILD: true,
      sexView: 1,
      CLINIC_DATE: '2020-03-05',
    })
    // The first submit does add the child, but the form never hears of it. The second has to
    // recognise that and report success without creating a twin.
    setFault('addCustomPatient', 'lose')
    form.submit()
    await app.pass(500)
    setFault('addCustomPatient', null)
    form.submit()
    await app.pass(500)
    expect(toast()).toBe('添加就诊者成功！')
    expect(accounts.value[0].patients.filter(({ OFTEN_NAME }) => OFTEN_NAME === '小宝')).toHaveLength(1)
  })

  it('whose code was refused can be given another phone', async () => {
    const form = (await openForm()).userInfo
    const service = app.get('AddCustomPatientService')
    form.PHONE = '13900139000'
    for (const fault of ['refuse', 'fail'] as const) {
      setFault('sendRegCheckCodeActionC', fault)
      service.askForCode(form)
      // The phone is locked as soon as the code is asked for, before any answer, so that the
      // number cannot change under a running request. Both kinds of error must release it.
      expect(form.isPhoneLocked).toBe(true)
      await app.pass(500)
      expect(form.isPhoneLocked).toBe(false)
    }
    setFault('sendRegCheckCodeActionC', null)
    service.askForCode(form)
    await app.pass()
    expect([form.isPhoneLocked, form.countdown.left]).toEqual([true, 120])
    // The countdown counts seconds, so 120 left are used up after 120000 milliseconds, and only
    // then can the number be edited again.
    await app.pass(120_000)
    expect(form.isPhoneLocked).toBe(false)
  })
})

describe("a patient's data", () => {
  it('keeps the phone number without the code of the country', async () => {
    const detail = await edit(ME)
    detail.userInfo.PHONE = '+8613800138000'
    detail.submit()
    await app.pass()
    expect([saved(ME)?.PHONE, current()?.PHONE]).toEqual(['13800138000', '13800138000'])
  })

  // The test above may use this constant although it comes later, because tests run after the
  // whole describe body has been evaluated.
  const saved = (name: string) => accounts.value[0].patients.find(({ OFTEN_NAME }) => OFTEN_NAME === name)

  it('keeps the birth date and the stand-in of a child without an ID number', async () => {
    const { ID_NO, DATE_OF_BIRTH } = saved(CHILD)!
    const detail = await edit(CHILD)
    // The form shows an empty field instead of the number beginning with XNSF, yet saving must not
    // wipe that number on the server. It is read before the edit so that both can be compared.
    expect([ID_NO?.slice(0, 4), detail.userInfo.ID_NO]).toEqual(['XNSF', ''])
    detail.userInfo.OFTEN_NAME = '陈一一'
    detail.submit()
    await app.pass()
    expect(saved('陈一一')).toMatchObject({ ID_NO, DATE_OF_BIRTH, SEX: 2 })
    expect([app.router.name, current()?.OFTEN_NAME]).toEqual(['custom_patient', ME])
  })

  it('is not overwritten while the user types, and stays after a refusal', async () => {
    const release = hold('queryBindCardNo')
    // The page opens while the card query is still held. Its late answer may complete the data but
    // must not replace the phone typed in the meantime.
    const detail = await edit(ME)
    detail.userInfo.PHONE = '13900139000'
    saved(ME)!.DATE_OF_BIRTH = '1986-04-13'
    release()
    await app.pass()
    expect(detail.userInfo.PHONE).toBe('13900139000')
    expect(detail.isIdentityLocked).toBe(true)

    detail.userInfo.loginNum = '000000'
    detail.submit()
    await app.pass()
    // A wrong code leaves the form as typed, so the user only has to correct the code and submit
    // again.
    expect([toast(), detail.userInfo.PHONE]).toEqual(['验证码错误，请重新输入', '13900139000'])
    detail.userInfo.loginNum = '123456'
    detail.submit()
    await app.pass()
    expect(current()).toMatchObject({ PHONE: '13900139000', OFTEN_NAME: ME })
  })

  it('can be corrected when nobody is the current patient, and is that of the current one for reports', async () => {
    const list = await openList()
    const mother = patientIn(list, MOTHER)
    // With nobody current a gate would normally ask for a patient first, but the data of one
    // picked from the list must open all the same.
    app.get('CustomPatientService').makeCurrent(null, 'gone')
    list.editPatient(mother)
    expect(app.router.name).toBe('comm_patient_detail')

    await logIn()
    app.router.go('center->MAIN_TAB')
    app.router.go('index_hosp')
    const detail = await app.go<CommPatientDetailController>('comm_patient_detail')
    expect(detail.userInfo.OFTEN_NAME).toBe(ME)
  })

  it('goes with the patient, and back never leads to it', async () => {
    app.router.go('center->MAIN_TAB')
    // Opened through the service and not from the list, so the list is not in the history. After
    // the deletion it takes the place of the detail page, directly over the tab.
    app.get('CommPatientDetailService').editPatient(current()!)
    const detail = await app.go<CommPatientDetailController>('comm_patient_detail')
    expect(detail.showDelete).toBe(false)
    detail.deletePatient()
    await answer(true)
    expect([app.router.name, app.router.behind, current()]).toEqual([
      'custom_patient',
      'center->MAIN_TAB',
      {},
    ])
  })
})
