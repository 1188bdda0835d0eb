/*
 * Turns the launch parameters of a scanned code into a screen, by way of a table with one entry
 * per business type. An entry may finish alone, prepare data, or say how known and unknown
 * visitors are treated; in between, the visitor is looked up by openId. Accounts with patients are
 * usually logged in and taken to the target, others are asked for the patient. The target, its
 * parameters and the launch record are shared fields, so a step must fill them before it logs in
 * or leads on.
 */
import { Current } from '@/common/Current'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { EXPERIENCE_HOSPITAL, type Code, type CustomPatient, type UrlInfoParams } from '@/common/records'
import { isCode } from '@/common/flags'
import { LinkScreen } from '@/common/TransitScreen'
import { decodeAddress } from '@/modules/business/login/launch_text'
import { isAccount } from '@/modules/business/login/login_records'
import { LoginService } from '@/modules/business/login/LoginService'
import type { Injector } from '@/screen_framework/injector'
import type { Params, Router } from '@/screen_framework/router'
import type { Opened } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { type CheckUserExistReply, type KnownAccount, QRCodeSkipService } from './QRCodeSkipService'
import '@/modules/business/hospital/HospitalSelectorService'
import '@/modules/business/hospital/HospitalService'
import '@/modules/business/zerede/MyCareDoctorsService'

const { MEMORY_CACHE: MEMORY } = CACHE_CONSTANTS
/** Where people without a known account say who the patient is. */
const PATIENT_PAGE = 'doctor_patient_relation'
const DOCTOR_PAGE = 'doctor_info'

/** What a kind of QR code leads to. */
interface Business {
  /**
   * Without one, the entry opens its page itself: nothing is noted as skipRoute, and the lookup
   * runs with no failure handler.
   */
  target?: string
  /** Says all there is: nobody is looked up. */
  only?: () => void
  /** Before it is known who has come. */
  prepare?: () => void
  /** Deals with everyone alike. */
  anyone?: (account?: KnownAccount) => void
  /** For accounts with patients; they are logged in unless said otherwise. */
  known?: (account: KnownAccount, patient?: CustomPatient | null) => void
  /** For everybody else; they name the patient unless said otherwise. */
  unknown?: (account?: KnownAccount) => void
}

/**
 * Leads whoever scanned the QR code of a hospital, a department or a doctor to what the code is for. The services
 * of many features get something handed over here; each is taken from the injector when it is its turn.
 */
export class QRCodeController extends LinkScreen {
  private launch: UrlInfoParams = {}
  private target = ''
  /** What the target is opened with. */
  private opened: Params = {}

  constructor(
    private readonly current: Current,
    listeners: VumoListenerRegister,
    router: Router,
    private readonly services: Injector,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly utils: VumoUtilsService,
    private readonly codes: QRCodeSkipService,
    private readonly login: LoginService,
  ) {
    super('qrcode_skip_controller', listeners, router)
  }

  /** By business type. */
  private readonly businesses: Business[] = [
    { target: 'home->MAIN_TAB', only: () => this.visitHospital() },
    {
      target: DOCTOR_PAGE,
      prepare: () => this.prepareFollow(),
      unknown: () => this.leadTo('record_patient_idCard'),
    },
    {
      target: 'index_hosp',
      known: (account) => this.checkReports(account),
      unknown: (account) => this.checkReports(account),
    },
    { target: 'patient_card_recharge' },
    {
      target: 'clinic_payment_revise',
      // Made before the visitor is known, because both ways on need it; checkPayment may add a
      // field to this same object.
      prepare: () => (this.opened = { isFromCode: true }),
      known: (...found) => this.checkPayment(...found),
    },
    {
      target: 'perpaid_pay_info',
      known: (...found) => this.checkDeposit(...found),
      unknown: () => this.identifyForDeposit(),
    },
    { target: DOCTOR_PAGE, only: () => this.visitDoctor() },
    { target: 'patient_card_recharge', anyone: (account) => this.topUpWithoutPatient(account) },
    { target: 'consult_doctor_list', prepare: () => this.prepareConsultation() },
    {
      target: 'attending_doctor',
      prepare: () => this.prepareDept(),
      known: (account) => this.chooseDeptPatient(account),
      unknown: () => this.identifyForDept(),
    },
    { prepare: () => this.openDoctor(), known: () => {}, unknown: () => {} },
  ]

