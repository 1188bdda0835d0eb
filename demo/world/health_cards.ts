/*
 * Works out the regional health cards that a patient holds and serves a page that tells which area
 * has which. Nothing here is stored: `healthCardsOf` makes the cards anew on each call from the
 * table of areas and the patient's own data. The number that it makes for a card goes into the key
 * of `healthPurse`, under which the balance is looked up.
 */
import type { HealthCardRecord } from '../../src/modules/business/healthCard/HealthCardService'
import { page } from '../core/pages'
import type { DemoPatient } from './accounts'
import { hospitals } from './hospitals'
import { balanceOf } from './purses'
import { placeOf } from './regions'

/** The platform itself, for which the money of health cards is paid. */
export const PLATFORM = '100000'

interface Area {
  code: string
  about: string
  /** What the area's service offers; 1 is on. */
  functionStatus: { PATIENT_QUERY: 0 | 1; PATIENT_RECHARGE: 0 | 1; PATIENT_RETURN: 0 | 1 }
  tipInfo: string
  /** Each card by the name that stands on it. */
  cards: string[]
}

export const areas: Area[] = [
  {
    code: '330100',
    about: '两张卡，可以查询和充值',
    functionStatus: { PATIENT_QUERY: 1, PATIENT_RECHARGE: 1, PATIENT_RETURN: 0 },
    tipInfo: '杭州市健康卡可在下列医院挂号、缴费和取药，余额全市通用。',
    cards: ['杭州市民健康卡', '学生健康卡'],
  },
  {
    code: '330200',
    about: '只能查询',
    functionStatus: { PATIENT_QUERY: 1, PATIENT_RECHARGE: 0, PATIENT_RETURN: 0 },
    tipInfo: '宁波市健康卡暂不支持手机充值，请到医院窗口办理。',
    cards: ['宁波健康卡'],
  },
  {
    code: '330300',
    about: '没有健康卡',
    functionStatus: { PATIENT_QUERY: 1, PATIENT_RECHARGE: 1, PATIENT_RETURN: 0 },
    tipInfo: '',
    cards: [],
  },
]

/**
 * Whoever changes a card's balance must build the key here with the same user and card number; any
 * other pair names another purse.
 */
export const healthPurse = (userVsId: string, number = '') => `health ${userVsId} ${number}`

/**
 * Compares the whole city code and looks through `hospitals` alone, so clinics are not listed.
 */
export const hospitalsIn = (code: string) =>
  hospitals
    .filter(({ row }) => row.CITY_CODE === code)
    .map(({ row }) => ({ hospitalName: row.HOSPITAL_NAME, address: row.MAILING_ADDRESS }))

/** Children have no card of their own yet. */
export const healthCardsOf = (person: DemoPatient, { code, cards }: Area): HealthCardRecord[] =>
  (person.IS_CHILD ? [] : cards).map((cardName, index) => {
    // Area, person and position make the number: the second card of a user V1 in 330100 is
    // 330100V10002. Reordering `cards` would give a card the number, and with it the balance, of
    // another.
    const cardNo = `${code}${person.USER_VS_ID}000${index + 1}`
    const balance = balanceOf(healthPurse(person.USER_VS_ID, cardNo))
    return {
      ...{ cardNo, cardName, cardType: index + 1 },
      idCardNo: person.ID_NO,
      patientName: person.OFTEN_NAME,
      platformBalance: balance.toFixed(2),
      details: hospitalsIn(code).map(({ hospitalName }) => ({ hospitalName, balance: '0.00' })),
    }
  })

page(
  '/demo/health_cards',
  () =>
    `<p>从 <a href="/demo/entries">公众号的“区域健康卡”和“电子健康卡”</a> 进入。成人就诊者在下列地区有健康卡，儿童没有；
    温州松屿眼科医院还开通了电子健康卡。</p>
    <ul>${areas.map(({ code, about }) => `<li>${placeOf(code).CITY_NAME}：${about}</li>`).join('')}</ul>`,
  '健康卡',
)
