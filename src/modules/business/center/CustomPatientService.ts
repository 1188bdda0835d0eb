import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { isCode, isSameId } from '@/common/flags'
import { cardInUse, cardsOf, defaultCard } from '@/common/cards'
import { isDataBlank } from '@/common/identity'
import { EXPERIENCE_HOSPITAL, type Code, type CustomPatient } from '@/common/records'
import { withoutGaps } from '@/common/requests'
import type { Router } from '@/screen_framework/router'
import { checkPlace } from '@/screen_framework/answers'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const PATIENTS = '/center/action/CustomPatientAction.jspx'
const { MEMORY_CACHE } = CACHE_CONSTANTS

/** The people an account acts for. */
export class CustomPatientService extends Live {
  /** The cards of the current hospital have been asked for in vain. */
  private lacksCards = false

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
  ) {
    super()
    router.onChangeDone(() => this.loadLostCards())
  }

  /** Another hospital has other cards: until they are known there are none. */
  forgetCards() {
    const memory = this.caches.getMemoryCache()
    const { patient } = this.current
    if (!patient.USER_VS_ID) return
    const none = { CARD_NO: '', CARD_SHOW: '', DETIAL_LIST: '', PATIENT_CARD: undefined }
    memory.set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, Object.assign(patient, none))
    memory.remove(MEMORY_CACHE.CURRENT_CARD_INFO)
  }
  /** They are asked for again with the next screen, or by who needs one. */
  loseCards() {
    this.lacksCards = this.isCurrent(this.current.patient.USER_VS_ID)
  }
  private loadLostCards(onDone = () => {}, isAwaited = false) {
    if (!this.lacksCards) return
    this.lacksCards = false
    this.reloadCurrent(this.current.hospital.id, onDone, isAwaited)
  }
  /** For who needs to know the card. */
  withCards(action: () => void) {
    if (this.lacksCards) this.loadLostCards(action, true)
    else action()
  }

  /** Every reply, successful or not; `onFail` when there is none. */
  queryCustomPatient(
    userId: string,
    onReply: (reply: ServerResult<CustomPatient[] | undefined>) => void,
    onFail?: () => void,
  ) {
    this.http.connect<CustomPatient[] | undefined>({
      url: PATIENTS,
      params: { op: 'queryCustomPatient', USER_ID: userId, FLAG: 'cloud' },
      onSuccess: onReply,
      onError: onFail,
    })
  }

  /** What one of the account's people is called; nobody waits for it. */
  nameOf(userVsId: Code, onName: (name: string) => void) {
    const isSame = this.current.mark('user')
    this.http.connect<CustomPatient[] | undefined>({
      url: PATIENTS,
      params: { op: 'queryCustomPatient', USER_ID: this.current.user.USER_ID, FLAG: 'cloud' },
      showLoading: false,
      onSuccess({ data }) {
        const { OFTEN_NAME } = data?.find(({ USER_VS_ID }) => isSameId(USER_VS_ID, userVsId)) ?? {}
        if (OFTEN_NAME && isSame()) onName(OFTEN_NAME)
      },
    })
  }

  /**
   * Makes the patient the account's selected one on the server; `makeCurrent` follows on success. `onFail`: no answer came,
   * or nothing but a notice.
   */
  updateSelectFlag(
    patient: CustomPatient,
    hospitalId: string,
    onReply: (reply: ServerResult) => void,
    onSettled?: () => void,
    onFail?: () => void,
  ) {
    if (hospitalId === EXPERIENCE_HOSPITAL) {
      onSettled?.()
      return this.refuseRealPatient(patient)
    }
    this.http.connect({
      url: PATIENTS,
      params: {
        op: 'updateSelectFlag',
        userId: patient.USER_ID,
        userVsId: patient.USER_VS_ID,
        USER_TYPE: this.current.user.USER_TYPE,
      },
      onSuccess: onReply,
      onError: onFail,
      onStopped: onFail,
      onSettled,
    })
  }

  /** How many patients an account may have. */
  queryParamsystem(onCount: (count: Code) => void) {
    this.http.connect<{ PATIENT_ALLOW_COUNT?: Code } | undefined>({
      url: '/config/action/ParamsystemActionC.jspx',
      params: { op: 'querySysParams', PARA_CODE: 'PATIENT_ALLOW_COUNT' },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        const count = data?.PATIENT_ALLOW_COUNT
        onCount(success && !isDataBlank(count) ? count! : 8)
      },
      onError: () => onCount(8),
    })
  }

  /** Stores the patient with the card that is used for them; null: nobody is selected. */
  makeCurrent(patient: CustomPatient | null, findCard = defaultCard) {
    // Nobody becomes another patient behind the user's back; the cards of the same one may come at any time.
    if (patient && this.current.patient.USER_VS_ID && !this.isCurrent(patient.USER_VS_ID)) checkPlace()
    const card = patient ? findCard(cardsOf(patient)) : {}
    this.lacksCards = false
    if (patient) {
      patient.IMAGE_PATH ||= ''
      patient.CARD_NO = card.CARD_NO ?? ''
      patient.CARD_SHOW = card.CARD_SHOW
    }
    const memory = this.caches.getMemoryCache()
    memory.set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, patient ?? {})
    memory.set(MEMORY_CACHE.CURRENT_CARD_INFO, card)
  }

  /** Makes a patient who was just added the current one. */
  selectAdded(userVsId: string | undefined, hospitalId: string, onSelected: () => void, onFail: () => void) {
    const select = (patient: CustomPatient) =>
      this.updateSelectFlag(patient, hospitalId, ({ success }) => {
        if (!success) return onFail()
        this.makeCurrent({ ...patient, IS_SELECTED: 1 })
        onSelected()
      })
    this.queryCustomPatient(
      this.current.user.USER_ID ?? '',
      ({ data }) => {
        const patient = data?.find(({ USER_VS_ID }) => isSameId(USER_VS_ID, userVsId))
        if (patient) select(patient)
        else onFail()
      },
      onFail,
    )
  }

  /** Takes the selected patient and the card used for them over from the server; who waits for it sees how it goes. */
  reloadCurrent(hospitalId: string | undefined, onDone: () => void, isAwaited = false) {
    const isStillAsked = this.current.mark('user', 'hospital', 'patient')
    this.http.connect<CustomPatient[] | undefined>({
      url: PATIENTS,
      params: { op: 'selectedCustomPatient', userId: this.current.user.USER_ID, hospitalId },
      showLoading: isAwaited,
      refusal: isAwaited ? 'TOAST' : 'NOTHING',
      onSuccess: ({ data }) => {
        const [patient] = withoutGaps(data)
        if (!patient || !isStillAsked()) return
        this.makeCurrent(patient, cardInUse)
        onDone()
      },
      onError: () => isStillAsked() && !this.hasCard && this.loseCards(),
    })
  }

  isCurrent(userVsId?: string) {
    return !!userVsId && isSameId(this.current.patient.USER_VS_ID, userVsId)
  }

  /** Something of a patient is known better: the records follow if it is the current one. */
  updateCurrent(userVsId: string | undefined, changes: CustomPatient) {
    if (!this.isCurrent(userVsId)) return
    const memory = this.caches.getMemoryCache()
    const patient = Object.assign(this.current.patient, changes)
    memory.set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, patient)
    const { card } = this.current
    if (!card.USER_VS_ID) return
    const { OFTEN_NAME: PATIENT_NAME, ID_NO, PHONE } = patient
    memory.set(MEMORY_CACHE.CURRENT_CARD_INFO, Object.assign(card, { PATIENT_NAME, ID_NO, PHONE }))
  }

  goOut() {
    this.router.back()
  }

  private get hasCard() {
    return !!this.caches.getMemoryCache().get(MEMORY_CACHE.CURRENT_CARD_INFO)
  }

  private refuseRealPatient({ PATIENT_TYPE }: CustomPatient) {
    if (!isCode(PATIENT_TYPE, 1)) return
    this.message.message({
      title: this.i18n.get('update_user.sms', '消息'),
      content: this.i18n.get(
        'comm_patient_detail.testTip',
        '您当前在岚禾体验医院，只能使用体验就诊者体验，其他就诊者无法在体验医院进行相关业务操作!',
      ),
      okText: this.i18n.get('custom_patient.iRealKnow', '我知道了！'),
      onOk: () => this.goOut(),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CustomPatientService: CustomPatientService
  }
}

VumoModule()
  .group('vumo.helvaran.center.custom_patient.service')
  .type('service')
  .name('CustomPatientService')
  .params(['Current', 'HttpServiceBus', 'CacheServiceBus', 'VumoMessageService', 'VumoI18nService', 'Router'])
  .action((...services) => new CustomPatientService(...services))
  .build()
