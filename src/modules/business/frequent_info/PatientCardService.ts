import { Current } from '@/common/Current'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { CheckedChoosing, Choosing } from '@/common/choosing'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { isSameId } from '@/common/flags'
import type { CardInfo, Code, CustomPatient, HospitalRow } from '@/common/records'
import { listOf } from '@/common/requests'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from '../center/CustomPatientService'
import { HomeService } from '../home/HomeService'
import type { AddCardForm, AddCardParams, CardType } from './AddCardForm'
import { type CardRow, checkOf, isApplication } from './visit_cards'

const CARDS = 'center/action/CustomPatientAction.jspx'

type Reply<T> = ServerResult<T | undefined>

declare module '@/screen_framework/states' {
  interface Opened {
    /** Without a patient the cards are those of the current one. */
    patient_card: { patient?: CustomPatient }
    patient_card_edit: { card: CardRow; patient: CustomPatient }
    patient_card_select: Choosing<CardInfo> & {
      patient?: CustomPatient
      /** Virtual cards will not do. */
      isFilteringVirtual?: boolean | Code
    }
    patient_card_add: {
      patient?: CustomPatient
      /** What is being filled in; its pickers work on it too. */
      form?: AddCardForm
      /** Where back leads from the list of cards, which shows a card that the hospital has yet to check. */
      onBackFromList?: () => void
    }
    patient_card_city: { form: AddCardForm }
    /** With `onChosen` for a hospital's bills and the like: the current hospital stays. */
    patient_card_hospital: CheckedChoosing<HospitalRow> & { form: AddCardForm; patient?: CustomPatient }
    patient_card_type: { form: AddCardForm }
  }
}

