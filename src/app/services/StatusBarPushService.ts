import '../RouterConfig'
import { Current } from '@/common/Current'
import { late } from '@/common/late'
import type { HospitalRow } from '@/common/records'
import { login } from '@/modules/business/login/late_login'
import type { PaidBill } from '@/modules/business/my_wallet/clinic_payment/bills'
import { injector } from '@/screen_framework/injector'
import type { Params, Router } from '@/screen_framework/router'
import type { RecordOf, StateName } from '@/screen_framework/states'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { CacheServiceBus } from '../CacheServiceBus'
import { CACHE_CONSTANTS } from '../CACHE_CONSTANTS'
import { isOpening } from '../frame_notice'

const hospitals = late(
  'HospitalSelectorService',
  () => import('@/modules/business/hospital/HospitalSelectorService'),
)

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

type PushRecord = Record<string, unknown> & { HOSPITAL_ID?: string; messageId?: string }

const HOME = 'home->MAIN_TAB'

interface Target<N extends StateName> {
  /** What the state is opened with. */
  open?: (message: StatusBarMessage) => RecordOf<N>
  /** The same, made of the record of `param`; without a readable one nothing happens. */
  openRecord?: (record: PushRecord) => RecordOf<N>
  /** Shows something of one hospital, which becomes the current one. */
  isOfHospital?: boolean
  /** Where back leads; who has come by any other notification goes back one screen. */
  back?: 'home->MAIN_TAB' | 'message->MAIN_TAB'
}
type Targets = { [N in StateName]?: Target<N> }

const ofMessage: Pick<
  Target<'medication_push' | 'treatment_plan_push' | 'unified_push'>,
  'openRecord' | 'back'
> = {
  back: 'message->MAIN_TAB',
  openRecord: ({ messageId }) => ({ messageId }),
}
const framed = ({ advUrl }: StatusBarMessage) => ({
  openUrl: injector.get('VumoUtilsService').getUrl(advUrl),
})

const FIRST: Targets = {
  'message->MAIN_TAB': { open: () => ({ menuTabFlag: 0 }) },
  paid_record: { back: HOME, open: (message) => ({ params: message as PaidBill }) },
  clinic_paid_message: { back: HOME, open: (message) => ({ params: message as PaidBill }) },
  perpaid_record: { back: HOME },
  patient_card_recharge: { back: HOME },
  appointment_regist_detil: { back: HOME, openRecord: (RECORD) => ({ RECORD }) },
  doctor_info: {
    back: HOME,
    isOfHospital: true,
    openRecord: (doctorInfo) => ({ doctorInfo, SELECT_DEPTGROUPDATA: doctorInfo }),
  },
  rush_clinic_detail: { back: HOME, openRecord: (DOCTOR_INFO) => ({ DOCTOR_INFO }) },
  appointment_doctor: {
    back: HOME,
    isOfHospital: true,
    openRecord: (SELECT_DEPTGROUPDATA) => ({ SELECT_DEPTGROUPDATA }),
  },
  medication_push: ofMessage,
  treatment_plan_push: ofMessage,
  report_multiple: { back: HOME },
}

/** Reminders, by `URL`: they win over the other screens, which they may name as well. */
const REMINDERS: Record<string, StateName> = {
  case: 'medical_record_reminder',
  doctor: 'medical_orders_reminder',
  report: 'report_reminder',
}

const SCREENS: Targets = {
  ...FIRST,
  medical_record_reminder: { back: HOME, open: (medicalRecordData) => ({ medicalRecordData }) },
  medical_orders_reminder: { back: HOME, open: (doctorOrdersData) => ({ doctorOrdersData }) },
  report_reminder: { back: HOME, open: (reportData) => ({ reportData }) },
  unified_push: ofMessage,
  zerede_inpatient_payment: { back: HOME, open: (messageCenterParams) => ({ messageCenterParams }) },
  clinic_payment_revise: { back: HOME },
  patient_card_records: { back: HOME },
  homeWeb: {
    back: HOME,
    open: ({ advUrl, advName }) => ({
      ADV_DATA: {
        ADV_LOCAL: injector.get('VumoUtilsService').getUrl(advUrl),
        ADV_NAME: advName,
        ADV_SHARE: false,
      },
    }),
  },
  homeWebAdvNoTitle: { back: HOME, open: framed },
  homeWebNoTitle: { back: HOME, open: framed },
}

/** How long a tap that starts the app waits for the list of hospitals. */
const LONGEST_WAIT = 10000

/** Opens the screen that a tapped notification is about. */
export class StatusBarPushService {
  private taps = 0

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    private readonly utils: VumoUtilsService,
  ) {}

  clickStatusBarMessage(message?: StatusBarMessage | null) {
    if (!message) return
    const { router = '', URL = '' } = message
    const state = router in FIRST ? router : (REMINDERS[URL] ?? router)
    // A plain notice: the user goes on where they were.
    if (!state) return
    const { open, openRecord, back, isOfHospital }: Target<StateName> = SCREENS[state as StateName] ?? {}
    const record = readRecord(message.param)
    if (openRecord && !record) return
    const onBack = back && (() => void this.router.go(back))
    const opened: Params = {
      ...(openRecord ? openRecord(record!) : open?.(message)),
      ...(onBack && { onBack }),
    }
    if (state === 'report_multiple') login((service) => service.autoLoad())

    const enter = () => this.enter(state, opened)
    this.taps++
    if (isOfHospital) this.inHospital(String(record!.HOSPITAL_ID), enter)
    else enter()
  }

  private enter(state: string, record: Params = {}) {
    this.router.goTo(this.router.states.get(state) ? state : HOME, record, { reload: true })
  }

  /** Makes a hospital the current one first; who goes elsewhere while the list of hospitals is under way stays there. */
  private inHospital(id: string, enter: () => void) {
    if (String(this.current.hospital.id) === id) return enter()
    const list = () =>
      this.caches.getMemoryCache().get<HospitalRow[]>(CACHE_CONSTANTS.MEMORY_CACHE.HOSPITAL_LIST)
    const tap = this.taps
    const isHere = this.router.place()
    const latest = Date.now() + LONGEST_WAIT
    isOpening.value = !list()
    this.utils.conditionInterval({
      conditionFunc: () => !!list() || tap !== this.taps || !isHere() || Date.now() > latest,
      doFunc: () => {
        if (tap !== this.taps) return
        isOpening.value = false
        if (!isHere()) return
        const row = list()?.find((known) => String(known.HOSPITAL_ID) === id)
        if (row) hospitals((selector) => selector.selectHospital(row, { onDone: enter }))
        else this.enter(HOME)
      },
      time: 200,
    })
  }
}

/** The text as it came; only when that is no JSON, its single quotes are taken for double ones. */
function readRecord(param?: unknown): PushRecord | null {
  if (param && typeof param === 'object') return param as PushRecord
  const text = String(param ?? '')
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
  .params(['Current', 'Router', 'CacheServiceBus', 'VumoUtilsService'])
  .action((...services) => new StatusBarPushService(...services))
  .build()
