import { isVirtual } from '@/common/cards'
import { goOnWith } from '@/common/choosing'
import { Current } from '@/common/Current'
import { isCode, isOn } from '@/common/flags'
import type { CardInfo, CustomPatient } from '@/common/records'
import { escapeMarkup } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PatientCardService } from './PatientCardService'

const STATE = 'patient_card_select'

/** Which card a patient uses at the current hospital. */
export class PatientCardSelectController extends Scope {
  cards: CardInfo[] = []
  state: 'loading' | 'ready' | 'refused' | 'failed' = 'loading'
  refusal?: string
  /** The card in use. */
  defaultCard?: CardInfo
  hasTips = false
  private readonly opened: Partial<RecordOf<'patient_card_select'>>

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly service: PatientCardService,
  ) {
    super()
    this.opened = router.opened(STATE)
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.load() })
  }

  get hospInfo() {
    return this.current.hospital
  }
  /** Whose cards are shown. */
  get patient(): CustomPatient {
    return this.opened.patient ?? this.current.patient
  }
  /** A feature waits for the choice. */
  get isChoiceAwaited() {
    return !!this.opened.onChosen
  }

  load() {
    if (!this.patient.USER_VS_ID || !this.hospInfo.id) return
    this.state = 'loading'
    this.service.loadPatientCardsForSelect(
      this.patient,
      ({ success, data, message }) => {
        const cards = (success && data) || []
        this.defaultCard = cards.find(({ IS_DEFAULT }) => isCode(IS_DEFAULT, 1))
        const hidesVirtual = isOn(this.opened.isFilteringVirtual)
        this.cards = hidesVirtual ? cards.filter((card) => !isVirtual(card)) : cards
        this.state = success ? 'ready' : 'refused'
        this.refusal = message
      },
      () => (this.state = 'failed'),
    )
  }

  selectCard(card: CardInfo) {
    const { CARD_NO = '' } = card
    const goOn = this.whileShown(() => goOnWith(card, this.opened))
    const before = this.i18n.get('patient_card_select.youNeed', '您要选择的就诊卡卡号为：')
    const after = this.i18n.get('patient_card_select.sureThisCard', '，请确保此卡是有效可用的，继续吗？')
    this.message.confirm({
      content: before + escapeMarkup(CARD_NO) + after,
      okText: this.i18n.get('patient_card_select.useCard', '使用此卡'),
      onSelect: (isOk) => isOk && this.service.updateUserDefaultCard(this.patient, CARD_NO, goOn),
    })
  }

  addCard() {
    const { patient, onBack } = this.opened
    this.router.go('patient_card_add', { patient, onBackFromList: onBack })
  }
  choosePatient() {
    this.router.go('custom_patient')
  }
  chooseHospital() {
    this.router.go('hospital_selector')
  }
}

VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_select.controller')
  .type('controller')
  .name('PatientCardSelectController')
  .params([
    'Current',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'PatientCardService',
  ])
  .action((...services) => new PatientCardSelectController(...services))
  .build()
