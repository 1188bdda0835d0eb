import type { CardInfo, Code } from '@/common/records'
import type { VumoI18nService } from '@/vumo_framework/VumoI18nService'

/** A card in the list of all hospitals. */
export interface CardRow extends CardInfo {
  SYS_PATIENT_ID: string
  HOSPITAL_ID: string
  HOSPITAL_NAME: string
  CARD_STATUS?: Code
}

/** An application for a card: it can only be removed. */
export const isApplication = ({ CARD_TYPE }: CardInfo) => String(CARD_TYPE) === '-100'

/** What the hospital's check of a card has come to; null: nothing stands against it. */
export function checkOf(card: CardRow): 'pending' | 'failed' | null {
  const [pending, failed] = isApplication(card) ? ['0', '2'] : ['2', '3']
  const status = String(card.CARD_STATUS)
  if (status === pending) return 'pending'
  return status === failed ? 'failed' : null
}

const preTips =
  '就诊卡是医院存储您就诊卡资料的磁性卡，是您与医院挂号，付款等交互的唯一实体凭据（某些地区可由医保卡代替），由于医疗的特殊和保密性需要，'
const afterTips =
  '每家医院的就诊卡不通用。为保证您的挂号等操作的顺利进行，请正确填选您正在使用的就诊卡。没有就诊卡的患者，请到您就诊的医院凭个人身份证办理就诊卡。'

/** What a visit card is. */
export const cardTips = (i18n: VumoI18nService) =>
  i18n.get('patient_card.preTips', preTips) + i18n.get('patient_card.afterTips', afterTips)