  protected lead() {
    // Comes first, so that a session left from before cannot count for the person who scanned now.
    this.login.loginOff({ isOfEntry: true })
    const memory = this.caches.getMemoryCache()
    // What an earlier visit found out may belong to somebody else.
    const known = this.current.launch
    this.launch = { ...known, USER_ID: undefined, isLogin: undefined }
    this.opened = {}
    const { businessType = '', openId, hospitalID } = this.launch
    // The position in the table is the business type, so entries must not be moved or inserted
    // between others: "4" gives the payment entry. An empty type, "11" or text that is no number
    // finds nothing and ends in giveUp.
    const business = businessType && this.businesses[Number(businessType)]
    if (!business) return this.giveUp()

    this.target = business.target ?? ''
    if (business.target) this.note({ skipRoute: business.target })
    if (business.only) return business.only()
    // Has to run before settle, which may log in at once with the parameters prepared here.
    business.prepare?.()
    // Without an openId there is nobody to look up, so the visitor counts as unknown.
    if (!openId) return this.settle(business)

    memory.set(MEMORY.CURRENT_USER_OPEN_ID, openId)
    this.codes.addRecord(this.launch)
    // A code without a target has opened its page already; here the visit is only counted.
    const isWaiting = !!business.target
    this.codes.queryUserInfoByOpenId(
      isWaiting,
      openId,
      hospitalID,
      memory.get(MEMORY.TOKEN_4_FULL_CHECK),
      (found) => this.settle(business, found),
      isWaiting ? this.fail : undefined,
    )
  }

  private settle(business: Business, found?: CheckUserExistReply) {
    // Anything that is not a proper account becomes undefined, so the steps below need to test
    // only for its presence.
    const account = isAccount(found?.loginUser) ? found.loginUser : undefined
    // Stands before the count of patients, so an account without any still reaches the entry.
    if (business.anyone) return business.anyone(account)
    // A missing count becomes NaN, which is not above 0, so such an account is treated like one
    // without patients.
    if (account && Number(account.PATIENT_COUNT) > 0) {
      this.note({ USER_ID: account.USER_ID, isLogin: '1' })
      // A second record for the same visit: the one sent before the lookup had no USER_ID, and
      // note has just added it.
      this.codes.addRecord(this.launch)
      // When a next screen is set, the entry's own checks are skipped and the account is logged in
      // directly.
      if (business.known && !this.next) business.known(account, found?.customPatient)
      else this.enter(account)
    } else if (business.unknown) business.unknown(account)
    else this.identify({})
  }

  /** Adds to the launch record, which the patient-data pages read too. */
  private note(fields: UrlInfoParams) {
    // Builds a new object instead of changing the old one, then stores it, so that the field and
    // the memory cache hold the same record.
    this.launch = { ...this.launch, ...fields }
    this.caches.getMemoryCache().set(MEMORY.URL_INFO_HOSPITAL, this.launch)
  }

  /** Logs the account in; the login makes the code's hospital current and opens the target. */
  private enter(account: KnownAccount) {
    // Reads target and opened at the moment of the call; changes made to either field afterwards
    // come too late.
    this.login.logInByQrCode(account, this.target, this.launch.hospitalID, this.opened)
  }

  /**
   * The default text also serves when a refusal brings no message, since undefined is passed on
   * then.
   */
  private giveUp(content = '二维码信息不完整，请重新扫描') {
    this.message.broadcast({ content })
    this.goHome()
  }

  private registerFrom(REGISTER_SOURCE: string, codes: { DEPT_CODE?: string; DOCTOR_CODE?: string } = {}) {
    const HOSPITAL_ID = this.launch.hospitalID
    // Merges into the record that the login service holds: fields not named here keep their value.
    Object.assign(this.login.REGISTER_INFO, { HOSPITAL_ID, REGISTER_SOURCE, IS_RECORD_REGISTER: 1, ...codes })
  }

  // The hospital's settings decide how much must be known of the patient

