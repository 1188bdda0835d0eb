/*
 * Drives the visit-card screens through a running app against the demo world: adding, choosing,
 * editing, deleting and showing cards, and the way back through the router. Before each test the
 * app is started with a signed-in user at the main tab. Helpers walk through the screens as taps
 * would, and setFault makes a named server operation fail, refuse or lose its answer. Requests
 * move on while app.pass runs, so what depends on a reply is expected after a pass. Results are
 * read from the screens, the caches, the router and the demo accounts.
 */
import { setFault } from '@demo/core/operations'
import { accounts, card as demoCard } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import { isVirtual } from '@/common/cards'
import type { CardInfo, HospitalInfo, HospitalRow } from '@/common/records'
import { SHELL_EVENTS } from '@/screen_framework/plugins'
import type { Scope } from '@/screen_framework/scope'
import type { QrCodeController } from '../center/QrCodeController'
import { AddCardForm } from './AddCardForm'
import type { PatientCardAddController } from './PatientCardAddController'
import type { PatientCardCityController } from './PatientCardCityController'
import type { PatientCardController } from './PatientCardController'
import type { PatientCardEditController } from './PatientCardEditController'
import type { PatientCardHospitalController } from './PatientCardHospitalController'
import type { PatientCardSelectController } from './PatientCardSelectController'
import type { PatientCardTypeController } from './PatientCardTypeController'
import { checkOf } from './visit_cards'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
/**
 * Demo hospitals picked for how they behave: CLOSED does not answer when chosen, ONE_TYPE settles
 * the card type itself, SLOW leaves a new card waiting for its check, VIRTUAL makes a card without
 * a typed number. BEIJING is the default of start.
 */
const [BEIJING, CLOSED, ONE_TYPE, SLOW, VIRTUAL] = ['2101', '2102', '2201', '2202', '2401']

let app: ReturnType<typeof startTestApp>
const memory = () => app.get('CacheServiceBus').getMemoryCache()
const hospital = () =>
  app.get('CacheServiceBus').getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
const cardInUse = () => memory().get<CardInfo>(MEMORY_CACHE.CURRENT_CARD_INFO)?.CARD_NO
const toast = () => app.get('Overlays').toast?.content
/**
 * S is a plain cast that nothing checks at run time. Comparing shown() with a scope kept earlier
 * proves that the very same screen is still up, not a new one of its kind.
 */
const shown = <S>() => app.router.shown?.scope as S
/**
 * Looked up at each call, so an expectation sees the patient's row as it is then, with the cards
 * added or removed meanwhile.
 */
const [me, mother] = [() => accounts.value[0].patients[0], () => accounts.value[0].patients[1]]
/**
 * Reads the demo accounts and not a screen, so it tells what was really saved at that hospital.
 */
const cardsOf = ({ cards }: ReturnType<typeof me>, at: string) =>
  cards.filter(({ HOSPITAL_ID }) => HOSPITAL_ID === at).map(({ CARD_NO }) => CARD_NO)

async function answer(isOk: boolean) {
  // A gate may ask for the cards first.
  await vi.waitFor(() => expect(app.get('Overlays').isPopupShown).toBe(true))
  // The wait above has seen the popup, hence the non-null assertion. True confirms, false
  // declines; the pass then lets the requests that follow from the answer run.
  app.get('Overlays').popup!.close(isOk)
  await app.pass()
}

async function start(id = BEIJING) {
  const hospitalInfo = {
    id,
    name: '医院',
    provinceName: '北京市',
    provinceCode: '110000',
    cityName: '朝阳区',
    cityCode: '110105',
  }
  // The hospital has to be in storage when the app starts, whereas the user is written to memory
  // afterwards.
  app = startTestApp({ stored: { hospitalInfo } })
  await app.pass()
  // A copy, so that a field set on the cached user does not change the demo account's record too.
  memory().set(MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[0].record })
  memory().set(MEMORY_CACHE.IS_LOGIN, true)
  memory().set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, {})
  // The sign-in is written straight into the cache, without the login screen, so the patient
  // service has to be told to take up the user.
  app.get('CustomPatientService').renew()
  await app.pass()
  app.router.go('center->MAIN_TAB')
}
// Wrapped in a function because the runner hands its context to a hook, which would otherwise
// arrive as the hospital id. A test that needs another hospital calls start again, which replaces
// app.
beforeEach(() => start())

