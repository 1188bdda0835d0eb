import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { Amount } from '@/common/money'
import type { CardInfo, Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import type { RecordOf } from '@/screen_framework/states'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { parsed } from '../my_wallet/clinic_payment/bills'
import { PatientRechargeService } from '../patient_recharge/PatientRechargeService'
import {
  RECHARGE,
  type RechargeCard,
  type RechargeConfirmInfo,
  type RechargeModule,
  type RechargeModuleInfo,
} from './recharge'

interface Modules {
  patient_card_recharge: RechargeModule
  wallet_card_recharge: RecordOf<'wallet_card_recharge'>
  patient_card_select: RecordOf<'patient_card_select'>
}
/** The state in which the current hospital tops up, and what it is opened with. */
export type OnModule = (
  ...module: { [N in keyof Modules]: [state: N, record: Modules[N]] }[keyof Modules]
) => void

interface CardRest {
  REST_AMOUNT?: Amount
  /** Text of the button that asks for it. */
  BUTTON?: string
  cards?: CardInfo[]
}

/** Opens the top-up of a visit card as the current hospital offers it. */
export class PatientCardRechargeService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly router: Router,
    private readonly older: PatientRechargeService,
  ) {}

  open() {
    const fromHospital = this.router.name === 'home->MAIN_TAB'
    this.message.loading({ mask: true })
    this.getModule((state, module) => {
      this.message.hideLoading()
      this.router.goTo(state, state === 'patient_card_recharge' ? { ...module, fromHospital } : { ...module })
    })
  }

  /** Names the top-up screen that suits the hospital; 1 asks for the settings of a temporary card. */
  getModule(onModule: OnModule, tempCard?: 1, onError?: () => void) {
    const show = ({ success, data, message }: ServerResult<RechargeModuleInfo | null>) => {
      if (success && isOlder(data?.T_VERSION)) this.older.loadMsg(onModule, onError)
      else onModule('patient_card_recharge', success ? { rechargeInfo: data ?? {} } : { emptyText: message })
    }
    this.loadSettings(tempCard, show, onError)
  }

  /** For the top-up screens: where the hospital of now has the other one, that takes the place of this one. */
  getModuleFor<N extends keyof Modules>(
    own: N,
    onModule: (module: Modules[N]) => void,
    onError: () => void,
    tempCard?: 1,
  ) {
    const show: OnModule = (state, module) => {
      if (state === own) return onModule(module as Modules[N])
      this.router.makeBehindCurrent()
      this.router.goTo(state, { ...module })
    }
    this.getModule(show, tempCard, onError)
  }

  getRecordModule(onState: (state: 'patient_card_records') => void, tempCard?: 1) {
    this.loadSettings(tempCard, () => onState('patient_card_records'))
  }

  private loadSettings(
    tempCard: 1 | undefined,
    done: (reply: ServerResult<RechargeModuleInfo | null>) => void,
    onError?: () => void,
  ) {
    if (!this.current.hospital.id || !this.current.patient.USER_VS_ID) {
      this.message.hideLoading()
      // Its gate asks for what is missing.
      this.router.go('patient_card_recharge')
      return
    }
    this.http.connect<RechargeModuleInfo | null>({
      url: RECHARGE,
      params: { op: 'queryPatientCharge', IS_QUERY_BY_TEMP_CARD: tempCard },
      showLoading: tempCard === 1,
      onSuccess: done,
      onError: () => {
        // The callers wait under a spinner of their own.
        this.message.hideLoading()
        onError?.()
      },
    })
  }

  /** Asks for the card as the hospital has it, to be topped up. `isProposed`: it is the hospital's own proposal. */
  goRecharge(
    card: RechargeCard,
    isProposed: boolean,
    onCard: (found: RecordOf<'card_recharge_confirm'>) => void,
  ) {
    const cardParams = card.params
    const params = { ...cardParams, INPUT_FLAG: isProposed ? '0' : '1', QUERY_TYPE: '0' }
    this.queryConfirmInfo(params, (rechargeInfo) => {
      const { total, STRAIGHT, ERROR_MSG } = rechargeInfo ?? {}
      if (rechargeInfo && (Number(total) > 0 || isCode(STRAIGHT, 0))) onCard({ rechargeInfo, cardParams })
      else this.message.refused({ message: ERROR_MSG }, undefined, 3000)
    })
  }
  queryConfirmInfo(params: object, onInfo: (info: RechargeConfirmInfo | null) => void) {
    this.http.connect<RechargeConfirmInfo | null>({
      url: RECHARGE,
      params: { op: 'queryPatientRechargeMasterActionC', ...params },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onInfo(data),
    })
  }

  /** `QUERY_TYPE` 0: the user has asked; 1: nobody has, and nobody hears of a refusal. */
  queryBalance(card: RechargeCard, QUERY_TYPE: Code, onRest: (rest: CardRest) => void) {
    const isAsked = isCode(QUERY_TYPE, 0)
    this.http.connect<(CardRest & { CARD_LIST?: string }) | null>({
      url: RECHARGE,
      params: {
        op: 'queryPatientRestAmount',
        ...card.params,
        INPUT_NAME: this.current.patient.OFTEN_NAME,
        QUERY_TYPE,
      },
      showLoading: isAsked,
      refusal: isAsked ? 'TOAST' : 'NOTHING',
      onSuccess: ({ data }) => onRest({ ...data, cards: cardsIn(data?.CARD_LIST) }),
    })
  }
}

/** The cards in a JSON text; undefined when there is no list. */
export const cardsIn = (list?: string) => parsed<{ rows?: CardInfo[] }>(list)?.rows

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
  .params(['HttpServiceBus', 'Current', 'VumoMessageService', 'Router', 'patientRechargeService'])
  .action((...services) => new PatientCardRechargeService(...services))
  .build()
