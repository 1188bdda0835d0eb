import type { FieldName } from '@/common/field_names'
import { now } from '@/common/dates'
import type { CityRecord, Code, CustomPatient } from '@/common/records'
import { type Region, regionText } from '@/common/region'
import { Live } from '@/screen_framework/scope'
import { CITY_DATA_4_CITY_PICKER } from '@/vumo_framework/widgets/cascade_list_picker/CITY_DATA_4_CITY_PICKER'
import type { PickerRow } from '@/vumo_framework/widgets/list_picker/VumoListPickerService'

/** What a hospital may ask of a patient beside name and number, and what it knows. */
export interface ExpandReply {
  /** Codes of what is asked for: 1 birth address, 2 living address, 3 occupation, 4 marriage, 5 a parent. */
  PATIENT_EXT_INFO?: Code | Code[]
  OCCUPATIONS_LIST?: { ITEM_NAME: string }[]
  /** Up to this age a parent is named; -1: never. */
  CHILDREN_AGE_SHOW?: Code
  EXPAND_INFO?: Partial<Record<string, string | number | null>>
}

const LEVELS = ['PROVINCE', 'CITY', 'PLACE']

const isTooLong = (text: string) => !text.trim() || text.length > 50

/** What a booking asks of a patient beside name and number. */
export class ExpandInfo extends Live {
  birthAddressFlag = false
  liveAddressFlag = false
  occupationFlag = false
  marriageFlag = false
  parentNameFlag = false

  birthRegion: Region = []
  liveRegion: Region = []
  LIVE_ADDRESS_TEXT = ''
  occupation = ''
  /** Without a list the occupation is typed. */
  pickerItems: PickerRow[] = []
  /** 1 married, 2 unmarried. */
  marriage: 1 | 2 | null = null
  parentName = ''

  /** `isRegGo`: a booking has sent the user here. */
  constructor(private readonly isRegGo: boolean) {
    super()
  }

  get isAsked() {
    const { birthAddressFlag, liveAddressFlag, occupationFlag, marriageFlag, parentNameFlag } = this
    return birthAddressFlag || liveAddressFlag || occupationFlag || marriageFlag || parentNameFlag
  }

  take(reply: ExpandReply, patient: CustomPatient, located?: CityRecord | null) {
    const { OCCUPATIONS_LIST, PATIENT_EXT_INFO, CHILDREN_AGE_SHOW } = reply
    const known = reply.EXPAND_INFO ?? {}
    const [ID_NO, DATE_OF_BIRTH] = [patient.ID_NO ?? '', patient.DATE_OF_BIRTH ?? '']
    const codes = this.isRegGo ? String(PATIENT_EXT_INFO ?? '') : ''
    // The number of an adult's card tells where they were born.
    const hasNumber = ID_NO.length > 15 && !ID_NO.startsWith('XNSF')
    this.birthAddressFlag = codes.includes('1') && !hasNumber
    this.liveAddressFlag = codes.includes('2')
    this.occupationFlag = codes.includes('3')
    this.marriageFlag = codes.includes('4')
    this.parentNameFlag = codes.includes('5')
    this.pickerItems = (OCCUPATIONS_LIST ?? []).map(({ ITEM_NAME }, value) => ({
      text: ITEM_NAME,
      value,
    }))

    if (CHILDREN_AGE_SHOW && DATE_OF_BIRTH.length > 4) {
      const age = now().year() - Number(DATE_OF_BIRTH.slice(0, 4))
      if (Number(CHILDREN_AGE_SHOW) < age) this.parentNameFlag = false
      else this.marriage = 2
    }
    this.marriage = ([1, 2] as const).find((code) => code === Number(known.MARRIAGE)) ?? this.marriage
    this.occupation = String(known.OCCUPATION ?? '')
    this.parentName = String(known.PARENT_NAME ?? '')
    this.LIVE_ADDRESS_TEXT = String(known.LIVE_ADDRESS_TEXT ?? '')
    this.birthRegion = hasNumber ? [] : regionIn(known, 'BIRTH')
    this.liveRegion = regionIn(known, 'LIVE')
    if (located && (this.birthAddressFlag || this.liveAddressFlag)) void this.preset(located)
  }

