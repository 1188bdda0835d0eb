/*
 * Lets users list, add, change and delete the hospital cards of the patients on their own account,
 * and fetch a card's code pictures. Each request first finds the patient through the caller's
 * account, then leaves the change to the cards module or edits the card objects directly. Card
 * type and parameter requests depend on the hospital alone.
 */
import { type Call, operation, Refusal, reply } from '../core/operations'
import { ownAccount } from '../world/accounts'
import {
  addCard,
  cardParams,
  cardRow,
  cardTypes,
  changeNumber,
  codePictures,
  finishChecks,
  removeCard,
} from '../world/cards'
import { cardsAt, patientOf } from '../world/patients'
import { openHospital } from './hospitals'

const PATIENT = 'center/action/CustomPatientAction.jspx'
/**
 * Searches only the patients of the caller's account. The default also applies when undefined is
 * passed, so a call without USER_VS_ID falls back to userVsId.
 */
const asked = (call: Call, userVsId = call.params.userVsId) => patientOf(ownAccount(call).patients, userVsId)

operation(PATIENT, 'queryAllCard', (call) => asked(call).cards.map(cardRow))
operation(PATIENT, 'refreshTerminalData', (call) => finishChecks(asked(call)))

operation(PATIENT, 'queryCardList', (call) => {
  const { USER_VS_ID, hospitalId } = call.params
  return cardsAt(asked(call, USER_VS_ID), hospitalId)
})

operation(PATIENT, 'updateCardByUserVsId', (call) => {
  const { cardNo, hospitalId } = call.params
  const here = cardsAt(asked(call), hospitalId)
  // Tested before the loop, because an unknown number would otherwise clear the default from all
  // the cards listed here.
  if (!here.some(({ CARD_NO }) => CARD_NO === cardNo)) throw new Refusal('没有找到该就诊卡')
  // Writes to the objects that cardsAt returned, touching this patient's cards at this hospital
  // only.
  for (const card of here) card.IS_DEFAULT = card.CARD_NO === cardNo ? 1 : 0
})

operation(PATIENT, 'queryParameterInAddCard', ({ params }) => {
  openHospital(params.hospitalId)
  return cardParams(params.hospitalId)
})
operation(PATIENT, 'queryCardType', ({ params }) => cardTypes(params.hospitalId))

operation(
  PATIENT,
  'addCard',
  (call) => {
    const { hospitalId = '', cardType = '', cardNo = '' } = call.params
    // A CARD_STATUS other than 1 is still a success for the request: the card is submitted, and
    // SUCCESS_FLAG 'FALSE' says that it awaits the hospital's check.
    const isChecked = addCard(asked(call), hospitalId, cardType, cardNo).CARD_STATUS === 1
    return reply({
      message: isChecked ? '就诊卡添加成功' : '就诊卡已提交，医院正在验证。',
      data: { SUCCESS_FLAG: isChecked ? 'TRUE' : 'FALSE' },
    })
  },
  { isMixed: true },
)

operation(
  PATIENT,
  'editCard',
  (call) => {
    const { hospitalId = '', oldCardNo = '', newCardNo = '' } = call.params
    changeNumber(asked(call), hospitalId, oldCardNo, newCardNo)
    return reply({ message: '就诊卡修改成功' })
  },
  { isMixed: true },
)

operation(PATIENT, 'deleteCard', (call) => {
  const id = call.params.SYS_PATIENT_ID
  // The request names a card but no patient, so the owner is looked up among the caller's
  // patients. A card of another account is refused like one that does not exist.
  const owner = ownAccount(call).patients.find(({ cards }) =>
    cards.some(({ SYS_PATIENT_ID }) => SYS_PATIENT_ID === id),
  )
  if (!owner) throw new Refusal('没有找到该就诊卡')
  removeCard(owner, id)
  return reply({ message: '就诊卡已删除' })
})

/** The code carries the patient's number at the hospital, or who they are. */
operation('center/action/QrcodeAction.jspx', 'queryQrcode', (call) => {
  const account = ownAccount(call)
  const { patientId, hospitaId } = call.params
  const card = account.patients
    .flatMap(({ cards }) => cards)
    .find((one) => one.PATIENT_ID === patientId && one.HOSPITAL_ID === hospitaId)
  // Only a patientId that was given and matches no card is refused. Without one, the code falls
  // back to 'HV' followed by the user's id.
  if (patientId && !card) throw new Refusal('没有找到该就诊卡')
  return codePictures(card?.CARD_NO ?? `HV${account.record.USER_ID}`)
})
