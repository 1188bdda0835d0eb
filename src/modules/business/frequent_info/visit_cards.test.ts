import { setFault } from '@demo/core/operations'
import { accounts, card as demoCard } from '@demo/world/accounts'
import { beforeEach, describe, expect, it } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import { isVirtual } from '@/common/cards'
import type { CardInfo, HospitalInfo } from '@/common/records'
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
const [BEIJING, CLOSED, ONE_TYPE, SLOW, VIRTUAL] = ['2101', '2102', '2201', '2202', '2401']

let app: ReturnType<typeof startTestApp>
const memory = () => app.get('CacheServiceBus').getMemoryCache()
const hospital = () =>
  app.get('CacheServiceBus').getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
const cardInUse = () => memory().get<CardInfo>(MEMORY_CACHE.CURRENT_CARD_INFO)?.CARD_NO
const toast = () => app.get('Overlays').toast?.content
const shown = <S>() => app.router.shown?.scope as S
const [me, mother] = [() => accounts.value[0].patients[0], () => accounts.value[0].patients[1]]
const cardsOf = ({ cards }: ReturnType<typeof me>, at: string) =>
  cards.filter(({ HOSPITAL_ID }) => HOSPITAL_ID === at).map(({ CARD_NO }) => CARD_NO)

async function answer(isOk: boolean) {
  app.get('Overlays').popup?.close(isOk)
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
  app = startTestApp({ stored: { hospitalInfo } })
  await app.pass()
  memory().set(MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[0].record })
  memory().set(MEMORY_CACHE.IS_LOGIN, true)
  memory().set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, {})
  app.get('CustomPatientService').reloadCurrent(id, () => {})
  await app.pass()
  app.router.go('center->MAIN_TAB')
}
beforeEach(() => start())

const openList = () => app.go<PatientCardController>('patient_card')
/** From the list of cards, where another hospital can be chosen. */
async function openForm() {
  await openList()
  return app.go<PatientCardAddController>('patient_card_add')
}
async function chooseHospital(city: string, id: string) {
  const cities = await app.go<PatientCardCityController>('patient_card_city')
  cities.loadCitys(cities.provinces.findIndex(({ PROVINCE_NAME }) => PROVINCE_NAME === '全国'))
  cities.selectCity(cities.citys.find(({ CITY_NAME }) => CITY_NAME === city)!)
  const list = await app.go<PatientCardHospitalController>('patient_card_hospital')
  const row = () => list.hospitals.find((one) => one.HOSPITAL_ID === id)
  const group = list.hospitals.find((one) => list.isGroup(one))
  if (group) list.selectHospital(group)
  list.selectHospital(list.showHospital.find((one) => one.HOSPITAL_ID === id) ?? row()!)
  await app.pass()
  return list
}

it.each([
  [{ CARD_TYPE: '1', CARD_STATUS: 2 }, 'pending'],
  [{ CARD_TYPE: '1', CARD_STATUS: '3' }, 'failed'],
  [{ CARD_TYPE: '1', CARD_STATUS: 0 }, null],
  [{ CARD_TYPE: '-100', CARD_STATUS: '0' }, 'pending'],
  [{ CARD_TYPE: -100, CARD_STATUS: 2 }, 'failed'],
])('a card with %j is checked: %s', (fields, check) => {
  expect(checkOf({ SYS_PATIENT_ID: '1', HOSPITAL_ID: '1', HOSPITAL_NAME: '', ...fields })).toBe(check)
})
it.each([
  [{ CARD_TYPE: 0, CARD_NO: 'Q1' }, true],
  [{ CARD_TYPE: '1', CARD_NO: 'Q1' }, false],
  [{ CARD_TYPE: '0', CARD_NO: '1Q' }, false],
])('%j is virtual: %s', (card, expected) => expect(isVirtual(card)).toBe(expected))

describe('a new card', () => {
  it('stays on the form until its number is right; then it is there and the list is back', async () => {
    const form = await openForm()
    form.submit()
    expect(toast()).toBe('请选择卡类型！')
    const types = await app.go<PatientCardTypeController>('patient_card_type')
    types.select(types.types[0])
    await app.pass()
    form.submit()
    expect(toast()).toBe('卡号不能为空！')
    form.form.card.NUM = '0010031905'
    form.submit()
    await app.pass()
    expect([toast(), shown(), form.isSending]).toEqual([
      '卡号与就诊者信息不符，请核对后重新输入',
      form,
      false,
    ])

    form.form.card.NUM = '0010099001'
    form.submit()
    form.submit()
    await app.pass()
    expect(app.router.name).toBe('patient_card')
    expect(shown<PatientCardController>().cards.map(({ CARD_NO }) => CARD_NO)).toContain('0010099001')
  })

  it('can be of another hospital, whose types and rules hold; the current hospital stays', async () => {
    const form = await openForm()
    form.form.setCardType({ ITEM_VALUE: 2, ITEM_NAME: '社保卡' })
    await chooseHospital('杭州市', ONE_TYPE)
    expect(shown()).toBe(form)
    expect([form.form.hospital.ID, form.form.card.TYPE, form.iconIsShow]).toEqual([ONE_TYPE, '1', false])
    form.form.card.NUM = '3300999001'
    form.submit()
    await app.pass()
    expect(cardsOf(me(), ONE_TYPE)).toContain('3300999001')
    expect([hospital()?.id, cardInUse()]).toEqual([BEIJING, '0010026718'])
  })

  it.each(['closed', 'fail'] as const)(
    'at a hospital that does not answer (%s) changes nothing',
    async (how) => {
      const form = await openForm()
      if (how === 'fail') setFault('queryParameterInAddCard', 'fail')
      const list = await chooseHospital('海淀区', CLOSED)
      await app.pass(500)
      expect([shown(), form.form.hospital.ID, hospital()?.id]).toEqual([list, '', BEIJING])
    },
  )

  it('is made once by a hospital with virtual cards', async () => {
    const form = await openForm()
    const list = await chooseHospital('温州市', VIRTUAL)
    list.selectHospital(list.hospitals[0])
    await app.pass()
    expect(cardsOf(me(), VIRTUAL)).toHaveLength(1)
    expect([shown(), toast(), form.form.hospital.ID]).toEqual([list, '就诊卡添加成功', ''])
  })
})

