import type { Code } from '../../src/common/records'
import { pointOfHospital } from './surroundings'

/** How a hospital takes bookings; what it leaves out is as at most of them. */
interface BookingRules {
  about: string
  /** Nothing is paid in the app. */
  isPaidThere?: boolean
  /** Yuan, for the first card that it makes for a patient. */
  archiveFee?: number
  /** 0: a card must be chosen, its number cannot be typed. */
  CARDNO_TO_APPOINT?: 0 | 1
  /** "0": the patient chooses the card, none is chosen for them. */
  SELECT_FLAG?: '0' | '1'
  /** Makes a card with the booking; "input" asks for its password. */
  REMOTE_BUILD_CARD?: '' | 'true' | 'input'
  isMerging?: boolean
  /** Has fee lines inside a text. */
  hasFeeText?: boolean
  params?: Record<string, Code>
  /** What the page of a booking says besides. */
  page?: { MSG?: string; REG_FEE_REPLACE?: string; ACTIVITY_MSG?: string; FLAG?: 0 | 1 | 2 }
}

const { latitude, longitude } = pointOfHospital('2201')!
/** Who is that near to the hospital can check in. */
export const ARRIVAL = `${longitude},${latitude}-1000`

const ADDRESS_OF_CHILDREN = { PATIENT_ADDRESS_SWITCH: 1, idNo_Check: 1, BIRTH_NUMBER_SWITCH: 1 }

export const bookingRules: Record<string, BookingRules> = {
  1001: { about: '体验医院：只有体验就诊者可以预约，预约后提示仅供体验', isPaidThere: true },
  2101: {
    about:
      '预约时付款，可加购病历本；电子就诊卡另收建档费；65岁以上免一半费用；口腔科另有收费提示；成人约儿科时先询问',
    archiveFee: 5,
    params: {
      CREATE_CASEBOOK_FEE: '2.00',
      DISTRIBUTION_TYPE: '1',
      DISTRIBUTION_SCOPE_SWITCH: '1',
      EXTRA_PAY_TIP: '口腔科治疗费用需在诊室另行支付，以医生开单为准。',
      EXTRA_PAY_DEPT: '210115',
      TJ_CHILDREN_AGE: '18',
      TJ_CHILDREN_DEPT: '210112',
      CHILDREN_AGE_INFO: '您选择的是儿科，就诊者已成年，是否继续预约？',
    },
  },
  2201: {
    about: '没有就诊卡的患者可在线建卡，需填写密码和地址；可直接输入卡号；优惠并入应付金额；到院登录自动签到',
    archiveFee: 1,
    CARDNO_TO_APPOINT: 1,
    REMOTE_BUILD_CARD: 'input',
    isMerging: true,
    params: {
      BUILD_CARD_ADDRESS: '1',
      DISTRIBUTION_TYPE: '2',
      DISTRIBUTION_SCOPE_SWITCH: '1',
      IS_SIGN: '1',
      IS_TOHOSPITAL: '1',
      SIGN_RANGE: ARRIVAL,
    },
    page: { FLAG: 1, ACTIVITY_MSG: '线上预约立减1元' },
  },
  2202: {
    about: '科室分组显示；不自动选卡；预约和挂号前需验证就诊卡密码（任意6位数字）',
    SELECT_FLAG: '0',
    hasFeeText: true,
    params: { isVerifyMedicalCard: '1', isRegistCardPwd: '1' },
  },
  2203: {
    about: '儿童医院，不在线付款；没有身份证的孩子需填写出生证号和地址',
    isPaidThere: true,
    REMOTE_BUILD_CARD: 'true',
    params: { ...ADDRESS_OF_CHILDREN, APPOINT_PAY_WAY: '0', REGIST_PAY_WAY: '0', IS_SHOW_APT_FEE: '0' },
    page: { MSG: '14周岁以下的孩子须由监护人陪同就诊。' },
  },
  2301: { about: '未开通手机预约' },
  2401: { about: '使用电子就诊卡，预约时自动建卡', REMOTE_BUILD_CARD: 'true' },
  2501: {
    about: '骨科当日挂号须在医院2公里内；电子就诊卡需选择自费或医保；没有就诊卡时在线建卡',
    REMOTE_BUILD_CARD: 'true',
    params: {
      VIRTUAL_APPOINT_USER_TYPE: '1',
      SIGN_RANGE: '87.6135,43.8012-2000',
      LIMIT_ALERT: '您不在医院附近，骨科当日号仅限到院患者挂号。',
      RANGE_LIMIT_DEPT: '250108',
    },
    page: { REG_FEE_REPLACE: '医事服务费' },
  },
  2601: { about: '使用电子就诊卡，预约时自动建卡', REMOTE_BUILD_CARD: 'true', archiveFee: 2 },
}

const usual: Record<string, Code> = {
  APPOINT_PAY_WAY: '1',
  REGIST_PAY_WAY: '1',
  IS_SHOW_APT_FEE: '1',
  IS_SHOW_REG_FEE: '1',
  virtualCardType: '1',
  isVerifyMedicalCard: '0',
  VIRTUAL_APPOINT_USER_TYPE: '0',
  BIRTH_NUMBER_SWITCH: 0,
  PATIENT_ADDRESS_SWITCH: 0,
  idNo_Check: 0,
  BUILD_CARD_ADDRESS: '0',
  NET_HOS_QUERY_CARD_CASH: '0',
  DISTRIBUTION_TYPE: '0',
  DISTRIBUTION_SCOPE_SWITCH: '0',
}

export const rulesOf = (hospitalId = ''): Partial<BookingRules> => bookingRules[hospitalId] ?? {}

/** The settings that the app asks for before it books. */
export const bookingParams = (hospitalId?: string) => ({ ...usual, ...rulesOf(hospitalId).params })
