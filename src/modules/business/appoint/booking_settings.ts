import type { Code } from '@/common/records'

/** Settings that say how a hospital takes bookings, in the order in which it is asked for them. */
const SETTINGS = [
  'isVerifyMedicalCard',
  'IS_SHOW_APT_FEE',
  'IS_SHOW_REG_FEE',
  'virtualCardType',
  'BIRTH_NUMBER_SWITCH',
  'PATIENT_ADDRESS_SWITCH',
  'idNo_Check',
  'CREATE_CASEBOOK_FEE',
  'APPOINT_PAY_WAY',
  'REGIST_PAY_WAY',
  'VIRTUAL_APPOINT_USER_TYPE',
  'TJ_CHILDREN_AGE',
  'TJ_CHILDREN_DEPT',
  'CHILDREN_AGE_INFO',
  'SIGN_RANGE',
  'LIMIT_ALERT',
  'RANGE_LIMIT_DEPT',
  'BUILD_CARD_ADDRESS',
  'EXTRA_PAY_TIP',
  'EXTRA_PAY_DEPT',
  'NET_HOS_QUERY_CARD_CASH',
  'DISTRIBUTION_TYPE',
  'DISTRIBUTION_SCOPE_SWITCH',
] as const
type Setting = (typeof SETTINGS)[number]
export type Settings = Partial<Record<Setting, Code>>

/** The rules that bookings may have, each with the settings that it reads. */
const RULES = {
  /** A free number shows no price. */
  hidesFreeAppointment: ['IS_SHOW_APT_FEE'],
  hidesFreeRegistration: ['IS_SHOW_REG_FEE'],
  /** The hospital takes money in the app. */
  paysAppointment: ['APPOINT_PAY_WAY'],
  paysRegistration: ['REGIST_PAY_WAY'],
  casebook: ['CREATE_CASEBOOK_FEE'],
  virtualCards: ['virtualCardType'],
  newCardAddress: ['BUILD_CARD_ADDRESS'],
  cardPassword: ['isVerifyMedicalCard'],
  /** Who pays for a visit with an electronic card. */
  costBearer: ['VIRTUAL_APPOINT_USER_TYPE'],
  birthNumber: ['BIRTH_NUMBER_SWITCH'],
  addresses: ['PATIENT_ADDRESS_SWITCH', 'idNo_Check'],
  childrenNotice: ['TJ_CHILDREN_AGE', 'TJ_CHILDREN_DEPT', 'CHILDREN_AGE_INFO'],
  extraPayNotice: ['EXTRA_PAY_TIP', 'EXTRA_PAY_DEPT'],
  /** Only who is near may register. */
  distance: ['SIGN_RANGE', 'LIMIT_ALERT', 'RANGE_LIMIT_DEPT'],
  delivery: ['DISTRIBUTION_TYPE', 'DISTRIBUTION_SCOPE_SWITCH'],
  cardBalanceNotice: ['NET_HOS_QUERY_CARD_CASH'],
} as const satisfies Record<string, readonly Setting[]>
type Rule = keyof typeof RULES

/** Which rules hold for one way of booking: a new rule has to be decided on for each. */
export type BookingRules = Readonly<Record<Rule, boolean>>

/** As the server takes the names. */
export const settingsOf = (rules: BookingRules) => {
  const held = (Object.keys(RULES) as Rule[]).filter((rule) => rules[rule])
  const needed = new Set<Setting>(held.flatMap((rule) => [...RULES[rule]]))
  return SETTINGS.filter((name) => needed.has(name)).join(',')
}

/** What a rule may read: nothing where it does not hold. */
export const readingsOf = <R extends Rule>(rule: R, rules: BookingRules, settings: Settings) =>
  (rules[rule] ? settings : {}) as Pick<Settings, (typeof RULES)[R][number]>
export type { Rule }