/** The visit cards of the account's patients. */
export class PatientCardService extends Live {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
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
  loadPatientCardsForSelect(
    { OFTEN_NAME, ID_NO, PHONE, USER_VS_ID }: CustomPatient,
    onReply: (reply: Reply<CardInfo[]>) => void,
    onFail: () => void,
  ) {
    this.http.connect<CardInfo[] | undefined>({
      url: CARDS,
      params: {
        loc: 'c',
        op: 'queryCardList',
        hospitalId: this.current.hospital.id,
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

  /** A refusal is shown here; `onUnclear`: no answer came. */
  updateUserDefaultCard(
    { USER_VS_ID: userVsId }: CustomPatient,
    cardNo: string,
    onDone: () => void,
    onUnclear?: () => void,
  ) {
    this.http.connect({
      url: CARDS,
      params: {
        loc: 'c',
        op: 'updateCardByUserVsId',
        userVsId,
        cardNo,
        hospitalId: this.current.hospital.id,
      },
      refusal: 'TOAST',
      onSuccess: () => this.refreshCache(userVsId, onDone),
      onError: () => {
        this.refreshCache(userVsId)
        onUnclear?.()
      },
    })
  }

  /** Has the hospitals asked for the patient's cards; a refusal is shown here. */
  refreshTerminalData(userVsId: string, onSettled: () => void) {
    this.http.connect({
      url: CARDS,
      params: { op: 'refreshTerminalData', userVsId },
      showLoading: false,
      refusal: 'TOAST',
      onSettled,
    })
  }

  /** `SUCCESS_FLAG` "FALSE": the hospital has yet to check the card. */
  addCard(
    card: { userVsId?: string; hospitalId: string; cardNo: string; cardType: Code },
    onReply: (reply: Reply<{ SUCCESS_FLAG?: string }>) => void,
    ends?: { onError?: () => void; onSettled?: () => void },
  ) {
    const onError = () => this.findSaved(card, onReply)
    this.change('addCard', card, card.userVsId, onReply, { onError, ...ends })
  }
  /** Where no answer came, the list tells whether the card is there. */
  private findSaved(
    { userVsId = '', hospitalId, cardNo }: { userVsId?: string; hospitalId: string; cardNo: string },
    onFound: (reply: Reply<{ SUCCESS_FLAG?: string }>) => void,
  ) {
    const number = cardNo.toUpperCase()
    if (!number) return
    const isSaved = ({ HOSPITAL_ID, CARD_NO }: CardRow) =>
      isSameId(HOSPITAL_ID, hospitalId) && String(CARD_NO).toUpperCase() === number
    const onReply = ({ data }: Reply<CardRow[]>) => {
      const card = data?.find(isSaved)
      // A number that the hospital has turned down still stands there when the new try did not arrive.
      if (!card || checkOf(card) === 'failed') return
      const message = this.i18n.get('patient_card.saved', '就诊卡已保存！')
      onFound({ success: true, message, data: { SUCCESS_FLAG: checkOf(card) ? 'FALSE' : 'TRUE' } })
    }
    this.loadPatientCards(userVsId, '1', onReply, () => {})
  }

  /** Asks first: what is deleted by mistake cannot be found again. */
  askToDelete(patient: CustomPatient, card: CardRow, onDeleted: () => void, onUnclear?: () => void) {
    this.message.confirm({
      title: this.i18n.get('commonText.warmTipMsg', '温馨提示'),
      about: [card.HOSPITAL_NAME, card.CARD_NO].filter(Boolean).join(' '),
      content: this.i18n.get(
        'patient_card_edit.deleteTips',
        '删除之后，将无法再次通过手机端查到此就诊卡，请确认是否删除？',
      ),
      okText: this.i18n.get('commonText.deleteMsg', '删除'),
      isLoss: true,
      onSelect: (isOk) => isOk && this.deleteCard(patient, card, onDeleted, onUnclear),
    })
  }
  private deleteCard(
    { USER_VS_ID }: CustomPatient,
    card: CardRow,
    onDeleted: () => void,
    onUnclear?: () => void,
  ) {
    const IS_RECORD = String(isApplication(card) && checkOf(card) === 'failed')
    const params = { SYS_PATIENT_ID: card.SYS_PATIENT_ID, IS_RECORD }
    const onReply = ({ success, message }: Reply<unknown>) => {
      this.message.outcome({ success, message })
      if (success) onDeleted()
    }
    this.change('deleteCard', params, USER_VS_ID, onReply, { onError: onUnclear })
  }
  updateCard(
    { USER_VS_ID: userVsId }: CustomPatient,
    { HOSPITAL_ID, CARD_NO, CARD_TYPE }: CardRow,
    newCardNo: string,
    onReply: (reply: Reply<unknown>) => void,
  ) {
    const card = { hospitalId: HOSPITAL_ID, oldCardNo: CARD_NO, cardType: CARD_TYPE, newCardNo }
    const onError = () => this.findSaved({ userVsId, hospitalId: HOSPITAL_ID, cardNo: newCardNo }, onReply)
    this.change('editCard', { userVsId, ...card }, userVsId, onReply, { onError })
  }

  /** The patient's card in use may be another one afterwards. */
  private change<T>(
    op: string,
    params: object,
    userVsId: string | undefined,
    onReply: (reply: Reply<T>) => void,
    { onError, onSettled }: { onError?: () => void; onSettled?: () => void } = {},
  ) {
    this.http.connect<T | undefined>({
      url: CARDS,
      params: { op, ...params },
      onSuccess: (reply) => {
        if (reply.success) this.refreshCache(userVsId)
        onReply(reply)
      },
      onError: () => {
        this.refreshCache(userVsId)
        onError?.()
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
      onError: onFail,
    })
  }

  loadTypeList(hospitalId: string, onTypes: (types: CardType[]) => void, onFail?: () => void) {
    this.http.connect<CardType[] | undefined>({
      url: CARDS,
      params: { op: 'queryCardType', hospitalId },
      cache: { by: 'TIME', value: 60 },
      showLoading: false,
      onSuccess: ({ success, data }) => (success ? onTypes(listOf(data)) : onFail?.()),
      onError: onFail,
    })
  }

  /** Brings the card in use in line with the server, if the patient is the current one. */
  refreshCache(userVsId: string | undefined, onDone?: () => void) {
    if (this.patients.isCurrent(userVsId)) this.patients.renew({ onDone, isAwaited: !!onDone })
    else onDone?.()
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
    'Current',
    'HttpServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'CustomPatientService',
    'HomeService',
    'Router',
  ])
  .action((...services) => new PatientCardService(...services))
  .build()
