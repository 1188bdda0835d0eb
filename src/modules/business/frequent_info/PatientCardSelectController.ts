import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { SelectCardDef } from '@/app/filters/SelectCardDef'
import { isVirtual } from '@/common/cards'
import { isOn } from '@/common/flags'
import { leaveScreen } from '@/common/navigation'
import type { CardInfo, CustomPatient, HospitalInfo } from '@/common/records'
import { escapeMarkup } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PatientCardService } from './PatientCardService'

const STATE = 'patient_card_select'
/** Whoever fetches there what is missing comes back to choose. */
const ERRANDS = ['patient_card_add', 'hospital_selector', 'custom_patient']

/** Which card a patient uses at the current hospital. */
export class PatientCardSelectController extends Scope {
  cards: CardInfo[] = []
  state: 'loading' | 'ready' | 'refused' | 'failed' = 'loading'
  refusal?: string
  /** The card in use. */
  defaultCard?: CardInfo
  hasTips = false
  readonly hospInfo: HospitalInfo | null
  readonly patient: CustomPatient

  constructor(
    caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly filter: SelectCardDef,
    private readonly service: PatientCardService,
  ) {
    super()
    const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
    const current = caches.getMemoryCache().get<CustomPatient>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)
    this.hospInfo = caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
    this.patient = service.selectUserInfo ?? { ...current }
    service.selectUserInfoUsed = this.patient
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.load() })
    listeners.regist({ focus: STATE, when: 'BEFORE_LEAVE', action: ({ to }) => this.forget(to) })
  }

  /** A feature waits for the choice. */
  get isChoiceAwaited() {
    return this.filter.isFromFiler && this.filter.isUnFinash
  }

  load() {
    if (!this.patient.USER_VS_ID || !this.hospInfo?.id) return
    this.state = 'loading'
    this.service.loadPatientCardsForSelect(
      ({ success, data, message }) => {
        const cards = (success && data) || []
        this.defaultCard = cards.find(({ IS_DEFAULT }) => String(IS_DEFAULT) === '1')
        const hidesVirtual = isOn(this.service.filteringVirtualCard.isFilteringVirtual)
        this.cards = hidesVirtual ? cards.filter((card) => !isVirtual(card)) : cards
        this.state = success ? 'ready' : 'refused'
        this.refusal = message
      },
      () => (this.state = 'failed'),
    )
  }

  selectCard({ CARD_NO = '' }: CardInfo) {
    const before = this.i18n.get('patient_card_select.youNeed', '您要选择的就诊卡卡号为：')
    const after = this.i18n.get('patient_card_select.sureThisCard', '，请确保此卡是有效可用的，继续吗？')
    this.message.confirm({
      content: before + escapeMarkup(CARD_NO) + after,
      okText: this.i18n.get('patient_card_select.useCard', '使用此卡'),
      onSelect: (isOk) => isOk && this.service.updateUserDefaultCard(CARD_NO, () => this.goOn()),
    })
  }

  /** To what waits for the card, or back to who asked for it. */
  private goOn() {
    const { filter, router } = this
    const { routingAddress } = this.service.filteringVirtualCard
    // Who has left meanwhile is not led anywhere.
    if (router.shown?.scope !== this) return
    if (this.isChoiceAwaited) filter.doFinashIfNeed({ onBefore: () => router.makeBehindCurrent() })
    else if (routingAddress) router.goTo(routingAddress)
    else leaveScreen()
  }

  addCard() {
    this.router.go('patient_card_add')
  }
  choosePatient() {
    this.router.go('custom_patient')
  }
  chooseHospital() {
    this.router.go('hospital_selector')
  }

  /** Nobody after this one gets to see these cards. */
  private forget(to: string) {
    if (ERRANDS.includes(to)) return
    this.filter.isFromFiler = false
    Object.assign(this.service, { filteringVirtualCard: {}, selectUserInfo: undefined })
  }
}

VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_select.controller')
  .type('controller')
  .name('PatientCardSelectController')
  .params([
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'SelectCardDef',
    'PatientCardService',
  ])
  .action((...services) => new PatientCardSelectController(...services))
  .build()