  private askHospital(
    names: string,
    onValues: (values: Record<string, Code | undefined>) => void,
    onRefusal = (message?: string) => this.giveUp(message),
  ) {
    const hospitals = this.services.get('HospitalService')
    // A success without data counts as a refusal, so onValues can rely on having an object.
    hospitals.getParamValueByName(this.launch.hospitalID ?? '', names, ({ success, message, data }) =>
      success && data ? onValues(data) : onRefusal(message),
    )
  }

  /** Leads to the page that asks for the patient, with what is known already. */
  private identify(known: Omit<Opened[typeof PATIENT_PAGE], 'target'>) {
    // The target's parameters travel along, so that the patient page can pass them on once the
    // patient is named.
    const open = () => this.leadTo(PATIENT_PAGE, { ...known, target: this.opened })
    // It shows who they are.
    if (known.retInfo) this.login.whenAgreed(known.retInfo, open)
    else open()
  }

  private checkReports(account?: KnownAccount) {
    this.askHospital('checkType,inHospitalCheckType', ({ checkType, inHospitalCheckType }) => {
      const [byCard, inHospital] = [Number(checkType), Number(inHospitalCheckType)]
      // Missing settings become NaN and count as switched off, like 0. One setting that is on is
      // enough to continue.
      if (!byCard && !inHospital) {
        this.message.message({
          title: '提示',
          content: '此功能暂未开放，敬请期待！',
          okText: '我知道了',
          onOk: () => this.goHome(),
        })
        return
      }
      // Keeps the values as the server sent them; the numbers above serve only for the
      // comparisons.
      this.opened = { QUERY_TYPE: checkType, QUERY_TYPE_INHOSPITAL: inHospitalCheckType }
      // This method serves known and unknown visitors alike, so the count is tested again: an
      // account without patients goes on to identify.
      if (account && Number(account.PATIENT_COUNT) > 0) return this.enter(account)
      // With checkType 1 and inHospitalCheckType 6, both the card number and the inpatient number
      // are asked for.
      this.identify({
        needsCard: [byCard, inHospital].some((type) => type === 1 || type === 2),
        needsInpNo: inHospital === 6,
      })
    })
  }

  private checkPayment(account: KnownAccount, patient?: CustomPatient | null) {
    // Without a patient there is nothing to hand over, and the experience hospital is not asked
    // for its settings; both log in directly.
    if (!patient || this.launch.hospitalID === EXPERIENCE_HOSPITAL) return this.enter(account)
    this.askHospital('queryPayResType', ({ queryPayResType }) => {
      const needsCard = [1, 2].includes(Number(queryPayResType))
      // A value of 1 or 2 leads to the patient page with the patient's data filled in, and nobody
      // is logged in yet. Any other value, a missing one included, goes on to the login below.
      if (needsCard) return this.identify({ needsCard, retInfo: account, patientInfo: dataOf(patient) })
      this.opened.useNewPaymentInterface = true
      this.enter(account)
    })
  }

  private identifyForDeposit() {
    const identify = ({ queryPreFeeType }: Record<string, Code | undefined>) =>
      this.identify({ needsInpNo: isCode(queryPreFeeType, 1) })
    // Unlike other callers of askHospital, a refusal does not send the visitor home: the patient
    // page opens without asking for an inpatient number.
    this.askHospital('queryPreFeeType', identify, () => identify({}))
  }

  private checkDeposit(account: KnownAccount, patient?: CustomPatient | null) {
    if (!patient || this.launch.hospitalID === EXPERIENCE_HOSPITAL) return this.enter(account)
    this.askHospital('queryPreFeeType', ({ queryPreFeeType }) => {
      // Only 1 requires the inpatient number, which the looked-up patient data does not include,
      // so the page has to ask for it.
      if (isCode(queryPreFeeType, 1))
        this.identify({ needsInpNo: true, retInfo: account, patientInfo: dataOf(patient) })
      else this.enter(account)
    })
  }

  // Hospital, card and department

  private visitHospital() {
    this.registerFrom('100007')
    // Entries with only return from lead before it stores the openId and sends the record, so both
    // are done here.
    this.caches.getMemoryCache().set(MEMORY.CURRENT_USER_OPEN_ID, this.launch.openId)
    this.codes.addRecord(this.launch)
    this.goHome()
  }

