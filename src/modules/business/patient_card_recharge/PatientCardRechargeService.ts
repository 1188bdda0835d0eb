import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { CustomPatient, HospitalInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the current hospital offers for patient cards. */
export interface RechargeModuleInfo {
  /** Version of the hospital's server: major, minor and patch. */
  T_VERSION?: string
}

type States = Pick<Router, 'goTo'>
type OnState = (state: string) => void

/** Opens the top-up of a patient card as the current hospital offers it. */
export class PatientCardRechargeService extends Live {
  rechargeInfo?: RechargeModuleInfo
  /** What the hospital said when it gave no settings. */
  emptyText?: string
  /** The next visit of the top-up screen builds it from `rechargeInfo`. */
  isFirstEnter = false
  /** The state that the top-up returns to. */
  fromView?: string
  /** Opened from a push or a QR code: back leads home. */
  webJump = false
  /** false: not to be marked as opened from a QR code. */
  isSelectHos?: boolean

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  /** Opens the top-up, which returns to the screen that is shown now. */
  open(states: Pick<Router, 'goTo' | 'name'>) {
    this.fromView = states.name
    this.message.loading({ mask: true })
    this.getModule((state) => {
      this.message.hideLoading()
      this.isFirstEnter = true
      states.goTo(state)
    }, states)
  }

  /** Names the top-up screen that suits the hospital; 1 asks for the settings of a temporary card. */
  getModule(onState: OnState, states: States, tempCard?: 1) {
    this.loadSettings(states, tempCard, ({ success, data }) =>
      onState(success && isOlder(data?.T_VERSION) ? 'wallet_card_recharge' : 'patient_card_recharge'),
    )
  }

  getRecordModule(onState: OnState, states: States, tempCard?: 1) {
    this.loadSettings(states, tempCard, () => onState('patient_card_records'))
  }

  private loadSettings(
    states: States,
    tempCard: 1 | undefined,
    done: (reply: ServerResult<RechargeModuleInfo>) => void,
  ) {
    const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
    const hospital = this.caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
    const patient = this.caches.getMemoryCache().get<CustomPatient>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)
    if (!hospital?.id || !patient?.USER_VS_ID) {
      this.message.hideLoading()
      // Its gate asks for what is missing.
      states.goTo('patient_card_recharge')
      return
    }
    this.http.connect<RechargeModuleInfo>({
      url: 'patientRecharge/action/PatientRechargeActionC.jspx',
      params: { op: 'queryPatientCharge', IS_QUERY_BY_TEMP_CARD: tempCard },
      showLoading: tempCard === 1,
      onSuccess: (reply) => {
        this.emptyText = reply.success ? undefined : reply.message
        if (reply.success) this.rechargeInfo = reply.data
        done(reply)
      },
      // The callers wait under a spinner of their own.
      onError: () => this.message.hideLoading(),
    })
  }
}

/** Servers before 2.1.60 have another top-up. */
function isOlder(version?: string) {
  if (!version) return true
  const [major, minor, patch] = version.split('.').map((part) => Number.parseInt(part))
  return major < 2 || (major === 2 && (minor < 1 || (minor === 1 && patch < 60)))
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PatientCardRechargeService: PatientCardRechargeService
  }
}

VumoModule()
  .group('vumo.helvaran.patient_card_recharge.service')
  .type('service')
  .name('PatientCardRechargeService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'VumoMessageService'])
  .action((...services) => new PatientCardRechargeService(...services))
  .build()
