import { isCode } from '@/common/flags'
import type { SlotChoice } from '@/modules/business/appointment/booking'
import type { Params } from '@/screen_framework/router'
import type { Code, CurrentUserRecord } from '@/common/records'

/** The screens of a login. */
export const LOGIN_SCREENS = ['login', 'regist_user', 'appointment_register', 'appointmentRegisterPassword']

/** They ask who has come by a code or a message. */
export const LINK_FORMS = [
  'extract_code_info',
  'extract_all_info',
  'doctor_patient_relation',
  'dept_patient_relation',
  'record_patient_idCard',
  'record_patient_number',
]

/** What somebody logs in for; it goes along with them through a registration. */
export interface LoginPurpose {
  /** The booking that waits to be confirmed. */
  booking?: SlotChoice
  /** The insurer's page that gets the user's data. */
  insuranceUrl?: string
  /** A screen that an entry from outside leads to. */
  target?: LoginTarget
}
export interface LoginTarget {
  /** It may have come with an address: what is no state leads home. */
  state: string
  record?: Params
  /** Whom it is about: they become the current patient first. */
  userVsId?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    login: LoginPurpose & {
      /** false: only who has an account may go on. */
      isShowRegist?: boolean
    }
    regist_user: LoginPurpose
    find_password: {
      phone?: string
      /** Leads to where the password was missing. */
      onChanged?: () => void
    }
  }
}

/** "0" password, "1" SMS code, "2" WeChat or QQ authorisation. */
export type LoginKind = '0' | '1' | '2'

/** A WeChat or QQ authorisation in use. */
export interface ThirdUserInfo {
  AUTHS_CODE?: string
  AUTHS_NAME?: string
  U_ID?: string
  AUTHS_SEX?: Code
  HEAD_IMG_URL?: string
  /** "0" WeChat, "1" QQ. */
  THIRD_LOGIN_TYPE?: string
  /** The code joined with the time of the login. */
  ENCRY_AUTHS_CODE?: string
  USER_ID?: string
  PHONE_NUMBER?: string
  IS_NEW_APP_USER?: Code
}

/** What a user logs in with; a login that the server handed over has none. */
export interface LoginCredentials extends ThirdUserInfo {
  user?: string
  pwd?: string
  pwdAndSalt?: string
  phone?: string
  checkCode?: string
  checkCodeAndSalt?: string
}

/** A message link of the messaging app. */
export interface WxParamObj {
  wxForward?: string
  /** What that state is opened with. */
  wxRecord?: Params
  wxUserId?: string
  wxUserVsId?: string
  wxUserSource?: string
  wxOpenId?: string
  /** 0 a patient of the experience hospital, 1 of a real one. */
  wxPatientType?: Code
  wxHospitalId?: string
  wxZenthMsgType?: string
  wxDeptCode?: string
  wxPushType?: string
}

/** An SMS report link. */
export interface SmParamObj {
  smHospitalId?: string
  smUserVsId?: string
  smUserId?: string
  smName?: string
}

/** The data of a message link's reply. */
export interface LinkReply {
  userData?: CurrentUserRecord
}

export interface OpenIdReply {
  loginUser?: CurrentUserRecord
}

/** What the patient-data pages register an account and its patient with. */
export interface NewPatient {
  PHONE_NUMBER?: string
  ID_NO?: string
  NAME?: string
  REGISTER_SOURCE?: Code
  OPEN_ID?: string
  CHECK_CODE?: string
  isCheckSecurityCode?: boolean
  DATE_OF_BIRTH?: string
  SEX?: Code
  IS_CHILD?: Code
  guideNum?: string
  isAutoInput?: Code
}

/** The account of the messaging service. */
export interface MessagingAccount {
  appkey: string
  yxUser: string
  yxToken: string
  userPetname?: string | null
  /** What the accounts of doctors begin with. */
  doctorAppId?: string
  /** When the app has asked for it. */
  askedAt?: number
}

/** Servers answer with an empty record, or the id 0, when they know nobody. */
export const isAccount = <T extends CurrentUserRecord>(record?: T | null): record is T =>
  !!record?.USER_ID && !isCode(record.USER_ID, 0)
