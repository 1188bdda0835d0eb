/*
 * Collects the details of a patient who has no account yet and carries them, with the chosen slot,
 * to the password screen. The constructor takes the slot from the router and, when there is one,
 * asks for the hospital's switches, fee settings and child limit, whose answers change the form
 * later. A code for the phone may be requested on the way, which can lead to the login instead.
 * `goToInputPassword` lets the form through only when `problem` finds nothing.
 */
import type { FieldName } from '@/common/field_names'
import type { Code } from '@/common/records'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { isIdNo, isMobile } from '@/common/identity'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { AddCustomPatientService } from '@/modules/business/center/AddCustomPatientService'
import { PersonForm } from '@/modules/business/center/PersonForm'
import { HospitalService } from '@/modules/business/hospital/HospitalService'
import { RegistService, type RegistSwitches } from '@/modules/business/login/RegistService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoScanService } from '@/vumo_framework/device/VumoScanService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentRegisterService, type ChildLimit, type RegisterInfo } from './AppointmentRegisterService'
import type { SlotChoice } from './booking'
import { BookingFees } from './BookingFees'
import { CardChoice } from './CardChoice'

const STATE = 'appointment_register'

/** The patient, whose phone becomes the account. */
class NewPerson extends PersonForm {
  /** What else the hospital asks for. */
  switches: RegistSwitches = { isCheckMsg: true }

  /**
   * `isCheckMsg` starts as true, so the code is required until something sets the switch
   * otherwise.
   */
  get needsCode() {
    return !!this.switches.isCheckMsg
  }
}

