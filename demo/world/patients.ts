import { birthDateOf, isIdNo, sexOf } from '../../src/common/identity'
import { type Call, Refusal } from '../core/operations'
import { accounts, ownAccount, patient, type Account, type DemoPatient } from './accounts'
import { EXPERIENCE_HOSPITAL } from './hospitals'

export const PATIENT_LIMIT = 8

/** The cards that a patient can use at a hospital. */
export const cardsAt = ({ cards }: Pick<DemoPatient, 'cards'>, hospitalId?: string) =>
  cards.filter(({ HOSPITAL_ID, CARD_STATUS }) => HOSPITAL_ID === hospitalId && CARD_STATUS === 1)

/** A patient as the app gets it: the cards are those of one hospital, as JSON text. */
export function patientRow({ cards, ...person }: DemoPatient, hospitalId?: string) {
  const here = cardsAt({ cards }, hospitalId)
  const { CARD_NO = '', CARD_SHOW = '' } = here.find(({ IS_DEFAULT }) => IS_DEFAULT === 1) ?? {}
  return { ...person, CARD_NO, CARD_SHOW, DETIAL_LIST: here.length ? JSON.stringify(here) : 'null' }
}

/** Whom the account acts for at a hospital: the experience hospital has its own patient. */
export const selectedPatient = ({ patients }: Account, hospitalId?: string) =>
  patients.find((person) =>
    hospitalId === EXPERIENCE_HOSPITAL ? person.PATIENT_TYPE === 0 : person.IS_SELECTED === 1,
  )

export function selectPatient({ patients }: Account, chosen: DemoPatient) {
  for (const person of patients) person.IS_SELECTED = person === chosen ? 1 : 0
}

export function patientOf(patients: DemoPatient[], userVsId?: string) {
  const found = patients.find(({ USER_VS_ID }) => USER_VS_ID === userVsId)
  if (!found) throw new Refusal('没有找到该就诊者')
  return found
}

/** Whom a request is about: the app names the patient only in passing. */
export function personOf(call: Call) {
  const account = ownAccount(call)
  const { USER_VS_ID } = call.params
  const person = USER_VS_ID
    ? patientOf(account.patients, USER_VS_ID)
    : selectedPatient(account, call.params.hospitalID)
  if (!person) throw new Refusal('请先选择就诊者')
  return person
}

/** Adds a person to an account, which then acts for them if it had nobody yet. */
export function addPatient(account: Account, person: Partial<DemoPatient>) {
  const { ID_NO = '', IS_CHILD, OFTEN_NAME } = person
  const real = account.patients.filter(({ PATIENT_TYPE }) => PATIENT_TYPE === 1)
  if (!OFTEN_NAME?.trim()) throw new Refusal('姓名不能为空！')
  if (ID_NO ? !isIdNo(ID_NO) : Number(IS_CHILD) !== 1) throw new Refusal('请输入正确的身份证格式！')
  if (ID_NO && real.some((one) => one.ID_NO === ID_NO)) throw new Refusal('该就诊者已存在，请勿重复添加')
  if (real.length >= PATIENT_LIMIT && account.record.USER_TYPE !== '1')
    throw new Refusal('就诊者数目已达上限')
  const added = patient({
    ...person,
    USER_ID: account.record.USER_ID,
    DATE_OF_BIRTH: birthDateOf(ID_NO) || person.DATE_OF_BIRTH,
    SEX: sexOf(ID_NO) ?? person.SEX,
  })
  account.patients.push(added)
  if (!selectedPatient(account)) selectPatient(account, added)
  return added
}

/** Takes over what its owner has corrected; a verified name stays. */
export function correctPatient(person: DemoPatient, changes: Partial<DemoPatient>) {
  const { OFTEN_NAME, ID_NO = '', PHONE, SEX, DATE_OF_BIRTH } = changes
  const isNew = OFTEN_NAME !== person.OFTEN_NAME || ID_NO !== person.ID_NO
  if (isNew && [0, 1].includes(Number(person.FLAG))) throw new Refusal('实名认证通过后不能修改姓名和身份证号')
  if (!OFTEN_NAME?.trim()) throw new Refusal('姓名不能为空！')
  if (ID_NO !== person.ID_NO && !isIdNo(ID_NO)) throw new Refusal('请输入正确的身份证格式！')
  Object.assign(person, { OFTEN_NAME, ID_NO, PHONE, SEX, DATE_OF_BIRTH })
}

/** Whether somebody else already acts for the owner of an ID number. */
export const isKnownElsewhere = (account: Account, idNo?: string) =>
  accounts.value.some(
    (other) => other !== account && other.patients.some(({ ID_NO }) => ID_NO && ID_NO === idNo),
  )
