/*
 * Shows one patient in an editable form and lets the user save, verify or remove them. On entry
 * the form is filled from the opened record or the current patient, then the server's details are
 * merged in around what was typed. `item` holds the server's values, `userInfo` the typed ones and
 * `shown` the values last offered to the form; a difference between the last two is an edit.
 * Whatever the server accepts goes through `keep`, so that the form, the opened record and the
 * patient service agree. Saving sends the data first, then the picture, and only then leaves or
 * goes on.
 */
import { Sending } from '@/common/Sending'
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { isCode, isOn, isSameId } from '@/common/flags'
import { patientPicture, withoutCountryCode } from '@/common/identity'
import { leaveScreen } from '@/common/navigation'
import { type Picture, PictureService } from '@/common/PictureService'
import { isRealName, realNameText } from '@/common/real_name'
import type { CityRecord, CustomPatient } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalService } from '../hospital/HospitalService'
import { AddCustomPatientService } from './AddCustomPatientService'
import { AddPatientInfoService } from './AddPatientInfoService'
import { AuthenticationService } from './AuthenticationService'
import { BindMSCardService, type InsuranceCard, insuranceText } from './BindMSCardService'
import { CommPatientDetailService, type PatientDetail } from './CommPatientDetailService'
import { CustomPatientService } from './CustomPatientService'
import { ExpandInfo } from './ExpandInfo'
import { PersonForm } from './PersonForm'
import { QrCodeService } from './QrCodeService'

/** These have more asked of the patient. */
const BOOKINGS = ['appoint_confirm', 'regist_confirm', 'add_clinic_management_new']

/** A patient of the account, to be looked at, corrected or removed. */
export class CommPatientDetailController extends Scope {
  userInfo = new PersonForm()
  expandInfo = new ExpandInfo(false)
  /** As the server has the patient. */
  item: CustomPatient = {}
  /** The hospital uses visit cards. */
  showCard = false
  /**
   * The card as the record has it, until a reply with a card number replaces it.
   */
  CARD_SHOW = ''
  /** The hospital takes medical-insurance cards; the patient's one once it is known. */
  medicalPayc = false
  insuranceCard: InsuranceCard | null = null
  /** In edition "03" the partner app has its users' pictures. */
  readonly hasPicture = DeploymentConfig.BRANCH_VER_CODE !== '03'
  /** A new picture, not sent yet. */
  picture: Picture | null = null
  readonly sending = new Sending()
  readonly showDelete: boolean

