/*
 * Applies each hospital's rules for patient cards when one is added, renumbered or removed. The
 * rules table decides which card types exist, whether the hospital makes a number itself and
 * whether a new card first waits for a check. A typed number is upper-cased, tested against its
 * type and against the cards of all accounts, and then written into the person's own list. Changes
 * to that list end in keepOneInUse, which sees to a default card at the hospital. The rest turns
 * rules, cards and codes into rows, texts and pictures.
 */
import { toSVG } from 'bwip-js/generic'
import { Refusal } from '../core/operations'
import { accounts, card, type DemoCard, type DemoPatient } from './accounts'
import { EXPERIENCE_HOSPITAL, hospitalOf } from './hospitals'
import { cardsAt } from './patients'
import { cardPicture } from './pictures'

interface CardType {
  ITEM_VALUE: string
  ITEM_NAME: string
  CARD_URL: string
  /**
   * Tested on the upper-cased number. The hint goes into the refusal when this fails, and into the
   * advice that cardParams gives.
   */
  pattern: RegExp
  hint: string
}

const visit: CardType = {
  ITEM_VALUE: '1',
  ITEM_NAME: '就诊卡',
  CARD_URL: '',
  pattern: /^\d{10}$/,
  hint: '就诊卡号是卡片正面的10位数字',
}
const insurance: CardType = {
  ITEM_VALUE: '2',
  ITEM_NAME: '社保卡',
  CARD_URL: cardPicture('社会保障卡', 'A12345678'),
  pattern: /^[A-Z]\d{8}$/i,
  hint: '社保卡号是1位字母加8位数字',
}
const child: CardType = {
  ITEM_VALUE: '3',
  ITEM_NAME: '儿童就诊手册',
  CARD_URL: cardPicture('儿童就诊手册', 'ET000123'),
  pattern: /^ET\d{6}$/i,
  hint: '手册编号是ET加6位数字',
}

interface CardRules {
  types: CardType[]
  /** It has no cards to hold: it makes a number itself. */
  isVirtual?: boolean
  /** The card has a code that a phone can read. */
  canScan?: boolean
  /** Somebody there looks at each new card first. */
  isSlow?: boolean
  note?: string
}

const rules: Record<string, CardRules> = {
  2101: { types: [visit, insurance], canScan: true },
  2201: { types: [visit], canScan: true },
  2202: { types: [visit], isSlow: true },
  2203: { types: [visit, child], note: '孩子没有就诊卡时，可凭出生证明到一楼服务台办理。' },
  2301: { types: [visit] },
  2401: { types: [], isVirtual: true },
  2501: { types: [visit, insurance] },
  2601: { types: [], isVirtual: true },
}
/**
 * An unlisted hospital gets an empty list of types, so addCard finds no type there and refuses.
 */
const rulesOf = (hospitalId = '') => rules[hospitalId] ?? { types: [] }

export const cardTypes = (hospitalId?: string) =>
  rulesOf(hospitalId).types.map(({ ITEM_VALUE, ITEM_NAME, CARD_URL }) => ({
    ITEM_VALUE,
    ITEM_NAME,
    CARD_URL,
  }))

export function cardParams(hospitalId?: string) {
  // The flags leave as the words "true" and "false", and a hospital without a note sends the text
  // "NULL".
  const { types, isVirtual = false, canScan = false, note = 'NULL' } = rulesOf(hospitalId)
  return {
    CARD_TYPE: String(isVirtual),
    SHOW_INPUT_BOX: String(!isVirtual),
    IS_SCAN_CODE: String(canScan),
    HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN:
      hospitalOf(hospitalId)?.params.HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN ?? 0,
    ADD_CARD_DESCRIPTION: isVirtual
      ? '本院使用电子就诊卡，无需办理实体卡。'
      : `${types.map(({ hint }) => hint).join('；')}。没有卡的患者请凭本人身份证到门诊大厅办理。`,
    CARD_SPECIAL_DESCRIPTION: note,
    MSG: '',
  }
}

/** Refuses a number that cannot be this person's. */
function checkNumber(person: DemoPatient, hospitalId: string, type: CardType | undefined, number: string) {
  if (!type) throw new Refusal('请选择卡类型！')
  // An electronic health card is applied for without one.
  if (!number) throw new Refusal('本院暂未开通电子健康卡')
  if (!type.pattern.test(number)) throw new Refusal(`卡号不正确：${type.hint}`)
  // The search covers the patients of all accounts but only cards of this hospital, so the same
  // number may exist at another one. Who holds it decides between the two refusals below.
  const owner = accounts.value
    .flatMap(({ patients }) => patients)
    .find(({ cards }) =>
      cards.some(({ HOSPITAL_ID, CARD_NO }) => HOSPITAL_ID === hospitalId && CARD_NO === number),
    )
  if (owner === person) throw new Refusal('这张就诊卡已经添加过了')
  if (owner) throw new Refusal('卡号与就诊者信息不符，请核对后重新输入')
}

