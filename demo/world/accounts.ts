/*
 * Keeps the demo accounts with their patients and cards, and finds them by phone, open id or user
 * id. The builders account, patient and card fill in defaults and let the caller's values override
 * them; firstAccounts uses them for the starting data, which store holds. On import, the module
 * also registers lookups that tell which patient or hospital a given value belongs to. Operations
 * reach an account through the finders or through ownAccount, which checks the caller first, while
 * logIn and forgetTokens keep the tokens filed under the account's USER_ID.
 */
import { isIdNo } from '../../src/common/identity'
import type { CardInfo, CurrentUserRecord, CustomPatient } from '../../src/common/records'
import { tellOwners } from '../core/belonging'
import { Refusal, store, tokens, type Call } from '../core/operations'
import { EXPERIENCE_HOSPITAL, hospitalOf } from './hospitals'

/**
 * A patient's card at one hospital; the same person may hold several, even at the same hospital.
 */
export interface DemoCard extends CardInfo {
  SYS_PATIENT_ID: string
  HOSPITAL_ID: string
  /** 1 usable, 2 still being checked, 3 refused. */
  CARD_STATUS: 1 | 2 | 3
}
/**
 * USER_VS_ID names the patient, USER_ID the account that the patient belongs to. The two must not
 * be mixed up, though both come from newId.
 */
export interface DemoPatient extends CustomPatient {
  USER_VS_ID: string
  cards: DemoCard[]
}
/**
 * Only record is handed out by logIn. Password, open ids and counters sit beside it, so they do
 * not travel with the login's answer.
 */
export interface Account {
  record: CurrentUserRecord & { USER_ID: string; PHONE_NUMBER: string }
  password: string
  patients: DemoPatient[]
  /** What logs the account in without a password: open ids and the ids of messaging accounts. */
  openIds: string[]
  /** The salted secrets that logged in by hand: an app that starts again sends the same one. */
  logins: Set<string>
  /** Wrong passwords in a row, and the time of the last one. */
  fails: number
  lastFail: number
  /** Not used for a long time: must log in by password. */
  dormant?: boolean
  /** Made by a hospital; its owner has to confirm it with an extraction code. */
  unconfirmed?: boolean
  /** A messaging account may be tied to it now: its phone was just proved. */
  mayBind?: boolean
  /** An account of the 12320 platform is tied to it. */
  binding12320?: boolean
}

/**
 * One counter for accounts and patients alike, so no number is given to both.
 */
let lastId = 0
/**
 * Counts up before use: the first id is 900001.
 */
export const newId = () => String(900000 + ++lastId)

/** An ID number of nobody: no place has this area code. */
export function idNumber(birth: string, serial: number) {
  // Six digits of area, eight of birth and three of serial make 17: 1986-04-12 with serial 31
  // gives 99900119860412031. A serial above 999 would make the number too long.
  const digits = `999001${birth.replace(/-/g, '')}${String(serial).padStart(3, '0')}`
  // Tries the eleven possible check characters and keeps the first that isIdNo accepts, so the
  // rule for them lives in one place. The exclamation mark asserts that one fits; with a malformed
  // birth date the result may be undefined.
  return [...'0123456789X'].map((last) => digits + last).find(isIdNo)!
}

/**
 * Counted from the current year, so a child in the starting data does not grow up as time passes:
 * 6 years and 05-20 give 2019-05-20 during 2025.
 */
const yearsAgo = (years: number, day: string) => `${new Date().getFullYear() - years}-${day}`

/**
 * The other ids derive from the hospital and the card number: 2101 and 0010026718 give the
 * SYS_PATIENT_ID 2101-0010026718 and the PATIENT_ID P0010026718. They come from the arguments, so
 * a CARD_NO passed in more would not change them.
 */
