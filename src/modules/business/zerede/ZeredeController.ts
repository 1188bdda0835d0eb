/*
 * Keeps a patient's timeline and decides at a refresh whether the cloud alone is asked or the
 * current hospital's own records are brought in first. The choice travels in the service's
 * isFromChangeSetting: load sets it, and ask uses it up when the timeline is loaded. Digits from
 * the service's last answer, along with the numbers entered, steer that decision, and isHaveData
 * holds its outcome for the page. Records lead on to other screens by their kind, and can be
 * deleted after a question.
 */
import dayjs from 'dayjs'
import { watch } from 'vue'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { UserFilterDef } from '@/app/filters/UserFilterDef'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import { dayText } from '@/common/dates'
import { isCode } from '@/common/flags'
import { LoadedList, type OnReply } from '@/common/LoadedRecord'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { isUnexpired } from '../appointment/booked_record'
import { AddCustomPatientService } from '../center/AddCustomPatientService'
import { AuthenticationService } from '../center/AuthenticationService'
import { CommPatientDetailService } from '../center/CommPatientDetailService'
import { CustomPatientService } from '../center/CustomPatientService'
import { ClinicPaidMessageService } from '../my_wallet/clinic_payment/ClinicPaidMessageService'
import { ClinicPaymentReviseService } from '../my_wallet/clinic_payment/ClinicPaymentReviseService'
import { digitsOf, keepNumbers, kindOf, lookOf, noNumbers, numbersOf, type VisitTreeRecord } from './visits'
import { LOOK } from './VisitsPage'
import { ZeredeService } from './ZeredeService'

/**
 * Names the texts, the place given to the monitor and the ROUTE_STATE of an opened booking alike.
 */
const STATE = 'zerede->MAIN_TAB.medicalGuide'

