import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import type { FieldName } from '@/common/field_names'
import { isCode } from '@/common/flags'
import { followPerson } from '@/common/follow_person'
import { LoadedRecord } from '@/common/LoadedRecord'
import { isAmount } from '@/common/money'
import { openedQuestion } from '@/common/owner'
import type { CardInfo } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { type ActionHolderConfig, VumoActionHolderDelegate } from '@/vumo_framework/VumoActionHolderDelegate'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PatientCardRechargeService } from '../patient_card_recharge/PatientCardRechargeService'
import { RechargeCard } from '../patient_card_recharge/recharge'
import type { PayOrder } from '../payment/pay_order'
import { PatientRechargeService, type RechargePermission } from './PatientRechargeService'

const STATE = 'wallet_card_recharge'

/** Tops up a visit card at a hospital with an older server. */
export class PatientRechargeController extends Scope {
  readonly module: LoadedRecord<RechargePermission>
  readonly sending = new Sending()
  /** The one that gets the money. */
  readonly card = new RechargeCard()
  AMOUNT = ''

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly service: PatientRechargeService,
    recharge: PatientCardRechargeService,
    private readonly message: VumoMessageService,
    private readonly caches: CacheServiceBus,
    private readonly rules: VumoActionHolderDelegate,
    listeners: VumoListenerRegister,
    private readonly monitor: OperationMonitor,
  ) {
    super()
    const opened = router.opened(STATE)
    let isFirst = true
    this.module = new LoadedRecord(
      'person',
      (onReply, onError) => {
        const take = (data: RechargePermission) =>
          onReply({ success: !!data.permission, message: data.emptyText, data })
        if (isFirst && (opened.permission || opened.emptyText)) take(opened)
        else recharge.getModuleFor(STATE, take, onError)
        isFirst = false
      },
      {
        question: openedQuestion(opened, ['permission', 'prompt', 'emptyText']),
        onClear: () => {
          this.AMOUNT = ''
          this.card.offer([])
          this.card.CARD_SHOW = ''
        },
      },
    )
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    followPerson({ forget: () => {}, load: () => this.loadCards() })
  }

  private enter() {
    this.shareBalanceRule()
    if (this.router.ahead === 'payOrder') {
      this.AMOUNT = ''
      this.module.data = null
      this.module.load()
    }
    this.loadCards()
  }

  private loadCards() {
    this.service.queryCardInfo(
      this.current.whileSame((cards) => {
        this.card.offer(cards)
        if (this.card.known) return
        this.card.choose(cards.find(({ IS_DEFAULT }) => isCode(IS_DEFAULT, 1)) ?? cards[0] ?? {})
        if (!cards.length) this.AMOUNT = ''
      }),
    )
  }

  /** What the hospital wants of the way to the balance holds for the records, too. */
  private shareBalanceRule() {
    const { CURR_HOSPITAL_VAH } = CACHE_CONSTANTS.STORAGE_CACHE
    const storage = this.caches.getStorageCache()
    const config = storage.get<ActionHolderConfig>(CURR_HOSPITAL_VAH)
    if (!Array.isArray(config) || config.some((page) => page?.id === 'recharge_records')) return
    const rule = config.find((page) => page?.id === STATE)?.items?.find((item) => item?.id === 'card_balance')
    if (!rule) return
    storage.set(CURR_HOSPITAL_VAH, [...config, { id: 'recharge_records', items: [rule] }])
    this.rules.refreshData()
  }

  rechargeSubmit() {
    const card = this.card.known
    const amount = this.AMOUNT.trim()
    if (!card) return this.warn('selCard', '请选择就诊卡', 'CARD_SHOW')
    if (!amount) return this.warn('inputMoney', '请输入充值金额', 'AMOUNT')
    if (!isAmount(amount)) return this.warn('inputValidMoney', '请输入正确的金额！', 'AMOUNT')
    const open = (payData: PayOrder) => this.router.go('payOrder', { payData })
    this.sending.start(() => this.service.rechargeSubmit(open, card, amount))
  }
  private warn(key: string, text: string, field: FieldName) {
    this.message.broadcast({ content: textsOf(STATE)(key, text), field })
  }

  chooseCard(card: CardInfo) {
    this.monitor.record('showPatientCardNo', STATE)
    this.card.choose(card)
  }
  goCardBalance() {
    this.router.go('card_balance')
  }
  goRechargeRecords() {
    this.router.go('recharge_records', { card: this.card.known })
  }
  changeHospital() {
    this.router.go('hospital_selector')
  }
  goCustomPatient() {
    this.router.go('custom_patient')
  }
}

VumoModule()
  .group('vumo.helvaran.patient_recharge.controller')
  .type('controller')
  .name('patientRechargeController')
  .params([
    'Router',
    'Current',
    'patientRechargeService',
    'PatientCardRechargeService',
    'VumoMessageService',
    'CacheServiceBus',
    'VumoActionHolderDelegate',
    'VumoListenerRegister',
    'OperationMonitor',
  ])
  .action((...services) => new PatientRechargeController(...services))
  .build()
