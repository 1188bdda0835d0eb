import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { KeepsPerson } from '@/common/person'
import type { CardInfo, CityRecord, Code, CustomPatient, HospitalInfo } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from '../center/CustomPatientService'

const CARDS = 'center/action/CustomPatientAction.jspx'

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

/** The visit cards of a patient, and what the features hand to their screens. */
export class PatientCardService extends Live implements KeepsPerson {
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

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly patients: CustomPatientService,
  ) {
    super()
  }

  forgetPerson() {
    this.selectUserInfo = this.selectUserInfoUsed = undefined
    this.editCard = this.scopeAdd = undefined
  }

  /** The patient's cards at the current hospital. */
  loadPatientCardsForSelect(
    onReply: (reply: ServerResult<CardInfo[] | undefined>) => void,
    onFail: () => void,
  ) {
    const { OFTEN_NAME, ID_NO, PHONE, USER_VS_ID } = this.selectUserInfoUsed ?? {}
    this.http.connect<CardInfo[] | undefined>({
      url: CARDS,
      params: {
        loc: 'c',
        op: 'queryCardList',
        hospitalId: this.hospitalId,
        NAME: OFTEN_NAME,
        ID_NO,
        CARD_NO: '',
        PHONE,
        USER_VS_ID,
        isAutoQueryHisCard: false,
      },
      showLoading: false,
      onSuccess: onReply,
      onError: onFail,
    })
  }

  /** A refusal is shown here. */
  updateUserDefaultCard(cardNo: string, onDone: () => void) {
    const userVsId = this.selectUserInfoUsed?.USER_VS_ID
    const { hospitalId } = this
    this.http.connect({
      url: CARDS,
      params: { loc: 'c', op: 'updateCardByUserVsId', userVsId, cardNo, hospitalId },
      onSuccess: ({ success, message }) => {
        if (success) this.refreshCache({ USER_VS_ID: userVsId, HOSPITAL_ID: hospitalId }, onDone)
        else this.message.broadcast({ content: message })
      },
    })
  }

  /** After a change of cards: those of the current patient are read anew. */
  refreshCache(
    { USER_VS_ID, HOSPITAL_ID }: { USER_VS_ID?: string; HOSPITAL_ID?: string },
    onDone: () => void,
  ) {
    if (this.patients.isCurrent(USER_VS_ID)) this.patients.reloadCurrent(HOSPITAL_ID, onDone)
    else onDone()
  }

  private get hospitalId() {
    const { HOSPITAL_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    return this.caches.getStorageCache().get<HospitalInfo>(HOSPITAL_INFO)?.id
  }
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
  .params(['HttpServiceBus', 'CacheServiceBus', 'VumoMessageService', 'CustomPatientService'])
  .action((...services) => new PatientCardService(...services))
  .build()