/** The tab with the history of a patient at all hospitals; its child states show what matters now. */
export class ZeredeController extends Scope {
  readonly timeline: LoadedList<VisitTreeRecord>
  /** It is known that the account has no patient yet. */
  hasNobody = false
  /** 1 the hospital's records were fetched, 4 and 5 the hospital gives none. */
  isHaveData: '' | 1 | 4 | 5 = ''
  isPulled = false
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly monitor: OperationMonitor,
    readonly service: ZeredeService,
    private readonly patients: CustomPatientService,
    private readonly loginGate: UserFilterDef,
    private readonly adding: AddCustomPatientService,
    private readonly detail: CommPatientDetailService,
    private readonly authentication: AuthenticationService,
    private readonly bills: ClinicPaymentReviseService,
    private readonly paid: ClinicPaidMessageService,
  ) {
    super()
    this.timeline = new LoadedList('person', (...answers) => this.ask(...answers), {
      empty: textsOf(STATE)('empty', '还没有就诊记录，挂号或就诊后会显示在这里'),
      // What is said about the last fetch goes together with the list it belongs to.
      onClear: () => (this.isHaveData = ''),
    })
    // The ids are joined into one text because a getter that returns a new array would count as
    // changed at every trigger. The immediate run covers a user who is logged in already, and the
    // stop function that watch returns ends it with the controller.
    this.$onDestroy(
      // A login may come to its end while the tab is shown.
      watch(
        () => [current.user.USER_ID, current.patient.USER_VS_ID].join(),
        () => this.findPatient(),
        { immediate: true, flush: 'sync' },
      ),
    )
  }

  private findPatient() {
    const { user, patient } = this.current
    // Back to false until the answer is there: no patient set does not yet mean that the account
    // has none.
    this.hasNobody = false
    if (user.USER_ID && !patient.USER_VS_ID) this.queryCustomPatient()
  }
  private queryCustomPatient() {
    // Looks at the current patient only when renew is done, as it may have set one by then.
    this.patients.renew({ onDone: () => (this.hasNobody = !this.current.patient.USER_VS_ID) })
  }

  /** With the current hospital's own records once, when they are wanted; they are found by the numbers entered. */
  private ask(onReply: OnReply<VisitTreeRecord[]>, onError: () => void) {
    const { service, caches } = this
    const { user, patient, hospital } = this.current
    // Without a user or a patient the list is answered as empty, and no request is sent.
    if (!user.USER_ID || !patient.USER_VS_ID) return onReply({ success: true, data: null })
    if (!service.isFromChangeSetting) return service.queryAppointmentData(onReply, onError)
    // Used up before the request, so that a second load meanwhile asks the cloud alone.
    service.isFromChangeSetting = false
    const isSame = this.current.mark('user', 'patient', 'hospital')
    service.queryNewAppointmentData(
      numbersOf(caches, hospital.id, patient.USER_VS_ID),
      (reply) => {
        // A refusal is replaced by the cloud's answer only while user, patient and hospital are
        // the same; otherwise it goes on to onReply as it is. The message appears only if the tab
        // is shown.
        if (!reply.success && isSame()) {
          // What the hospital does not find takes away nothing that was gathered before.
          if (this.$isShown) this.message.refused(reply)
          return service.queryAppointmentData(onReply, onError)
        }
        // The fetch counts as done only if the list took the reply and it was a success; the
        // fallback to the cloud never gets here, so it leaves mark and time as they were.
        if (!onReply(reply) || !reply.success) return
        this.isHaveData = 1
        service.dateTime = dayjs().format('HH时mm分')
      },
      () => {
        // The next try fetches them still.
        service.isFromChangeSetting = true
        onError()
      },
    )
  }
  private load(isFetching: boolean) {
    // Has to be set before the load, which reads it in ask.
    this.service.isFromChangeSetting = isFetching
    this.timeline.load()
  }

  doRefresh() {
    this.isPulled = false
    this.isHaveData = ''
    const { current, caches } = this
    if (!current.patient.USER_VS_ID)
      return this.message.broadcast({
        content: textsOf(STATE)('addPatientTip', '请选择就诊者后再操作！'),
        duration: 2000,
      })
    // Sent before the branches below, so the page in the tab reloads even where the timeline does
    // not.
    this.$broadcast(LOOK)
    // Without a current hospital there are no own records to fetch, so the cloud alone is asked.
    if (!current.hospital.id) return this.load(false)
    const digits = digitsOf(this.service.isShowTipType)
    // Compares each of the first three digits with the one four places on: 1000000 is wanting,
    // because place 0 holds 1 and place 4 holds 0, while 1000100 is not.
    const isWanting = [0, 1, 2].some((at) => digits[at] === '1' && digits[at + 4] === '0')
    // The order decides. Numbers already entered outweigh the digits, and place 3 outweighs a
    // wanted number: 1001000 without numbers gives 4 and does not reach submit. The branches for
    // 4, 5 and submit leave the timeline unloaded.
    if (numbersOf(caches, current.hospital.id, current.patient.USER_VS_ID)) this.load(true)
    else if (digits[3] === '1') this.isHaveData = 4
    else if (digits[3] === '2') this.isHaveData = 5
    else if (isWanting) this.submit()
    else this.load(true)
  }

  /** Without numbers the hospital finds nothing yet: it is asked with the next look at the tab. */
  private submit() {
    const { hospital, patient } = this.current
    const text = textsOf(STATE)
    const { name } = hospital
    this.message.broadcast({
      content: text('numbersWanted', '{{name}}需要就诊卡号或住院号，请在“同步设置”中填写', { name }),
    })
    keepNumbers(this.caches, hospital.id, patient.USER_VS_ID, noNumbers())
    // No load follows here; the flag waits until the timeline is loaded again.
    this.service.isFromChangeSetting = true
  }

  closeTip() {
    this.isHaveData = ''
  }
  changeSetting() {
    this.closeTip()
    this.router.go('change_setting')
  }

  addHospital() {
    this.router.go('hospital_selector')
  }

  // The patient

  toLogin() {
    // A partner host brings its own login, so the login page of the app is opened only without
    // one.
    const host = this.loginGate.partnerHost
    if (host) return host.login()
    this.router.go('login')
  }
  addPatient() {
    this.monitor.record('addPatient', STATE)
    const phone = this.current.user.PHONE_NUMBER
    // Once somebody is added, the patients are renewed, which also settles hasNobody anew.
    this.adding.openFor(this, { phone, onAdded: () => this.queryCustomPatient() })
  }
  editCurrentPatient() {
    this.detail.editPatient(this.current.patient)
  }
  goAuthentication() {
    // The timeline is loaded again afterwards without touching the flag, so a fetch that is still
    // waiting takes place then.
    this.authentication.openFor(this, this.current.patient, { onDone: () => this.timeline.load() })
  }
  choosePatient() {
    this.router.go('custom_patient')
  }

  // Ways on

  appointRecord() {
    this.router.go('appointment_regist_list')
  }
  outpatientPayment() {
    // The bill service chooses the state and hands it to the callback, so the move waits for its
    // answer.
    this.bills.isMedicalInsurance(0, (state) => this.router.go(state, { fromMedicalGuide: 1 }))
  }
  goInpaitentDetail() {
    this.router.go('inpatient_general')
  }
  report() {
    this.router.go('report_multiple', { IS_TAP_TAB: 'REC' })
  }

  /** Nothing: there is no more to it than the row says. */
  wayTo(record: VisitTreeRecord): (() => void) | undefined {
    const { router } = this
    const { HOSPITAL_ID, HOSPITAL_NAME: hospitalName, REG_ID, REG_DATE = '' } = record
    // The move is returned, not made, so a caller can tell from undefined that a row leads
    // nowhere; kinds without a case end up there.
    switch (kindOf(record)) {
      case 'booking':
        return () => this.goAppointRecord(record)
      case 'report':
        return () => this.report()
      case 'bill':
        return () =>
          this.bills.isMedicalInsurance(2, (state) =>
            router.go(state, { HOSPITALID_TREE: HOSPITAL_ID, hospitalName, fromMedicalGuide: 1 }),
          )
      case 'paid':
        return () =>
          this.paid.getPaidList({
            PLACE: '2',
            REC_MASTER_ID: record.UNION_ID,
            HOSPITAL_ID,
            PAY_TIME: `${REG_DATE.slice(0, 4)}/${REG_DATE.slice(5, 10)}`,
          })
      case 'stay':
        return () => router.go('zerede_inpatient_payment')
      case 'past':
        return () => router.go('inpatient_paid_record', { hospitalId: HOSPITAL_ID })
      case 'deposit':
        return () => router.go('perpaid_record')
      case 'examination':
        return () => router.go('my_medical', { recordId: REG_ID })
    }
  }
  private goAppointRecord({ HOSPITAL_ID, REG_ID, ONLINE_BUSINESS_TYPE }: VisitTreeRecord) {
    const { router } = this
    // Types 0 and 1 have screens of their own; any other or missing type opens the ordinary
    // booking.
    if (isCode(ONLINE_BUSINESS_TYPE, 0)) router.go('video_interrogation', { REG_ID, HOSPITAL_ID })
    else if (isCode(ONLINE_BUSINESS_TYPE, 1)) router.go('purchase_medince', { REG_ID, HOSPITAL_ID })
    else router.go('appointment_regist_detil', { RECORD: { HOSPITAL_ID, REG_ID }, ROUTE_STATE: STATE })
  }

  deleteRecord(record: VisitTreeRecord) {
    if (!record.DELETE_ABLE) return
    const text = textsOf('zerede->MAIN_TAB')
    // Checked before the question, so nobody is asked to confirm what would then be turned down.
    if (isUnexpired(record, record.REG_DATE))
      return this.message.broadcast({
        content: text('disdeleteTips', '未过期的记录暂不支持删除 ，您可在就诊日期之后再操作'),
      })
    this.message.confirm({
      about: [dayText(record.REG_DATE), lookOf(record).name, record.HOSPITAL_NAME].filter(Boolean).join(' '),
      content: text('sureToDelete', '该记录删除后，将无法恢复。请确认是否删除？'),
      okText: text('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) => {
        if (!isOk) return
        // All four fields together identify a row, so one that shares the REG_ID but differs in
        // TYPE stays in the list.
        const idOf = ({ HOSPITAL_ID, REG_ID, TYPE, UNION_ID }: VisitTreeRecord) =>
          JSON.stringify([HOSPITAL_ID, REG_ID, TYPE, UNION_ID])
        const isOther = (other: VisitTreeRecord) => idOf(other) !== idOf(record)
        this.sending.start(() =>
          this.service.deleteRecord(record, () => {
            const { timeline } = this
            // Filters the list as it is when the deletion is done, not as it was at the tap, so
            // rows loaded meanwhile are kept. No reload follows.
            if (timeline.data) timeline.data = timeline.data.filter(isOther)
          }),
        )
      },
    })
  }
}

// The names below must stand in the order of the constructor's parameters, because the services
// are passed on by position.
VumoModule()
  .group('vumo.helvaran.zerede.controller')
  .type('controller')
  .name('ZeredeController')
  .params([
    'Router',
    'Current',
    'CacheServiceBus',
    'VumoMessageService',
    'OperationMonitor',
    'ZeredeService',
    'CustomPatientService',
    'UserFilterDef',
    'AddCustomPatientService',
    'CommPatientDetailService',
    'AuthenticationService',
    'ClinicPaymentReviseService',
    'ClinicPaidMessageService',
  ])
  .action((...services) => new ZeredeController(...services))
  .build()
