import type { Code, CurrentUserRecord } from '@/common/records'
import { CustomPatientService } from '@/modules/business/center/CustomPatientService'
import { PersonForm } from '@/modules/business/center/PersonForm'
import {
  AttendingDoctorService,
  type FollowUpPatient,
} from '@/modules/business/patients_group/AttendingDoctorService'
import type { Opened } from '@/screen_framework/states'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PAGE_SERVICES, type PageServices, PatientPage } from './PatientPage'

const FOUND = '000'
const NEXT = 'questionnaire_search'

declare module '@/screen_framework/states' {
  interface Opened {
    dept_patient_relation: {
      registType?: Code
      /** 0 inpatient number, 1 outpatient number. */
      deptType?: Code
      /** 1: the patient is a child. */
      isChild?: Code
    }
  }
}

/** Asks for the patient of a department's follow-up: by their hospital number, or in full if that finds nobody. */
export class DeptPatientRelationController extends PatientPage {
  /** 1 the hospital number, 2 everything. */
  count: 1 | 2 = 1
  patientInfo = new PersonForm()
  hospitalizationNo = ''
  clinicNo = ''
  /** Whom the follow-up platform has found; only a code sent to their own phone proves who is asking. */
  found: PersonForm | null = null
  /** Whom the patient is added to; everybody else gets an account. */
  private currentUserInfo?: CurrentUserRecord
  private readonly dept: Opened['dept_patient_relation']

  constructor(
    private readonly followUps: AttendingDoctorService,
    private readonly patients: CustomPatientService,
    ...services: PageServices
  ) {
    super(...services)
    this.dept = this.router.opened('dept_patient_relation')
    const leave = () => this.closeForms()
    const enter = () => (this.router.direction === 'back' ? this.comeBack() : this.enter())
    this.onVisit('dept_patient_relation', enter, leave)
    this.$onDestroy(leave)
  }

  private readonly comeBack = this.skipWhenLoggedIn(() => this.enter())
  private enter() {
    const user = this.current.user
    this.currentUserInfo = user.PHONE_NUMBER ? user : undefined
    this.closeForms()
    this.found = null
    this.hospitalizationNo = this.clinicNo = ''
    const phone = this.currentUserInfo?.PHONE_NUMBER ?? ''
    this.patientInfo = new PersonForm()
    Object.assign(this.patientInfo, {
      PHONE: phone,
      knownPhone: phone,
      IS_CHILD: Number(this.dept.isChild) === 1,
    })
  }
  private closeForms() {
    this.patientInfo.close()
    this.found?.close()
  }

  get isOutpatient() {
    return Number(this.dept.deptType) === 1
  }

  askForCodeOf(form: PersonForm) {
    this.relation.askForCode(form.PHONE, form.countdown)
  }

  submit() {
    if (!this.currentUserInfo && this.finishLogin()) return
    this.sending.start(() => this.goOn())
  }
  private goOn() {
    if (this.found) {
      if (!this.found.needsCode || this.has(this.found.loginNum, '请输入验证码！')) this.send(this.found)
    } else if (this.count === 1) {
      if (this.hasNumber()) this.lookUp()
    } else if (this.isComplete()) this.send(this.patientInfo)
  }

  /** For who no longer has the phone that the hospital knows. */
  fillIn() {
    this.found?.close()
    this.found = null
    this.count = 2
  }

  private hasNumber() {
    return (
      this.has(this.patientInfo.OFTEN_NAME, '请输入您的真实姓名') &&
      (this.isOutpatient
        ? this.has(this.clinicNo, '请输入您的门诊号')
        : this.has(this.hospitalizationNo, '请输入您的住院号'))
    )
  }
  private isComplete() {
    const { OFTEN_NAME, PHONE, ID_NO, IS_CHILD, DATE_OF_BIRTH, SEX, needsCode, loginNum } = this.patientInfo
    const isKnown = () => !!DATE_OF_BIRTH || this.refuse('请选择出生日期')
    return (
      this.has(OFTEN_NAME, '请输入您的真实姓名') &&
      this.hasPhone(PHONE) &&
      (IS_CHILD && !ID_NO ? isKnown() : this.hasIdNo(ID_NO)) &&
      (!needsCode || this.has(loginNum, '请输入验证码！')) &&
      (!IS_CHILD || !!SEX || this.refuse('请选择性别！'))
    )
  }

  private lookUp() {
    const { hospitalizationNo, clinicNo, patientInfo } = this
    const { PHONE: phoneNumber, ID_NO: idNo, OFTEN_NAME: patientName, IS_CHILD } = patientInfo
    this.followUps.getMoxenUserInf(
      {
        hospitalizationNo,
        clinicNo,
        phoneNumber,
        idNo,
        patientName,
        isChild: IS_CHILD ? 1 : 0,
        deptType: this.dept.deptType,
        hospitalId: this.hospitalId,
      },
      ({ success, data }) => {
        if (success && data?.followCode === FOUND && data.userInfo?.phoneNumber) this.find(data.userInfo)
        else this.count = 2
      },
      () => (this.count = 2),
    )
  }

  private find({ phoneNumber = '', idNo = '', dateOfBirth = '', sex }: FollowUpPatient) {
    const { OFTEN_NAME, IS_CHILD, knownPhone } = this.patientInfo
    const found = new PersonForm()
    Object.assign(found, {
      OFTEN_NAME,
      IS_CHILD,
      knownPhone,
      PHONE: phoneNumber,
      ID_NO: idNo,
      CLINIC_DATE: dateOfBirth,
      sexView: Number(sex) || '',
    })
    this.found = found
    if (!found.needsCode) this.send(found)
  }

  private send(form: PersonForm) {
    const { hospitalizationNo, clinicNo } = this
    const record = { deptType: this.dept.deptType, hospitalizationNo, clinicNo }
    if (this.currentUserInfo) return this.addPatient(form, record)
    const { PHONE: PHONE_NUMBER, ID_NO, OFTEN_NAME, SEX, DATE_OF_BIRTH, loginNum: CHECK_CODE } = form
    const patient = { PHONE_NUMBER, ID_NO, NAME: OFTEN_NAME.trim(), CHECK_CODE, SEX, DATE_OF_BIRTH }
    const IS_CHILD = form.IS_CHILD ? 1 : 0
    this.register({ ...patient, IS_CHILD, REGISTER_SOURCE: 10, isCheckSecurityCode: true }, NEXT, record)
  }

  private addPatient(form: PersonForm, record: Opened['questionnaire_search']) {
    const open = () => {
      this.router.makeBehindCurrent()
      this.router.go(NEXT, record)
    }
    const choose = () => void this.router.go('select_patient_list', { ...this.dept })
    this.checks.addPerson(form, this.hospitalId, ({ success, message, data }) => {
      if (!success) return this.refuse(message || '添加就诊者失败！')
      this.message.broadcast({ content: '添加就诊者成功！' })
      this.patients.selectAdded(data?.USER_VS_ID, open, choose)
    })
  }
}

VumoModule()
  .group('vumo.helvaran.dept.patient.relation.controller')
  .type('controller')
  .name('DeptPatientRelationController')
  .params(['AttendingDoctorService', 'CustomPatientService', ...PAGE_SERVICES])
  .action((...services) => new DeptPatientRelationController(...services))
  .build()