const pressBack = () => document.dispatchEvent(new Event(SHELL_EVENTS.back))

/** The screen that a tap has led to. */
const arrive = <S extends Scope>() => app.go<S>(app.router.name)

const openList = () => app.go<PatientCardController>('patient_card')
/** From the list of cards, where another hospital can be chosen. */
async function openForm() {
  const list = await openList()
  list.addCard()
  return arrive<PatientCardAddController>()
}
/**
 * Goes from the list of hospitals back to the provinces, then down to the city and the hospital.
 * The add form must first open that list; when the list is already up, this step is skipped. The
 * list is returned so that a test can tell whether the choice has left it.
 */
async function chooseHospital(city: string, id: string) {
  if (app.router.name === 'patient_card_add') shown<PatientCardAddController>().selectHospital()
  ;(await arrive<PatientCardHospitalController>()).backToProvince()
  const cities = await arrive<PatientCardCityController>()
  // Under this entry cities of different provinces are found together, so the helper needs no
  // province.
  cities.loadCitys(cities.provinces.findIndex(({ PROVINCE_NAME }) => PROVINCE_NAME === '全国'))
  cities.selectCity(cities.citys.find(({ CITY_NAME }) => CITY_NAME === city)!)
  await app.pass()
  const list = await arrive<PatientCardHospitalController>()
  const row = () => list.hospitals.find((one) => one.HOSPITAL_ID === id)
  // A hospital may sit inside a group. The group is opened first and the hospital looked for in
  // showHospital; if it is not there, row() searches the plain list, and does so only then, after
  // the group has been opened.
  const group = list.hospitals.find((one) => list.isGroup(one))
  if (group) list.selectHospital(group)
  list.selectHospital(list.showHospital.find((one) => one.HOSPITAL_ID === id) ?? row()!)
  await app.pass()
  return list
}

// The same status reads differently by type: 2 is pending for an ordinary card but failed for type
// -100, where 0 is pending. An ordinary card with 0 matches neither 2 nor 3 and gives null.
// Numbers and texts are mixed on purpose, as checkOf compares both as text.
it.each([
  [{ CARD_TYPE: '1', CARD_STATUS: 2 }, 'pending'],
  [{ CARD_TYPE: '1', CARD_STATUS: '3' }, 'failed'],
  [{ CARD_TYPE: '1', CARD_STATUS: 0 }, null],
  [{ CARD_TYPE: '-100', CARD_STATUS: '0' }, 'pending'],
  [{ CARD_TYPE: -100, CARD_STATUS: 2 }, 'failed'],
])('a card with %j is checked: %s', (fields, check) => {
  expect(checkOf({ SYS_PATIENT_ID: '1', HOSPITAL_ID: '1', HOSPITAL_NAME: '', ...fields })).toBe(check)
})
// Type 0, as number or text, and a leading Q are both needed: Q1 with type 1 is not virtual, nor
// is 1Q with type 0.
it.each([
  [{ CARD_TYPE: 0, CARD_NO: 'Q1' }, true],
  [{ CARD_TYPE: '1', CARD_NO: 'Q1' }, false],
  [{ CARD_TYPE: '0', CARD_NO: '1Q' }, false],
])('%j is virtual: %s', (card, expected) => expect(isVirtual(card)).toBe(expected))