  /** What the form began with: what differs from it was typed since. */
  private shown = fieldsOf({})
  /**
   * Comes from the server's `CHANGE_FLAG` and locks the name and ID number even where the name is
   * not verified.
   */
  private isIdentityFixed = false
  /**
   * Partial, as the screen may be opened without a patient; the current one is used then.
   */
  private readonly opened: Partial<Opened['comm_patient_detail']>

  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly detail: CommPatientDetailService,
    private readonly patients: CustomPatientService,
    private readonly checks: AddCustomPatientService,
    private readonly removal: AddPatientInfoService,
    private readonly authentication: AuthenticationService,
    private readonly hospitals: HospitalService,
    private readonly qrCode: QrCodeService,
    private readonly insurance: BindMSCardService,
    private readonly pictures: PictureService,
  ) {
    super()
    this.showDelete = router.behind !== 'center->MAIN_TAB'
    this.opened = router.opened('comm_patient_detail')
    const focus = 'comm_patient_detail'
    // Coming back from another screen also begins anew, so edits that were not saved are gone by
    // then.
    listeners.regist({ focus, when: 'BEFORE_ENTER', direction: 'both', action: () => this.initialize() })
    // A form is closed wherever it is given up: here, and in `initialize` before a new one takes
    // its place.
    this.$onDestroy(() => this.userInfo.close())
  }

  /** Begins anew with what the server has. */
  initialize() {
    const { detail, router } = this
    const patient = this.opened.item ?? this.current.patient

    this.userInfo.close()
    this.userInfo = new PersonForm()
    this.expandInfo = new ExpandInfo(BOOKINGS.includes(router.behind ?? ''))
    // The baseline has to be blank along with the form. With the last patient's values in it, the
    // blank fields would pass for edits and `show` would leave them empty.
    this.shown = fieldsOf({})
    this.show(patient)
    this.CARD_SHOW = patient.CARD_SHOW ?? ''
    this.insuranceCard = null
    // Without an ID there is nothing to ask the server about, and the form stays as the record
    // filled it.
    if (!patient.USER_VS_ID) return
    this.loadCardSetting()
    detail.queryBindCardNo(patient.USER_VS_ID, ({ data }) => {
      // A reply for a patient who is no longer the one on show is dropped.
      if (data && isSameId(this.item.USER_VS_ID, patient.USER_VS_ID)) this.renew(data)
    })
  }

  /** Fills the form; what the user has typed meanwhile stays. */
  private show(patient: CustomPatient) {
    // A copy, so that later merges do not write into the opener's record.
    this.item = { ...patient }
    const fields = fieldsOf(patient)
    for (const name of Object.keys(fields) as (keyof typeof fields)[]) {
      // A field is filled only while it still equals what was last shown. If "Li" was shown and
      // the user made it "Lin", a reply with "Lee" leaves "Lin" standing; an untouched "Li"
      // becomes "Lee".
      if (this.userInfo[name] === this.shown[name]) Object.assign(this.userInfo, { [name]: fields[name] })
    }
    this.userInfo.knownPhone = fields.PHONE
    // The baseline moves on even for a field that kept its edit. In the example above "Lin" is now
    // compared with "Lee", so it still counts as typed.
    this.shown = fields
  }

  private renew(reply: PatientDetail) {
    const { PATIENT_INFO, CHANGE_FLAG, CARD_NO, CARD_SHOW } = reply
    const { LOAD_CURRENT_CITY_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    const located = this.caches.getStorageCache().get<CityRecord>(LOAD_CURRENT_CITY_INFO)
    // The reply's patient is laid over the known one, so its values win. This runs before the test
    // for `PATIENT_INFO`, because the further data, the lock and the card count without it too.
    this.expandInfo.take(reply, { ...this.item, ...PATIENT_INFO }, located)
    this.isIdentityFixed = isOn(CHANGE_FLAG)
    // Without a card number the earlier text stays; without a display text the number itself is
    // shown.
    if (CARD_NO) this.CARD_SHOW = CARD_SHOW || CARD_NO
    if (!PATIENT_INFO) return
    const { OFTEN_NAME, PATIENT_TYPE, PHONE, FLAG, DATE_OF_BIRTH, ID_NO } = PATIENT_INFO
    const known = { OFTEN_NAME, PATIENT_TYPE, PHONE, FLAG, DATE_OF_BIRTH }
    // The ID number is left out here, as the reply's may be masked. The line below decides which
    // one the form keeps.
    this.patients.updateCurrent(this.item.USER_VS_ID, known)
    // An "X" may stand for a digit that the server keeps to itself.
    this.show({ ...this.item, ...known, ID_NO: ID_NO && !ID_NO.includes('X') ? ID_NO : this.item.ID_NO })
  }

  private loadCardSetting() {
    const { hospitalId } = this.checks
    if (!hospitalId) return
    this.hospitals.getParamValueByName(hospitalId, 'MedicalPay,showCard', ({ data }) => {
      // The two settings are coded the opposite way round: 0 shows visit cards, 1 takes insurance
      // cards.
      this.showCard = isCode(data?.showCard, 0)
      this.medicalPayc = isCode(data?.MedicalPay, 1)
      if (this.medicalPayc) this.loadInsuranceCard()
    })
  }

  get isExperience() {
    return isCode(this.item.PATIENT_TYPE, 0)
  }
  /** Verified, or being looked at: there is nothing to prove. */
  get realName() {
    return isRealName(this.item.FLAG) || this.isExperience
  }
  get isIdentityLocked() {
    return this.realName || this.isIdentityFixed
  }
  get attestation() {
    // An experience patient gets the text for 1, whatever their own flag says.
    return realNameText(this.i18n, this.isExperience ? 1 : this.item.FLAG)
  }
  /** The code is always the current patient's. */
  get hasQRCode() {
    return this.patients.isCurrent(this.item.USER_VS_ID)
  }

  /** With `onSaved` the caller goes on, else the screen is left. */
  submit(onSaved?: () => void) {
    const { userInfo, item } = this
    // The shared checks come first, then those of the further data. Either one ends the submit
    // with nothing sent.
    if (!this.checks.submit(userInfo)) return
    const { refusal } = this.expandInfo
    // A refusal carries the text's key, the Chinese text and the field it is about.
    if (refusal) {
      const [key, text, field] = refusal
      return this.message.broadcast({ content: this.i18n.get(`comm_patient_detail.${key}`, text), field })
    }
    const changes = {
      OFTEN_NAME: userInfo.OFTEN_NAME.trim(),
      SEX: userInfo.SEX,
      ID_NO: userInfo.realIdNo,
      PHONE: withoutCountryCode(userInfo.PHONE),
      DATE_OF_BIRTH: userInfo.DATE_OF_BIRTH,
    }
    const postdata = {
      STATUS: 1,
      SECURITY_CODE: userInfo.loginNum,
      USER_VS_ID: item.USER_VS_ID,
      ROLE_CODE: item.ROLE_CODE,
      SEX: changes.SEX,
      IS_SELECTED: item.IS_SELECTED,
      IS_CHILD: userInfo.IS_CHILD ? 1 : 0,
      IS_DEFAULT: item.IS_DEFAULT,
      DATE_OF_BIRTH: changes.DATE_OF_BIRTH,
      USER_ID: item.USER_ID,
      OFTEN_NAME: changes.OFTEN_NAME,
      PATIENT_CARD: null,
      ADDRESS: null,
      PHONE: changes.PHONE,
      CARD_NO: null,
      ID_NO: changes.ID_NO,
      FLAG: item.FLAG,
      ID_NO_SECERT: changes.ID_NO,
    }
    this.sending.start(() =>
      this.detail.updateCustomPatient(
        JSON.stringify(postdata),
        this.checks.hospitalId,
        JSON.stringify(this.expandInfo.toSend(item.USER_VS_ID)),
        ({ message, data }) => {
          const { needAuth, flag, msg } = data ?? {}
          // The flag changes only when the server asks for authentication. Otherwise the one from
          // before the save is kept.
          this.keep({ ...changes, FLAG: isOn(needAuth) ? flag : item.FLAG })
          // The picture goes after the data. If it fails, the service shows the refusal and this
          // callback never runs: the data is saved, the screen stays open and the picture is still
          // there for another try.
          this.sendPicture(() => {
            // A caller with `onSaved` has its own next step, such as opening the authentication,
            // so no offer is made then.
            if (isOn(needAuth) && !onSaved) return this.offerAuthentication(msg)
            const done = this.i18n.get('comm_patient_detail.changeUserSuccess', '修改常用就诊者信息成功！')
            this.message.broadcast({ content: message || done })
            // A user who has left meanwhile must not be taken away from another screen.
            if (onSaved) onSaved()
            else if (this.$isShown) this.leave()
          })
        },
      ),
    )
  }

  /** The patient is saved like this: every record of them follows. */
  private keep(changes: CustomPatient) {
    // The saved values become the new baseline, so they no longer count as unsaved edits.
    this.show({ ...this.item, ...changes })
    // `initialize` reads this record on the next entry; without the update it would begin with the
    // values from before the save.
    if (this.opened.item) this.opened.item = { ...this.item }
    this.patients.updateCurrent(this.item.USER_VS_ID, changes)
  }

  private leave() {
    if (this.opened.onSaved) this.opened.onSaved()
    else leaveScreen()
  }

  // The picture

  get imgUrl() {
    // A chosen picture is shown before it is sent. Without one the stored path counts, and the sex
    // is handed over as the form has it now.
    return this.picture?.src ?? patientPicture(this.item.IMAGE_PATH, this.userInfo.SEX)
  }
  clickUpload() {
    this.pictures.choose((picture) => (this.picture = picture), {
      title: this.i18n.get('authentication.pleaseUploadPhotos', '请上传照片'),
      sources: ['album', 'camera'],
      targetWidth: 900,
      targetHeight: 900,
    })
  }
  /** Goes on when there is none, or when it has arrived. */
  private sendPicture(onDone: () => void) {
    const { picture, item } = this
    if (!picture) return onDone()
    // Clearing the picture first keeps the next save from sending it again. Its local source
    // serves as the image path from here on.
    const take = () => {
      this.picture = null
      this.keep({ IMAGE_PATH: picture.src })
      onDone()
    }
    // The service calls the function from `hold` when the upload settles, whether it succeeded or
    // not, so the sending state covers the picture too.
    this.detail.uploadImage(item.USER_VS_ID!, picture, take, this.sending.hold())
  }

  // The real name

  private offerAuthentication(content?: string) {
    this.message.confirm({
      title: this.i18n.get('update_user.sms', '消息'),
      content,
      okText: this.i18n.get('custom_patient.toCertification', '去认证'),
      onSelect: (isOk) => isOk && this.openAuthentication(1),
    })
  }

  /** 1: to prove the name, 2: to change a proved one. */
  toRealName(kind: 1 | 2) {
    if (kind === 1 && this.realName) return
    const { userInfo, shown } = this
    // Only the name and the ID number matter for the proof. An edited phone number does not raise
    // the question.
    if (userInfo.OFTEN_NAME === shown.OFTEN_NAME && userInfo.ID_NO === shown.ID_NO)
      return this.openAuthentication(kind)
    this.message.confirm({
      content: this.i18n.get('comm_patient_detail.isSave', '是否保存变更信息？'),
      cancelText: this.i18n.get('comm_patient_detail.cancle', '取消'),
      okText: this.i18n.get('comm_patient_detail.ok', '确定'),
      onSelect: (isOk) => {
        // There are three outcomes: true saves and then goes on, false goes on without saving, and
        // any other value does nothing. Testing for false exactly keeps a dismissed dialog apart
        // from a refusal.
        if (isOk) this.submit(() => this.openAuthentication(kind))
        else if (isOk === false) this.openAuthentication(kind)
      },
    })
  }
  /** With what the server has: edits that are not saved prove nothing. */
  private openAuthentication(kind: 1 | 2) {
    // The flag has to be kept before `initialize` runs, as that fills the form from the kept
    // records. It runs even if nothing was sent.
    const onDone = (isSent: boolean) => {
      // The photo is being looked at now.
      if (isSent) this.keep({ FLAG: 0 })
      this.initialize()
    }
    this.authentication.openFor(this, this.item, { AUTH_TYPE: kind === 2 ? 1 : 0, onDone })
  }

  showOrHideIdNo() {
    this.message.message({
      content: this.i18n.get(
        'comm_patient_detail.idNoTlk',
        '身份证号码是您在医院信息系统中唯一的独有身份标识信息 ,与就诊卡、病例等关联。',
      ),
    })
  }

  // Cards and the end

  get healthCard() {
    return insuranceText(this.i18n, this.insuranceCard)
  }
  private loadInsuranceCard() {
    const { item } = this
    this.detail.queryMedicalSecurityCardInfo(this.checks.hospitalId, item, ({ success, data }) => {
      // `item` is the patient who was asked about and `this.item` the one on show now; the card is
      // taken only if they are the same person.
      if (success && data && isSameId(this.item.USER_VS_ID, item.USER_VS_ID)) this.insuranceCard = data
    })
  }
  toBindinsuredCard() {
    // Without a card in hand a tap asks the server again and opens nothing.
    if (this.insuranceCard) this.insurance.openFor(this.item, this.insuranceCard)
    else this.loadInsuranceCard()
  }

  toSelectCard() {
    if (!this.checks.submit(this.userInfo)) return
    // The next screen gets a copy of the server's values, not what was typed and left unsaved.
    this.router.go('patient_card_select', { patient: { ...this.item } })
  }
  myQRCode() {
    this.qrCode.openQrCode()
  }
  deletePatient() {
    this.removal.askToDelete(this.item, () => {
      // If the user has left before the deletion is done, the path through the screens is not
      // touched.
      if (!this.$isShown) return
      // Back from the list never leads to somebody who is gone.
      this.router.makeBehindCurrent()
      this.router.go('custom_patient')
    })
  }
}