/** An account is made on the way to a booking: who is the patient? */
export class AppointmentRegisterController extends Scope {
  readonly opened: Partial<Opened['appointment_register']>
  readonly person = new NewPerson()
  readonly fees: BookingFees | null
  readonly checking = new Sending()
  limit: ChildLimit = {}
  settings: { IS_SHOW_APT_FEE?: Code; REG_FEE_REPLACE?: string } = {}
  guideNum = ''
  readonly hasGivenGuide: boolean
  remark = ''
  isAgreed = true

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    current: Current,
    service: AppointmentRegisterService,
    private readonly regist: RegistService,
    private readonly patients: AddCustomPatientService,
    hospitals: HospitalService,
    private readonly scanner: VumoScanService,
  ) {
    super()
    this.opened = router.opened(STATE)
    const { guideNo } = current.launch
    this.guideNum = guideNo ?? ''
    this.hasGivenGuide = !!guideNo
    this.$onDestroy(() => this.person.close())
    // Without a chosen schedule there is nothing to price: `fees` stays null and the constructor
    // ends before it sends any request. The template-facing getters therefore have to cope with
    // null.
    this.fees = this.opened.selSchedule ? new BookingFees(this.booking, new CardChoice()) : null
    if (!this.fees) return
    const { id } = current.hospital
    regist.isShow(this.person.switches)
    hospitals.getParamValueByName<AppointmentRegisterController['settings']>(
      id,
      'IS_SHOW_APT_FEE,REG_FEE_REPLACE',
      ({ data }) => {
        this.settings = data ?? {}
        // `fees` cannot be null here, since the constructor returned early in that case and the
        // field is readonly.
        this.fees!.page = { REG_FEE_REPLACE: this.settings.REG_FEE_REPLACE }
      },
    )
    // The answer arrives after the form is shown, so it may switch `IS_CHILD` then. With
    // `HOS_CHILD_REG` 1, a limit code of '01' makes the patient a child and other codes make an
    // adult, except '10', which leaves the value as it was.
    service.getHosChildRegLimit(id, this.opened.doctorInfo?.DEPT_CODE, (limit) => {
      this.limit = limit
      if (this.takesChildren) this.person.IS_CHILD = isCode(limit.APPOINT_LIMIT_CODE, '01')
    })
  }

  /**
   * `opened` is partial, as the screen can be entered without parameters. The cast is justified
   * only where a schedule was chosen.
   */
  get booking() {
    return this.opened as SlotChoice
  }
  get takesChildren() {
    return isCode(this.limit.HOS_CHILD_REG, 1) && !isCode(this.limit.APPOINT_LIMIT_CODE, '10')
  }
  /** Who was typed so far is not the child, or not the parent. */
  startAfresh() {
    // The phone and its code are not in this list, so they survive the switch between child and
    // parent.
    const nobody = { OFTEN_NAME: '', ID_NO: '', sexView: '', CLINIC_DATE: '' } as const
    Object.assign(this.person, nobody)
  }
  /**
   * A setting of 0 hides the fee only if it is free as well. A booking that costs something shows
   * its fee whatever the setting says, and an empty total shows nothing.
   */
  get showsFee() {
    return !!this.fees?.total && !(isCode(this.settings.IS_SHOW_APT_FEE, 0) && this.fees.isFree)
  }

  showRegistCostMsg() {
    const title = textsOf(STATE)('registAmount', '挂号费明细')
    this.message.message({ title, content: this.fees?.parts })
  }

  // The code

  getValidateCode(isCall: boolean) {
    // A call, or a request while the countdown is locked, goes straight to `askForCode`. Other
    // requests first need a valid phone number and then a check of whether the number already has
    // an owner.
    const { person, regist, patients } = this
    const send = () => patients.askForCode(person, isCall, '0')
    if (isCall || person.countdown.isLocked) return send()
    if (!patients.validatePhoneNum(person.PHONE)) return
    // Nobody could name the account's owner: the phone is registered anew.
    const isFree = regist.NORMAL_PROCESS === 1
    // The flag is used up by this one request. The next one goes through the owner check again
    // unless something has set the flag to 1 anew.
    regist.NORMAL_PROCESS = 0
    if (isFree) return send()
    const text = textsOf(STATE)
    this.checking.start(() =>
      regist.mobilePhoneNumberIsInvalid(
        person.PHONE,
        { userInfo: { isAgree: true } },
        this.whileShown((reply) =>
          regist.checkOwner(person.PHONE, reply, this.whileShown(send), {
            question: text(
              'phoneExists',
              '此手机号已被注册，若此账号已由您本人注册，请找回账户后登录；非本人注册，请重新注册。',
            ),
            find: text('find', '找回信息'),
            // `goToLogin` reads the slot from `opened`, kept since construction, so the booking
            // still goes along after the router has changed its current entry.
            onChanged: () => {
              this.router.makeBehindCurrent()
              this.goToLogin()
            },
          }),
        ),
      ),
    )
  }

  // On to the password

  /** What is wrong, and with which field; without one the form finds the row by its label. */
  private get problem(): [field: FieldName | undefined, key: string, text: string] | null {
    // The checks run from top to bottom and the first failure is the one reported.
    const { OFTEN_NAME, PHONE, ID_NO, IS_CHILD, DATE_OF_BIRTH, SEX, needsCode, loginNum } = this.person
    const phone = PHONE.trim()
    if (!this.isAgreed) return [undefined, 'needAgrement', '您需要同意我们的协议！']
    if (!OFTEN_NAME.trim()) return ['name', 'nameNotNull', '就诊人不能为空！']
    if (!phone) return ['phone', 'phoneNotNull', '联系电话不能为空！']
    if (!isMobile(phone)) return ['phone', 'phoneError', '联系电话格式或长度错误！']
    // A child may go without an ID number, but one that was typed is still checked for its format
    // below. Birth date and sex are required of everybody.
    if (!IS_CHILD && !ID_NO) return ['idNo', 'idNoEmpty', '身份证号不能为空！']
    if (ID_NO && !isIdNo(ID_NO)) return ['idNo', 'idNoerror', '身份证号格式错误！']
    if (!DATE_OF_BIRTH) return [undefined, 'pleaseSelectDate', '请选择出生日期！']
    if (!SEX) return [undefined, 'selectSex', '请选择性别！']
    if (needsCode && !loginNum) return ['code', 'codeIsNull', '验证码不能为空！']
    return null
  }

  goToInputPassword() {
    const { problem, person, guideNum, remark } = this
    if (problem) {
      const [field, key, text] = problem
      return this.message.broadcast({ content: textsOf(STATE)(key, text), field })
    }
    // A child sends birth date and sex. An adult sends `isAutoInput` only if a code is needed: '2'
    // when the guide number came with the launch, '1' when it did not. Where no code is needed,
    // the spread of `false` adds no field.
    const registerInfo: RegisterInfo = {
      phoneNum: person.PHONE.trim(),
      idCardNum: person.ID_NO,
      userName: person.OFTEN_NAME.trim(),
      validateCode: person.needsCode ? person.loginNum : '',
      guideNum: guideNum.trim(),
      remark: remark.trim(),
      ...(person.IS_CHILD
        ? { isChildReg: '1', BIRTH_DATE: person.DATE_OF_BIRTH, sex: person.SEX }
        : person.needsCode && { isAutoInput: this.hasGivenGuide ? '2' : '1' }),
    }
    // The slot is copied, so the next screen gets an object of its own, though nested values stay
    // shared.
    this.router.go('appointmentRegisterPassword', { registerInfo, booking: { ...this.booking } })
  }

  goToLogin() {
    this.router.go('login', { booking: { ...this.booking } })
  }
  readContract() {
    this.router.go('q_agreement')
  }
  /**
   * A scanned text replaces the guide number; a failed scan leaves it alone.
   */
  scan() {
    this.scanner.scan(
      (text) => (this.guideNum = text),
      () => this.message.broadcast({ content: textsOf(STATE)('faileBarCode', '扫描二维码失败！') }),
    )
  }
}

// The names in `params` must keep the order of the constructor's parameters, because the services
// are passed on by position.
VumoModule()
  .group('vumo.helvaran.appointment.register.controller')
  .type('controller')
  .name('AppointmentRegisterController')
  .params([
    'Router',
    'VumoMessageService',
    'Current',
    'AppointmentRegisterService',
    'RegistService',
    'AddCustomPatientService',
    'HospitalService',
    'VumoScanService',
  ])
  .action((...services) => new AppointmentRegisterController(...services))
  .build()