describe('a new card', () => {
  it('stays on the form until its number is right; then it is there and the list is back', async () => {
    const form = await openForm()
    // Neither type nor number is set yet; the message shows that the type is asked for first.
    form.submit()
    expect(toast()).toBe('请选择卡类型！')
    form.selectType()
    const types = await arrive<PatientCardTypeController>()
    types.select(types.types[0])
    await app.pass()
    form.submit()
    expect(toast()).toBe('卡号不能为空！')
    // This number is on a card of the second demo patient, so it is well formed but does not fit
    // the first. The refusal must leave the form open and no longer busy, or it could not be sent
    // again.
    form.form.card.NUM = '0010031905'
    form.submit()
    await app.pass()
    expect([toast(), shown(), form.sending.isBusy]).toEqual([
      '卡号与就诊者信息不符，请核对后重新输入',
      form,
      false,
    ])

    form.form.card.NUM = '0010099001'
    form.submit()
    // The second tap comes before any reply to the first and must not disturb the outcome.
    form.submit()
    await app.pass()
    expect(app.router.name).toBe('patient_card')
    expect(shown<PatientCardController>().cards.map(({ CARD_NO }) => CARD_NO)).toContain('0010099001')
  })

  it('whose answer got lost is found in the list, with its new number too', async () => {
    const form = await openForm()
    form.form.setCardType({ ITEM_VALUE: 2, ITEM_NAME: '社保卡' })
    // Typed in lower case and looked for below as A20260001: the number is saved in capitals.
    form.form.card.NUM = 'a20260001'
    // The card gets saved but the reply does not arrive. The form must not report a failure then:
    // it finds the number among the patient's cards and counts it as saved.
    setFault('addCard', 'lose')
    form.submit()
    await app.pass(1000)
    expect([app.router.name, toast()]).toEqual(['patient_card', '就诊卡已保存！'])

    const list = shown<PatientCardController>()
    const card = list.cards.find(({ CARD_NO }) => CARD_NO === 'A20260001')!
    app.router.go('patient_card_edit', { card, patient: me() })
    const page = await arrive<PatientCardEditController>()
    page.newCardNo = 'A20260002'
    // With fail the change is not made, so A20260002 is not to be found and the page stays open.
    // With lose it is made without a reply, and the page closes as after a plain success.
    setFault('editCard', 'fail')
    page.save()
    await app.pass(1000)
    expect(shown()).toBe(page)
    setFault('editCard', 'lose')
    page.save()
    await app.pass(1000)
    expect([app.router.name, toast()]).toEqual(['patient_card', '就诊卡已保存！'])
  })

  it('can be of another hospital, whose types and rules hold; the current hospital stays', async () => {
    const form = await openForm()
    // Type 2 is set beforehand so that the switch shows: choosing ONE_TYPE has to replace it by
    // that hospital's type 1.
    form.form.setCardType({ ITEM_VALUE: 2, ITEM_NAME: '社保卡' })
    await chooseHospital('杭州市', ONE_TYPE)
    expect(shown()).toBe(form)
    expect([form.form.hospital.ID, form.form.card.TYPE, form.iconIsShow]).toEqual([ONE_TYPE, '1', false])
    form.form.card.NUM = '3300999001'
    form.submit()
    await app.pass()
    expect(cardsOf(me(), ONE_TYPE)).toContain('3300999001')
    // The form has a hospital of its own. Adding a card there must change neither the hospital the
    // user is at nor the card in use.
    expect([hospital()?.id, cardInUse()]).toEqual([BEIJING, '0010026718'])
  })

  it.each(['closed', 'fail'] as const)(
    'at a hospital that does not answer (%s) changes nothing',
    async (how) => {
      const form = await openForm()
      // Here the query for the hospital's parameters breaks down, whereas in the other case the
      // hospital itself is what gives no answer. Both must leave the list open, so that another
      // hospital can be tapped.
      if (how === 'fail') setFault('queryParameterInAddCard', 'fail')
      const list = await chooseHospital('海淀区', CLOSED)
      await app.pass(500)
      expect([shown(), form.form.hospital.ID, hospital()?.id]).toEqual([list, '', BEIJING])
    },
  )

  it('is made once by a hospital with virtual cards', async () => {
    const form = await openForm()
    const list = await chooseHospital('温州市', VIRTUAL)
    // The choice before has already made the card, with no number typed. Tapping the hospital
    // again must find that card and say so instead of making a second one.
    list.selectHospital(list.hospitals[0])
    await app.pass()
    expect(cardsOf(me(), VIRTUAL)).toHaveLength(1)
    expect([shown(), toast(), form.form.hospital.ID]).toEqual([
      list,
      '该医院的就诊卡已添加，无需重复添加',
      '',
    ])
  })
})