/** The form's fields; a stand-in for a missing ID number is not shown. */
function fieldsOf({ OFTEN_NAME, ID_NO, PHONE, SEX, DATE_OF_BIRTH, IS_CHILD }: CustomPatient) {
  const isStandIn = !!ID_NO?.startsWith('XNSF')
  // Missing values become empty texts, because `show` compares with `===` and undefined would
  // differ from a blank field. The date loses its time: "1990-05-01 00:00:00" gives "1990-05-01".
  return {
    OFTEN_NAME: OFTEN_NAME ?? '',
    ID_NO: isStandIn ? '' : (ID_NO ?? ''),
    saveIdNo: isStandIn ? ID_NO! : '',
    PHONE: PHONE ?? '',
    sexView: sexCode(SEX),
    CLINIC_DATE: DATE_OF_BIRTH?.slice(0, 10) ?? '',
    IS_CHILD: isCode(IS_CHILD, 1),
  }
}

/** Some records carry the word. */
function sexCode(sex: CustomPatient['SEX']): 1 | 2 | '' {
  if (!sex) return ''
  // 1, "1" and "男" give 1. Whatever else is not empty gives 2.
  return ['1', '男'].includes(String(sex)) ? 1 : 2
}

// The names below are handed to the constructor by position, so their order has to follow its
// parameters.
VumoModule()
  .group('vumo.helvaran.center.comm_patient_detail.controller')
  .type('controller')
  .name('CommPatientDetailController')
  .params([
    'Current',
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'CommPatientDetailService',
    'CustomPatientService',
    'AddCustomPatientService',
    'AddPatientInfoService',
    'AuthenticationService',
    'HospitalService',
    'QrCodeService',
    'BindMSCardService',
    'PictureService',
  ])
  .action((...services) => new CommPatientDetailController(...services))
  .build()
