import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { type ConnectOptions, HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { notePerson, personOfPage } from '@/app/launch_link'
import { isCode, isSameId } from '@/common/flags'
import { cardInUse, cardsOf, defaultCard } from '@/common/cards'
import { isDataBlank } from '@/common/identity'
import { EXPERIENCE_HOSPITAL, type Code, type CustomPatient } from '@/common/records'
import { listOf } from '@/common/requests'
import type { Router } from '@/screen_framework/router'
import { checkPlace } from '@/screen_framework/answers'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const PATIENTS = '/center/action/CustomPatientAction.jspx'
const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS

/** Why somebody becomes the current patient: nothing else changes whom the app acts for. */
export type Reason =
  /** Somebody on this phone has chosen or added them, or has opened a link that names them. */
  | 'chosen'
  /** A login or a start, while nobody is current yet. */
  | 'login'
  /** The one before was deleted, or is none of this hospital's. */
  | 'gone'

type Patients = CustomPatient[] | undefined

interface Renewal {
  onDone?: () => void
  /** No answer has come, or a refusal. */
  onLost?: () => void
  /** Somebody waits for it, and sees how it goes. */
  isAwaited?: boolean
  findCard?: typeof cardInUse
}

/** The people an account acts for. */
export class CustomPatientService extends Live {
  /** Whether the current patient and their cards at this hospital are known, on their way or lost. */
  private state: 'known' | 'asked' | 'lost' = 'known'

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
  ) {
    super()
    router.onChangeDone(() => {
      if (this.state === 'lost' && current.isLoggedIn) this.renew()
    })
  }

  // Whom the app acts for

  /** The one door by which somebody becomes the current patient, with the card used for them; null: nobody is. */
  makeCurrent(patient: CustomPatient | null, why: Reason, findCard = defaultCard) {
    const { USER_VS_ID: former, PATIENT_TYPE } = this.current.patient
    const isAnother = !!former && !this.isCurrent(patient?.USER_VS_ID)
    if (isAnother && why === 'login') return this.renew()
    if (isAnother && why === 'chosen') checkPlace()
    const storage = this.caches.getStorageCache()
    if (!this.isAtExperienceHospital) storage.remove(STORAGE_CACHE.USER_VS_ID_BEFORE_1001)
    else if (former && !isCode(PATIENT_TYPE, 0)) storage.set(STORAGE_CACHE.USER_VS_ID_BEFORE_1001, former)
    const isTrial = [PATIENT_TYPE, patient?.PATIENT_TYPE].some((type) => isCode(type, 0))
    this.store(patient, findCard)
    const { USER_ID } = this.current.user
    if (patient?.USER_VS_ID && !isCode(patient.PATIENT_TYPE, 0)) notePerson(USER_ID, patient.USER_VS_ID)
    if (why === 'gone' && patient && !isTrial) this.nameNext(patient)
  }

  /** The account's patients as this hospital knows them: the current one stays, with their cards, unless they are gone. */
  private follow(patients: CustomPatient[], findCard = cardInUse) {
    const here = patients.filter(this.isOfHospital, this)
    const same = here.find(({ USER_VS_ID }) => this.isCurrent(USER_VS_ID))
    if (same) return this.store(same, findCard)
    const { patient, user } = this.current
    // Other tabs change what the device keeps.
    const ofPage = isCode(patient.PATIENT_TYPE, 0) ? personOfPage(user.USER_ID) : undefined
    const before = ofPage ?? this.caches.getStorageCache().get<Code>(STORAGE_CACHE.USER_VS_ID_BEFORE_1001)
    const next =
      here.find(({ USER_VS_ID }) => before && isSameId(USER_VS_ID, before)) ??
      here.find(({ IS_SELECTED }) => isCode(IS_SELECTED, 1)) ??
      // There nobody can choose.
      (this.isAtExperienceHospital ? here[0] : null)
    this.makeCurrent(next ?? null, patient.USER_VS_ID ? 'gone' : 'login', findCard)
  }

  private store(patient: CustomPatient | null, findCard: typeof cardInUse) {
    const card = patient ? findCard(cardsOf(patient)) : {}
    const { CARD_NO = '', CARD_SHOW } = card
    const { IMAGE_PATH, DETIAL_LIST = '' } = patient ?? {}
    const record = patient && {
      ...patient,
      ...{ IMAGE_PATH: IMAGE_PATH || '', DETIAL_LIST, CARD_NO, CARD_SHOW },
    }
    // Screens that hold the record of the same person see what is new.
    const held = this.isCurrent(patient?.USER_VS_ID) ? this.current.patient : {}
    const memory = this.caches.getMemoryCache()
    memory.set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, Object.assign(held, record))
    memory.set(MEMORY_CACHE.CURRENT_CARD_INFO, card)
    this.state = 'known'
  }

  /** Nobody here has chosen them: a page that is about to book or pay says another name now. */
  private nameNext({ OFTEN_NAME: name = '' }: CustomPatient) {
    const text = '就诊者已变为{{name}}，请核对后再提交'
    this.message.broadcast({ content: this.i18n.get('custom_patient.becameAnother', text, { name }) })
  }

  private get isAtExperienceHospital() {
    return this.current.hospital.id === EXPERIENCE_HOSPITAL
  }
  /** The experience hospital has patients of its own. */
  isOfHospital({ PATIENT_TYPE }: CustomPatient) {
    return !isCode(PATIENT_TYPE, this.isAtExperienceHospital ? 1 : 0)
  }

  /** Whom this page acted for before it was loaded anew; none, once somebody is current again. */
  get personBefore() {
    const { hospital, patient, user } = this.current
    const isOpen = !patient.USER_VS_ID && hospital.id !== EXPERIENCE_HOSPITAL
    return isOpen ? personOfPage(user.USER_ID) : undefined
  }

  /** Selects them again where somebody else was chosen since, in another tab or on another phone. */
  private returnToPerson(patients: CustomPatient[], goOn: () => void) {
    const { personBefore } = this
    const person = patients.find(({ USER_VS_ID }) => personBefore && isSameId(USER_VS_ID, personBefore))
    if (!person || isCode(person.IS_SELECTED, 1)) return goOn()
    const select = () => {
      for (const patient of patients) patient.IS_SELECTED = patient === person ? 1 : 0
      goOn()
    }
    const ids = { USER_ID: this.current.user.USER_ID, USER_VS_ID: person.USER_VS_ID }
    // Without an answer the page still acts for them.
    this.updateSelectFlag(ids, '', ({ success }) => (success ? select() : goOn()), select)
  }

  // Their cards

  /** Loads what the current patient has at this hospital now. */
  renew({ onDone, onLost, isAwaited = false, findCard }: Renewal = {}) {
    const isStillAsked = this.current.mark()
    const lose = () => {
      if (isStillAsked()) this.state = 'lost'
      onLost?.()
    }
    this.state = 'asked'
    this.ask(this.current.user.USER_ID, {
      showLoading: isAwaited,
      refusal: isAwaited ? 'TOAST' : 'NOTHING',
      findCard,
      onSuccess: () => onDone?.(),
      onRefused: lose,
      onError: lose,
      onStopped: lose,
    })
  }

  /** Those of another hospital will not do: until the new ones are known there are none. */
  loseCards() {
    const { patient } = this.current
    this.state = 'lost'
    if (!patient.USER_VS_ID) return
    const memory = this.caches.getMemoryCache()
    const none = { CARD_NO: '', CARD_SHOW: '', DETIAL_LIST: '', PATIENT_CARD: undefined }
    memory.set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, Object.assign(patient, none))
    memory.remove(MEMORY_CACHE.CURRENT_CARD_INFO)
  }

  /** A login finds out who is current. */
  expect() {
    this.state = 'asked'
  }

  /** For gates: who or what is still on its way, or got lost with an answer, is not missing. */
  whenKnown(action: () => void) {
    if (this.state === 'known' || !this.current.isLoggedIn) action()
    else this.renew({ onDone: action, isAwaited: true })
  }

  // Asking the server

  private ask(
    userId: string | undefined,
    { findCard, onSuccess, ...options }: Omit<ConnectOptions<Patients>, 'url'> & Pick<Renewal, 'findCard'>,
  ) {
    const isStillAsked = this.current.mark()
    this.http.connect<Patients>({
      url: PATIENTS,
      params: { op: 'queryCustomPatient', USER_ID: userId, FLAG: 'cloud' },
      ...options,
      onSuccess: (reply) => {
        const patients = reply.success ? listOf(reply.data) : null
        const goOn = () => {
          if (patients && isStillAsked()) this.follow(patients, findCard)
          onSuccess?.(reply)
        }
        if (patients && isStillAsked()) this.returnToPerson(patients, goOn)
        else goOn()
      },
    })
  }

  /** Every reply, successful or not; `onError` when there is none. Some screens show the loading themselves. */
  queryCustomPatient(
    userId: string,
    onSuccess: (reply: ServerResult<Patients>) => void,
    onError?: () => void,
    showLoading = true,
  ) {
    this.ask(userId, { onSuccess, onError, showLoading })
  }

  /** One of the account's people as the server has them; none: they are gone. */
  find(userVsId: Code | undefined, onFound: (patient?: CustomPatient) => void, onFail?: () => void) {
    this.queryCustomPatient(
      this.current.user.USER_ID ?? '',
      ({ success, data }) => {
        if (success) onFound(data?.find(({ USER_VS_ID }) => isSameId(USER_VS_ID, userVsId)))
        else onFail?.()
      },
      onFail,
    )
  }

  /** What one of the account's people is called; nobody waits for it. */
  nameOf(userVsId: Code, onName: (name: string) => void) {
    const isSame = this.current.mark('user')
    this.ask(this.current.user.USER_ID, {
      showLoading: false,
      onSuccess({ data }) {
        const { OFTEN_NAME } = data?.find(({ USER_VS_ID }) => isSameId(USER_VS_ID, userVsId)) ?? {}
        if (OFTEN_NAME && isSame()) onName(OFTEN_NAME)
      },
    })
  }

  /**
   * Makes the patient the account's selected one on the server. `onFail`: no answer came, or nothing but a notice.
   */
  updateSelectFlag(
    patient: CustomPatient,
    hospitalId: string,
    onReply: (reply: ServerResult) => void,
    onFail?: () => void,
  ) {
    if (hospitalId === EXPERIENCE_HOSPITAL) return this.refuseRealPatient(patient)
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
    })
  }

  /**
   * Makes the patient the current one, here and on the server. An answer that got lost is looked up; `onRefused` gets
   * none when the server has not heard of the choice, or still says nothing.
   */
  choose(patient: CustomPatient, onChosen: () => void, onRefused: (reply?: ServerResult) => void) {
    const isStillAsked = this.current.mark()
    const take = (chosen: CustomPatient) => {
      this.makeCurrent(chosen, 'chosen')
      onChosen()
    }
    const lookUp = () =>
      this.find(
        patient.USER_VS_ID,
        (found) => {
          if (!isStillAsked() && !this.isCurrent(patient.USER_VS_ID)) return
          if (found && isCode(found.IS_SELECTED, 1)) take(found)
          else onRefused()
        },
        onRefused,
      )
    this.updateSelectFlag(
      patient,
      this.current.hospital.id,
      (reply) => {
        if (!isStillAsked()) return
        if (reply.success) take({ ...patient, IS_SELECTED: 1 })
        else onRefused(reply)
      },
      lookUp,
    )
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

  /** Makes a patient who was just added the current one. */
  selectAdded(userVsId: string | undefined, onSelected: () => void, onFail: () => void) {
    this.find(userVsId, (added) => (added ? this.choose(added, onSelected, onFail) : onFail()), onFail)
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
