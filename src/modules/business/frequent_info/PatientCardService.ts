import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { KeepsPerson } from '@/common/person'
import type { CardInfo, Code, CustomPatient, HospitalInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from '../center/CustomPatientService'
import { HomeService } from '../home/HomeService'
import { keepHospital } from '../hospital/keep_hospital'
import { AddCardForm, type CardType } from './AddCardForm'
import { type CardRow, checkOf, isApplication } from './visit_cards'

const CARDS = 'center/action/CustomPatientAction.jspx'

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
type Reply<T> = ServerResult<T | undefined>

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
  editCard?: CardRow
  /** What the add page and its choices work on. */
  scopeAdd = new AddCardForm(null)
  /** Choosing another hospital for "clinicPaid" or "inpatient_general" instead of a card's. */
  fromOtherRoute?: string
  /** The hospital chosen for the new card, and how it lets cards be added. */
  hospIdChange?: string
  hospNameChange?: string
  showInfo?: AddCardParams

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly patients: CustomPatientService,
    private readonly home: HomeService,
    private readonly router: Router,
  ) {
    super()
  }

  /** 1: the platform has the electronic health card. */
  get ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN() {
    return this.home.ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN
  }

  forgetPerson() {
    this.selectUserInfo = this.selectUserInfoUsed = this.editCard = undefined
    this.scopeAdd = new AddCardForm(null)
    this.fromSource = this.IsfromIndex_hosp = this.fromPage = this.fromOtherRoute = undefined
    this.fromAppoint = this.fromPatientCard = false
    this.filteringVirtualCard = {}
  }

  /** The patient's cards at all hospitals; `isFromAddCard` "0": asked for by the centre tab. */
  loadPatientCards(
    userVsId: string,
    isFromAddCard: '0' | '1',
    onReply: (reply: Reply<CardRow[]>) => void,
    onFail: () => void,
  ) {
    this.http.connect<CardRow[] | undefined>({
      url: CARDS,
      params: { op: 'queryAllCard', userVsId, isFromAddCard },
      showLoading: false,
      onSuccess: onReply,
      onError: onFail,
    })
  }

  /** The patient's cards at the current hospital. */
  loadPatientCardsForSelect(onReply: (reply: Reply<CardInfo[]>) => void, onFail: () => void) {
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
    this.http.connect({
      url: CARDS,
      params: { loc: 'c', op: 'updateCardByUserVsId', userVsId, cardNo, hospitalId: this.hospitalId },
      onSuccess: ({ success, message }) => {
        if (success) this.refreshCache(userVsId, onDone)
        else this.message.refused({ message })
      },
    })
  }

  /** Has the hospitals asked for the patient's cards; a refusal is shown here. */
  refreshTerminalData(userVsId: string, onSettled: () => void) {
    this.http.connect({
      url: CARDS,
      params: { op: 'refreshTerminalData', userVsId },
      showLoading: false,
      onSuccess: ({ success, message }) => success || this.message.refused({ message }),
      onSettled,
    })
  }

  /** `SUCCESS_FLAG` "FALSE": the hospital has yet to check the card. */
  addCard(
    card: { userVsId?: string; hospitalId: string; cardNo: string; cardType: Code },
    onReply: (reply: Reply<{ SUCCESS_FLAG?: string }>) => void,
    onSettled: () => void,
  ) {
    this.change('addCard', card, card.userVsId, onReply, onSettled)
  }
  /** Asks first: what is deleted by mistake cannot be found again. */
  askToDelete(card: CardRow, onDeleted: () => void) {
    this.message.confirm({
      title: this.i18n.get('commonText.warmTipMsg', '温馨提示'),
      about: [card.HOSPITAL_NAME, card.CARD_NO].filter(Boolean).join(' '),
      content: this.i18n.get(
        'patient_card_edit.deleteTips',
        '删除之后，将无法再次通过手机端查到此就诊卡，请确认是否删除？',
      ),
      okText: this.i18n.get('commonText.deleteMsg', '删除'),
      isLoss: true,
      onSelect: (isOk) => isOk && this.deleteCard(card, onDeleted),
    })
  }
  private deleteCard(card: CardRow, onDeleted: () => void) {
    const IS_RECORD = String(isApplication(card) && checkOf(card) === 'failed')
    const params = { SYS_PATIENT_ID: card.SYS_PATIENT_ID, IS_RECORD }
    this.change('deleteCard', params, this.selectUserInfoUsed?.USER_VS_ID, ({ success, message }) => {
      this.message.outcome({ success, message })
      if (success) onDeleted()
    })
  }
  updateCard(
    { HOSPITAL_ID, CARD_NO, CARD_TYPE }: CardRow,
    newCardNo: string,
    onReply: (reply: Reply<unknown>) => void,
    onSettled: () => void,
  ) {
    const userVsId = this.selectUserInfoUsed?.USER_VS_ID
    const card = { hospitalId: HOSPITAL_ID, oldCardNo: CARD_NO, cardType: CARD_TYPE, newCardNo }
    this.change('editCard', { userVsId, ...card }, userVsId, onReply, onSettled)
  }

  /** The patient's card in use may be another one afterwards. */
  private change<T>(
    op: string,
    params: object,
    userVsId: string | undefined,
    onReply: (reply: Reply<T>) => void,
    onSettled?: () => void,
  ) {
    this.http.connect<T | undefined>({
      url: CARDS,
      params: { op, ...params },
      onSuccess: (reply) => {
        if (reply.success) this.refreshCache(userVsId)
        onReply(reply)
      },
      onSettled,
      seeResult: () => this.router.go('patient_card', {}, { reload: true }),
    })
  }

  /** What is wrong with a typed number; empty: nothing. */
  validateCardNum(cardNo: string) {
    return cardNo.trim() ? '' : this.i18n.get('patient_card.CardNotNullPur', '卡号不能为空！')
  }

  /** A screen that shows the failure itself shows the loading too. */
  getShowInfo(hospitalId: string, onReply: (reply: Reply<AddCardParams>) => void, onFail?: () => void) {
    const restore = keepHospital(this.caches, hospitalId)
    this.http.connect<AddCardParams | undefined>({
      url: CARDS,
      params: {
        op: 'queryParameterInAddCard',
        HOSPITAL_ID: hospitalId,
        hospitalId,
        hospitalID: hospitalId,
      },
      showLoading: !onFail,
      onSuccess: onReply,
      onError: () => {
        restore()
        onFail?.()
      },
    })
  }

  loadTypeList(hospitalId: string, onTypes: (types: CardType[]) => void, onFail?: () => void) {
    this.http.connect<CardType[] | undefined>({
      url: CARDS,
      params: { op: 'queryCardType', hospitalId },
      cache: { by: 'TIME', value: 60 },
      showLoading: false,
      onSuccess: ({ success, data }) => (success ? onTypes(data ?? []) : onFail?.()),
      onError: onFail,
    })
  }

  /** Brings the card in use in line with the server, if the patient is the current one. */
  refreshCache(userVsId: string | undefined, onDone?: () => void) {
    if (this.patients.isCurrent(userVsId))
      this.patients.reloadCurrent(this.hospitalId, () => onDone?.(), !!onDone)
    else onDone?.()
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
  .params([
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'CustomPatientService',
    'HomeService',
    'Router',
  ])
  .action((...services) => new PatientCardService(...services))
  .build()
