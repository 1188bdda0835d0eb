/*
 * Lists the areas that offer health cards, shows a patient's cards in one area, and tops a card
 * up. The card handlers first settle the area and the owner, each refused if unknown, and then
 * look for cards. A top-up only opens an order; the money reaches the card's purse when the order
 * is paid. The last operation gives the QR codes of hospital cards.
 */
import { type Call, operation, Refusal } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { codePictures } from '../world/cards'
import { areas, healthCardsOf, healthPurse, hospitalsIn, PLATFORM } from '../world/health_cards'
import { hospitalOf } from '../world/hospitals'
import { openOrder } from '../world/orders'
import { cardsAt, personOf } from '../world/patients'
import { payInto } from '../world/purses'
import { topUps } from '../world/recharges'
import { placeOf } from '../world/regions'

const CARDS = 'healthCard/action/HealthCardActionC.jspx'

/** The area knows people by what stands on their identity card. */
function ownerOf(call: Call) {
  const { PATIENT_NAME, ID_NO, PHONE_NUMBER } = call.params
  // Only patients of the user's own account are searched, and name, ID number and phone must all
  // match.
  const owner = ownAccount(call).patients.find(
    (one) => one.OFTEN_NAME === PATIENT_NAME && one.ID_NO === ID_NO && one.PHONE === PHONE_NUMBER,
  )
  if (!owner) throw new Refusal('姓名、身份证号与手机号不符')
  return owner
}
function areaOf({ params }: Call) {
  const area = areas.find(({ code }) => code === params.AREA_CODE)
  if (!area) throw new Refusal('该地区暂未开通健康卡')
  return area
}

operation(CARDS, 'queryHealthCardAreaInfo', () =>
  areas.map(({ code }) => ({ areaCode: code, areaName: placeOf(code).CITY_NAME })),
)

operation(
  CARDS,
  'queryHealthCardInfo',
  (call) => {
    const area = areaOf(call)
    const cardInfo = healthCardsOf(ownerOf(call), area)
    // Without cards the field is undefined rather than an empty list, so it drops out of the JSON.
    return {
      cardInfo: cardInfo.length ? cardInfo : undefined,
      functionStatus: area.functionStatus,
      tip: { tipInfo: area.tipInfo, supportHosList: hospitalsIn(area.code) },
    }
  },
  { login: true },
)

operation(
  CARDS,
  'healthCardPatientRecharge',
  (call) => {
    const { CARD_NO = '', AMOUNT } = call.params
    const owner = ownerOf(call)
    const area = areaOf(call)
    // The card must be among this owner's cards in this area, and the area must allow top-ups.
    const card = healthCardsOf(owner, area).find(({ cardNo }) => cardNo === CARD_NO)
    if (!card || !area.functionStatus.PATIENT_RECHARGE) throw new Refusal('该健康卡暂不支持充值')
    const amount = Number(AMOUNT)
    // Written as a negation so that NaN, from a missing or unreadable amount, is refused along
    // with 0 and less.
    if (!(amount > 0)) throw new Refusal('请输入正确的金额！')
    const order = openOrder({
      USER_ID: call.userId!,
      USER_VS_ID: owner.USER_VS_ID,
      HOSPITAL_ID: PLATFORM,
      amount,
      title: '健康卡充值',
      detail: `${owner.OFTEN_NAME} ${CARD_NO}`,
      // Runs on payment: it fills the purse and records the top-up. It reads order, so it must not
      // run before openOrder has returned.
      onPaid: () => {
        payInto(healthPurse(owner.USER_VS_ID, CARD_NO), amount)
        topUps.value.push({
          PATD_ID: `H${Date.now()}`,
          OUT_TRADE_NO: order.TRADE_NO,
          HOSPITAL_ID: PLATFORM,
          USER_VS_ID: owner.USER_VS_ID,
          ...{ CARD_NO, amount },
          paidAt: Date.now(),
        })
      },
    })
    return order.TRADE_NO
  },
  { login: true },
)

operation('center/action/CustomPatientAction.jspx', 'queryCardInform', (call) => {
  const { hospitalID } = call.params
  // A missing hospital or setting becomes NaN and counts as off, just like '0'.
  if (!Number(hospitalOf(hospitalID)?.params.HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN)) return []
  return cardsAt(personOf(call), hospitalID).map(({ CARD_NO = '' }) => ({
    QRCODE: codePictures(CARD_NO).QRCODE,
  }))
})
