import type { HospitalInfo, HospitalRow } from '@/common/records'
import type { BillLocator } from '@/modules/business/my_wallet/clinic_payment/PaidRecordService'
import type { Injectables, InjectionName, Injector } from '@/screen_framework/injector'
import type { Params, Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { CacheServiceBus } from '../CacheServiceBus'
import { CACHE_CONSTANTS } from '../CACHE_CONSTANTS'
import '@/modules/business/appointment/AddClinicManagementService'
import '@/modules/business/home/HomeService'
import '@/modules/business/hospital/HospitalSelectorService'
import '@/modules/business/login/LoginService'
import '@/modules/business/my_wallet/clinic_payment/PaidRecordService'
import '@/modules/business/my_wallet/inpatient_payment/InpatientPaymentService'
import '@/modules/business/my_wallet/perpaid/PerpaidRecordService'
import '@/modules/business/patient_card_recharge/PatientCardRechargeService'
import '@/modules/business/patients_group/MessageService'
import '@/modules/business/patients_group/reminder/MedicationPushService'
import '@/modules/business/patients_group/reminder/ReminderService'
import '@/modules/business/patients_group/reminder/TreatmentPlanService'
import '@/modules/business/patients_group/reminder/UnifiedPushService'

/** A notification that the user tapped in the phone's status bar. */
export interface StatusBarMessage {
  /** The state to open. */
  router?: string
  /** JSON text of the record to show; some senders write it with single quotes. */
  param?: string
  /** "case", "doctor" or "report": a reminder. */
  URL?: string
  advUrl?: string
  advName?: string
  [other: string]: unknown
}

type Get = <N extends InjectionName>(name: N) => Injectables[N]
type PushRecord = Record<string, unknown> & { HOSPITAL_ID?: string; messageId?: string }

interface Target {
  /** Who remembers that the screen was opened by a notification. */
  flag?: 'StatusBarPushService' | 'PaidRecordService' | 'PerpaidRecordService' | 'PatientCardRechargeService'
  /** The state, when it is not the notification's own. */
  state?: string
  give?: (get: Get, message: StatusBarMessage) => void
  /** For what needs the record of `param`; without a readable one nothing happens. */
  giveRecord?: (get: Get, record: PushRecord) => void
  /** What the state is opened with, made of the record of `param`; without a readable one nothing happens. */
  open?: (record: PushRecord) => Params
  /** Shows something of one hospital, which becomes the current one. */
  isOfHospital?: boolean
}

const HERE = 'StatusBarPushService'

const SCREENS: Record<string, Target> = {
  'message->MAIN_TAB': { flag: HERE, give: (get) => (get('MessageService').menuTabFlag = 0) },
  paid_record: {
    flag: 'PaidRecordService',
    give: (get, message) => (get('PaidRecordService').params = message as BillLocator),
  },
  clinic_paid_message: {
    flag: 'PaidRecordService',
    give: (get, message) => (get('PaidRecordService').params = message as BillLocator),
  },
  perpaid_record: { flag: 'PerpaidRecordService' },
  patient_card_recharge: { flag: 'PatientCardRechargeService' },
  appointment_regist_detil: {
    flag: HERE,
    open: (RECORD) => ({ RECORD }),
  },
  doctor_info: {
    flag: HERE,
    isOfHospital: true,
    open: (doctorInfo) => ({ doctorInfo, SELECT_DEPTGROUPDATA: doctorInfo }),
  },
  rush_clinic_detail: {
    flag: HERE,
    giveRecord: (get, record) => (get('AddClinicManagementService').DOCTOR_INFO = record),
  },
  appointment_doctor: {
    flag: HERE,
    isOfHospital: true,
    open: (SELECT_DEPTGROUPDATA) => ({ SELECT_DEPTGROUPDATA }),
  },
  medication_push: {
    giveRecord: (get, { messageId }) =>
      Object.assign(get('MedicationPushService'), { messageId, isFromOuterPush: true }),
  },
  treatment_plan_push: {
    flag: HERE,
    giveRecord: (get, { messageId }) =>
      Object.assign(get('TreatmentPlanService'), { messageId, isFromBar: true }),
  },
  report_multiple: { flag: HERE, give: (get) => get('LoginService').autoLoad() },
}

/** Reminders, by `URL`. */
const REMINDERS: Record<string, Target> = {
  case: {
    flag: HERE,
    state: 'medical_record_reminder',
    give: (get, message) => (get('ReminderService').medicalRecordData = message),
  },
  doctor: {
    flag: HERE,
    state: 'medical_orders_reminder',
    give: (get, message) => (get('ReminderService').doctorOrdersData = message),
  },
  report: {
    flag: HERE,
    state: 'report_reminder',
    give: (get, message) => (get('ReminderService').reportData = message),
  },
}

/** Screens that a reminder may name as well. */
const OTHER_SCREENS: Record<string, Target> = {
  unified_push: {
    giveRecord: (get, { messageId }) =>
      Object.assign(get('UnifiedPushService'), { messageId, isFromOuterPush: true }),
  },
  zerede_inpatient_payment: {
    give: (get, inPatientData) =>
      Object.assign(get('InpatientPaymentService'), { isOutPush: true, inPatientData }),
  },
  clinic_payment_revise: { flag: HERE },
  patient_card_records: { flag: HERE },
  homeWeb: {
    flag: HERE,
    give: (get, { advUrl, advName }) =>
      (get('HomeService').ADV_DATA = {
        ADV_LOCAL: get('VumoUtilsService').getUrl(advUrl),
        ADV_NAME: advName,
        ADV_SHARE: false,
      }),
  },
  homeWebAdvNoTitle: { flag: HERE, give: openUrl },
  homeWebNoTitle: { flag: HERE, give: openUrl },
}

function openUrl(get: Get, { advUrl }: StatusBarMessage) {
  get('HomeService').queryWebConfig.openUrl = get('VumoUtilsService').getUrl(advUrl)
}

const HOME = 'home->MAIN_TAB'
/** How long a tap that starts the app waits for the list of hospitals. */
const LONGEST_WAIT = 10000

/** Opens the screen that a tapped notification is about. */
export class StatusBarPushService extends Live {
  /** The present screen was opened by a notification: it shows its back button, which leads home. */
  webJump = false
  private taps = 0

  constructor(
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    private readonly utils: VumoUtilsService,
    /** Gives the one of many services that a notification is for. */
    private readonly injector: Injector,
  ) {
    super()
  }

  clickStatusBarMessage(message?: StatusBarMessage | null) {
    if (!message) return
    const { router = '', URL = '' } = message
    const target = SCREENS[router] ?? REMINDERS[URL] ?? OTHER_SCREENS[router] ?? {}
    const state = target.state ?? router
    // A plain notice: the user goes on where they were.
    if (!state) return
    const get: Get = (name) => this.injector.get(name)
    const record = readRecord(message.param)
    if ((target.giveRecord || target.open) && !record) return
    target.giveRecord?.(get, record!)
    target.give?.(get, message)
    if (target.flag) get(target.flag).webJump = true

    const enter = () => this.enter(state, target.open?.(record!))
    this.taps++
    if (target.isOfHospital) this.inHospital(String(record!.HOSPITAL_ID), enter)
    else enter()
  }

  private enter(state: string, record: Params = {}) {
    this.router.goTo(this.router.states.get(state) ? state : HOME, record, { reload: true })
  }

  /** Makes a hospital the current one first; the list of hospitals may still be under way. */
  private inHospital(id: string, enter: () => void) {
    const { HOSPITAL_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    if (String(this.caches.getStorageCache().get<HospitalInfo>(HOSPITAL_INFO)?.id) === id) return enter()
    const list = () =>
      this.caches.getMemoryCache().get<HospitalRow[]>(CACHE_CONSTANTS.MEMORY_CACHE.HOSPITAL_LIST)
    const tap = this.taps
    const latest = Date.now() + LONGEST_WAIT
    this.utils.conditionInterval({
      conditionFunc: () => !!list() || tap !== this.taps || Date.now() > latest,
      doFunc: () => {
        if (tap !== this.taps) return
        const row = list()?.find((known) => String(known.HOSPITAL_ID) === id)
        if (row) this.injector.get('HospitalSelectorService').selectRow(row, '', enter)
        else this.enter(HOME)
      },
      time: 200,
    })
  }
}

/** The text as it came; only when that is no JSON, its single quotes are taken for double ones. */
function readRecord(text = ''): PushRecord | null {
  for (const json of [text, text.replace(/'/g, '"')]) {
    try {
      const record = JSON.parse(json)
      if (record && typeof record === 'object') return record
    } catch {
      // The other form may do.
    }
  }
  return null
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    StatusBarPushService: StatusBarPushService
  }
}

VumoModule()
  .group('vumo.helvaran.status_bar_push.service')
  .type('service')
  .name('StatusBarPushService')
  .params(['Router', 'CacheServiceBus', 'VumoUtilsService', 'Injector'])
  .action((...services) => new StatusBarPushService(...services))
  .build()