export const card = (HOSPITAL_ID: string, CARD_NO: string, more: Partial<DemoCard> = {}): DemoCard => ({
  SYS_PATIENT_ID: `${HOSPITAL_ID}-${CARD_NO}`,
  HOSPITAL_ID,
  CARD_STATUS: 1,
  PATIENT_ID: `P${CARD_NO}`,
  CARD_NO,
  CARD_SHOW: CARD_NO,
  CARD_TYPE: '1',
  CARD_NAME: '就诊卡',
  IS_DEFAULT: 1,
  ...more,
})

/** A patient as the platform keeps it; what is not given is that of an adult whose name is not verified yet. */
export function patient(person: Partial<DemoPatient>): DemoPatient {
  // Drawn ahead of the object because the substitute ID number is built from it. ID_NO stands
  // after the spread of person, or an empty one given there would win. A child without a number
  // gets XNSF and this id, an adult without one an empty string, and a given number is kept.
  const USER_VS_ID = newId()
  return {
    USER_VS_ID,
    SEX: 1,
    FLAG: 3,
    IS_CHILD: 0,
    IS_DEFAULT: 0,
    IS_SELECTED: 0,
    LAST_SELECT: 0,
    STATUS: 1,
    ROLE_CODE: '4',
    PATIENT_TYPE: 1,
    IMAGE_PATH: '',
    cards: [],
    ...person,
    // Children may come without an ID number; hospitals need one.
    ID_NO: person.ID_NO || (Number(person.IS_CHILD) === 1 ? `XNSF${USER_VS_ID}` : ''),
  }
}

/**
 * What account needs to know: a phone at least. Fields of Account given here replace the defaults,
 * whereas those of the record go into user.
 */
interface Description extends Partial<Omit<Account, 'record'>> {
  phone: string
  user?: CurrentUserRecord
}
export function account({ phone, user, patients = [], ...rest }: Description): Account {
  // Patients passed as arguments were built before this runs, so they hold lower ids than their
  // account.
  const USER_ID = newId()
  // Writes into the patients it was given, so one patient object cannot serve two accounts.
  for (const one of patients) one.USER_ID = USER_ID
  // The phone doubles as USER_CODE. The user's values come last and may replace any default, for
  // instance FLAG or USER_TYPE.
  const record = {
    USER_ID,
    USER_TYPE: '0',
    USER_CODE: phone,
    NAME: '',
    ID_NO: '',
    PHONE_NUMBER: phone,
    SEX: 1,
    FLAG: -1,
    HOSPITAL_ID: '',
    USER_HOSPITAL_LIST: [],
    HAS_VIS_RECORD: 0,
    IS_MDT_PATIENT: 0,
    MDT_AND_RPP: 'NONE',
    ...user,
  }
  // Lists and the set are created anew for each account, so none is shared. The spread comes last,
  // which lets the starting data set dormant, unconfirmed or a count of fails.
  return {
    record,
    password: 'demo123',
    openIds: [],
    logins: new Set(),
    fails: 0,
    lastFail: 0,
    patients,
    ...rest,
  }
}

