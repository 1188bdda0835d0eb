/*
 * Lists the patients of the logged-in account, lets the user add, edit or remove them, and makes a
 * tapped one the current patient. Each load takes a new request number, and a list reply with an
 * older number is dropped. A change of account or hospital raises the number as well and clears
 * the rows. A tap first passes the opener's `beforeChoice`, if there is one, then the switch on
 * the server, and only then is the patient handed on. A refused switch either offers
 * authentication or shows the reason.
 */
import { Current } from '@/common/Current'
import { isCode, isSameId } from '@/common/flags'
import { type CheckedChoosing, goOnWith } from '@/common/choosing'
import { followOwner } from '@/common/owner'
import { EXPERIENCE_HOSPITAL, type Code, type CustomPatient } from '@/common/records'
import { Sending } from '@/common/Sending'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AddCustomPatientService } from './AddCustomPatientService'
import { AddPatientInfoService } from './AddPatientInfoService'
import { AuthenticationService } from './AuthenticationService'
import { CommPatientDetailService } from './CommPatientDetailService'
import { CustomPatientService } from './CustomPatientService'

/**
 * Names the opened parameters, the login filter's token and the screen to return to, so it has to
 * match the key declared below.
 */
const STATE = 'custom_patient'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The patient has become the current one when they are handed over. */
    custom_patient: CheckedChoosing<CustomPatient>
  }
}

/** The people an account acts for, of whom one is the current patient. */
export class CustomPatientController extends Scope {
  allPatients: CustomPatient[] = []
  /**
   * "refused" means that the server answered no, with its reason in `refusal`; "failed" means the
   * request itself came to nothing. "loggedOff" is set when there is no user ID.
   */
  state: 'loading' | 'ready' | 'refused' | 'failed' | 'loggedOff' = 'loading'
  refusal?: string
  /**
   * Holds until the server's figure arrives, which may be a text and is therefore converted before
   * use.
   */
  patientAllowCount: Code = 8

  /** Whose patients are listed. */
  private userId?: string
  /** Answers to earlier questions are dropped. */
  private request = 0
  private readonly switching = new Sending()
  protected opened: CheckedChoosing<CustomPatient>

