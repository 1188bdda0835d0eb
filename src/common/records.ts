import type { LaunchParam } from '@/app/launch_params'
import type { LetterGroup } from './letters'

/** Records that the whole app shares, with the server's own field names. Codes come as digit texts or numbers. */
export type Code = string | number

/** The logged-in account. */
export interface CurrentUserRecord {
  USER_ID?: string
  /** 0 ordinary account, 1 super user, 2 administrator. */
  USER_TYPE?: Code
  USER_CODE?: string
  NAME?: string
  ID_NO?: string
  PHONE_NUMBER?: string
  SEX?: Code
  BIRTHDAY?: string
  FLAG?: Code
  HOSPITAL_ID?: string
  USER_HOSPITAL_LIST?: { HOSPITAL_ID: string; HOSPITAL_NAME: string }[]
  HAS_VIS_RECORD?: Code
  IS_MDT_PATIENT?: Code
  MDT_AND_RPP?: unknown
  ROLE_CODE?: Code
  DOCTOR_CODE?: string
  DOCTOR_HOSPITAL_ID?: string
  VIRTUAL_DOCTOR_FLAG?: Code
  TOKEN?: string
  /** As the login's answer has it: some hospitals want it with a booking. */
  PASSWORD?: string
  /** The account's account of the 12320 platform. */
  CO_PHONE?: string
  CO_USERCODE?: string
}

/** A patient the account acts for. */
export interface CustomPatient {
  USER_VS_ID?: string
  USER_ID?: string
  OFTEN_NAME?: string
  /** 1 male, 2 female. */
  SEX?: Code
  ID_NO?: string
  /** "YYYY-MM-DD" */
  DATE_OF_BIRTH?: string
  PHONE?: string
  /** Real-name state: 0 processing, 1 passed, 2 failed, 3 not verified. */
  FLAG?: Code
  IS_CHILD?: Code
  IS_DEFAULT?: Code
  IS_SELECTED?: Code
  LAST_SELECT?: Code
  STATUS?: Code
  /** "1" outpatient, "2" inpatient, "3" doctor, "4" ordinary user. */
  ROLE_CODE?: Code
  /** 0 experience patient, 1 real patient. */
  PATIENT_TYPE?: Code
  IMAGE_PATH?: string
  CARD_NO?: string
  CARD_SHOW?: string
  /** JSON text of a list of cards; "null", empty or absent: no cards. */
  DETIAL_LIST?: string
  /** The cards read from it. */
  PATIENT_CARD?: CardInfo[]
  IS_WHITE_USER?: Code
}

/** A visit card of a patient. */
export interface CardInfo {
  PATIENT_ID?: string
  CARD_NO?: string
  CARD_SHOW?: string
  CARD_TYPE?: Code
  CARD_NAME?: string
  IS_DEFAULT?: Code
  /** The patient's virtual card number: the card that bears it is the virtual one. */
  VCARD_NO?: string
  USER_VS_ID?: string
  ID_NO?: string
}

/** The current hospital; an empty `id` means that none is chosen. */
export interface HospitalInfo {
  id: string
  name: string
  address: string
  provinceCode: string
  provinceName: string
  cityCode: string
  cityName: string
  level?: string
  mainPageFlag?: Code
  showRush?: Code
  isOnline?: Code
  hospitalPhoto?: string
  is_home_appoint_enable?: string
  is_video_inteergation_enable?: string
  is_remote_purchase_enable?: string
  is_dept_grade?: Code
  CONSULT_DOCTOR?: Code
  NETWORK_CLINIC?: Code
  SHOW_CLINIC_NUMBER?: Code
  is_appoint_to_regist_card_pwd?: Code
  is_regist_card_pwd?: Code
  advs?: { id?: string; url: string }[]
}

/** The hospital that only shows how the app works. */
export const EXPERIENCE_HOSPITAL = '1001'

export const noHospital = (): HospitalInfo => ({
  id: '',
  name: '',
  address: '',
  provinceCode: '',
  provinceName: '',
  cityCode: '',
  cityName: '',
})

/** A row of the hospital list. */
export interface HospitalRow {
  HOSPITAL_ID: string
  HOSPITAL_NAME: string
  MAILING_ADDRESS?: string
  PROVINCE_CODE: string
  PROVINCE_NAME: string
  CITY_CODE: string
  CITY_NAME: string
  HOSPITAL_LEVEL?: string
  C_MAINPAGEFLAG?: Code
  IS_ONLINE?: Code
  LOGO_PHOTO?: string
  /** "1": shown to ordinary users. */
  STATUS?: Code
  GENERAL_HOSPITALS_ID?: Code
  GENERAL_HOSPITAL_NAME?: string
  GENERAL_LOGO_PHOTO?: string
}

/** A chosen or located city; "0000000" stands for the whole country. */
export interface CityRecord {
  CITY_NAME: string
  CITY_CODE: string
  PROVINCE_NAME: string
  PROVINCE_CODE: string
  PLACE_NAME?: string
  PLACE_CODE?: string
  LOCAL_TYPE?: Code
}

/** Parameters of the address that opened the app, as they stood there. */
export type UrlInfoParams = { [N in LaunchParam]?: string }

/** A department; whoever enters with a doctor leaves the doctor's fields in it as well. */
export interface DeptRecord {
  DEPT_CODE?: string
  DEPT_NAME?: string
  /** An introduction. */
  DEPT_DIC?: string | null
  HOSPITAL_ID?: string
  /** 1: a department that sees patients by video. */
  IS_ONLINE?: Code
  /** "1": a featured department. */
  IS_KEY?: Code
  /** Capital pinyin. */
  FULL_UPPER_SPELL?: string
  DISPLAY_ORDER?: Code
  IS_INVENTED_DEPT?: Code
  /** 1: its doctors belong to the departments that `realDeptList` names. */
  HAS_REAL_DEPT?: Code
  /** `realDeptCode` and `realDeptName` of each, as a list in a text. */
  realDeptList?: string
}

/** A group of departments, at hospitals that have them in groups. */
export interface DeptGroupRecord extends DeptRecord {
  children?: DeptRecord[]
}
/** A department in a list from A to Z. */
export interface DeptListItem {
  text: string
  value: string
  pinyin: string
  deptData: DeptRecord
}

/** What is told before the doctors of a department are shown. */
export interface DeptReasonTip {
  DEPT_CODE: string
  RELEASE_MSG: string
}

/** By letter or, at some hospitals, in groups of their own. */
export interface Departments {
  data: LetterGroup<DeptListItem>[]
  groupDept: DeptGroupRecord[]
  DEPT_REASON_TIPS?: DeptReasonTip[]
}