describe('who has no card', () => {
  // The ordered screen needs a card, so a popup comes up in its place. Confirming it leads to the
  // choice of a card, while the screen that was wanted is kept waiting.
  const openGate = async () => {
    app.router.go('medicineOrder')
    await answer(true)
    return app.go<PatientCardSelectController>('patient_card_select')
  }

  it('gets one at a hospital that makes them itself, and on to what was wanted', async () => {
    await start(VIRTUAL)
    ;(await openGate()).addCard()
    const form = await arrive<PatientCardAddController>()
    // The card is there on arrival, without a submit, so going back is enough to find it in the
    // choice.
    expect(form.isAdded).toBe(true)
    pressBack()
    await app.pass()
    const choice = shown<PatientCardSelectController>()
    expect([choice.isChoiceAwaited, choice.cards.length]).toEqual([true, 1])
    choice.selectCard(choice.cards[0])
    await answer(true)
    // The gate, the choice and the form leave no trace in the history: behind the wanted screen
    // lies the main tab where it all began.
    expect([app.router.name, app.router.behind]).toEqual(['medicineOrder', 'center->MAIN_TAB'])
  })

  it('sees that the hospital still checks it; what waited is forgotten', async () => {
    await start(SLOW)
    const choice = await openGate()
    expect([choice.cards, choice.hasTips]).toEqual([[], true])
    choice.addCard()
    const form = await arrive<PatientCardAddController>()
    form.form.card.NUM = '3300999001'
    form.submit()
    await app.pass()
    // A card still being checked cannot be used, so the waiting screen is given up and the list of
    // cards is shown instead, with the main tab behind it.
    expect(toast()).toContain('请在确认成功添加就诊卡以后再进行后续的业务操作！')
    expect([app.router.name, app.router.behind]).toEqual(['patient_card', 'center->MAIN_TAB'])
    pressBack()
    expect(app.router.name).toBe('home->MAIN_TAB')
    // A card that is there later does not take it up again.
    memory().set(MEMORY_CACHE.CURRENT_CARD_INFO, { USER_VS_ID: '1' })
    app.get('SelectCardDef').doFinashIfNeed()
    expect(app.router.name).toBe('home->MAIN_TAB')
  })

  // The list follows the form after a submit, and back from it must not reopen the form. An opener
  // may say where back leads through onBackFromList; without it the router has to find the same
  // page by itself.
  it.each<[string, Record<string, unknown>]>([
    ['that says where back leads', { onBackFromList: () => app.router.returnTo('queue') }],
    ['that does not, such as the reports of a hospital', {}],
  ])('gets back to the page %s, past the form', async (_, opened) => {
    await start(SLOW)
    app.router.go('queue')
    const form = await app.go<PatientCardAddController>('patient_card_add', opened)
    form.form.card.NUM = '3300999002'
    form.submit()
    await app.pass()
    expect(app.router.name).toBe('patient_card')
    pressBack()
    expect([app.router.name, app.router.behind]).toEqual(['queue', 'center->MAIN_TAB'])
  })
})

it('a typed card number goes with its patient', async () => {
  const form = (await openForm()).form
  form.card.NUM = '0010099002'
  // The change comes from the patient service while the form is merely held in a variable: the
  // form has to follow the current patient by itself.
  app.get('CustomPatientService').makeCurrent(patientRow(mother(), BEIJING), 'chosen')
  expect(form.card.NUM).toBe('')
})

it('a card is added for the patient whose cards are shown, and the next screen shows the current one', async () => {
  // The patient comes with the route and is not made the current one. The new card must therefore
  // go to this patient, while the card in use stays that of the current patient.
  const list = await app.go<PatientCardSelectController>('patient_card_select', { patient: { ...mother() } })
  list.addCard()
  const form = await arrive<PatientCardAddController>()
  form.form.setCardType({ ITEM_VALUE: 1, ITEM_NAME: '就诊卡' })
  form.form.card.NUM = '0010099002'
  form.submit()
  await app.pass()
  expect([cardsOf(mother(), BEIJING).length, cardInUse()]).toEqual([2, '0010026718'])
  expect(shown<PatientCardSelectController>().cards).toHaveLength(2)
  // Opened again from the main tab without a patient in the route, the list falls back to the
  // current one.
  app.router.go('center->MAIN_TAB')
  expect((await openList()).patient.OFTEN_NAME).toBe('陈思远')
})