  constructor(
    private readonly current: Current,
    protected readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly filters: FilterChainInvoker,
    listeners: VumoListenerRegister,
    private readonly patients: CustomPatientService,
    private readonly removal: AddPatientInfoService,
    private readonly adding: AddCustomPatientService,
    private readonly detail: CommPatientDetailService,
    private readonly authentication: AuthenticationService,
  ) {
    super()
    this.opened = router.opened(STATE)
    const action = () => this.queryCustomPatient()
    // Entering from either direction loads the list, so changes made on the detail screen show up
    // on the way back.
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'both', action })
    // Raising the number drops a reply still on its way for the former account or hospital, which
    // would otherwise fill the list again.
    const forget = () => {
      this.request++
      this.allPatients = []
    }
    // The rows hold the cards of one hospital.
    for (const owner of ['account', 'hospital'] as const) followOwner(owner, { forget, load: action })
  }

  get title() {
    return this.i18n.get('custom_patient.title', '就诊者')
  }
  /** Above the list, for who has to choose. */
  get prompt() {
    return this.i18n.get('custom_patient.chooseToGoOn', '请点选就诊者，继续办理')
  }
  get isChoiceAwaited() {
    return !!this.opened.onChosen
  }
  get patientsCount() {
    return this.allPatients.length
  }
  get canAddPatientCount() {
    // Never negative: with a limit of 8, 6 patients leave 2 and 10 patients leave 0.
    return Math.max(0, Number(this.patientAllowCount) - this.patientsCount)
  }
  /** Super users and exempt accounts have no limit. */
  get NotShowWhenSuperType() {
    // The exemption is read from the first row alone. With an empty list `Number(undefined)` is
    // NaN, which is not above 0, so the limit applies.
    return Number(this.current.user.USER_TYPE) !== 1 && !(Number(this.allPatients[0]?.IS_WHITE_USER) > 0)
  }
  isCurrent({ USER_VS_ID }: CustomPatient) {
    return this.patients.isCurrent(USER_VS_ID)
  }

  /** Loads the list; the rows stay until the new ones have come. */
  queryCustomPatient() {
    const userId = this.current.user.USER_ID
    const request = ++this.request
    // Rows of another account go before the question is asked, as they must not stay on show while
    // the reply is awaited.
    if (!isSameId(userId, this.userId)) this.allPatients = []
    this.userId = userId
    // The number was raised above, so a late reply cannot turn "loggedOff" into something else.
    if (!userId) {
      this.state = 'loggedOff'
      return
    }
    // With rows on show the state is left alone, so a reload does not blank the list.
    if (!this.allPatients.length) this.state = 'loading'
    this.patients.queryCustomPatient(
      userId,
      ({ success, data, message }) => {
        if (request !== this.request) return
        // A refusal leaves the old rows in place. The second argument of `filter` gives
        // `isOfHospital` its `this`; without it the method could not reach `current`.
        if (success) this.allPatients = (data ?? []).filter(this.isOfHospital, this)
        this.state = success ? 'ready' : 'refused'
        this.refusal = message
      },
      () => {
        if (request === this.request) this.state = 'failed'
      },
      false,
    )
    this.patients.queryParamsystem((count) => (this.patientAllowCount = count))
  }

  /** Experience patients are for the experience hospital. */
  private isOfHospital({ PATIENT_TYPE }: CustomPatient) {
    return this.current.hospital.id === EXPERIENCE_HOSPITAL || !isCode(PATIENT_TYPE, 0)
  }

  login() {
    const onFinash = () => void this.router.go(STATE)
    this.filters.invokeChain({ id: 'USER_LOGIN_FILTER', token: STATE, onFinash })
  }

  editPatient(patient: CustomPatient) {
    this.detail.editPatient(patient)
  }
  removePatient(patient: CustomPatient) {
    // The list is loaded again after a deletion, not trimmed here, so the rows and the free places
    // come from the server's answer.
    this.removal.askToDelete(patient, () => this.queryCustomPatient())
  }
  addPatient() {
    // The limit stops only accounts that have one: 8 of 8 ends here, while an exempt account goes
    // on with no places left.
    if (this.NotShowWhenSuperType && !this.canAddPatientCount) {
      const content = this.i18n.get('custom_patient.customAll', '就诊者数目已达上限')
      return this.message.broadcast({ content })
    }
    this.adding.openFor(this, {
      phone: this.current.user.PHONE_NUMBER,
      onAdded: () => this.queryCustomPatient(),
    })
  }

  choosePatient(patient: CustomPatient) {
    const choose = this.whileShown(() => this.makeCurrent(patient))
    // `beforeChoice` is given the switch as a callback. Nothing changes until it calls it, which
    // may be later or not at all.
    if (this.opened.beforeChoice) this.opened.beforeChoice(patient, choose)
    else choose()
  }

  private makeCurrent(patient: CustomPatient) {
    // Of two quick taps the first one counts, here and on the server.
    this.switching.start(() =>
      this.patients.choose(
        patient,
        () => goOnWith(patient, this.opened),
        (reply) => {
          // Without a reply there is no reason to show, so the list is loaded again instead.
          if (reply) this.refuse(patient, reply.resultCode, reply.message)
          else this.queryCustomPatient()
        },
      ),
    )
  }

  private refuse(patient: CustomPatient, resultCode?: string, message?: string) {
    const title = this.i18n.get('update_user.sms', '消息')
    // This code alone leads to the offer of authentication. Other refusals are only shown, with a
    // general text where the server gave none.
    if (resultCode === '0011401') {
      return this.message.confirm({
        title,
        content: message,
        cancelText: this.i18n.get('custom_patient.giveUp', '放弃'),
        okText: this.i18n.get('custom_patient.toCertification', '去认证'),
        onSelect: (isOk) => isOk && this.prove(patient),
      })
    }
    this.message.message({
      title,
      content: message || this.i18n.get('custom_patient.switchPatientsFailed', '切换就诊者失败！'),
      okText: this.i18n.get('custom_patient.iRealKnow', '我知道了！'),
    })
  }

  private prove(patient: CustomPatient) {
    // Authentication does not repeat the choice: the list is loaded anew and the user taps the
    // patient again.
    this.authentication.openFor(this, patient, { onDone: () => this.queryCustomPatient() })
  }
}

/**
 * The order has to match the constructor's parameters, since the services are spread into it by
 * position. `as const` keeps the literal names, from which the types can be told.
 */
export const CUSTOM_PATIENT_SERVICES = [
  'Current',
  'Router',
  'VumoMessageService',
  'VumoI18nService',
  'FilterChainInvoker',
  'VumoListenerRegister',
  'CustomPatientService',
  'AddPatientInfoService',
  'AddCustomPatientService',
  'CommPatientDetailService',
  'AuthenticationService',
] as const

VumoModule()
  .group('vumo.helvaran.center.custom_patient.controller')
  .type('controller')
  .name('CustomPatientController')
  .params(CUSTOM_PATIENT_SERVICES)
  .action((...services) => new CustomPatientController(...services))
  .build()