function firstAccounts(): Account[] {
  // Must come before the first patient is built: starting over from 0 gives the same ids whenever
  // the starting data is made again.
  lastId = 0
  // The ID numbers kept in constants appear twice, in an account's record and in the patient who
  // is its owner, and have to be equal in both.
  const ownId = idNumber('1986-04-12', 31)
  // Kept out of idNumber on purpose of the data below: this child has a birth date but no ID
  // number, and so gets the substitute that patient makes.
  const childBirth = yearsAgo(6, '05-20')
  const askerId = idNumber('1992-08-16', 52)
  const writerId = idNumber('1990-05-21', 52)
  const grabberId = idNumber('1990-11-03', 42)
  const bookerId = idNumber('1987-02-11', 24)
  // Order decides the ids. The first account's five patients take 900001 to 900005 and the account
  // itself 900006, and its child without an ID number becomes XNSF900003. A patient or account
  // inserted in the middle shifts all ids after it.
  return [
    account({
      phone: '13800138000',
      openIds: ['demo-open-id'],
      user: {
        NAME: '陈思远',
        ID_NO: ownId,
        FLAG: 1,
        HOSPITAL_ID: '2101',
        USER_HOSPITAL_LIST: [{ HOSPITAL_ID: '2601', HOSPITAL_NAME: '成都锦禾医院' }],
        HAS_VIS_RECORD: 1,
        MDT_AND_RPP: 'BOTH',
      },
      patients: [
        patient({
          OFTEN_NAME: '陈思远',
          ID_NO: ownId,
          DATE_OF_BIRTH: '1986-04-12',
          PHONE: '13800138000',
          FLAG: 1,
          IS_DEFAULT: 1,
          IS_SELECTED: 1,
          cards: [
            card('2101', '0010026718'),
            card('2101', 'Q210100431', { CARD_TYPE: '0', CARD_NAME: '电子就诊卡', IS_DEFAULT: 0 }),
            card('2201', '3300815226'),
            card('2202', '3300817744', { CARD_STATUS: 2 }),
            card('2301', '6600412', { CARD_STATUS: 3 }),
          ],
        }),
        patient({
          OFTEN_NAME: '李桂兰',
          SEX: 2,
          ID_NO: idNumber('1955-11-03', 42),
          DATE_OF_BIRTH: '1955-11-03',
          PHONE: '13800138005',
          FLAG: 1,
          cards: [card('2101', '0010031905')],
        }),
        patient({
          OFTEN_NAME: '陈一诺',
          SEX: 2,
          DATE_OF_BIRTH: childBirth,
          PHONE: '13800138000',
          IS_CHILD: 1,
          cards: [card('2203', '3300920017')],
        }),
        patient({
          OFTEN_NAME: '周建平',
          ID_NO: idNumber('1957-07-18', 53),
          DATE_OF_BIRTH: '1957-07-18',
          PHONE: '13800138006',
          FLAG: 2,
        }),
        patient({
          OFTEN_NAME: '体验者',
          ID_NO: idNumber('1990-01-01', 11),
          DATE_OF_BIRTH: '1990-01-01',
          PHONE: '13800138000',
          FLAG: 1,
          PATIENT_TYPE: 0,
          cards: [card(EXPERIENCE_HOSPITAL, '1001000001')],
        }),
      ],
    }),
    account({
      phone: '13800138001',
      user: {
        NAME: '周若宁',
        SEX: 2,
        ID_NO: idNumber('1992-08-26', 64),
        FLAG: 1,
        DOCTOR_CODE: '2101011',
        DOCTOR_HOSPITAL_ID: '2101',
      },
    }),
    account({ phone: '13800138002', user: { NAME: '赵明川' }, fails: Infinity }),
    account({
      phone: '13800138003',
      user: { NAME: '孙晓棠', SEX: 2 },
      dormant: true,
      patients: [patient({ OFTEN_NAME: '孙晓棠', SEX: 2, PHONE: '13800138003', IS_SELECTED: 1 })],
    }),
    account({
      phone: '13800138004',
      user: { NAME: '吴念慈', SEX: 2, HOSPITAL_ID: '2101' },
      unconfirmed: true,
      patients: [
        patient({
          OFTEN_NAME: '吴念慈',
          SEX: 2,
          ID_NO: idNumber('1978-02-09', 86),
          DATE_OF_BIRTH: '1978-02-09',
          PHONE: '13800138004',
          IS_SELECTED: 1,
          cards: [card('2101', '0010045560')],
        }),
      ],
    }),
    account({ phone: '13800138008', user: { NAME: '超级用户', USER_TYPE: '1', HOSPITAL_ID: '2101' } }),
    account({ phone: '13800138009', user: { NAME: '系统管理员', USER_TYPE: '2', HOSPITAL_ID: '2101' } }),
    account({
      phone: '13800138005',
      user: { NAME: '郑晚晴', SEX: 2, ID_NO: grabberId, FLAG: 1, HOSPITAL_ID: '2101' },
      patients: [
        patient({
          OFTEN_NAME: '郑晚晴',
          SEX: 2,
          ID_NO: grabberId,
          DATE_OF_BIRTH: '1990-11-03',
          PHONE: '13800138005',
          FLAG: 1,
          IS_SELECTED: 1,
          cards: [card('2101', '0010052237')],
        }),
      ],
    }),
    account({
      phone: '13800138020',
      user: { NAME: '林晓枫', SEX: 2, HOSPITAL_ID: '2101' },
      patients: [
        patient({
          OFTEN_NAME: '林晓枫',
          SEX: 2,
          ID_NO: idNumber('1989-03-14', 22),
          DATE_OF_BIRTH: '1989-03-14',
          PHONE: '13800138020',
          FLAG: 1,
          IS_SELECTED: 1,
          cards: [card('2101', '0010052217')],
        }),
        patient({
          OFTEN_NAME: '林国栋',
          ID_NO: idNumber('1958-06-30', 37),
          DATE_OF_BIRTH: '1958-06-30',
          PHONE: '13800138021',
          FLAG: 1,
          cards: [card('2101', '0010052218')],
        }),
      ],
    }),
    // Writes to doctors and groups.
    account({
      phone: '13800138040',
      user: { NAME: '沈知夏', SEX: 2, ID_NO: writerId, FLAG: 1, HOSPITAL_ID: '2101' },
      patients: [
        patient({
          OFTEN_NAME: '沈知夏',
          SEX: 2,
          ID_NO: writerId,
          PHONE: '13800138040',
          FLAG: 1,
          IS_SELECTED: 1,
        }),
      ],
    }),
    account({
      phone: '13800138030',
      user: { NAME: '何佳宁', SEX: 2, ID_NO: askerId, FLAG: 1, HOSPITAL_ID: '2101' },
      patients: [
        patient({
          OFTEN_NAME: '何佳宁',
          SEX: 2,
          ID_NO: askerId,
          DATE_OF_BIRTH: '1992-08-16',
          PHONE: '13800138030',
          FLAG: 1,
          IS_SELECTED: 1,
          cards: [card('2101', '0010061140')],
        }),
      ],
    }),
    account({
      phone: '13800138045',
      user: { NAME: '宋知微', SEX: 2, HOSPITAL_ID: '2101' },
      patients: [
        patient({
          OFTEN_NAME: '宋知微',
          SEX: 2,
          ID_NO: idNumber('1985-09-21', 46),
          DATE_OF_BIRTH: '1985-09-21',
          PHONE: '13800138045',
          FLAG: 1,
          IS_SELECTED: 1,
          cards: [card('2101', '0010063358')],
        }),
      ],
    }),
    account({
      phone: '13800138050',
      user: { NAME: '罗锦书', SEX: 2, ID_NO: bookerId, FLAG: 1, HOSPITAL_ID: '2101' },
      patients: [
        patient({
          OFTEN_NAME: '罗锦书',
          SEX: 2,
          ID_NO: bookerId,
          DATE_OF_BIRTH: '1987-02-11',
          PHONE: '13800138050',
          FLAG: 1,
          IS_SELECTED: 1,
          cards: [card('2101', '0010071126')],
        }),
      ],
    }),
  ]
}