it('the cards of the patient before are not offered to the next, however late they come', async () => {
  const list = await app.go<PatientCardSelectController>('patient_card_select')
  const send = globalThis.fetch
  // Holds back the reply by 500 ms, long enough for the patient to change in between.
  globalThis.fetch = async (input, init) => {
    const reply = await send(input, init)
    await new Promise((resolve) => setTimeout(resolve, 500))
    return reply
  }
  list.all.load()
  // Put back right after load has sent its request, so that only this one is slow. The next
  // patient's cards then arrive first and the old reply last, which is the order that could
  // overwrite them.
  globalThis.fetch = send
  app.get('CustomPatientService').makeCurrent(patientRow(mother(), BEIJING), 'chosen')
  // The old cards have to vanish with the change itself, before any reply for the next patient.
  expect(list.cards).toEqual([])
  await app.pass()
  // Outlasts the 500 ms, so the late reply has come in when the cards are compared.
  await app.pass(1000)
  expect(list.cards.map(({ CARD_NO }) => CARD_NO)).toEqual(['0010031905'])
})

it('who has given a card that the hospital still checks is not told that there is none', async () => {
  const list = await openList()
  const { HOSPITAL_ID } = list.cards.find((card) => checkOf(card) === 'pending')!
  // Makes the hospital of the pending card the current one. The picker then has no usable card to
  // offer, yet must say that one is being checked.
  app.get('CacheServiceBus').getStorageCache().apply('hospitalInfo', 'id', HOSPITAL_ID)
  const picker = await app.go<PatientCardSelectController>('patient_card_select')
  expect([picker.cards, picker.status.text]).toEqual([[], expect.stringContaining('正在验证中')])
  // Called on the service, past the screen, to let the hospital finish its check; the picker
  // therefore has to be loaded by hand to show the card.
  await app.get('PatientCardService').refreshTerminalData(picker.patient.USER_VS_ID!, () => {})
  await app.pass()
  picker.all.load()
  await app.pass()
  expect(picker.cards).toHaveLength(1)
})

it('a code that is held out is that of the current patient', async () => {
  const screen = await app.go<QrCodeController>('my_qr_code')
  await app.pass()
  const own = screen.images?.QRCODE
  app.get('CustomPatientService').makeCurrent(patientRow(mother(), BEIJING), 'chosen')
  // The old code must be gone at once, before the new one has arrived: otherwise the new name
  // would stand above the code of someone else.
  expect([screen.userInfo.name, screen.images]).toEqual(['李桂兰', null])
  await app.pass()
  expect([!!own, !!screen.images?.QRCODE, screen.images?.QRCODE === own]).toEqual([true, true, false])
})

describe('the list', () => {
  it('ends its refresh in any case, and shows what the hospitals have checked', async () => {
    const list = await openList()
    const pending = () => list.cards.filter((card) => checkOf(card) === 'pending').length
    expect(pending()).toBe(1)
    // A failed or refused refresh leaves the one pending card as it is, a successful one brings
    // the count to 0. The refreshing flag must be cleared in all three cases, or the screen would
    // go on showing a refresh.
    for (const [how, left] of [
      ['fail', 1],
      ['refuse', 1],
      [null, 0],
    ] as const) {
      setFault('refreshTerminalData', how)
      list.isRefreshing = true
      list.refresh()
      await app.pass()
      expect([list.isRefreshing, pending()]).toEqual([false, left])
    }
  })

  it.each([null, 'lose'] as const)('deletes the card in use once asked (answer: %s)', async (fault) => {
    const list = await openList()
    list.deleteCard(list.cards[0])
    // Neither a declined question nor a refusal by the server may remove a row, so five cards are
    // still there before the attempt that counts.
    await answer(false)
    setFault('deleteCard', 'refuse')
    list.deleteCard(list.cards[0])
    await answer(true)
    expect(list.cards).toHaveLength(5)
    setFault('deleteCard', fault)
    list.deleteCard(list.cards[0])
    await answer(true)
    await app.pass(1000)
    // When the card in use is deleted, another takes its place. This must also happen when the
    // card is gone but the reply was lost.
    expect([list.cards.length, cardInUse()]).toEqual([4, 'Q210100431'])
  })

  it('never opens an application for a card', async () => {
    // Added last, so that at(-1) finds it in the list. By checkOf, type -100 with status 2 is a
    // failed application.
    me().cards.push(demoCard(BEIJING, '', { CARD_TYPE: '-100', CARD_STATUS: 2 }))
    const list = await openList()
    list.editCard(list.cards.at(-1)!)
    expect(app.router.name).toBe('patient_card')
  })
})