/** A patient has always one card in use at a hospital, if any. */
function keepOneInUse(person: DemoPatient, hospitalId: string) {
  const here = cardsAt(person, hospitalId)
  // Does nothing if there is no card here or one is in use already. Otherwise the first in the
  // list takes over, which is how a first card gets its 1 although addCard enters it with 0.
  if (here.length && !here.some(({ IS_DEFAULT }) => IS_DEFAULT === 1)) here[0].IS_DEFAULT = 1
}

export function addCard(person: DemoPatient, hospitalId: string, typeCode: string, typed: string): DemoCard {
  if (hospitalId === EXPERIENCE_HOSPITAL) throw new Refusal('体验医院不能添加就诊卡')
  const { types, isVirtual, isSlow } = rulesOf(hospitalId)
  const more: Partial<DemoCard> = { IS_DEFAULT: 0, CARD_STATUS: isSlow ? 2 : 1 }
  // Upper case comes before the check, so that "et000123" is stored and compared as "ET000123" and
  // one card cannot be entered in two spellings.
  let number = typed.toUpperCase()
  if (isVirtual) {
    if (cardsAt(person, hospitalId).length) throw new Refusal('您在本院已有电子就诊卡，无需重复添加')
    // Hospital and person make up the number, "Q2401" and then the USER_VS_ID for example, so the
    // typed text and the type code are ignored here.
    number = `Q${hospitalId}${person.USER_VS_ID}`
    Object.assign(more, { CARD_TYPE: '0', CARD_NAME: '电子就诊卡' })
  } else {
    const type = types.find(({ ITEM_VALUE }) => ITEM_VALUE === typeCode)
    checkNumber(person, hospitalId, type, number)
    Object.assign(more, { CARD_TYPE: typeCode, CARD_NAME: type!.ITEM_NAME })
  }
  const added = card(hospitalId, number, more)
  person.cards.push(added)
  keepOneInUse(person, hospitalId)
  return added
}

/** For a patient who books without one. */
export function makeCard(person: DemoPatient, hospitalId: string) {
  const { types, isVirtual } = rulesOf(hospitalId)
  // The last ten digits of the clock's milliseconds fit the ten-digit pattern of the visit card,
  // which stands first at each listed hospital that has types.
  const number = String(Date.now()).slice(-10)
  return addCard(person, hospitalId, isVirtual ? '' : types[0].ITEM_VALUE, isVirtual ? '' : number)
}

export function changeNumber(person: DemoPatient, hospitalId: string, old: string, typed: string) {
  const found = person.cards.find((one) => one.HOSPITAL_ID === hospitalId && one.CARD_NO === old)
  if (!found) throw new Refusal('没有找到该就诊卡')
  if (found.CARD_TYPE === '0') throw new Refusal('电子就诊卡的卡号不能修改')
  const number = typed.toUpperCase()
  const type = rulesOf(hospitalId).types.find(({ ITEM_VALUE }) => ITEM_VALUE === found.CARD_TYPE)
  // The card still carries its old number at this point, so entering the same one again is refused
  // as already added.
  checkNumber(person, hospitalId, type, number)
  // Writing into the found object keeps its place in the person's list. The last object wins over
  // what comes from the old card: PATIENT_ID follows the new number, and a card that waited for a
  // check no longer does.
  Object.assign(found, card(hospitalId, number, { ...found, CARD_NO: number, CARD_SHOW: number }), {
    PATIENT_ID: `P${number}`,
    CARD_STATUS: 1,
  })
  keepOneInUse(person, hospitalId)
}

export function removeCard(person: DemoPatient, id?: string) {
  const at = person.cards.findIndex(({ SYS_PATIENT_ID }) => SYS_PATIENT_ID === id)
  if (at < 0) throw new Refusal('没有找到该就诊卡')
  // The hospital is read from the removed card, because the default may have gone with it and
  // another card there must take over.
  const [{ HOSPITAL_ID }] = person.cards.splice(at, 1)
  keepOneInUse(person, HOSPITAL_ID)
}

/** The hospitals have looked at what waited for them. */
export function finishChecks(person: DemoPatient) {
  for (const one of person.cards) if (one.CARD_STATUS === 2) one.CARD_STATUS = 1
  for (const { HOSPITAL_ID } of person.cards) keepOneInUse(person, HOSPITAL_ID)
}

export const cardRow = (one: DemoCard) => ({
  ...one,
  HOSPITAL_NAME: hospitalOf(one.HOSPITAL_ID)?.row.HOSPITAL_NAME ?? '',
})

/**
 * The markup has to be encoded, since a bare "#" would end the data URL as a fragment.
 */
const svg = (markup: string) => `data:image/svg+xml,${encodeURIComponent(markup)}`

/** What terminals and counters read, as pictures. */
export const codePictures = (text: string) => ({
  QRCODE: svg(toSVG({ bcid: 'qrcode', text, padding: 4 })),
  EANCODE: svg(toSVG({ bcid: 'code128', text, height: 16, padding: 4, includetext: true })),
})
