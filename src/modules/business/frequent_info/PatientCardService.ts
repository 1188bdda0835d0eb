import type { CardInfo, CityRecord, Code, CustomPatient, HospitalInfo } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The card being added. */
export interface AddCardModel {
  area: Partial<Pick<CityRecord, 'PROVINCE_CODE' | 'PROVINCE_NAME' | 'CITY_CODE' | 'CITY_NAME'>>
  hospital?: { ID: string; NAME: string }
  card?: {
    TYPE: string
    NAME: string
    NUM: string
    CARD_URL?: string
    defaultText?: string
    onlyCard?: boolean
  }
}

/** How a hospital lets cards be added. */
export interface AddCardParams {
  CARD_TYPE?: unknown
  SHOW_INPUT_BOX?: unknown
  IS_SCAN_CODE?: unknown
  HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN?: unknown
  ADD_CARD_DESCRIPTION?: string
  CARD_SPECIAL_DESCRIPTION?: string
  MSG?: string
}

/** What the features hand to the screens of the visit cards. */
export class PatientCardService extends Live {
  /** "fromAppoint" a booking page, "patientCardSelect" the add page. */
  fromSource?: string
  /** A booking page waits for the return from the card pages. */
  fromAppoint = false
  fromPatientCard = false
  /** Hide virtual cards, and the state to open after a choice. */
  filteringVirtualCard: { isFilteringVirtual?: boolean | Code; routingAddress?: string } = {}
  /** The patient whose cards the picker shows. */
  selectUserInfo?: CustomPatient
  /** The patient whose cards are worked on. */
  selectUserInfoUsed?: CustomPatient
  /** "1": back from the card list skips the add page. */
  IsfromIndex_hosp?: string
  /** The report page to refresh after a choice: "check" or "inpection". */
  fromPage?: string
  isFromAddCard?: string
  editCard?: CardInfo
  scopeAdd?: AddCardModel
  /** Choosing another hospital for "clinicPaid" or "inpatient_general" instead of a card's. */
  fromOtherRoute?: string
  oldHospitalInfoCopy?: HospitalInfo | null
  hospIdChange?: string
  hospNameChange?: string
  showInfo?: AddCardParams
  /** 1: the platform has the electronic health card. */
  ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN?: Code
  /** 1: the hospital has it, so the number may stay empty. */
  electronicHealthCardRhcmIsopen?: Code
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PatientCardService: PatientCardService
  }
}

VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card.service')
  .type('service')
  .name('PatientCardService')
  .action(() => new PatientCardService())
  .build()