it('a number that the hospital has turned down is not called saved when the new try did not arrive', async () => {
  const list = await openList()
  const [card] = list.cards
  // The page below saves the same number unchanged. That number is in the list already, so finding
  // it there after a failed request does not prove that the new try arrived; the turned-down
  // status has to count too.
  accounts.value[0].patients[0].cards.find(({ CARD_NO }) => CARD_NO === card.CARD_NO)!.CARD_STATUS = 3
  list.editCard(card)
  const page = await app.go<PatientCardEditController>('patient_card_edit')
  setFault('editCard', 'fail')
  page.save()
  await app.pass(1000)
  expect(shown()).toBe(page)
  expect(toast()).not.toBe('就诊卡已保存！')
})

it('a corrected number is in use at once; a refused one stays to be corrected', async () => {
  const list = await openList()
  list.editCard(list.cards[0])
  const page = await app.go<PatientCardEditController>('patient_card_edit')
  // A blank counts as empty, while 12 is not empty and fails the hospital's rule of ten digits.
  // Both must keep the same page open with the typed text still to be corrected.
  for (const [typed, message] of [
    [' ', '卡号不能为空！'],
    ['12', '卡号不正确：就诊卡号是卡片正面的10位数字'],
  ]) {
    page.newCardNo = typed
    page.save()
    await app.pass()
    expect([toast(), shown()]).toEqual([message, page])
  }
  page.newCardNo = '0010099003'
  page.save()
  await app.pass()
  // The cached card must carry the new number too, or other screens would go on using the old one.
  expect([app.router.name, cardInUse()]).toEqual(['patient_card', '0010099003'])
})

it('bills may be shown of another hospital, unless it is closed; the current one stays', async () => {
  // The two callbacks adapt the hospital screen to another purpose. beforeChoice holds the choice
  // until choose is called, here when the query succeeds, so a closed hospital is not taken.
  // onChosen then decides where to go.
  await app.go('patient_card_hospital', {
    form: new AddCardForm(hospital()),
    beforeChoice: ({ HOSPITAL_ID: hospitalID }: HospitalRow, choose: () => void) =>
      app.get('HttpServiceBus').connect({
        url: '/hospitalInform/action/HospitalinforActionC.jspx',
        params: { op: 'queryHospitalParam', hospitalID, paramName: 'showCard' },
        onSuccess: choose,
      }),
    onChosen: ({ HOSPITAL_ID }: HospitalRow) =>
      app.router.go('health_consultation_detail', { code: HOSPITAL_ID }),
  })
  const list = await chooseHospital('海淀区', CLOSED)
  expect([shown(), hospital()?.id]).toEqual([list, BEIJING])
  await chooseHospital('温州市', VIRTUAL)
  expect([app.router.opened('health_consultation_detail').code, hospital()?.id]).toEqual([VIRTUAL, BEIJING])
  // From the add form this hospital would have made a card on being chosen; with onChosen given,
  // looking at its bills must not.
  expect(cardsOf(me(), VIRTUAL)).toEqual([])
})

it('shows the code of the card that was tapped last, and whose it is', async () => {
  const screen = await app.go<PatientCardController>('patient_card')
  await app.pass()
  const send = globalThis.fetch
  let isFirst = true
  globalThis.fetch = async (input, init) => {
    const reply = await send(input, init)
    // Tested once a reply has come in, so the first reply to arrive is held for 500 ms and the one
    // for the second tap overtakes it. The late one must not put the first card back.
    if (isFirst) {
      isFirst = false
      await new Promise((resolve) => setTimeout(resolve, 500))
    }
    return reply
  }
  const [first, second] = screen.cards
  screen.showQrCode(first)
  screen.showQrCode(second)
  await app.pass(1000)
  expect(screen.qrOwner).toEqual(['陈思远', second.HOSPITAL_NAME, second.CARD_NO])
})
