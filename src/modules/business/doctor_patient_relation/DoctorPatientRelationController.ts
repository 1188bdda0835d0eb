import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { CurrentUserRecord } from '@/common/records'
import { CenterUtilService } from '@/modules/business/center/CenterUtilService'
import type { NewPatient } from '@/modules/business/login/login_records'
import type { Params } from '@/screen_framework/router'
import { decodeLeniently, type Opened } from '@/screen_framework/states'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DOCTOR_SOURCE, PAGE_SERVICES, type PageServices, PatientPage } from './PatientPage'

const HOME = 'home->MAIN_TAB'
const ENTRY = 'qrcode_skip_controller'
const HAN = /[\u4E00-\u9FA5]/

/** What the codes are for, by business type, and how the server counts the accounts that they bring. */
const BUSINESSES: Partial<Record<string, { name: string; source: string; hint?: string }>> = {
  1: { name: '关注医生', source: DOCTOR_SOURCE },
  2: { name: '查询报告', source: '100002', hint: '如需查看住院报告单，请输入住院号' },
  3: { name: '充值就诊卡', source: '100003' },
  4: { name: '门诊缴费', source: '100004' },
  5: { name: '缴纳住院预交金', source: '100005' },
  8: { name: '咨询医生', source: '100006' },
  9: { name: '随访', source: '10' },
}

/** Asks for the patient whom the code of a hospital's service is for. */
export class DoctorPatientRelationController extends PatientPage {
  patientInfo = this.emptyPatient()
  isGuideShow = false
  /** Came with the code. */
  guideNumReadonly = false
  /** The account of whoever has scanned the code; its patient is known. */
  private account?: CurrentUserRecord
  private readonly opened: Opened['doctor_patient_relation']

  constructor(
    private readonly texts: CenterUtilService,
    ...services: PageServices
  ) {
    super(...services)
    this.opened = this.router.opened('doctor_patient_relation')
    this.relation.isGuideShow(() => (this.isGuideShow = true))
    this.onVisit(
      'doctor_patient_relation',
      this.skipWhenLoggedIn(() => this.enter()),
    )
  }

  private emptyPatient() {
    return { patientName: '', phoneNumber: '', idNo: '', msgCode: '', cardNo: '', inpNo: '', guideNum: '' }
  }
  private enter() {
    const { guideNo = '' } = this.launch
    // Back from the login page, what the user has typed is still there.
    if (this.account) this.patientInfo = this.emptyPatient()
    if (guideNo) this.patientInfo.guideNum = guideNo
    this.guideNumReadonly = !!guideNo
    const { patientInfo: { OFTEN_NAME, PHONE, ID_NO } = {}, retInfo } = this.opened
    const isKnown = OFTEN_NAME && PHONE && ID_NO
    this.account = isKnown ? retInfo : undefined
    if (this.account)
      Object.assign(this.patientInfo, { patientName: OFTEN_NAME, phoneNumber: PHONE, idNo: ID_NO })
  }
  private get businessType() {
    return Number(this.launch.businessType)
  }
  get business() {
    return BUSINESSES[this.businessType]
  }
  /** The messaging app has sent somebody whom no account knows: theirs gets its open id. */
  private get isFromMessage() {
    const { isNeedAutoRegister, openid } = this.launch
    return isNeedAutoRegister === '1' && !!openid
  }
  /** A known patient needs no code. */
  get notCheckCode() {
    return !!this.account
  }
  get needsCard() {
    return !!this.opened.needsCard
  }
  /** Only deposits cannot do without it. */
  get asksInpNo() {
    return !!this.opened.needsInpNo
  }

  submit() {
    if (this.finishLogin() || !this.isComplete()) return
    const {
      patientName: NAME,
      phoneNumber: PHONE_NUMBER,
      idNo: ID_NO,
      msgCode: CHECK_CODE,
    } = this.patientInfo
    const patient = { NAME: NAME.trim(), PHONE_NUMBER, ID_NO, CHECK_CODE }
    const { account, sending } = this
    if (account) sending.start(() => this.enterKnownAccount(account))
    else if (this.business && !this.isFromMessage)
      this.checkGuide((guide) => sending.start(() => this.registerForBusiness({ ...patient, ...guide })))
    else sending.start(() => this.registerFromMessage(patient))
  }