  private topUpWithoutPatient(account?: KnownAccount) {
    if (!account) return this.leadTo('login')
    this.message.loading({ duration: 1000 })
    // Logs in whatever the number of patients, because a top-up by this code needs none.
    this.later(1000, () => this.enter(account))
  }

  private prepareDept() {
    const { hospitalID, hospitalId, deptCode } = this.launch
    this.opened = { hospitalId: hospitalId || hospitalID, deptCode }
    // The register record gets the decoded department code, while the page's parameters above keep
    // it as it came.
    this.registerFrom('10', { DEPT_CODE: decodeAddress(deptCode) })
  }

  private chooseDeptPatient(account: KnownAccount) {
    const { registType, deptType, isChild = 0 } = this.launch
    // A registType swaps both the page and its parameters, which must happen before enter reads
    // them.
    if (registType) {
      this.opened = { registType, deptType, isChild }
      this.target = 'select_patient_list'
    }
    this.enter(account)
  }

  private identifyForDept() {
    const { registType, deptType, isChild = 0 } = this.launch
    const kind = Number(registType ?? 0)
    // No registType, or 1 without a deptType, leads to the general patient page. With 1 and "0",
    // or with 2 alone, the department's page opens.
    if (!kind || (kind === 1 && !deptType)) return this.identify({})
    this.leadTo('dept_patient_relation', { registType, deptType, isChild })
  }

  // A doctor

  private prepareConsultation() {
    this.opened = { hospitalId: this.launch.hospitalId || this.launch.hospitalID }
  }

  /** The doctor page follows the doctor for the patient. */
  private prepareFollow() {
    const deptCode = decodeAddress(this.launch.deptCode)
    const doctorCode = decodeAddress(this.launch.doctorCode)
    this.registerFrom('100001', { DEPT_CODE: deptCode, DOCTOR_CODE: doctorCode })
  }

  /** Shows a doctor to a guest. */
  private visitDoctor() {
    const { launch, login } = this
    login.isAfterConsultInfo = 1
    this.message.loading({ duration: 2000 })
    this.later(2000, () => {
      // A truthy result ends the visit here, and this method does not open the doctor page itself.
      if (login.selectHospital(launch.hospitalID, { onStay: () => this.goHome() })) return
      this.leadTo(DOCTOR_PAGE)
    })
  }

  /** Makes the doctor's hospital the current one, then shows the doctor. */
  private openDoctor() {
    const HOSPITAL_ID = this.launch.hospitalId ?? ''
    const open = () => this.leadTo(DOCTOR_PAGE)
    const current = this.current.hospital.id
    // The usual short way: with the hospital already current, no request is needed before the
    // doctor is shown.
    if (current === HOSPITAL_ID) return open()
    // Two steps follow each other: the hospital's record is fetched, then selected, and only
    // onDone opens the doctor. HOSPITAL_ID stands after the spread, so the code's own id wins over
    // the one in the reply.
    this.services
      .get('MyCareDoctorsService')
      .queryHospitalInfo(
        HOSPITAL_ID,
        (hospital) =>
          this.services
            .get('HospitalSelectorService')
            .selectHospital({ ...hospital, HOSPITAL_ID }, { onDone: open, onStay: () => this.goHome() }),
        this.fail,
      )
  }

  /** Unless the user has gone elsewhere meanwhile. */
  private later(time: number, action: () => void) {
    // Compares the scope when the time is up, not when the delay starts, so a user who has left is
    // not pulled to another page.
    this.utils.delay({ action: () => this.router.shown?.scope === this && action(), time })
  }
}

/**
 * Picks the three fields the patient page is given, so the rest of the patient record is not
 * passed along.
 */
const dataOf = ({ OFTEN_NAME, ID_NO, PHONE }: CustomPatient) => ({ OFTEN_NAME, ID_NO, PHONE })

// The names are resolved in this order and spread into the constructor, so both lists must change
// together.
VumoModule()
  .group('vumo.helvaran.hvcode.controller')
  .type('controller')
  .name('QRCodeController')
  .params([
    'Current',
    'VumoListenerRegister',
    'Router',
    'Injector',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoUtilsService',
    'QRCodeSkipService',
    'LoginService',
  ])
  .action((...services) => new QRCodeController(...services))
  .build()