/**
 * Takes the function, not its result, so that the list can be built from scratch. Code below reads
 * accounts.value at each use and keeps no copy of the list.
 */
export const accounts = store(firstAccounts)

/**
 * Gathered anew at each call, so patients of accounts opened later are found as well.
 */
const people = () => accounts.value.flatMap(({ patients }) => patients)
const whoseIs = (isTheirs: (person: DemoPatient) => boolean) => people().filter(isTheirs)
// Each of these lookups returns a list: empty if nobody matches, and with several entries if, say,
// two accounts have a patient of the same name.
tellOwners('patient', (id) => whoseIs(({ USER_VS_ID }) => USER_VS_ID === id))
tellOwners('name', (name) => whoseIs(({ OFTEN_NAME }) => OFTEN_NAME === name))
tellOwners('idNumber', (number) => whoseIs(({ ID_NO }) => ID_NO === number))
// A card may be named by any of its three ids: 0010026718, P0010026718 and 2101-0010026718 all
// lead to the same card. The answer pairs the patient with that card's hospital, and a number in
// use at two hospitals gives two entries.
tellOwners('card', (number) =>
  people().flatMap(({ USER_VS_ID, cards }) =>
    cards
      .filter((one) => [one.CARD_NO, one.PATIENT_ID, one.SYS_PATIENT_ID].includes(number))
      .map(({ HOSPITAL_ID }) => ({ USER_VS_ID, HOSPITAL_ID })),
  ),
)
// A hospital belongs to itself; an unknown id belongs to nobody.
tellOwners('hospital', (HOSPITAL_ID) => (hospitalOf(HOSPITAL_ID) ? [{ HOSPITAL_ID }] : []))