  private isComplete() {
    const { patientName, phoneNumber, idNo, msgCode, cardNo, inpNo } = this.patientInfo
    const isProved = () =>
      this.hasPhone(phoneNumber) && this.hasIdNo(idNo) && this.has(msgCode, '请输入验证码！')
    return (
      this.has(patientName, '请输入您的真实姓名') &&
      (this.notCheckCode || isProved()) &&
      (!this.needsCard || this.hasNumber(cardNo, '就诊卡号')) &&
      (!this.asksInpNo || this.businessType !== 5 || this.hasNumber(inpNo, '住院号'))
    )
  }
  private hasNumber(number: string, name: string) {
    const isRight = number.length <= 50 && !HAN.test(number)
    return this.has(number, `请输入您的${name}！`) && (isRight || this.refuse(`请输入正确的${name}！`))
  }

  /** What the target is opened with; it finds the patient's records by these numbers. */
  private get target(): Params {
    const { cardNo, inpNo } = this.patientInfo
    const { target, needsCard, needsInpNo } = this.opened
    const numbers: Record<number, Params> = {
      2: { CLINIC_NUM: cardNo, INHOSPITAL_NUM: inpNo },
      4: { queryObj: { patientId: cardNo }, useNewPaymentInterface: true },
      5: { inNoQRCode: inpNo },
    }
    return { ...target, ...((needsCard || needsInpNo) && numbers[this.businessType]) }
  }

  private enterKnownAccount(account: CurrentUserRecord) {
    const { skipRoute, hospitalID } = this.launch
    this.login.logInByQrCode(account, skipRoute, hospitalID, this.target)
  }

  private registerForBusiness(patient: NewPatient) {
    if (this.businessType === 1) this.registerForDoctor(patient, this.launch.UUID)
    else this.register({ ...patient, REGISTER_SOURCE: this.business!.source }, undefined, this.target)
  }

  /** Who showed the patient the way is optional, but a wrong number may be a slip. */
  private checkGuide(onDone: (guide: Pick<NewPatient, 'guideNum' | 'isAutoInput'>) => void) {
    const typed = this.patientInfo.guideNum.trim()
    const without = { guideNum: '', isAutoInput: '1' }
    if (!typed) return onDone(without)
    if (this.texts.validateGuideNum(typed))
      return onDone({ guideNum: typed, isAutoInput: this.guideNumReadonly ? '2' : '1' })
    this.message.confirm({
      title: '提示',
      content: '您录入的导医编号无效，是否重新录入？',
      okText: '重新录入',
      cancelText: '不录入',
      onSelect: (isOk) => {
        if (isOk === false) return onDone(without)
        if (!isOk) return
        this.patientInfo.guideNum = ''
        this.guideNumReadonly = false
      },
    })
  }

  private registerFromMessage(patient: NewPatient) {
    const { login } = this
    const { openid: OPEN_ID, wx_forward } = this.launch
    login.submitUserAndPatient({ ...patient, REGISTER_SOURCE: '7', OPEN_ID }, undefined, (record) => {
      login.loginOff({ isOfEntry: true })
      login.logInAndOpen(record, wx_forward, undefined, undefined, true)
      login.getIMLoginInfo()
    })
  }

  /** For who has an account after all. */
  toGoLogin() {
    const { openid, wx_forward, skipRoute = HOME } = this.launch
    if (openid) this.memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_OPEN_ID, openid)
    // The entry of QR codes would log them off again.
    const state = decodeLeniently((wx_forward === ENTRY ? skipRoute : wx_forward) || HOME)
    this.router.go('login', {
      target: { state, record: this.opened.target },
      isShowRegist: wx_forward !== 'healthCard',
    })
  }
}

VumoModule()
  .group('vumo.helvaran.doctor.patient.relation.controller')
  .type('controller')
  .name('DoctorPatientRelationController')
  .params(['CenterUtilService', ...PAGE_SERVICES])
  .action((...services) => new DoctorPatientRelationController(...services))
  .build()
