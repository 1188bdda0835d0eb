import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { followPerson } from '@/common/follow_person'
import { sexOf } from '@/common/identity'
import { onBack } from '@/common/navigation'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { CommPatientDetailService } from '@/modules/business/center/CommPatientDetailService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { AttendingDoctorService, type FollowUpQuery } from '../AttendingDoctorService'

const STATE = 'questionnaire_search'
const text = (key: string, chinese: string) => textsOf(STATE)(key, chinese)

declare module '@/screen_framework/states' {
  interface Opened {
    questionnaire_search: {
      /** 0 inpatient number, 1 outpatient number. */
      deptType?: Code
      clinicNo?: string
      hospitalizationNo?: string
      /** The page that a notice names, and its kind. */
      URL?: string
      zenthMsgType?: Code
      /** Whether the numbers are those of the current patient. */
      isOwn?: () => boolean
    }
  }
}

/** The page may still be in the making: so often it is asked for, at first without a pause. */
const [TRIES, QUICK_TRIES, PAUSE] = [15, 3, 2000]

/** What the hospital has for a patient after the visit: a page that a notice names, else the patient's own. */
export class QuestionnaireSearchController extends Scope {
  kind: 'searching' | 'instant_follow' | 'no_moxen_user' | 'no_follow_info' | 'busy' = 'searching'
  address = ''
  private readonly opened
  private request = 0

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly service: AttendingDoctorService,
    private readonly message: VumoMessageService,
    private readonly utils: VumoUtilsService,
    private readonly detail: CommPatientDetailService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened(STATE)
    this.opened.isOwn ??= current.mark('patient')
    listeners.regist({ when: 'ENTER', direction: 'both', action: () => this.load() })
    listeners.regist({ when: 'LEAVE', action: () => void this.request++ })
    followPerson({ forget: () => this.forget(), load: () => this.load() })
    onBack(() => this.back())
  }

  get hasPatient() {
    return !this.isNamed && !!this.current.patient.USER_VS_ID
  }
  private get isNamed() {
    return !!this.opened.URL
  }
  get title() {
    const titles: Record<string, string> = {
      1: text('form', '随访表单'),
      2: text('medication', '用药提醒'),
      3: text('plan', '治疗计划'),
      4: text('return', '复诊提醒'),
    }
    return (this.isNamed && titles[String(this.opened.zenthMsgType)]) || text('title', '随访查询')
  }
  get sex() {
    const { ID_NO = '', SEX } = this.current.patient
    const sex = sexOf(ID_NO) ?? SEX
    if (isCode(sex, 2)) return textsOf('update_user')('women', '女')
    return isCode(sex, 1) ? textsOf('update_user')('man', '男') : ''
  }

  /** What is still on its way is about somebody before. */
  private forget() {
    this.request++
    this.kind = 'searching'
  }

  private load() {
    const { URL } = this.opened
    if (URL) return this.showPage(URL)
    const request = ++this.request
    const { USER_VS_ID, PHONE = '', ID_NO = '', OFTEN_NAME = '' } = this.current.patient
    // Nobody is looked for; a patient can be chosen or added.
    this.kind = USER_VS_ID ? 'searching' : 'no_follow_info'
    if (!USER_VS_ID) return
    const { hospitalizationNo = '', clinicNo = '', deptType, isOwn } = this.opened
    const query: FollowUpQuery = {
      // They were typed for one patient: another one has others.
      ...(isOwn?.() ? { hospitalizationNo, clinicNo } : { hospitalizationNo: '', clinicNo: '' }),
      phoneNumber: PHONE,
      idNo: ID_NO,
      patientName: OFTEN_NAME,
      deptType,
      hospitalId: this.current.hospital.id,
      isChild: 0,
    }
    const fail = () => request === this.request && this.fail()
    this.service.getMoxenUserInf(
      query,
      ({ success, data }) => {
        if (request !== this.request) return
        if (!success) return this.fail()
        if (data?.followCode === '002') this.kind = 'no_moxen_user'
        else this.findPage({ ...query, deptType: data?.userInfo?.deptType }, request)
      },
      fail,
    )
  }

  private findPage(query: FollowUpQuery, request: number, tries = 1) {
    if (request !== this.request) return
    const fail = () => request === this.request && this.fail()
    this.service.getMoxenFollowTab(
      query,
      ({ success, data }) => {
        if (request !== this.request) return
        const { followCode, followMessage = '' } = (success && data) || {}
        const isLate = followCode === '002' && tries < TRIES
        if (followCode === '001') this.showPage(followMessage)
        else if (followCode === '003') this.kind = 'no_follow_info'
        else if (!isLate) this.fail()
        else {
          const action = () => this.findPage(query, request, tries + 1)
          if (tries < QUICK_TRIES) action()
          else this.utils.delay({ action, time: PAUSE })
        }
      },
      fail,
    )
  }

  private showPage(address: string) {
    this.address = address
    this.kind = 'instant_follow'
  }
  private fail() {
    this.kind = 'busy'
    this.message.broadcast({ content: text('busy', '系统繁忙，请稍后再试！'), duration: 2000 })
  }

  get retry() {
    return this.kind === 'busy' ? () => this.load() : undefined
  }
  checkPatient() {
    this.detail.editPatient(this.current.patient)
  }
  changePatient() {
    this.router.go('custom_patient')
  }

  private back() {
    const isOnWay = ['patients_group_message', 'select_patient_list'].includes(this.router.behind ?? '')
    if (isOnWay) this.router.back()
    else this.router.go('home->MAIN_TAB')
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.questionnaire_search.controller')
  .type('controller')
  .name('QuestionnaireSearchController')
  .params([
    'Router',
    'Current',
    'AttendingDoctorService',
    'VumoMessageService',
    'VumoUtilsService',
    'CommPatientDetailService',
    'VumoListenerRegister',
  ])
  .action((...services) => new QuestionnaireSearchController(...services))
  .build()