/** 11 digits, however the number was typed. */
export const phoneOf = (typed = '') => typed.trim().replace(/^\+86/, '')

/**
 * The typed number is normalised before the comparison, so +8613800138000 finds 13800138000.
 * Without a phone an empty string is compared, which matches none of the starting accounts.
 */
export const accountByPhone = (phone?: string) =>
  accounts.value.find(({ record }) => record.PHONE_NUMBER === phoneOf(phone))

/**
 * The test for openId comes first, so a missing or empty one finds nobody.
 */
export const accountByOpenId = (openId?: string) =>
  accounts.value.find(({ openIds }) => openId && openIds.includes(openId))

const accountById = (userId?: string) => accounts.value.find(({ record }) => record.USER_ID === userId)

/**
 * For callers that cannot go on without the account: an unknown id ends in a refusal where the
 * finders give undefined. It does not compare the id with the caller; ownAccount does that.
 */
export function accountOf(userId?: string) {
  const found = accountById(userId)
  if (!found) throw new Refusal('账号不存在')
  return found
}

/** The account that the request speaks for; nobody gets to see another one's data. */
export function ownAccount({ userId }: Call, asked = userId) {
  // The order sets which message people see: not logged in, then someone else's data, then a login
  // whose account is gone. Without asked the caller's own id is taken, so the second test passes.
  // Just the last refusal carries a result code.
  if (!userId) throw new Refusal('请先登录')
  if (asked !== userId) throw new Refusal('无权查看其他账号的信息')
  const own = accountById(userId)
  if (!own) throw new Refusal('您的登录已失效，请重新登录', { resultCode: '0000502' })
  return own
}

/** Opens an account for a phone, or gives the one it has. */
export function accountFor(phone: string, more: Partial<Account> = {}) {
  const existing = accountByPhone(phone)
  // An existing account is returned as it is, and more is ignored. Values in more count for a new
  // account alone, where they may also replace the empty password.
  if (existing) return existing
  // No password logs in until one is set.
  accounts.value.push(account({ phone: phoneOf(phone), password: '', ...more }))
  // The account pushed just above, as nothing runs in between.
  return accounts.value.at(-1)!
}

/** Notes which app speaks for the account from now on, and gives the record that its login returns. */
export function logIn({ record }: Account, token?: string) {
  // A set for each account lets several apps stay logged in side by side, and a token that comes
  // again is held once. The first login creates the set. Without a token the earlier ones stay as
  // they are; dropping them is up to forgetTokens.
  if (token) tokens.value.set(record.USER_ID, (tokens.value.get(record.USER_ID) ?? new Set()).add(token))
  return record
}

/** For a login that shows no token: the check codes of its requests cannot be tested. */
export const forgetTokens = ({ record }: Account) => tokens.value.delete(record.USER_ID)
