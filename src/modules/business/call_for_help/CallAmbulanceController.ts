/*
 * Drives the emergency-call screen. Entering it starts three independent loads: the phone's
 * position, the account's patients and the user's record for the report. Their callbacks fill
 * shared fields as answers come, and a position with a place code leads on to a query for that
 * place's number. A call goes from the patient picker, or past it when there is no choice, to a
 * confirmation, which reports the patient and dials with whatever has arrived by then.
 */
import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import { onBack } from '@/common/navigation'
import { followOwner } from '@/common/owner'
import type { CustomPatient } from '@/common/records'
import { whenShownAgain } from '@/common/shown_again'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoPhoneService } from '@/vumo_framework/device/VumoPhoneService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ListPicker } from '@/vumo_framework/widgets/list_picker/VumoListPickerDirective.vue'
import { CallAmbulanceService, type Position } from './CallAmbulanceService'

/** Calls an ambulance. Everything that helps is loaded beforehand; the call waits for none of it. */
export class CallAmbulanceController extends Scope {
  position: Position | null = null
  isLocating = false
  /** The number of each place that was asked about, by its code. */
  private readonly numbers: Partial<Record<string, string>> = {}
  private patients: CustomPatient[] = []
  private picker?: ListPicker
  /**
   * Counts the looks for a position, so that an answer to an earlier look can be told from one to
   * the newest.
   */
  private locating = 0
  /**
   * Does nothing until the first entry, so entering, leaving and destruction can call it without a
   * check.
   */
  private stopWatching = () => {}

  constructor(
    router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly phone: VumoPhoneService,
    private readonly service: CallAmbulanceService,
    private readonly current: Current,
  ) {
    super()
    onBack(() => void router.go('home->MAIN_TAB'))
    const action = () => this.enter()
    listeners.regist({ focus: 'callAmbulance', when: 'BEFORE_ENTER', direction: 'both', action })
    listeners.regist({ focus: 'callAmbulance', when: 'LEAVE', action: () => this.stopWatching() })
    this.$onDestroy(() => this.stopWatching())
    // The ambulance is told who needs it.
    followOwner('account', { forget: () => (this.patients = []), load: () => this.loadPatients() })
  }

  private enter() {
    // The earlier watch ends before its handle is overwritten; afterwards nothing could stop it.
    this.stopWatching()
    this.stopWatching = whenShownAgain(() => this.locate())
    this.locate()
    this.loadPatients()
    this.service.getIMUserInfo()
  }
  private loadPatients() {
    this.service.queryPatients((patients) => (this.patients = patients))
  }

  /** That of the place where help is needed; 120 leads there from everywhere. */
  get helpPhoneNum() {
    // Without a position the key is "", under which no number is ever stored, so the lookup misses
    // and gives 120. A place whose number has not come yet does the same.
    return this.numbers[this.position?.placeCode ?? ''] ?? '120'
  }

  locate() {
    const locating = ++this.locating
    // Since the last look the phone may have travelled far: no help is sent to where it was.
    Object.assign(this, { position: null, isLocating: true })
    void this.service.getUserLocationInfo(
      (position) => {
        // One look may answer several times, first with the bare point and later with its codes,
        // and all of them pass. If look 2 starts while look 1 is pending, the answers of look 1
        // compare 1 with 2 and are dropped.
        if (locating !== this.locating) return
        Object.assign(this, { position, isLocating: false })
        const { placeCode } = position
        // Stored under the code that was asked about, so a late answer cannot pass for the number
        // of another place.
        if (placeCode) this.service.queryHelpPhone(position, (number) => (this.numbers[placeCode] = number))
      },
      () => locating === this.locating && (this.isLocating = false),
    )
  }

  bind(picker: ListPicker) {
    this.picker = picker
  }
  get pickerItems() {
    return this.patients.map(({ USER_VS_ID = '', OFTEN_NAME = '' }) => ({
      value: USER_VS_ID,
      text: OFTEN_NAME,
    }))
  }

  call() {
    const { patients } = this
    // An empty list, loaded or not, confirms with no patient, and a single patient needs no
    // picker.
    if (patients.length < 2) return this.confirm(patients[0])
    const { USER_VS_ID: id } = this.current.patient
    // The current patient is preselected if the list has them, otherwise the first one.
    const current = patients.find(({ USER_VS_ID }) => isSameId(USER_VS_ID, id)) ?? patients[0]
    this.picker?.show(current.USER_VS_ID)
  }
  choose(userVsId: string | number) {
    // An id that is not in the list gives no patient: the call can still be made, but no report
    // goes out.
    this.confirm(this.patients.find(({ USER_VS_ID }) => isSameId(USER_VS_ID, userVsId)))
  }

  private confirm(patient?: CustomPatient) {
    this.message.confirm({
      title: this.i18n.get('login.hint', '拨打急救电话'),
      content: this.i18n.get('regist.isCall', '呼叫急救中心，请点击确定拨打电话。'),
      about: patient?.OFTEN_NAME,
      // Number and position are read when the user agrees, not when the question opens, so answers
      // that arrive in between still count.
      onSelect: (isOk) => {
        if (!isOk) return
        // The report is started first, but dialling does not wait for its answer.
        if (patient) this.service.sendInfoToSH(patient, this.position)
        this.phone.callOnly(this.helpPhoneNum)
      },
    })
  }
}

VumoModule()
  .group('vumo.helvaran.call_for_help.controller')
  .type('controller')
  .name('CallAmbulanceController')
  .params([
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'VumoPhoneService',
    'CallAmbulanceService',
    'Current',
  ])
  .action((...services) => new CallAmbulanceController(...services))
  .build()
