/*
 * Opens the add-patient modal and does its work: checking the form, sending verification codes and
 * adding the person. What the opener hands over waits in fields until the modal's controller reads
 * it. Adding remembers who was sent until a real answer comes, so that a repeated attempt first
 * looks for that person in the account. Two more fields pass a mode from one method to the next,
 * which makes the order of calls matter: `voiceCode` for the code request and `isNeedMessageCode`
 * for the adding request.
 */
import dayjs from 'dayjs'
import { now } from '@/common/dates'
import type { FieldName } from '@/common/field_names'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus, isSilent } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { CodeReply } from '@/common/Countdown'
import {
  birthDateOf,
  hasRightCheckCharacter,
  isIdNo,
  isMobile,
  widenIdNo,
  withoutCountryCode,
} from '@/common/identity'
import type { KeepsPerson } from '@/common/person'
import type { Code, CurrentUserRecord, CustomPatient, HospitalInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live, type Scope } from '@/screen_framework/scope'
import { VumoDeviceMsgService } from '@/vumo_framework/device/VumoDeviceMsgService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoViewService } from '@/vumo_framework/VumoViewService'
import { RsaUtilService } from '../login/RsaUtilService'
import type { PersonForm } from './PersonForm'

const PATIENTS = '/center/action/CustomPatientAction.jspx'
/**
 * Given to the countdown after a voice call; the text that refuses a hurried request names the
 * same 60 seconds.
 */
const CALL_WAIT = 60

export interface AddedPatient {
  /** Set and not "false": the patient must be authenticated; `msg` asks for it. */
  needAuth?: unknown
  msg?: string
  FLAG?: Code
  USER_VS_ID?: string
}

type OnAdded = (reply: ServerResult<AddedPatient | undefined>) => void