  /** Where the phone is stands for what nobody has said yet. */
  async preset({ PLACE_CODE, CITY_CODE }: CityRecord) {
    const region = await regionOf(PLACE_CODE || CITY_CODE).catch(() => [])
    if (this.birthAddressFlag && !this.birthRegion.length) this.birthRegion = region
    if (this.liveAddressFlag && !this.liveRegion.length) this.liveRegion = region
  }

  /** What is missing: key and text of a message, and its row where the text does not name it; of several the last one. */
  get refusal(): [key: string, text: string, field?: FieldName] | undefined {
    const checks: [boolean, string, string, FieldName?][] = [
      [
        this.liveAddressFlag && isTooLong(this.LIVE_ADDRESS_TEXT),
        'fillAddressTip',
        '请填写详细地址并且不要大于50个字。',
      ],
      this.pickerItems.length
        ? [this.occupationFlag && !this.occupation, 'pleaseSelectOccu', '请选择职业。']
        : [
            this.occupationFlag && isTooLong(this.occupation),
            'fillOccupationTip',
            '请填写职业信息并且不要大于50个字。',
          ],
      [this.marriageFlag && !this.marriage, 'isMarriedTip', '请选择是否结婚。', 'marriage'],
      [
        this.parentNameFlag && isTooLong(this.parentName),
        'fillParentsName',
        '请填写家长姓名并且不要大于50个字。',
      ],
    ]
    const [, key, text, field] = checks.filter(([isMissing]) => isMissing).pop() ?? []
    return key && text ? [key, text, field] : undefined
  }

  /** Both addresses as servers take them, with `missing` for what nobody has said. */
  addresses<Missing extends '' | null>(missing: Missing) {
    const [liveProvince, liveCity, livePlace] = this.liveRegion
    const [birthProvince, birthCity, birthPlace] = this.birthRegion
    const said = (text?: string | number) => (text ? String(text) : missing)
    return {
      PRESENT_ADDRESS: said(regionText(this.liveRegion)),
      LIVE_ADDRESS_TEXT: said(this.LIVE_ADDRESS_TEXT),
      LIVE_PROVINCE_CODE: said(liveProvince?.value),
      LIVE_PROVINCE_NAME: said(liveProvince?.text),
      LIVE_CITY_CODE: said(liveCity?.value),
      LIVE_CITY_NAME: said(liveCity?.text),
      LIVE_PLACE_CODE: said(livePlace?.value),
      LIVE_PLACE_NAME: said(livePlace?.text),
      BIRTH_ADDRESS: said(regionText(this.birthRegion)),
      BIRTH_PROVINCE_CODE: said(birthProvince?.value),
      BIRTH_PROVINCE_NAME: said(birthProvince?.text),
      BIRTH_CITY_CODE: said(birthCity?.value),
      BIRTH_CITY_NAME: said(birthCity?.text),
      BIRTH_PLACE_CODE: said(birthPlace?.value),
      BIRTH_PLACE_NAME: said(birthPlace?.text),
    }
  }

  /** As the server takes it; a living province of -1 says that nothing was asked for. */
  toSend(USER_VS_ID?: string) {
    if (!this.isAsked) return { USER_VS_ID, LIVE_PROVINCE_CODE: -1 }
    return {
      USER_VS_ID,
      ...this.addresses(null),
      MARRIAGE: this.marriage,
      OCCUPATION: this.occupation,
      PARENT_NAME: this.parentName,
    }
  }
}

function regionIn(known: NonNullable<ExpandReply['EXPAND_INFO']>, kind: 'BIRTH' | 'LIVE'): Region {
  const region: Region = []
  for (const level of LEVELS) {
    const [value, text] = [known[`${kind}_${level}_CODE`], known[`${kind}_${level}_NAME`]]
    if (!value || !text) break
    region.push({ value, text })
  }
  return region
}

/** With the names of the region table; none for a place that is not in it. */
async function regionOf(code: string): Promise<Region> {
  const { provinces, citys, areas } = await CITY_DATA_4_CITY_PICKER()
  const [province, city] = [code.slice(0, 2) + '0000', code.slice(0, 4) + '00']
  const rows = [
    provinces.find(({ value }) => value === province),
    citys[province]?.find(({ value }) => value === city),
    areas[city]?.find(({ value }) => value === code),
  ]
  return rows.filter((row) => row !== undefined)
}
