import type { Code, HospitalInfo, HospitalRow } from '@/common/records'
import { Live } from '@/screen_framework/scope'

/** How a hospital lets cards be added. */
export interface AddCardParams {
  /** It makes the cards itself: they are virtual. */
  CARD_TYPE?: unknown
  /** A number is asked for. */
  SHOW_INPUT_BOX?: unknown
  IS_SCAN_CODE?: unknown
  HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN?: unknown
  ADD_CARD_DESCRIPTION?: string
  CARD_SPECIAL_DESCRIPTION?: string
}

export interface CardType {
  ITEM_VALUE: Code
  ITEM_NAME: string
  /** A picture that shows where the number stands. */
  CARD_URL?: string
}

type Area = Pick<HospitalRow, 'PROVINCE_CODE' | 'PROVINCE_NAME' | 'CITY_CODE' | 'CITY_NAME'>
const DEFAULT_PICTURE = 'resource/images/center/default_card.png'
const noCard = () => ({ TYPE: '', NAME: '', CARD_URL: '', NUM: '' })

/** Where and which card is being added. */
export class AddCardForm extends Live {
  area: Area
  hospital: { ID: string; NAME: string }
  card = noCard()
  /** How the hospital lets cards be added, as it was known when it was chosen. */
  showInfo?: AddCardParams

  constructor(hospital: HospitalInfo | null) {
    super()
    const { provinceCode = '', provinceName = '', cityCode = '', cityName = '' } = hospital ?? {}
    this.area = {
      PROVINCE_CODE: provinceCode,
      PROVINCE_NAME: provinceName,
      CITY_CODE: cityCode,
      CITY_NAME: cityName,
    }
    this.hospital = { ID: hospital?.id ?? '', NAME: hospital?.name ?? '' }
  }

  /** The same city again changes nothing. */
  setCity(area: Area) {
    const { CITY_CODE, CITY_NAME, PROVINCE_NAME } = this.area
    const isSame =
      CITY_CODE === area.CITY_CODE && CITY_NAME === area.CITY_NAME && PROVINCE_NAME === area.PROVINCE_NAME
    if (isSame) return
    this.area = area
    this.setHospital('', '')
  }
  setHospital(ID: string, NAME: string, showInfo?: AddCardParams) {
    if (ID !== this.hospital.ID) Object.assign(this.card, noCard())
    this.hospital = { ID, NAME }
    this.showInfo = showInfo
  }
  setCardType({ ITEM_VALUE, ITEM_NAME, CARD_URL }: CardType) {
    const TYPE = String(ITEM_VALUE)
    const picture = CARD_URL || (TYPE === '1' ? DEFAULT_PICTURE : '')
    Object.assign(this.card, { TYPE, NAME: ITEM_NAME, CARD_URL: picture })
  }
}