/** What the opener of the add-patient modal hands over, and the modal's requests and checks. */
export class AddCustomPatientService extends Live implements KeepsPerson {
  /** Told whom the account can act for now; without an id somebody was added who has a name to prove first. */
  onAdded?: (userVsId?: string) => void
  /** The phone that needs no code. */
  currentUserPhoneNum?: string
  /**
   * Set by sendPerson just before addCustomPatient reads it. Whoever calls addCustomPatient
   * directly sends the value that was last set.
   */
  isNeedMessageCode = false
  /** Who was sent and not answered: they may have been added. */
  private unanswered = ''
  /** `voiceCode` 1: the next code comes by a call; `isCountdown` 1: its wait must start. */
  voiceCode: { voiceCode?: 0 | 1; isCountdown?: 0 | 1 } = {}

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly rsa: RsaUtilService,
    private readonly views: VumoViewService,
    private readonly messageReader: VumoDeviceMsgService,
    private readonly router: Router,
  ) {
    super()
  }

  forgetPerson() {
    // After this the next addPerson sends at once, without a search.
    this.unanswered = ''
  }

  /** Opens the modal over the opener's screen; `phone` needs no code. */
  openFor(scope: Scope, { phone, onAdded }: { phone?: string; onAdded: AddCustomPatientService['onAdded'] }) {
    // Must happen before the modal opens, as its controller reads both in the constructor. Without
    // a phone the one of an earlier opener is overwritten too.
    Object.assign(this, { currentUserPhoneNum: phone, onAdded })
    this.views.openModalFromUrl({
      url: 'modules/business/center/views/add_patient_info/add_custom_patient',
      scope,
    })
  }

  /** Sends a code to the phone in the form, by a message or by a call; `purpose` "0": for a new account. */
  askForCode(form: PersonForm, isCall = false, purpose: '0' | '1' = '1') {
    // Messages and calls have separate waits, so a running wait for a message does not block
    // asking for a call.
    const wait = isCall ? form.callWait : form.countdown
    if (wait.isLocked) {
      const content = this.i18n.get('add_patient_info.againAfter60', '操作频繁，请于60秒后重试')
      return this.message.broadcast({ content, duration: 1000 })
    }
    // Checked before the lock, so a corrected number can be tried straight away.
    if (!this.getValiteCode(form.PHONE)) return
    // Read by sendRegCheckCodeActionC below; the empty object clears what an earlier call left
    // behind.
    this.voiceCode = isCall ? { voiceCode: 1, isCountdown: 1 } : {}
    // Locked before the request, so a second tap is refused while the first is under way. `start`
    // runs only when the code was sent, `release` in every case.
    wait.lock()
    const start = ({ data }: ServerResult<CodeReply | undefined>) => {
      if (isCall) wait.start(CALL_WAIT)
      else wait.startForCode(data)
      // One second after a code went out, by message or by call, the form's flag for voice codes
      // is set.
      setTimeout(() => (form.isVoiceVerificationCode = true), 1000)
    }
    const release = () => wait.release()
    this.sendRegCheckCodeActionC(purpose, this.hospitalId, form.PHONE, form.OFTEN_NAME, start, release)
    this.messageReader.getMessage((code) => (form.loginNum = code))
  }

  /** A refusal is shown here; `onSettled` runs in every case. */
  sendRegCheckCodeActionC(
    businessType: string,
    hospitalId: string,
    phone: string,
    name: string,
    onSent: (reply: ServerResult<CodeReply | undefined>) => void,
    onSettled?: () => void,
  ) {
    // Kept in a constant because the next line resets the mode: a later request is then a message
    // again unless a call is asked for, while the callbacks here still know which kind this was.
    const isCall = this.voiceCode.voiceCode === 1
    if (isCall) this.voiceCode = { voiceCode: 0, isCountdown: 1 }
    // The country code is taken off before the number is encrypted.
    const person = {
      PHONE_NUMBER: this.rsa.getRsaResult(withoutCountryCode(phone)),
      USER_NAME: name,
      businessType,
    }
    this.http.connect<CodeReply | undefined>({
      url: '/user/action/DataValidationActionC.jspx',
      params: isCall
        ? {
            op: 'requestVoiceCodeActionC',
            ...person,
            MOD_ID: '100698',
            VOICE_TYPE: '6',
            HOSPITAL_ID: hospitalId,
          }
        : { op: 'sendRegCheckCodeActionC', ...person, hospitalId, messageType: 2, modId: 10001 },
      refusal: 'TOAST',
      onSuccess: (reply) => {
        if (isCall) {
          const text = this.i18n.get('add_patient_info.waitPhone', '请您稍等，[语音验证码]电话马上就来')
          this.message.broadcast({ content: text, duration: 5000 })
        } else if (reply.data?.SECURITY_CODE !== '007') {
          this.message.broadcast({ content: reply.message })
        }
        // Runs for both kinds, and also when the SECURITY_CODE is "007" and no text was shown, so
        // the wait begins either way.
        onSent(reply)
      },
      onSettled,
    })
  }

  /** Adds the person of a form to the account, once: a child without an ID number could be there twice. */
  addPerson(form: PersonForm, hospitalId: string, onReply: OnAdded) {
    // Name, ID number and birth date make the person. Phone and sex are left out, so a second try
    // with only the phone corrected still counts as the same one.
    const who = JSON.stringify([form.OFTEN_NAME.trim(), form.ID_NO, form.DATE_OF_BIRTH])
    const send = () => {
      // Noted before sending; if no answer comes, the note stays and the next attempt searches
      // first.
      this.unanswered = who
      this.sendPerson(form, hospitalId, (reply) => {
        // Any real answer, a refusal included, settles the matter. A silent one does not, as the
        // server may have added the person all the same.
        if (!isSilent(reply)) this.unanswered = ''
        onReply(reply)
      })
    }
    // At first `unanswered` is "", which equals no JSON text, so a first attempt is sent directly.
    if (this.unanswered === who) this.findPerson(form, onReply, send)
    else send()
  }

  private findPerson({ OFTEN_NAME, ID_NO, DATE_OF_BIRTH }: PersonForm, onFound: OnAdded, onNone: () => void) {
    this.http.connect<CustomPatient[] | undefined>({
      url: PATIENTS,
      params: { op: 'queryCustomPatient', USER_ID: this.user?.USER_ID, FLAG: 'cloud' },
      refusal: 'TOAST',
      onSuccess: ({ data }) => {
        // The name must match exactly once trimmed. With an ID number that decides; without one
        // the birth date does, compared by its start, so "2020-05-01 00:00:00" fits "2020-05-01".
        // The form needs a date here, because every dated record starts with "".
        const found = (data ?? []).find(
          (one) =>
            one.OFTEN_NAME === OFTEN_NAME.trim() &&
            (ID_NO ? one.ID_NO === ID_NO : !!one.DATE_OF_BIRTH?.startsWith(DATE_OF_BIRTH)),
        )
        // The lost request added nobody, so the person is sent now and noted afresh.
        if (!found) return onNone()
        this.unanswered = ''
        // Reported like a fresh success; the record found supplies the USER_VS_ID that the opener
        // is told.
        onFound({ success: true, data: found })
      },
    })
  }

  private sendPerson(form: PersonForm, hospitalId: string, onReply: OnAdded) {
    const { OFTEN_NAME, ID_NO, PHONE, SEX, DATE_OF_BIRTH, IS_CHILD, needsCode, loginNum } = form
    // The code goes along only if the form needs one; otherwise it is sent empty, whatever was
    // typed.
    const postdata = {
      STATUS: 1,
      SECURITY_CODE: needsCode ? loginNum : '',
      SEX,
      IS_CHILD: IS_CHILD ? 1 : 0,
      DATE_OF_BIRTH,
      USER_ID: this.user?.USER_ID,
      OFTEN_NAME: OFTEN_NAME.trim(),
      PHONE: withoutCountryCode(PHONE),
      ID_NO,
      FLAG: 1,
      ID_NO_SECERT: ID_NO,
    }
    // Must come before the next line, which puts it among the request's parameters.
    this.isNeedMessageCode = needsCode
    this.addCustomPatient(JSON.stringify(postdata), hospitalId, onReply)
  }

  addCustomPatient(postdata: string, hospitalId: string, onReply: OnAdded) {
    this.http.connect<AddedPatient | undefined>({
      url: PATIENTS,
      params: {
        op: 'addCustomPatient',
        postdata,
        hospitalID: hospitalId,
        USER_TYPE: this.user?.USER_TYPE,
        isNeedMessageCode: this.isNeedMessageCode,
      },
      onSuccess: (reply) => reply && onReply(reply),
      seeResult: () => this.router.go('custom_patient', {}, { reload: true }),
    })
  }

  /** Takes a birth date, "YYYY/MM/DD", that is not to come yet. */
  chooseBirthDate(form: PersonForm, date: string) {
    // Compared by whole days, so today is accepted and tomorrow is not.
    const isPast = !dayjs(date).isAfter(now(), 'day')
    // "2020/05/01" is stored as "2020-05-01"; a refused date empties the field, so no earlier
    // choice remains.
    form.CLINIC_DATE = isPast ? date.replace(/\//g, '-') : ''
    return isPast || this.refuse('add_patient_info.checkBirthDate', '出生日期不能大于当天！')
  }

  /** Whether the form may be sent; the first thing that is wrong is shown. */
  submit(form: PersonForm) {
    // The chain stops at the first check that fails, so only one text is shown. Each check gives
    // true or shows its text through `refuse` and gives false.
    return (
      this.validateNameView(form.OFTEN_NAME) &&
      this.validateNumber(form) &&
      this.validatePhoneNum(form.PHONE) &&
      (!form.needsCode || this.validateLoginNum(form.loginNum)) &&
      this.validateExce(form.SEX) &&
      (!!form.DATE_OF_BIRTH || this.refuse('add_patient_info.selectBirthDate', '请选择出生日期！'))
    )
  }

  /** A number without a date is none, unless the birth date is known. */
  private validateNumber({ ID_NO, saveIdNo, IS_CHILD, DATE_OF_BIRTH }: PersonForm) {
    // A number that was typed must be well formed and come with a birth date, even for a child.
    // With none typed, a child passes, and so does a form that has a `saveIdNo`.
    if (ID_NO)
      return (
        (isIdNo(ID_NO) && !!DATE_OF_BIRTH) ||
        this.refuse('add_patient_info.idNoIsFalse', '身份证格式错误！', 'idNo')
      )
    return IS_CHILD || !!saveIdNo || this.refuse('add_patient_info.idNoIsFalse', '请输入您的身份证！', 'idNo')
  }

  validateNameView(name?: string) {
    // The name "0" counts as empty, as do blanks alone.
    const isEmpty = !name?.trim() || name === '0'
    return !isEmpty || this.refuse('add_patient_info.nameNotNull', '姓名不能为空！')
  }
  validatePhoneNum(phone?: string) {
    // Blanks at the ends are ignored for the check only; the form keeps what was typed.
    const text = phone?.trim()
    if (!text) return this.refuse('add_patient_info.phoneNotNull', '手机号码不能为空！')
    return isMobile(text) || this.refuse('add_patient_info.phoneLangIsFalse', '手机号格式或长度错误！')
  }
  getValiteCode(phone?: string) {
    return this.validatePhoneNum(phone)
  }
  isMobil(phone: string) {
    return isMobile(phone)
  }
  validateLoginNum(code?: string) {
    return !!code || this.refuse('add_patient_info.codeIsNull', '验证码不能为空！')
  }
  validateExce(sex?: Code) {
    // A missing sex becomes NaN, and "" or "0" becomes 0, so all of them are refused; "1" and "2"
    // pass.
    return !!Number(sex) || this.refuse('add_patient_info.notSelectSex', '尚未选择性别！')
  }
  idNoCheck(idNo: string) {
    return isIdNo(idNo)
  }
  get18Ic(idNo: string) {
    return widenIdNo(idNo)
  }
  authIdNo(idNo: string) {
    return hasRightCheckCharacter(idNo)
  }
  /** The birth date, "" when the number holds none; no value without a number. */
  convertIdNo(idNo?: string) {
    // "" is treated like a missing number and gives undefined, not "".
    return idNo ? birthDateOf(idNo) : undefined
  }

  get hospitalId() {
    const { HOSPITAL_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    // Gives "" when no hospital is stored, so callers get a string in either case.
    return this.caches.getStorageCache().get<HospitalInfo>(HOSPITAL_INFO)?.id ?? ''
  }

  private get user() {
    // Read from the cache at each use, so a request carries the account of that moment; there may
    // be none, hence the `?.` where it is used.
    const { CURRENT_USER_RECORD } = CACHE_CONSTANTS.MEMORY_CACHE
    return this.caches.getMemoryCache().get<CurrentUserRecord>(CURRENT_USER_RECORD)
  }

  private refuse(key: string, text: string, field?: FieldName) {
    this.message.broadcast({ content: this.i18n.get(key, text), field })
    // Returned so that a check can end in `|| this.refuse(...)` and be false once the text is
    // shown.
    return false
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddCustomPatientService: AddCustomPatientService
  }
}

// The injector's names follow the constructor's parameters one by one; a new service must be added
// at the same place in both.
VumoModule()
  .group('vumo.helvaran.center.add_custom_patient.service')
  .type('service')
  .name('AddCustomPatientService')
  .params([
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'RsaUtilService',
    'VumoViewService',
    'VumoDeviceMsgService',
    'Router',
  ])
  .action((...services) => new AddCustomPatientService(...services))
  .build()
