import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import { whileHere } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { RechargeModule } from '../screens_to_come'

type OnModule = (state: 'patient_card_recharge' | 'wallet_card_recharge', module: RechargeModule) => void

/** Opens the top-up of a visit card as the current hospital offers it. */
export class PatientCardRechargeService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly router: Router,
  ) {}

  open() {
    this.message.loading({ mask: true })
    this.getModule((state, module) => {
      this.message.hideLoading()
      this.router.go(state, module)
    })
  }

  /** Names the top-up screen that suits the hospital; 1 asks for the settings of a temporary card. */
  getModule(onModule: OnModule, tempCard?: 1) {
    this.loadSettings(tempCard, ({ success, data, message }) => {
      const state = success && isOlder(data?.T_VERSION) ? 'wallet_card_recharge' : 'patient_card_recharge'
      onModule(state, success ? { rechargeInfo: data } : { emptyText: message })
    })
  }

  getRecordModule(onState: (state: 'patient_card_records') => void, tempCard?: 1) {
    this.loadSettings(tempCard, () => onState('patient_card_records'))
  }

  private loadSettings(
    tempCard: 1 | undefined,
    done: (reply: ServerResult<RechargeModule['rechargeInfo']>) => void,
  ) {
    if (!this.current.hospital.id || !this.current.patient.USER_VS_ID) {
      this.message.hideLoading()
      // Its gate asks for what is missing.
      this.router.go('patient_card_recharge')
      return
    }
    this.http.connect<RechargeModule['rechargeInfo']>({
      url: 'patientRecharge/action/PatientRechargeActionC.jspx',
      params: { op: 'queryPatientCharge', IS_QUERY_BY_TEMP_CARD: tempCard },
      showLoading: tempCard === 1,
      onSuccess: whileHere(done),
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
  .params(['HttpServiceBus', 'Current', 'VumoMessageService', 'Router'])
  .action((...services) => new PatientCardRechargeService(...services))
  .build()