describe('who has no card', () => {
  const openGate = async () => {
    app.router.go('medicineOrder')
    await answer(true)
    return app.go<PatientCardSelectController>('patient_card_select')
  }

  it('gets one at a hospital that makes them itself, and on to what was wanted', async () => {
    await start(VIRTUAL)
    await openGate()
    const form = await app.go<PatientCardAddController>('patient_card_add')
    expect(form.isAdded).toBe(true)
    form.back()
    await app.pass()
    const choice = shown<PatientCardSelectController>()
    expect([choice.isChoiceAwaited, choice.cards.length]).toEqual([true, 1])
    choice.selectCard(choice.cards[0])
    await answer(true)
    expect([app.router.name, app.router.behind]).toEqual(['medicineOrder', 'center->MAIN_TAB'])
  })

  it('sees that the hospital still checks it; what waited is forgotten', async () => {
    await start(SLOW)
    await openGate()
    const form = await app.go<PatientCardAddController>('patient_card_add')
    form.form.card.NUM = '3300999001'
    form.submit()
    await app.pass()
    expect(toast()).toContain('请在确认成功添加就诊卡以后再进行后续的业务操作！')
    expect([app.router.name, app.router.behind]).toEqual(['patient_card', 'center->MAIN_TAB'])
    expect(app.get('SelectCardDef').isFromFiler).toBe(false)
    shown<PatientCardController>().back()
    expect(app.router.name).toBe('home->MAIN_TAB')
  })

  it('gets back to the booking page, past the form', async () => {
    await start(SLOW)
    const service = app.get('PatientCardService')
    app.router.go('queue')
    Object.assign(service, { fromSource: 'fromAppoint', fromAppoint: true })
    const form = await app.go<PatientCardAddController>('patient_card_add')
    form.form.card.NUM = '3300999002'
    form.submit()
    await app.pass()
    shown<PatientCardController>().back()
    expect(app.router.name).toBe('queue')
    expect([service.fromSource, service.fromAppoint]).toEqual([undefined, true])
  })
})

it('a card is added for the patient whose cards are shown, and the next screen shows the current one', async () => {
  app.get('PatientCardService').selectUserInfo = { ...mother() }
  await app.go('patient_card_select')
  const form = await app.go<PatientCardAddController>('patient_card_add')
  form.form.setCardType({ ITEM_VALUE: 1, ITEM_NAME: '就诊卡' })
  form.form.card.NUM = '0010099002'
  form.submit()
  await app.pass()
  expect([cardsOf(mother(), BEIJING).length, cardInUse()]).toEqual([2, '0010026718'])
  expect(shown<PatientCardSelectController>().cards).toHaveLength(2)
  app.router.go('center->MAIN_TAB')
  expect((await openList()).patient.OFTEN_NAME).toBe('陈思远')
})

describe('the list', () => {
  it('ends its refresh in any case, and shows what the hospitals have checked', async () => {
    const list = await openList()
    const pending = () => list.cards.filter((card) => checkOf(card) === 'pending').length
    expect(pending()).toBe(1)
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

  it('deletes the card in use after a question; another one is in use then', async () => {
    const list = await openList()
    list.deleteCard(list.cards[0])
    await answer(false)
    setFault('deleteCard', 'refuse')
    list.deleteCard(list.cards[0])
    await answer(true)
    expect(list.cards).toHaveLength(5)
    setFault('deleteCard', null)
    list.deleteCard(list.cards[0])
    await answer(true)
    expect([list.cards.length, cardInUse()]).toEqual([4, 'Q210100431'])
  })

  it('never opens an application for a card', async () => {
    me().cards.push(demoCard(BEIJING, '', { CARD_TYPE: '-100', CARD_STATUS: 2 }))
    const list = await openList()
    list.editCard(list.cards.at(-1)!)
    expect(app.router.name).toBe('patient_card')
  })
})

it('a corrected number is in use at once; a refused one stays to be corrected', async () => {
  const list = await openList()
  list.editCard(list.cards[0])
  const page = await app.go<PatientCardEditController>('patient_card_edit')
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
  expect([app.router.name, cardInUse()]).toEqual(['patient_card', '0010099003'])
})

it.each([
  ['clinicPaid', 'ClinicPaidService', 'popupHospitalId'],
  ['inpatient_general', 'InpatientGeneralService', 'changeHospitalId'],
] as const)('for %s another hospital is chosen, and the current one stays', async (page, service, field) => {
  Object.assign(app.get('PatientCardService'), {
    fromOtherRoute: page,
    scopeAdd: new AddCardForm(hospital()),
  })
  const list = await chooseHospital('海淀区', CLOSED)
  expect([shown(), hospital()?.id]).toEqual([list, BEIJING])
  await chooseHospital('温州市', VIRTUAL)
  expect([app.router.name, hospital()?.id]).toEqual([page, BEIJING])
  expect(app.get(service)).toMatchObject({ [field]: VIRTUAL })
  expect(cardsOf(me(), VIRTUAL)).toEqual([])
})
